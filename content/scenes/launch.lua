-- From the first picture to the patch.
local function intro(name)
  return Object(name) {rect = {fill = true}, active = false, FilmSurface {raycastTarget = false},
    FilmPlayer {path = "video/intro.mp4"}, VideoUI {}}
end
local skip = Image "btnSkip" {
  rect = {x = -40, y = -40, w = 180, h = 110, anchor = "topright"}, active = false, sprite = ui "button", color = paint "slate",
  Button {pressedScale = 0.95},
  Icon("Icon1", {x = -22, w = 56, h = 56}, "arrow"), Icon("Icon2", {x = 22, w = 56, h = 56}, "arrow"),
}

Scene "launch" {
  Object "Launch" {
    CrashReporter {}, Launch {LoadingUI = ref "Launch/Canvas/LoadingUI"},
    Camera "Eye" {clear = ClearKind.Color, backgroundColor = paint "deep", cullingMask = 0},
    Canvas "Canvas" {
      rect = true, fitsWhole = true,
      Object "LoadingUI" {
        rect = {fill = true},
        Cover("loading", {Label("Text", "", {rect = {y = 130, w = 1000, h = 140, anchor = "bottom"}, fontSize = 40, bold = true,
          color = paint "white", outlineWidth = 4, outlineColor = paint "ink"})}),
        Image "CoverVideo" {
          rect = {fill = true}, active = false, color = paint "night", CoverVideo {},
          intro "Video", intro "VideoPad", Object "ClickPanel" {rect = {fill = true}, TouchArea {}, skip},
        },
        Cover("SplashScreen", {}, 0),
      },
    },
  },
}
