-- A bench for whoever wants to look inside: the developers' console, the frame rate, and a stage for what is loaded.
Model "bench" {{lathe = {4.6, -0.3, 4.4, 0, 0, 0}, steps = 40, color = "#55627e"},
  {plane = {60, 60}, at = {0, -0.3, 0}, color = "#2c3550", dark = "#2c3550"}}
Scene "workshop" {
  SceneLight "Light" {rot = {48, -36, 0}, skyTop = paint "night", skyHorizon = paint "deep", fogColor = paint "deep",
    fogStart = 12, fogEnd = 60},
  Camera "Eye" {pos = {-1.6, 3.2, -8}, rot = {16, 0, 0}, tag = "MainCamera", fieldOfView = 42},
  MeshRenderer "Bench" {mesh = asset ":bench", sharedMaterials = {asset ":ground"}},
  Object "Stage" {},
  Canvas "Canvas" {
    rect = true, fitsWhole = true,
    Label("Rate", "0 FPS", {rect = {x = -40, y = -30, w = 700, h = 50, anchor = "topright"}, alignment = TextAlign.UpperRight,
      color = paint "white", fontSize = 30, outlineWidth = 2}),
    Label("Answer", "", {rect = {x = -40, y = -90, w = 760, h = 600, anchor = "topright"}, alignment = TextAlign.UpperRight,
      color = paint "sun", fontSize = 28, outlineWidth = 2}),
    Object "Shown" {rect = {fill = true}},
    Object "Picture" {rect = {x = 200, y = 60, w = 300, h = 300}},
    PushButton("Console", {x = -40, y = 40, w = 300, h = 90, anchor = "bottomright"}, "Console", on("Host", "Workshop.ShowConsole"), "sea"),
  },
  Object "Rates" {ShowFPS {fpsText = ref "Canvas/Rate"}, ShowFps {}},
  Object "Console" {active = false, GMHelper {}},
  Workshop "Host" {console = ref "Console", answer = ref "Canvas/Answer"},
}
