-- The guides through the menus. Missions 1 to 7 follow each other, 101, 201 and so on wait for a quiet moment. Each step waits
-- for something, and then does a few things; a step is written with what it waits for, and its actions below each other. The
-- words of a dialogue are the text Tutorial_ with the number of its row, from 0 on.
local rows = {}
local function mission(id, steps)
  for number, step in ipairs(steps) do
    for i = 3, #step do
      local action = step[i]
      rows[#rows + 1] = {mainId = id, subId = number, condition = step[1], conditionPara = step[2], action = action[1],
        actionPara1 = action[2] or "", actionPara2 = action[3] or "", actionPara3 = action[4] or ""}
    end
  end
end
-- A dialogue has one of the moving pictures of content/bundles/ui/guide, and a voice.
local speaks, karts = "1", "2"
local function says(picture, voice) return {"ShowDialog", picture, "", "Play_Guide_" .. voice} end
local function asks(picture, voice) return {"ShowDialogClick", picture, "", "Play_Guide_" .. voice} end
local function pointsAt(path) return {"HighLight", "Guide", path} end

-- To the first race. Whoever loses it is led there again.
mission(1, {
  {"OnEnable", "TitleView", says(speaks, "Hello"), pointsAt "Buttons/Career"},
  {"OnEnable", "InstanceView.SelectPanel", says(speaks, "Show"), pointsAt "Road/Cells/Race1/Card"},
  {"InstanceFinish", "0", {"FinishState", "1"}},
})
-- To the garage, after it.
mission(101, {
  {"OnEnable", "TitleView", says(karts, "Ask"), pointsAt "Buttons/Garage"},
  {"OnEnable", "GarageView", asks(karts, "Show"), {"FinishState", "101"}},
})
Table "TutorialCfg" (rows)
