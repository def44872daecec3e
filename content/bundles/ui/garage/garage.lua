-- Karts to choose from, with what they can do.
local stats = {}
for i, entry in ipairs {{"Speed", "Stat_Speed", "red"}, {"Accel", "Stat_Accel", "orange"}, {"Drift", "Stat_Drift", "plum"},
    {"Rough", "Stat_Rough", "leaf"}} do
  stats[i] = Object(entry[1]) {
    rect = {y = -204 - (i - 1) * 80, w = 460, h = 66, anchor = "top"},
    LocalLabel("Name", entry[2], {rect = {w = 200, high = true, anchor = "left"}, fontSize = 32, alignment = TextAlign.MiddleLeft}),
    Image "Back" {rect = {x = 0, w = 240, h = 26, anchor = "right"}, sprite = ui "pill", color = paint("ink", 0.16), raycastTarget = false,
      Image "Fill" {rect = {min = {0, 0}, max = {0.5, 1}}, sprite = ui "pill", color = paint(entry[3]), raycastTarget = false}},
  }
end
local pictures = {}
for i, name in ipairs(kartBodies) do
  pictures[name] = {size = {170, 110}, {photo = {OwnKart(name, i - 1)}, eye = {2.6, 1.7, 3.9}, to = {0, 0.74, 0.05}, view = 27}}
end
local function driver(name, skin)
  return {size = {170, 110}, {photo = {DriverPart(name, "Driver", skin)}, eye = {0.9, 0.9, 2.6}, to = {0, 0.6, 0}, view = 28}}
end
for _, name in ipairs(kartDrivers) do pictures[name] = driver(name) end
eachSkin(kartBodies, function(_, skin, place, look)
  pictures[skin] = {size = {170, 110},
    {photo = {Kart("Kart", {body = place - 1, driver = place - 1, wheels = (place - 1) % #kartWheels, look = look.name})},
      eye = {2.6, 1.7, 3.9}, to = {0, 0.74, 0.05}, view = 27}}
end)
eachSkin(kartDrivers, function(_, skin, place) pictures[skin] = driver(kartDrivers[place], skin) end)
for _, wheel in ipairs(kartWheels) do
  pictures[wheel.name] = {size = {170, 110}, {photo = {WheelPart(wheel, "Wheel")}, eye = {-1.9, 0.5, 1.1}, to = {0, 0, 0}, view = 24}}
end
-- What is thrown and left behind.
local prints, hearts = {size = {170, 110}}, {size = {170, 110}}
for i = 0, 3 do
  for _, y in ipairs {22, 64} do
    prints[#prints + 1] = {box = {14 + i * 37, y, 30, 24, 4}, fill = palette.slate}
    local x = 24 + i * 37
    for _, shape in ipairs {{circle = {x - 6, y + 16, 7}}, {circle = {x + 6, y + 16, 7}},
        {poly = {x - 12, y + 12, x + 12, y + 12, x, y - 2}}} do
      shape.fill = palette.pink
      hearts[#hearts + 1] = shape
    end
  end
end
pictures.tread_0, pictures.tread_1 = prints, hearts
local function blot(tint, second)
  return {size = {170, 110}, {circle = {78, 56, 30}, fill = tint}, {circle = {52, 70, 14}, fill = tint},
    {circle = {104, 74, 15}, fill = tint}, {circle = {56, 36, 15}, fill = tint}, {circle = {100, 36, 13}, fill = second},
    {circle = {130, 58, 10}, fill = second},
    {circle = {34, 50, 6}, fill = second}, {circle = {70, 66, 7}, fill = "#ffffff", alpha = 0.8}}
end
pictures.splash_0, pictures.splash_1 = blot(palette.mint, palette.mint), blot(palette.orange, palette.plum)
-- What the wardrobe sells. The star is drawn below.
local function photo(part, at, far, aside)
  local high, view, side = unpack(at)
  return {size = {96, 96}, {photo = {part}, eye = {aside, high + far * 0.235, side and -far or far}, to = {0, high, 0}, view = view}}
end
for i, hat in ipairs(kartHats) do pictures["hat_" .. i] = photo(HatPart(hat), hat.photo, 1.7, 0.7) end
for _, aerial in ipairs(kartAerials) do
  local name = aerial.name:lower()
  if aerial.photo then pictures[name] = photo(AerialPart("aerial_" .. name), aerial.photo, 0.9, 0.5) end
end
-- Flames, and what flies among them.
local function glints(tint)
  return {{star = {22, 84, 17, 6, 4}, fill = tint}, {star = {24, 26, 20, 7, 4}, fill = tint}, {star = {66, 14, 14, 5, 4}, fill = tint}}
end
local function rings(tint)
  return {{ring = {22, 84, 13, 5}, fill = tint}, {ring = {26, 28, 16, 5}, fill = tint}, {ring = {70, 14, 10, 5}, fill = tint}}
end
for i, it in ipairs {{"#46b6f2", "#c8f4ff"}, {palette.mint, "#e0fff2"}, {"#b59cf0", "#ffffff", rings "#8f7be0"},
    {"#8ec4f7", "#ffffff", glints "#5fa8ee"}, {"#f0428a", "#ffe27a", glints "#ff9a2e"}} do
  pictures["flames_" .. i - 1] = {size = {170, 110},
    {poly = {12, 62, 62, 66, 40, 84, 104, 86, 146, 74, 152, 55, 146, 36, 104, 24, 52, 30, 66, 44, 26, 44}, round = 5, fill = it[1]},
    {poly = {62, 56, 108, 72, 138, 66, 143, 55, 138, 44, 108, 38, 84, 46}, round = 5, fill = it[2]}, unpack(it[3] or {})}
end
pictures.none = {size = {96, 96}, {ring = {48, 48, 28, 8}, fill = palette.slate}, {line = {29, 67, 67, 29, 8}, fill = palette.slate}}
pictures.coin = {size = {96, 96}, {circle = {48, 48, 42}, fill = "#e08a00", to = palette.sun},
  {circle = {48, 50, 35}, fill = palette.sun, to = "#fff0a8"}, {star = {48, 49, 22, 10, 5}, fill = "#ef9d12"}}
pictures.star = {size = {96, 96}, {star = {48, 46, 42, 20, 5}, round = 4, fill = "#ff9a1f", to = "#ffe066", stroke = 3, ink = "#9a5200"}}
pictures.engine = {size = {96, 96}, {line = {48, 8, 48, 88, 18}, fill = palette.slate}, {line = {8, 48, 88, 48, 18}, fill = palette.slate},
  {line = {20, 20, 76, 76, 18}, fill = palette.slate},
  {line = {20, 76, 76, 20, 18}, fill = palette.slate}, {circle = {48, 48, 30}, fill = palette.slate},
  {circle = {48, 48, 13}, fill = palette.sun}}
pictures.tank = {size = {96, 96}, {box = {36, 72, 24, 16, 4}, fill = palette.slate},
  {box = {22, 6, 52, 70, 16}, fill = "#1d7fd0", to = "#7fd4ff"}, {box = {22, 30, 52, 14, 0}, fill = "#ffffff"}}
Sprites "karts" (pictures)

-- What is chosen from: one kind at a time.
local kinds = {rect = {x = 60, y = -172, w = 440, h = 84, anchor = "topleft"},
  upright = {x = 50, y = 900, w = 440, h = 84, anchor = "bottomleft"},
  HorizontalLayoutGroup {spacing = 10, alignment = TextAlign.MiddleCenter}}
for i, kind in ipairs {{"Driver", "headicon", "slate"}, {"Kart", "karticon", "slate"}, {"Wheel", "wheel"},
    {"Paint", "palette", "slate"}, {"Extras", "star"}} do
  kinds[i + 1] = Image(kind[1]) {
    rect = {w = 80, h = 84}, sprite = ui "flat", color = paint "mist", Button {pressedScale = 0.95},
    Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
    Icon("Icon", {w = 56, h = 56}, kind[2], kind[3]),
  }
end

Template "KartCell" {
  rect = {w = 440, h = 116}, Image {sprite = ui "flat", color = paint("white", 0.9)}, Button {pressedScale = 0.96},
  LayoutElement {preferredHeight = 116, preferredWidth = 440},
  Image "Picture" {rect = {x = -4, w = 170, h = 110, anchor = "right"}, waitsForSprite = true, raycastTarget = false},
  Image "Chosen" {rect = {fill = true}, sprite = ui "frame", color = paint "orange", raycastTarget = false, active = false},
  Label("Name", "", {rect = {fill = true, inset = {28, 46, 176, 8}}, fontSize = 38, bold = true, alignment = TextAlign.MiddleLeft}),
  Label("Line", "", {rect = {fill = true, inset = {28, 10, 176, 66}}, fontSize = 28, color = paint "slate", wrap = false,
    alignment = TextAlign.MiddleLeft}),
}
Template "GarageView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  Object "Stage" {rect = {fill = true}, TouchArea {}},  -- a finger here turns what is on show
  ViewTitle "Menu_Garage",
  Object "Kinds" (kinds),
  Object "List" {
    rect = {min = {0, 0}, max = {0, 1}, inset = {60, 0, -500, 276}}, upright = {x = 50, w = 440, h = 880, anchor = "bottomleft"},
    RectMask {}, TouchArea {}, ScrollRect {content = ref "List/Cells"},
    Object "Cells" {rect = {wide = true, anchor = "top", h = 100},
      VerticalLayoutGroup {spacing = 16, padding = {bottom = 60}, controlWidth = true, expandWidth = true}, ContentSizeFitter {}},
  },
  Panel("Card", {x = -50, y = -30, w = 540, h = 560, anchor = "right"}, "paper", {
    Label("Name", "", {rect = {y = -26, w = 500, h = 70, anchor = "top"}, fontSize = 56, bold = true, color = paint "sea"}),
    Label("Line", "", {rect = {y = -98, w = 500, h = 90, anchor = "top"}, fontSize = 32, color = paint "slate"}),
    stats,
  }, {x = -40, y = 60, w = 540, h = 560, anchor = "bottomright"}),
  SideWay("Wardrobe", "Menu_Wardrobe", 34, "palette", "sea"),
  BackButton(),
}
