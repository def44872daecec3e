-- Pages of the gallery with what makes menus lively: a light on a button, pages that snap, cards, long lists, movements.

local function path(page) return "Canvas/Pages/" .. page .. "/" end

-- ---- a light on one button after the other ----

function GuidePage()
  local here, buttons, stops = path "Guide", {}, {}
  for i, way in ipairs {{"Garage", "mint"}, {"Courses", "sky"}, {"Friends", "plum"}} do
    buttons[i] = PushButton(way[1], {x = (i - 2) * 460, y = (i - 2) * 120, w = 400, h = 130}, way[1], on(here .. "Last", "Text.SetText", way[1]), way[2])
    stops[i] = ref(here .. way[1])
  end
  return {
    buttons,
    Label("Last", "", {rect = {y = -300, w = 600, h = 80}, fontSize = 60, bold = true, color = paint "white", outlineWidth = 3, outlineColor = paint "ink"}),
    PushButton("Begin", {y = 300, w = 420, h = 110}, "Show me around", on(here .. "Dark/Catcher", "GuideTour.Next")),
    RawImage "Dark" {
      rect = {fill = true}, active = false, HollowMaskHelper {},
      Object "Catcher" {rect = {w = 10, h = 10}, TouchArea {}, GuideTour {mask = ref(here .. "Dark"), stops = stops}},
      Label("Hint", "Press here", {rect = {y = -400, w = 800, h = 80}, fontSize = 54, bold = true, color = paint "sun"}),
    },
  }
end
