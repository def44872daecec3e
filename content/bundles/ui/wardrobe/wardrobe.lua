-- All karts and drivers in frames of their own, and what they can wear.

-- Things of one kind in rows of five, as pictures of the garage, below those of the kinds before. Beside the title stands the name
-- of the one that is worn, and on those that are not his yet their price. Six rows fit on a wide screen.
local worn, high = {}, 16
for _, kind in ipairs {{"Hat", "none", kartHats}, {"Aerial", "none", kartAerials}, {"Flames", "flames_0", kartFlames}} do
  local name, first, list = unpack(kind)
  local chips = {rect = {y = -50, w = 520, h = math.ceil((#list + 1) / 5) * 116 - 10, anchor = "top"},
    GridLayoutGroup {cellSize = {96, 106}, spacing = {10, 10}, columns = 5}}
  for i = 0, #list do
    local picture = i == 0 and first or name == "Aerial" and list[i].name:lower() or name:lower() .. "_" .. i
    chips[i + 2] = Image(tostring(i + 1)) {
      rect = {w = 96, h = 106}, sprite = ui "flat", color = paint "mist", Button {pressedScale = 0.96},
      Image "Own" {rect = {fill = true}, sprite = ui "flat", color = paint "white", raycastTarget = false, active = false},
      Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
      Image "Picture" {rect = {w = 82, h = 76}, sprite = asset("ui/garage:" .. picture), preserveAspect = true, raycastTarget = false},
      CoinCount({anchor = "bottom", y = 1, w = 84, h = 30}, "ink"),
    }
  end
  local line = {rect = {w = 510, h = 46, anchor = "top"}, fontSize = 34}
  worn[#worn + 1] = Object(name) {rect = {y = -high, w = 520, h = chips.rect.h + 50, anchor = "top"},
    LocalLabel("Title", "Wear_" .. name, with(line, {color = paint "slate", alignment = TextAlign.MiddleLeft})),
    Label("Name", "", with(line, {color = paint "sea", bold = true, alignment = TextAlign.MiddleRight})), Object "Chips" (chips)}
  high = high + chips.rect.h + 66
end
Template "WardrobeView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  ViewTitle "Menu_Wardrobe",
  Purse({anchor = "topright", x = -50, y = -58, w = 180, h = 56}),
  -- Each kart beside the driver whose it is.
  Object "Frames" {
    rect = {min = {0, 0}, max = {0, 1}, inset = {50, 0, -516, 160}}, upright = {x = 24, w = 456, h = 930, anchor = "bottomleft"},
    RectMask {}, TouchArea {}, ScrollRect {content = ref "Frames/Cells"},
    Object "Cells" {rect = {wide = true, anchor = "top", h = 100}, GridLayoutGroup {cellSize = {220, 204}, spacing = {14, 14}, columns = 2,
      padding = {top = 8, bottom = 50}, alignment = TextAlign.UpperCenter}, ContentSizeFitter {}},
  },
  Panel("Worn", {x = -50, y = -167, w = 560, h = high, anchor = "topright"}, "paper", worn,
    {x = -24, y = 50, w = 560, h = high, anchor = "bottomright"}),
  BackButton(),
}
-- Flames that turn towards the eye fade before the film ends.
Sprites "wardrobe" {haze = {size = {184, 184}, {box = {-2, -2, 188, 188, 0}, fill = "#ffffff"},
  {box = {9, 9, 166, 166, 24}, cut = true, soft = 14}}}
Template "FrameCell" {
  rect = {w = 220, h = 204}, Image {sprite = ui "panel", color = color "#e6f1fb"}, Button {pressedScale = 0.96},
  RawImage "Film" {rect = {w = 184, h = 184}, active = false, raycastTarget = false,
    Image "Haze" {rect = {fill = true}, sprite = asset "ui/wardrobe:haze", color = color "#e6f1fb", raycastTarget = false}},
  Image "Chosen" {rect = {fill = true}, sprite = ui "frame", color = paint "orange", raycastTarget = false, active = false},
}

-- What is filmed: far below the scene, each exhibit with a camera of its own.
local function set(name, eye, to, view)
  local x, y, z = to[1] - eye[1], to[2] - eye[2], to[3] - eye[3]
  Template(name) {
    Camera "Camera" {pos = eye, rot = {-math.deg(math.atan2(y, math.sqrt(x * x + z * z))), math.deg(math.atan2(x, z)), 0},
      fieldOfView = view, farPlane = 40, clear = ClearKind.Color, backgroundColor = color "#e6f1fb"},
    Object "Exihibit" {KartExhibit {}, AutoMoveAndRotate {rotateDegreesPerSecond = {value = {0, 36, 0}}}},
  }
end
set("KartSet", {2.4, 2.1, 4.4}, {0, 0.88, 0}, 36.5)
set("RoleSet", {0, 1.3, 4.2}, {0, 0.95, 0}, 29)
Template "Stage" {pos = {0, -3000, 0}, ModelExhibitGroup {RoleInstance = asset ":RoleSet", KartInstance = asset ":KartSet",
  GroupNode = ref "Sets", RenderTextureSize = 320}, Object "Sets" {}}
