-- Which course, what kind of race, how long and against whom.
local function choice(name, title, captions, y)
  local chips = {rect = {y = -56, w = 660, h = 88, anchor = "top"}, HorizontalLayoutGroup {spacing = 15, alignment = TextAlign.MiddleCenter}}
  for i, caption in ipairs(captions) do
    local label = {fontSize = 34, bold = true, wrap = false}
    chips[i + 1] = Image(tostring(i)) {
      rect = {w = 210, h = 88}, sprite = ui "flat", color = paint "mist", Button {pressedScale = 0.96},
      Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
      caption:find "^%d" and Label("Text", caption, label) or LocalLabel("Text", caption, label),
    }
  end
  return Object(name) {
    rect = {y = y, w = 660, h = 150, anchor = "top"},
    LocalLabel("Title", title, {rect = {w = 660, h = 52, anchor = "top"}, fontSize = 36, color = paint "slate"}), Object "Chips" (chips),
  }
end

Template "RaceView" {
  rect = {fill = true}, LocalizationRoot {},
  LocalLabel("Title", "Menu_Play", {rect = {x = 180, y = -42, w = 700, h = 92, anchor = "topleft"}, fontSize = 72, bold = true, color = paint "white", outlineWidth = 4, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
  Object "Courses" {
    rect = {x = 60, y = -190, w = 1040, h = 690, anchor = "topleft"}, upright = {y = -170, w = 1040, h = 690, anchor = "top"},
    GridLayoutGroup {cellSize = {500, 690}, spacing = {40, 40}, alignment = TextAlign.UpperCenter},
  },
  Panel("Plan", {x = -60, y = -190, w = 720, h = 690, anchor = "topright"}, "paper", {
    choice("Kind", "Race_Kind", {"Race_Items", "Race_Speed", "Race_Trial"}, -24),
    choice("Laps", "Race_Laps", {"1", "3", "5"}, -184),
    choice("Rivals", "Race_Rivals", {"Race_Weak", "Race_Middle", "Race_Strong"}, -344),
    MenuButton("Start", {y = 34, w = 560, h = 124, anchor = "bottom"}, "Race_Start", "leaf", "flagicon"),
  }, {y = -900, w = 720, h = 690, anchor = "top"}),
  MenuButton("Replay", {x = 60, y = 50, w = 560, h = 104, anchor = "bottomleft"}, "Race_Replay", "slate", "again"),
  BackButton(),
}
