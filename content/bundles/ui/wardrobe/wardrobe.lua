-- All karts and drivers in frames of their own, and what they can wear.

local function choice(name, title, captions, y) return Choice(name, {y = y, w = 620, anchor = "top"}, title, captions) end
Template "WardrobeView" {
  rect = {fill = true}, LocalizationRoot {},
  ViewTitle "Menu_Wardrobe",
  Object "Frames" {
    rect = {x = 50, y = -170, w = 1150, h = 850, anchor = "topleft"}, upright = {y = -170, w = 1060, h = 1110, anchor = "top"},
    RectMask {}, TouchArea {}, ScrollRect {content = ref "Frames/Cells"},
    Object "Cells" {rect = {wide = true, anchor = "top", h = 100}, GridLayoutGroup {cellSize = {240, 240}, spacing = {16, 16}, padding = {top = 12}, alignment = TextAlign.UpperCenter}, ContentSizeFitter {}},
  },
  Panel("Worn", {x = -50, y = 0, w = 680, h = 560, anchor = "right"}, "paper", {
    choice("Hat", "Wear_Hat", {"None", "Hat_Cap", "Hat_Crown", "Hat_Phones"}, -30),
    choice("Aerial", "Wear_Aerial", {"None", "Wear_Star", "Wear_Duck"}, -200),
    choice("Flames", "Wear_Flames", {"Wear_Plain", "Wear_Candy"}, -370),
  }, {y = 60, w = 680, h = 560, anchor = "bottom"}),
  BackButton(),
}
Template "FrameCell" {
  rect = {w = 240, h = 240}, Image {sprite = ui "panel", color = color "#e6f1fb"}, Button {pressedScale = 0.96},
  RawImage "Film" {rect = {fill = true, inset = 14}, raycastTarget = false},
  Image "Chosen" {rect = {fill = true}, sprite = ui "frame", color = paint "orange", raycastTarget = false, active = false},
}

-- What is filmed: far below the scene, each exhibit with a camera of its own.
local function set(name, eye, to, view)
  local x, y, z = to[1] - eye[1], to[2] - eye[2], to[3] - eye[3]
  Template(name) {
    Camera "Camera" {pos = eye, rot = {-math.deg(math.atan2(y, math.sqrt(x * x + z * z))), math.deg(math.atan2(x, z)), 0}, fieldOfView = view, farPlane = 40, clear = ClearKind.Color, backgroundColor = color "#e6f1fb"},
    Object "Exihibit" {KartExhibit {}, AutoMoveAndRotate {rotateDegreesPerSecond = {value = {0, 36, 0}}}},
  }
end
set("KartSet", {2.4, 2, 4.4}, {0, 0.8, -0.1}, 36)
set("RoleSet", {0, 1.15, 4}, {0, 0.82, 0}, 27)
Template "Stage" {pos = {0, -3000, 0}, ModelExhibitGroup {RoleInstance = asset ":RoleSet", KartInstance = asset ":KartSet", GroupNode = ref "Sets", RenderTextureSize = 320}, Object "Sets" {}}
