-- From the first picture to the patch.
local function cover(name) return RawImage(name) {rect = {fill = true}, texture = asset ":cover", raycastTarget = false} end

Scene "launch" {
  Object "Launch" {
    Launch {LoadingUI = ref "Launch/Canvas/LoadingUI"},
    Camera "Eye" {clear = ClearKind.Color, backgroundColor = paint "deep", cullingMask = 0},
    Canvas "Canvas" {
      rect = true,
      Object "LoadingUI" {
        rect = {fill = true},
        Object "loading" {
          rect = {fill = true}, cover "Back",
          Label("Text", "", {rect = {y = 90, w = 1200, h = 80, anchor = "bottom"}, fontSize = 40, color = paint "white", outlineWidth = 2, outlineColor = paint "ink"}),
        },
        Image "CoverVideo" {
          rect = {fill = true}, active = false, color = paint "night", CoverVideo {},
          Object "Video" {rect = {fill = true}, active = false, VideoUI {}}, Object "VideoPad" {rect = {fill = true}, active = false, VideoUI {}},
          Object "ClickPanel" {rect = {fill = true}, TouchArea {}, PushButton("btnSkip", {x = -40, y = -40, w = 220, h = 84, anchor = "topright"}, ">>", nil, "slate")},
        },
        Object "SplashScreen" {
          rect = {fill = true}, cover "Back",
          Object "Logo" {
            rect = {w = 1200, h = 520, y = 60}, Image {sprite = ui "wheel", color = paint("white", 0), preserveAspect = true, raycastTarget = false},
          },
          Text "Name" {rect = {y = -290, w = 1200, h = 160}, text = "RONDEL", fontSize = 150, bold = true, color = paint "white", outlineWidth = 6, outlineColor = paint "ink"},
        },
      },
    },
  },
}
