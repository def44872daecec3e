-- Karts to choose from, with what they can do.
local stats = {}
for i, entry in ipairs {{"Speed", "Stat_Speed", "red"}, {"Accel", "Stat_Accel", "orange"}, {"Drift", "Stat_Drift", "plum"}, {"Rough", "Stat_Rough", "leaf"}} do
  stats[i] = Object(entry[1]) {
    rect = {y = -150 - (i - 1) * 84, w = 460, h = 66, anchor = "top"},
    LocalLabel("Name", entry[2], {rect = {w = 200, high = true, anchor = "left"}, fontSize = 32, alignment = TextAlign.MiddleLeft}),
    Image "Back" {rect = {x = 0, w = 240, h = 26, anchor = "right"}, sprite = ui "pill", color = paint("ink", 0.16), raycastTarget = false,
      Image "Fill" {rect = {min = {0, 0}, max = {0.5, 1}}, sprite = ui "pill", color = paint(entry[3]), raycastTarget = false}},
  }
end
local pictures = {}
for i, name in ipairs(kartBodies) do pictures[name] = {size = {170, 110}, {photo = {OwnKart(name, i - 1)}, eye = {2.6, 1.7, 3.9}, to = {0, 0.66, 0.05}, view = 25}} end
for _, name in ipairs(kartDrivers) do pictures[name] = {size = {170, 110}, {photo = {DriverPart(name, "Driver")}, eye = {0.9, 0.9, 2.6}, to = {0, 0.5, 0}, view = 26}} end
eachSkin(kartBodies, function(_, skin, place, look)
  pictures[skin] = {size = {170, 110}, {photo = {Kart("Kart", {body = place - 1, driver = place - 1, wheels = (place - 1) % #kartWheels, look = look.name})}, eye = {2.6, 1.7, 3.9}, to = {0, 0.66, 0.05}, view = 25}}
end)
eachSkin(kartDrivers, function(_, skin, place)
  pictures[skin] = {size = {170, 110}, {photo = {DriverPart(kartDrivers[place], "Driver", skin)}, eye = {0.9, 0.9, 2.6}, to = {0, 0.5, 0}, view = 26}}
end)
for _, wheel in ipairs(kartWheels) do pictures[wheel.name] = {size = {170, 110}, {photo = {WheelPart(wheel, "Wheel")}, eye = {-1.9, 0.5, 1.1}, to = {0, 0, 0}, view = 24}} end
Sprites "karts" (pictures)

-- What is chosen from: one kind at a time.
local kinds = {rect = {x = 60, y = -172, w = 350, h = 84, anchor = "topleft"}, upright = {x = 50, y = 900, w = 400, h = 84, anchor = "bottomleft"}, HorizontalLayoutGroup {spacing = 10, alignment = TextAlign.MiddleCenter}}
for i, kind in ipairs {{"Driver", "headicon", "slate"}, {"Kart", "karticon", "slate"}, {"Wheel", "wheel"}, {"Paint", "palette", "slate"}} do
  kinds[i + 1] = Image(kind[1]) {
    rect = {w = 80, h = 84}, sprite = ui "flat", color = paint "mist", Button {pressedScale = 0.95},
    Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
    Icon("Icon", {w = 56, h = 56}, kind[2], kind[3]),
  }
end

Template "KartCell" {
  rect = {w = 330, h = 116}, Image {sprite = ui "flat", color = paint("white", 0.85)}, Button {pressedScale = 0.96}, LayoutElement {preferredHeight = 116, preferredWidth = 330},
  Image "Picture" {rect = {x = -4, w = 170, h = 110, anchor = "right"}, raycastTarget = false},
  Image "Chosen" {rect = {fill = true}, sprite = ui "frame", color = paint "orange", raycastTarget = false, active = false},
  Label("Name", "", {rect = {fill = true, inset = {30, 40, 16, 10}}, fontSize = 38, bold = true, alignment = TextAlign.MiddleLeft}),
  Label("Score", "", {rect = {fill = true, inset = {30, 12, 16, 70}}, fontSize = 26, color = paint "slate", alignment = TextAlign.MiddleLeft}),
}
Template "GarageView" {
  rect = {fill = true}, LocalizationRoot {},
  Object "Stage" {rect = {fill = true}, TouchArea {}},  -- a finger here turns what is on show
  ViewTitle "Menu_Garage",
  Object "Kinds" (kinds),
  Object "List" {
    rect = {x = 60, y = -276, w = 350, h = 744, anchor = "topleft"}, upright = {x = 50, y = 60, w = 400, h = 820, anchor = "bottomleft"},
    RectMask {}, TouchArea {}, ScrollRect {content = ref "List/Cells"},
    Object "Cells" {rect = {wide = true, anchor = "top", h = 100}, VerticalLayoutGroup {spacing = 16, controlWidth = true, expandWidth = true}, ContentSizeFitter {}},
  },
  Panel("Card", {x = -50, y = -30, w = 540, h = 540, anchor = "right"}, "paper", {
    Label("Name", "", {rect = {y = -26, w = 500, h = 70, anchor = "top"}, fontSize = 56, bold = true, color = paint "sea"}),
    Label("Score", "", {rect = {y = -92, w = 500, h = 46, anchor = "top"}, fontSize = 32, color = paint "slate"}),
    stats,
  }, {x = -50, y = 60, w = 540, h = 540, anchor = "bottomright"}),
  BackButton(),
}
