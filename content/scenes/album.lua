-- Pages of the gallery with pictures to keep, a downloaded atlas, and panels that code drives.

local function path(page) return "Canvas/Pages/" .. page .. "/" end

-- ---- pictures ----

-- Beside the gallery's canvas: what lies here is seen by its own camera only, and that one by pictures only.
function PhotoWorld()
  return {
    Object "PhotoEye" {pos = {0, 500, 0}, Camera {enabled = false, orthographic = true, clear = ClearKind.Depth, cullingMask = 2 ^ 13}},
    Canvas "PhotoCanvas" {rect = true, layer = "ScreenShot", camera = ref "PhotoEye", fitsWhole = true,
      takesTouches = false, ScreenShotRoot {}},
  }
end
function PhotoPage()
  local here = path "Photo"
  return {
    PhotoShow {eye = ref "Eye", photo = ref(here .. "Card/Photo"), told = ref(here .. "Told")},
    Panel("Card", {x = -420, y = -40, w = 900, h = 520}, "white",
      {RawImage "Photo" {rect = {fill = true, inset = 24}, active = false, covers = true, raycastTarget = false}}),
    PushButton("Take", {x = -650, y = -380, w = 430, h = 110}, "Take a picture", on("Canvas/Pages/Photo", "PhotoShow.Take")),
    PushButton("Keep", {x = -190, y = -380, w = 430, h = 110}, "Into the album", on("Canvas/Pages/Photo", "PhotoShow.Keep"), "sea"),
    Label("Told", "", {rect = {x = -420, y = 270, w = 900, h = 70}, fontSize = 44, bold = true, color = paint "white", outlineWidth = 3,
      outlineColor = paint "ink"}),
  }
end

-- ---- an atlas ----

function AtlasPage()
  local here = path "Atlas"
  local shown = {rect = {fill = true}, active = false}
  for i = 1, 3 do
    shown[i] = Image("Bubble" .. i) {
      rect = {x = (i - 2) * 420, y = 40, w = 340, h = 300}, raycastTarget = false, AtlasPicture {id = "chatface/bubble"},
      Image "Face" {rect = {y = 18, w = 200, h = 200}, raycastTarget = false, ChatFace {face = i}},
    }
  end
  return {AtlasShow {atlas = "chatface", shown = ref(here .. "Shown")}, Object "Shown" (shown)}
end

-- ---- a panel ----

function PanelPage()
  return {PanelShow {}, PushButton("Open", {y = -360, w = 480, h = 120}, "Open a panel",
    on("Canvas/Pages/Panel", "PanelShow.Open"), "plum")}
end
