-- All karts and drivers in frames of their own, and what they can wear.

-- What is not his yet has a price.
local function price() return CoinCount({anchor = "bottom", y = 2, w = 84, h = 30}, "ink") end
local function choice(name, title, captions, y) return Choice(name, {y = y, w = 500, anchor = "top"}, title, captions, price) end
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
  Panel("Worn", {x = -50, y = -30, w = 560, h = 560, anchor = "right"}, "paper", {
    choice("Hat", "Wear_Hat", {"None", "Hat_Cap", "Hat_Crown", "Hat_Phones"}, -30),
    choice("Aerial", "Wear_Aerial", {"None", "Wear_Star", "Wear_Duck"}, -200),
    choice("Flames", "Wear_Flames", {"Wear_Plain", "Wear_Candy"}, -370),
  }, {x = -24, y = 50, w = 560, h = 560, anchor = "bottomright"}),
  BackButton(),
}
Template "FrameCell" {
  rect = {w = 220, h = 204}, Image {sprite = ui "panel", color = color "#e6f1fb"}, Button {pressedScale = 0.96},
  RawImage "Film" {rect = {w = 184, h = 184}, active = false, raycastTarget = false},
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
set("KartSet", {2.4, 2, 4.4}, {0, 0.7, 0}, 32)
set("RoleSet", {0, 1.15, 4}, {0, 0.8, 0}, 25)
Template "Stage" {pos = {0, -3000, 0}, ModelExhibitGroup {RoleInstance = asset ":RoleSet", KartInstance = asset ":KartSet",
  GroupNode = ref "Sets", RenderTextureSize = 320}, Object "Sets" {}}
