-- What drivers say before a section: its place in the career, who speaks, on which side (0 left, 1 right), how, and the seconds
-- that a line stays at least. Its words are the text SectionStory_ with its number.
local drivers = Result.drivers
local night, duel, last, heights, wet = 2, 3, 8, 11, 13
SectionStoryCfg = {}
for id, line in ipairs {
  {night, "gus", 0, "Ask"}, {night, "pipa", 1, "Say"}, {night, "gus", 0, "Say"},
  {duel, "rook", 1, "Say"}, {duel, "fern", 0, "Say"}, {duel, "rook", 1, "Ask"},
  {heights, "pipa", 0, "Say"}, {heights, "gus", 1, "Ask"}, {heights, "pipa", 0, "Say"},
  {last, "fern", 0, "Say"}, {wet, "gus", 1, "Say"},  -- nothing else says when one is sent home
} do
  local role
  for place, name in ipairs(drivers) do if name == line[2] then role = place - 1 end end
  SectionStoryCfg[id] = {SectionID = line[1], id = id, DialogId = id, RoleID = role, PicName = line[2], Dir = line[3],
    Sound = "Play_" .. line[2] .. "_" .. line[4], Time = 0.6}
end

InstanceModel = {}
-- The stars that the player has of the section that begins.
function InstanceModel.GetCurSectionStar()
  local section = LuaSystem.LuaTransBase.GetRzData().ingameData.sectionId
  return select(2, Records.Goals("race_" .. section):gsub("1", ""))
end
