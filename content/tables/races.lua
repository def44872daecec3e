-- Tracks, the story's races in chapters, the driving licence and the weekly cups.
local rows = require "tables.rows"
local numbered, with = rows.numbered, rows.with
local reward = require "tables.reward"
local behaviours = require("tables.opponents").AIActionCfg

-- `trackAtlasName` is what players read as the track's name.
local tracks = {
  {trackArtName = "SeasideArt", trackLevelName = "seaside", trackAtlasName = "Pelican Bay", trackSpriteName = "track_seaside", trackLength = 1450,
    trackTip = "Keep left under the bridge: the short cut is narrow.", star = 1, bgmSound = "Play_BGM_Seaside", roadCollapseTime = -1},
  {trackArtName = "MountainArt", trackLevelName = "mountain", trackAtlasName = "Lantern Pass", trackSpriteName = "track_mountain", trackLength = 1650,
    trackTip = "Start the drift before the hairpin, not in it.", star = 3, bgmSound = "Play_BGM_Mountain", roadCollapseTime = -1},
}
local seaside, mountain = 0, 1

-- race modes; and what a section asks for beside a plain race of its mode
local itemRace, speedRace = 0, 1
local drift, duel, eliminate, checkpoints, hurry = 2, 3, 4, 5, 6

-- Goals of the three stars. "5_1" behind one: only when the race is finished.
local goal = {
  finish = "5_1", time = function(seconds) return "0_" .. seconds * 1000 .. ":5_1" end, rank = function(rank) return "1_" .. rank .. ":5_1" end,
  redFires = function(count) return "3_" .. count end, driftScore = function(points) return "7_" .. points end,
  slipstreams = function(count) return "8_" .. count end, faults = function(count) return "9_" .. count .. ":5_1" end,
  nitros = function(count) return "10_" .. count end, ahead = function(metres) return "12_" .. metres end,
  checkpoints = function(count) return "13_" .. count end, combo = function(count) return "17_" .. count end,
}

local strengths = {easy = 0, middle = 1, strong = 2}

-- The first `count` places of the grid, drivers of one strength with all its tempers, each on a line of its own.
local function opponents(section, strength, count)
  for place = 1, 7 do
    local id = strengths[strength] * 4 + (place - 1) % 4
    local row = behaviours[id + 1]
    -- No two of them in one race with the same driver, and none with the player's first one.
    local driver = (place * 3 + strengths[strength]) % 11 + 1
    local fields = {id, id, row._kartId, driver, (place + 1) % 4}
    section["AIPosition" .. place] = place <= count and table.concat(fields, ":") or ""
    section["AITrack" .. place] = place <= count and table.concat({place % 4 + 1, (place + 1) % 4 + 1}, ":") or ""
  end
end

-- A section: track, mode, sub mode, laps, opponents, the three goals; `more` for whatever else it needs.
local function section(track, mode, subMode, laps, strength, count, goals, info, more)
  local row = with({
    sectionTrackId = track, mode = mode, gameSubMode = subMode, lap = laps, sectionInfo = info, nitroMultiply = 1, timeLimit = -1,
    toolTableId = strength == "easy" and 1 or strength == "strong" and 2 or 0, lockScheme = "0", eliminateConfig = "",
    oneStarCondition = goals[1] or "-1", twoStarCondition = goals[2] or "-1", threeStarCondition = goals[3] or "-1",
    oneStarRewardItem = reward("Coins", 100), twoStarRewardItem = reward("Coins", 150), threeStarRewardItem = reward("Coins", 200, "Gems", 2),
    rewards = reward("Coins", 80, "Experience", 40),
  }, more)
  opponents(row, strength, count)
  return row
end

local sections = numbered({
  section(seaside, itemRace, itemRace, 2, "easy", 3, {goal.finish, goal.rank(3), goal.rank(1)}, "A first round by the sea. Take every box you see."),
  section(seaside, speedRace, speedRace, 2, "easy", 5, {goal.rank(4), goal.rank(1), goal.nitros(3)}, "No items today, only nitro: drift to fill the gauge."),
  section(seaside, speedRace, drift, 2, "easy", 0, {goal.driftScore(1500), goal.driftScore(3000), goal.driftScore(5000)},
    "Points for every metre sideways.", {timeLimit = 120}),
  section(seaside, itemRace, itemRace, 3, "middle", 7, {goal.rank(4), goal.rank(1), goal.slipstreams(3)}, "A full grid. Stay behind somebody, then pass."),
  section(seaside, speedRace, duel, 2, "middle", 1, {goal.finish, goal.ahead(1), goal.ahead(60)}, "You against one. How far ahead can you get?"),
  section(mountain, itemRace, itemRace, 2, "middle", 5, {goal.rank(4), goal.rank(1), goal.faults(4)}, "Night on the pass. Mind the walls.", {playerLevelLimit = 3}),
  section(mountain, speedRace, checkpoints, 2, "middle", 0, {goal.checkpoints(8), goal.checkpoints(14), goal.checkpoints(20)},
    "Through as many gates as you can.", {playerLevelLimit = 3, enableCheckpoint = 1, timeLimit = 110}),
  section(mountain, speedRace, speedRace, 3, "strong", 7, {goal.rank(4), goal.rank(1), goal.redFires(6)}, "The fast ones are here. Red sparks only.", {playerLevelLimit = 5}),
  section(mountain, itemRace, eliminate, 4, "strong", 5, {goal.finish, goal.rank(2), goal.rank(1)}, "The last of every lap goes home.", {playerLevelLimit = 5}),
  section(mountain, speedRace, hurry, 2, "strong", 0, {goal.time(130), goal.time(118), goal.time(108)}, "Only you and the clock.",
    {playerLevelLimit = 6, timeLimit = 140}),
}, "sectionId")

-- The first two stages run as lessons of their own; of them only the opponent counts.
local exams = numbered({
  section(seaside, speedRace, speedRace, 1, "easy", 1, {goal.finish}, "Drift, fill the gauge, use the nitro."),
  section(mountain, itemRace, itemRace, 1, "easy", 1, {goal.finish}, "Take a box, use what is in it."),
  section(seaside, speedRace, speedRace, 1, "easy", 0, {goal.time(62)}, "One clean lap.", {disableAssist = 1}),
  section(mountain, speedRace, speedRace, 1, "middle", 1, {goal.rank(1), goal.redFires(2)}, "Beat the instructor, with two red boosts.", {disableAssist = 1}),
}, "sectionId")

local function range(first, last)
  local ids = {}
  for id = first, last do ids[#ids + 1] = id end
  return table.concat(ids, ":")
end

return {
  TrackCfg = numbered(tracks, "trackId"),
  SectionCfg = sections,
  LicenceExamCfg = exams,
  ChapterCfg = numbered({
    {chapName = "Chapter_Name_0", info = "Chapter_Info_0", ChapImg = "chapter_seaside", allSectionIdList = range(0, 4)},
    {chapName = "Chapter_Name_1", info = "Chapter_Info_1", ChapImg = "chapter_mountain", allSectionIdList = range(5, 9)},
  }, "chapId"),
  ActivityCfg = numbered {
    {name = "Activity_Name_0", activityType = 1, mapId = seaside, lapCount = 3, rewards = reward("Coins", 300, "Tickets", 1)},
    {name = "Activity_Name_1", activityType = 1, mapId = mountain, lapCount = 3, rewards = reward("Coins", 400, "Gems", 5)},
  },
}
