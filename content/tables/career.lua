-- Courses, the story's races, the driving licence, cups, levels and gifts, and what the loading screen tells. Names and
-- descriptions are ids of content/texts.

-- A course keeps the `number` that its look gives it: records, ghosts and other players' games know it by that. The menu shows
-- all from 0 on in this order, without a gap.
local tracks, rainyBay = {}, 2
for _, name in ipairs(courses) do
  local look = lookOf(name)
  local track = {trackId = look.number, trackArtName = "Art_" .. name, trackLevelName = name, trackAtlasName = "tracks",
    trackSpriteName = name, trackLength = lapOf(name),
    star = look.stars, introSound = "Play_BGM_ReadyGo", bgmSound = look.music, roadCollapseTime = -1}
  tracks[#tracks + 1] = track
  -- The program starts its lesson on course 19.
  if look.lesson then tracks[#tracks + 1] = with(track, {trackId = 19, isNew = 1, tutPrefab = look.lesson}) end
  -- Once more, on a wet day.
  if name == "palm_bay" then
    tracks[#tracks + 1] = with(track, {trackId = rainyBay, trackArtName = "Art_palm_bay_rain", trackLevelName = "palm_bay_rain",
      trackSpriteName = "palm_bay_rain", star = 3, bgmSound = "Play_BGM_RainyBay"})
  end
end
table.sort(tracks, function(a, b) return a.trackId < b.trackId end)
Table "TrackCfg" (tracks)
local number = forCourses(function(name) return lookOf(name).number end)
local palmBay, owlPass, shellBeach, frostFair, kiteHeights =
  number.palm_bay, number.owl_pass, number.shell_beach, number.frost_fair, number.kite_heights

-- Behaviours and computer karts by strength, as driving.lua lists them: the first of three behaviours, and the kart.
local strengths = {strong = {0, 0}, middle = {3, 1}, weak = {6, 2}, calm = {10, 2}}

-- An opponent is: behaviour, computer kart, kart, driver, wheels. Places are filled without a gap, with the drivers from `leader`
-- on; the texts SectionAI_… name them in this order.
local function opponents(row, list, leader)
  for place, strength in ipairs(list) do
    local first, kart = unpack(strengths[strength])
    local driver = (leader or 1) + place - 1
    row["AIPosition" .. place] = table.concat({first + (place - 1) % 3, kart, driver % #kartBodies, driver % #kartDrivers, driver % 4}, ":")
    row["AITrack" .. place] = (place % 4 + 1) .. ":" .. ((place + 1) % 4 + 1) .. ":1"
  end
  return row
end

-- Goals for stars; some count only when the race is finished.
local finished = ":5_1"
local function rank(place) return "1_" .. place .. finished end
local function seconds(time) return "0_" .. time * 1000 .. finished end
local function faultsBelow(count) return "9_" .. count .. finished end
local function redFires(count) return "3_" .. count end
local function driftPoints(count) return "7_" .. count end
local function slipstreams(count) return "8_" .. count end
local function nitros(count) return "10_" .. count end
local function lead(metres) return "12_" .. metres end
local function gates(count) return "13_" .. count end
local finish = "5_1"

-- mode 0 items, 1 speed; gameSubMode -1 none, 2 drift, 3 duel, 4 elimination, 5 checkpoints, 6 time limit
local items, speed = 0, 1
local drift, duel, elimination, checkpoints, clock = 2, 3, 4, 5, 6

-- `stars`: up to three goals. `rival`: the first opponent.
local function section(o, list)
  local stars = o.stars
  local row = {toolTableId = 0, nitroMultiply = 1, timeLimit = -1, gameSubMode = -1, lap = 3, mode = items, rewards = "0_50:1_20",
    oneStarCondition = stars[1] or "-1", twoStarCondition = stars[2] or "-1", threeStarCondition = stars[3] or "-1",
    oneStarRewardItem = "0_50", twoStarRewardItem = "0_100", threeStarRewardItem = "0_200"}
  for key, value in pairs(o) do
    if key ~= "stars" and key ~= "rival" then row[key] = value end
  end
  return opponents(row, list, o.rival)
end

local sections = {
  section({sectionTrackId = palmBay, sectionInfo = "Section_0", lap = 2, stars = {finish, rank(3), rank(1)}},
    {"calm", "calm", "calm", "calm", "calm"}),
  section({sectionTrackId = palmBay, sectionInfo = "Section_1", mode = speed, stars = {rank(4), rank(1), nitros(3)}},
    {"weak", "weak", "weak", "weak", "middle", "weak", "weak"}),
  section({sectionTrackId = owlPass, sectionInfo = "Section_2", stars = {finish, rank(3), faultsBelow(4)}},
    {"weak", "weak", "middle", "weak", "weak", "middle", "weak"}),
  section({sectionTrackId = owlPass, sectionInfo = "Section_3", mode = speed, gameSubMode = duel, lap = 2, rival = 5,
    lockScheme = "1_4_4_1_0_0_0_0_0_0",
    stars = {finish, lead(20), lead(40)}}, {"weak"}),  -- the first one to finish ends it
  section({sectionTrackId = palmBay, sectionInfo = "Section_4", mode = speed, gameSubMode = drift, lap = 2, timeLimit = 120,
    stars = {driftPoints(400), driftPoints(4000), driftPoints(10000)}}, {}),

  section({sectionTrackId = owlPass, sectionInfo = "Section_5", playerLevelLimit = 3, stars = {rank(4), rank(1), slipstreams(3)}},
    {"middle", "weak", "middle", "strong", "middle", "middle", "middle"}),
  section({sectionTrackId = palmBay, sectionInfo = "Section_6", playerLevelLimit = 3, mode = speed,
    gameSubMode = checkpoints, enableCheckpoint = 1, lap = 1, timeLimit = 60, stars = {gates(3), gates(4), gates(5)}}, {}),
  section({sectionTrackId = owlPass, sectionInfo = "Section_7", playerLevelLimit = 4, mode = speed,
    stars = {rank(4), rank(1), redFires(5)}},
    {"middle", "strong", "middle", "middle", "strong", "middle", "middle"}),
  section({sectionTrackId = palmBay, sectionInfo = "Section_8", playerLevelLimit = 5, gameSubMode = elimination, lap = 4,
    stars = {rank(3), rank(2), rank(1)}},
    {"strong", "strong", "strong", "strong", "strong"}),  -- each lap but the last sends one home: three finish
  section({sectionTrackId = owlPass, sectionInfo = "Section_9", playerLevelLimit = 5, mode = speed, gameSubMode = clock,
    lap = 2, timeLimit = 105, stars = {seconds(100), seconds(92), seconds(85)}}, {}),

  section({sectionTrackId = frostFair, sectionInfo = "Section_10", stars = {finish, rank(3), rank(1)}},
    {"middle", "strong", "middle", "strong", "middle", "strong", "middle"}),
  section({sectionTrackId = kiteHeights, sectionInfo = "Section_11", mode = speed, stars = {finish, rank(3), redFires(3)}},
    {"middle", "strong", "middle", "middle", "weak", "middle", "middle"}),
  section({sectionTrackId = shellBeach, sectionInfo = "Section_12", mode = speed, gameSubMode = drift, lap = 2, timeLimit = 120,
    stars = {driftPoints(500), driftPoints(3000), driftPoints(7000)}}, {}),
  section({sectionTrackId = rainyBay, sectionInfo = "Section_13", gameSubMode = elimination, lap = 4, stars = {rank(3), rank(2), rank(1)}},
    {"middle", "strong", "middle", "strong", "middle"}),
  section({sectionTrackId = kiteHeights, sectionInfo = "Section_14", mode = speed, gameSubMode = duel, lap = 2, rival = 6,
    stars = {finish, lead(20), lead(40)}}, {"middle"}),
}
-- What the race menu offers: it looks the row up by course, kind, laps and rivals.
local fields = {
  Race_Weak = {"weak", "weak", "middle", "weak", "weak", "weak", "weak"},
  Race_Middle = {"middle", "weak", "middle", "strong", "middle", "weak", "middle"},
  Race_Strong = {"strong", "middle", "strong", "strong", "middle", "strong", "strong"},
}
for _, track in ipairs(tracks) do
  for _, kind in ipairs(track.tutPrefab and {} or {items, speed}) do
    for _, laps in ipairs {1, 3, 5} do
      for _, rivals in ipairs {"Race_Weak", "Race_Middle", "Race_Strong"} do
        sections[#sections + 1] = section({sectionTrackId = track.trackId, sectionInfo = rivals, mode = kind, lap = laps,
          stars = {finish, rank(3), rank(1)}}, fields[rivals])
      end
    end
  end
end
Table "SectionCfg" (sections)

Table "ChapterCfg" {
  {chapName = "Chapter_0", allSectionIdList = "0:1:2:3:4", ChapImg = "chapter_0", info = "Chapter_0_Info"},
  {chapName = "Chapter_1", allSectionIdList = "5:6:7:8:9", ChapImg = "chapter_1", info = "Chapter_1_Info"},
  {chapName = "Chapter_2", allSectionIdList = "10:11:12:13:14", ChapImg = "chapter_2", info = "Chapter_2_Info"},
}

-- The first two stages run as lessons with one opponent each; of their rows nothing else counts, but for the goals.
Table "LicenceExamCfg" {
  section({sectionTrackId = palmBay, sectionInfo = "Exam_0", mode = speed, lap = 1, stars = {seconds(75)}}, {"weak"}),
  section({sectionTrackId = owlPass, sectionInfo = "Exam_1", lap = 1, stars = {rank(1)}}, {"weak"}),
  section({sectionTrackId = owlPass, sectionInfo = "Exam_2", mode = speed, lap = 2, disableAssist = 1, storyPrefab = "lesson",
    stars = {rank(1), redFires(2)}}, {"strong"}),
}

Table "ActivityCfg" {
  {name = "Cup_0", activityType = 1, mapId = palmBay, lapCount = 3, rewards = "0_300:1_100"},
  {name = "Cup_1", activityType = 1, mapId = owlPass, lapCount = 3, rewards = "0_400:1_150"},
}

-- Computer drivers for rooms among friends. A difficulty with fewer than ten to choose from would get none at all. None drives
-- as the first driver: most players do, and would meet themselves.
local robots = {}
for difficulty, strength in ipairs {"weak", "middle", "strong"} do
  for number = 0, 9 do
    local first, kart = unpack(strengths[strength])
    local driver = number % (#kartDrivers - 1) + 1
    robots[#robots + 1] = {
      -- Who shares his looks with another one has a name of his own.
      playerName = number < #kartDrivers - 1 and "RoleName_" .. driver or "Racer_" .. number - #kartDrivers + 1,
      aiDifficultType = difficulty - 1,
      aiId = first + number % 3, aiKartIdList = tostring(kart), kartIdList = "0_1_2_3_4_5", roleIdList = tostring(driver),
      tyreIdlist = "0_1_2_3",
      pathIdList = (number % 4 + 1) .. ":" .. ((number + 1) % 4 + 1) .. ":1",
    }
  end
end
Table "ActivityRobotDescCfg" (robots)

local levels, need = {}, 0
for i = 0, 29 do
  levels[i + 1] = {allExp = need, unlockShowText = (i == 3 or i == 5) and "Level_Opens_" .. i or ""}
  need = need + 100 + i * 40
end
Table "PlayerLevCfg" (levels)

-- "kind_level"
Table "ModuleUnlockCfg" {
  {_unlockRequire = "1_0", _desc = "Module_Race"},
  {_unlockRequire = "1_3", _desc = "Module_Garage", _unlockTxt = "Level_Opens_3"},
  {_unlockRequire = "1_5", _desc = "Module_Exam", _unlockTxt = "Level_Opens_5", _maskHasImg = 1},
}

-- Rewards are "item_count" with colons between them; item 0 is coins, 1 experience.
Table "RewardGroupCfg" {{rewardId = 1, rewardList = "0_100:1_50", desc = "Reward_First"},
  {rewardId = 2, rewardList = "0_250", desc = "Reward_Chapter"}}

-- A gift for each of the first seven days of a month.
local months = {}
for year = 2026, 2030 do
  for month = 1, 12 do
    local row = {startYear = year, startMonth = month, startDay = 1, endYear = year, endMonth = month, endDay = 7}
    for day = 1, 7 do row["day" .. day .. "Reward"] = "0_" .. day * 50 .. (day == 7 and ":1_100" or "") end
    months[#months + 1] = row
  end
end
Table "SevenDayCheckInCfg" (months)

-- None names pictures of its own (_showImgs): what one sees is the course that comes.
local tips = {}
for i = 0, 8 do tips[i + 1] = {_levelRange = "0_99", _cntId = i, _cnt = "LoadingTip_" .. i, _typeId = 1} end
Table "LoadingTipsCfg" (tips)

-- Graphics tiers: 0 low to 2 high; and what a device must have for one: memory in MB, cores, MHz.
Table "EffectSettingCfg" {
  {setting_id = 0, screen_scale = 0.6, ingame_engine_quality = 1, ui_engine_quality = 4, ingame_shader_lod = 200, ui_shader_lod = 200},
  {setting_id = 1, screen_scale = 0.8, ingame_engine_quality = 2, ui_engine_quality = 5, ingame_shader_lod = 400, ui_shader_lod = 400},
  {setting_id = 2, screen_scale = 1, ingame_engine_quality = 3, ui_engine_quality = 6, ingame_shader_lod = 600, ui_shader_lod = 600,
    bloomSwitch = 1, motionSwitch = 1},
}
Table "AndroidCommEffectSettingCfg" {
  {mem_size = 1800, core_num = 4, cpu_freq = 1400, screen_size = "any", setting_id = 1},
  {mem_size = 3500, core_num = 4, cpu_freq = 1800, screen_size = "any", setting_id = 2},
}
