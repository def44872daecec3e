-- Courses, chapters, exams, levels, and what the loading screen tells.

Table "TrackCfg" {
  {trackId = 0, trackArtName = "Art_palm_bay", trackLevelName = "palm_bay", trackAtlasName = "tracks", trackSpriteName = "palm_bay", trackLength = 1262, trackTip = "Track_PalmBay", star = 2, bgmSound = "Play_BGM_Race", roadCollapseTime = -1, isNew = 1},
  {trackId = 1, trackArtName = "Art_owl_pass", trackLevelName = "owl_pass", trackAtlasName = "tracks", trackSpriteName = "owl_pass", trackLength = 1250, trackTip = "Track_OwlPass", star = 4, bgmSound = "Play_BGM_Race", roadCollapseTime = -1},
}

-- An opponent is: behaviour, computer kart, kart, driver, wheels. Places are filled without a gap.
local strengths = {strong = {0, 0}, middle = {3, 1}, weak = {6, 2}}
local function opponents(row, list)
  for place, strength in ipairs(list) do
    local first, kart = unpack(strengths[strength])
    row["AIPosition" .. place] = table.concat({first + (place - 1) % 3, kart, place % 6, place % 8, place % 4}, ":")
    row["AITrack" .. place] = (place % 4 + 1) .. ":" .. ((place + 1) % 4 + 1) .. ":1"
  end
  return row
end
-- mode 0 items, 1 speed; gameSubMode -1 none, 2 drift, 3 duel, 4 elimination, 5 checkpoints, 6 time limit
local function section(o, list)
  local row = {playerLevelLimit = 0, toolTableId = 0, nitroMultiply = 1, timeLimit = -1, gameSubMode = -1, lap = 3, mode = 0, rewards = "0_50:1_20",
    oneStarCondition = "-1", twoStarCondition = "-1", threeStarCondition = "-1"}
  for key, value in pairs(o) do row[key] = value end
  return opponents(row, list)
end
Table "SectionCfg" {
  section({sectionId = 0, sectionTrackId = 0, sectionInfo = "Section_0"}, {"weak", "weak", "weak", "middle", "weak"}),
  section({sectionId = 1, sectionTrackId = 0, sectionInfo = "Section_1", mode = 1}, {"weak", "middle", "weak", "middle", "weak", "middle", "weak"}),
  section({sectionId = 2, sectionTrackId = 1, sectionInfo = "Section_2"}, {"middle", "strong", "middle", "middle", "weak", "middle", "strong"}),
  section({sectionId = 3, sectionTrackId = 1, sectionInfo = "Section_3", mode = 1, gameSubMode = 3, lap = 2, lockScheme = "1_4_4_1_0_0_0_0_0_0"}, {"strong"}),
  section({sectionId = 4, sectionTrackId = 0, sectionInfo = "Section_4", mode = 1, gameSubMode = 2, lap = 2, timeLimit = 120}, {}),
}
Table "ChapterCfg" {{chapId = 0, chapName = "Chapter_0", allSectionIdList = "0:1:2:3:4", ChapImg = "chapter_0", info = "Chapter_0_Info"}}
Table "LicenceExamCfg" {
  section({sectionId = 0, sectionTrackId = 0, sectionInfo = "Exam_0", mode = 1, lap = 1, timeLimit = 70}, {}),
  section({sectionId = 1, sectionTrackId = 0, sectionInfo = "Exam_1", mode = 1, lap = 1, gameSubMode = 5, enableCheckpoint = 1, timeLimit = 60}, {}),
  section({sectionId = 2, sectionTrackId = 1, sectionInfo = "Exam_2", mode = 1, lap = 2}, {"strong"}),
}

local levels, need = {}, 0
for i = 0, 29 do
  levels[i + 1] = {allExp = need}
  need = need + 100 + i * 40
end
Table "PlayerLevCfg" (levels)

local tips = {}
for i = 0, 5 do tips[i + 1] = {_levelRange = i < 3 and "0_10" or "0_99", _cntId = i, _cnt = "LoadingTip_" .. i, _showImgs = "tip_" .. i % 3} end
Table "LoadingTipsCfg" (tips)

Table "ModuleUnlockCfg" {{_unlockRequire = "1_0", _desc = "Module_Race"}, {_unlockRequire = "1_3", _desc = "Module_Garage"}, {_unlockRequire = "1_5", _desc = "Module_Exam", _maskHasImg = 1}}
Table "RewardGroupCfg" {{rewardId = 1, rewardList = "0_100:1_50", desc = "Reward_First"}, {rewardId = 2, rewardList = "0_250", desc = "Reward_Chapter"}}

-- Graphics tiers: 0 low to 2 high.
Table "EffectSettingCfg" {
  {setting_id = 0, screen_scale = 0.6, ingame_shader_lod = 200, ui_shader_lod = 300},
  {setting_id = 1, screen_scale = 0.8, ingame_engine_quality = 2, ui_engine_quality = 2, ingame_shader_lod = 400, ui_shader_lod = 400},
  {setting_id = 2, screen_scale = 1, ingame_engine_quality = 4, ui_engine_quality = 4, ingame_shader_lod = 600, ui_shader_lod = 600, bloomSwitch = 1},
}
