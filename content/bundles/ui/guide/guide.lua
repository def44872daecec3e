-- Mika, who leads through the menus: her words, and a light on what they speak of. Nothing of it takes a touch but the button
-- of words that wait for one.

local function medal(back, thing, eye, to)
  return {size = {210, 210}, {circle = {105, 105, 104}, fill = "#ffffff"}, {circle = {105, 105, 95}, fill = back},
    {photo = {thing}, eye = eye, to = to, view = 25}}
end
local pictures, clips = {}, {{}, {}}
local function add(clip, name, picture)
  pictures[name] = picture
  table.insert(clips[clip], asset(":" .. name))
end
-- She tilts her head as she speaks; karts to choose from.
for i, tilt in ipairs {0, 7, 2, -6} do
  add(1, "mika" .. i, medal(palette.sky, Object "Tilt" {rot = {tilt / 2, tilt, tilt}, HeadPart "mika"}, {0.5, 0.25, 2.4}, {0, 0.045, 0}))
end
for i, name in ipairs(kartBodies) do add(2, name, medal(palette.mint, OwnKart(name, i - 1), {3.5, 2.4, 5.3}, {0, 0.6, 0})) end
Sprites "guide" (pictures)

-- `button` stands below the words.
local function card(name, rect, upright, button)
  return Object(name) {
    rect = rect, upright = upright,
    Image "Back" {rect = {fill = true, inset = {60, 0, 0, 0}}, sprite = ui "panel", color = paint "paper", raycastTarget = false},
    Image "Moving" {rect = {anchor = "left", w = 210, h = 210}, raycastTarget = false,
      TutorialGifPlayer {playSpeed = 0.24, Clips_1 = clips[1], Clips_2 = clips[2]}},
    Label("Text", "", {rect = {fill = true, inset = {240, button and 112 or 24, 44, button and 18 or 24}}, fontSize = 42, bold = true,
      alignment = TextAlign.MiddleLeft}), button,
  }
end
Template "GuideView" {
  rect = {fill = true}, LocalizationRoot {},
  RawImage "Dark" {rect = {fill = true}, raycastTarget = false, color = paint("ink", 0), HollowMaskHelper {},
    Object "Light" {rect = {w = 10, h = 10}, active = false,
      Image "Ring" {rect = {fill = true, inset = -14}, sprite = ui "focus", color = paint "sun", raycastTarget = false}}},
  card("Says", {anchor = "bottomright", x = -60, y = 70, w = 900, h = 240}, {anchor = "bottom", y = 980, w = 980, h = 190}),
  card("Waits", {anchor = "topright", x = -60, y = -12, w = 960, h = 240}, {anchor = "top", y = -190, w = 980, h = 240},
    MenuButton("Ok", {anchor = "bottomright", x = -26, y = 20, w = 230, h = 92}, "Btn_OK", "orange")),
}
