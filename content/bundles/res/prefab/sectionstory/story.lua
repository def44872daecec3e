-- Drivers talk before a section, over the race. What they say is in content/scripts/logics/Story.lua.

-- One for each side. A touch anywhere closes it; the frame of the keys lies outside of the screen.
local function line(name, side)
  local flip, at, words = side == "left" and 1 or -1, name .. "/", side == "left" and {540, 40, 80, 84} or {80, 40, 540, 84}
  return Object(name) {
    rect = {fill = true}, active = false,
    StoryUIUnit {imgRole = ref(at .. "Who"), textRole = ref(at .. "Box/Name/Text"),
      textDialog = ref(at .. "Box/Words"), mixAnim = ref(name)},
    MixAnimation {AnimNodes = {
      {Type = MixAnimType.VectorScale, Node = ref(at .. "Who"), Time = 0.2, FromVector = {flip * 0.9, 0.9, 1}, ToVector = {flip, 1, 1}},
    }},
    Object "Touch" {rect = {fill = true, inset = -40}, TouchArea {}},
    Image "Who" {rect = {anchor = "bottom" .. side, pivot = "bottom", x = flip * 290, y = -120, w = 700, h = 747}, scale = {flip, 1, 1},
      raycastTarget = false},
    Object "Box" {
      rect = {wide = true, anchor = "bottom", h = 300},
      Label("Words", "", {LocalizationFormat {}, rect = {fill = true, inset = words}, fontSize = 52, bold = true, color = paint "white",
        alignment = TextAlign.MiddleLeft}),
      Object "More" {rect = {anchor = "bottomright", x = -words[3], y = 36, w = 44, h = 44}, rot = {0, 0, -90},
        Icon("Arrow", {fill = true}, "arrow", "sun")},
      Image "Name" {rect = {anchor = "top" .. side, x = flip * 540, y = 34, w = 260, h = 76}, sprite = ui "pill", color = paint "sun",
        raycastTarget = false, Label("Text", "", {LocalizationText {}, fontSize = 44, bold = true})},
    },
  }
end

Template "Story_Common" {
  rect = {fill = true}, Canvas {sortOrder = 20, leastWidth = 1440},
  StoryManager {waitTime = 0.4, entryState = ref "Lines", DialogRoot = ref "Lines/Dialogs", leftDialog = ref "Left",
    rightDialog = ref "Right"},
  Image "Ground" {rect = {wide = true, anchor = "bottom", h = 300}, color = paint("night", 0.78), raycastTarget = false},
  line("Left", "left"), line("Right", "right"),
  Object "Lines" {rect = {fill = true}, StoryState_UI {}, Object "Dialogs" {rect = {fill = true}}},
  Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}},
}

Template "SkipRoot" {
  rect = {fill = true}, Canvas {sortOrder = 21, leastWidth = 1440},
  Image "Skip" {rect = {anchor = "topright", x = -50, y = -50, w = 260, h = 96}, uprightScale = 1.35, active = false,
    sprite = ui "button", color = paint "slate", Button {pressedScale = 0.95, sound = "Play_ui_click"},
    LocalLabel("Text", "Hud_Skip", {fontSize = 40, bold = true, color = paint "white"})},
}
