-- The film of a driving test: words about it and the film itself, and the button of the HUD that opens it again.
local path = "HUD/examVideoPanelCtrl"
local function panel(operation) return on(path, "ExamVideoPanelCtrl." .. operation) end
local close = on("HUD", "UIManager.CloseExamVideoPanel")
local white = palette.white
Sprites "exam" {
  film = {size = {124, 124}, {circle = {62, 57, 53}, fill = palette.ink, alpha = 0.4, soft = 9},
    {circle = {62, 62, 53}, fill = "#cfd8e8", to = white}, {circle = {62, 62, 45}, fill = "#1d7fd0", to = "#5cc6ff"},
    {box = {34, 42, 56, 40, 6}, fill = white}, {poly = {54, 50, 54, 74, 74, 62}, round = 2, fill = "#1d7fd0"}},
  filmplay = {size = {150, 150}, {circle = {75, 75, 70}, fill = palette.ink, alpha = 0.62},
    {poly = {58, 44, 58, 106, 108, 75}, round = 6, fill = white}},
  filmpause = {size = {64, 64}, {box = {13, 12, 14, 40, 5}, fill = white}, {box = {37, 12, 14, 40, 5}, fill = white}},
}

function ExamFilmButton(rect)
  return Image "examVideoBtnObj" {rect = rect, active = false, sprite = asset ":film",
    Button {pressedScale = 1.08, sound = "Play_ui_click", onClick = on("HUD", "UIManager.OpenExamVideoPanel")}}
end

-- A button of a race's cards, with the text `id`.
function CardButton(name, rect, id, tint, call)
  return PushButton(name, rect, "", call, tint, {id = id, fontSize = 44, sound = "Play_ui_click"})
end
local function button(name, x, id, tint, call)
  return CardButton(name, {x = x, y = 40, w = 400, h = 116, anchor = "bottom"}, id, tint, call)
end
local function small(name, x, icon, call)
  return Image(name) {rect = {anchor = "bottomleft", x = x, y = 44, w = 96, h = 96}, sprite = ui "button", color = paint "sea",
    Button {pressedScale = 0.95, sound = "Play_ui_click", onClick = call},
    Image "Icon" {rect = {w = 50, h = 50}, sprite = icon, raycastTarget = false}}
end
function ExamFilm()
  local film = path .. "/Film/"
  return Image "examVideoPanelCtrl" {
    rect = {fill = true}, active = false, color = paint("night", 0.6),
    ExamVideoPanelCtrl {rootIntro = ref(path .. "/Intro"), textIntro = ref(path .. "/Intro/Words"), rootVideo = ref(path .. "/Film"),
      video = ref(film .. "Screen"), objBigPlay = ref(film .. "BigPlay"),
      objPlayBtn = ref(film .. "Play"), objPauseBtn = ref(film .. "Pause"), txtTimer = ref(film .. "Time"),
      progressSlider = ref(film .. "Seek")},
    Panel("Intro", {w = 980, h = 470}, "paper", {UprightPlace {uprightScale = 1.35},
      LocalLabel("Title", "Exam_Film",
        {rect = {anchor = "top", y = -36, w = 900, h = 80}, fontSize = 58, bold = true, color = paint "sea"}),
      Label("Words", "", {rect = {y = 24, w = 860, h = 150}, fontSize = 42}),
      button("Watch", -215, "Exam_Watch", "orange", panel "OnContinueClick"), button("Start", 215, "Race_Start", "leaf", close),
    }),
    Panel("Film", {w = 1280, h = 900}, "paper", {
      -- The first one: there the keys begin.
      CardButton("Close", {anchor = "bottomright", x = -40, y = 40, w = 300, h = 104}, "Hud_Resume", "orange", close),
      Object "Screen" {rect = {anchor = "top", y = -40, w = 1200, h = 675}, FilmSurface {raycastTarget = false},
        FilmPlayer {startAutomatically = true}, VideoUI {ShowWhenReady = true}},
      Image "BigPlay" {rect = {y = 73, w = 150, h = 150}, sprite = asset ":filmplay",
        Button {pressedScale = 0.95, sound = "Play_ui_click", onClick = panel "DoPlay"}},
      small("Play", 40, ui "arrow", panel "DoPlay"), small("Pause", 40, asset ":filmpause", panel "DoPause"),
      small("Again", 150, ui "again", panel "DoRestart"),
      SlideBar(film .. "Seek", {anchor = "bottomleft", x = 270, y = 60, w = 430, h = 64},
        {tint = "sky", value = 0, changed = panel "DoMoveSlider"}),
      Label("Time", "", {rect = {anchor = "bottomleft", x = 715, y = 60, w = 210, h = 64}, fontSize = 34, bold = true, wrap = false}),
    }),
    Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}},
  }
end
