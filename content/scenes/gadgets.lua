-- Pages of the gallery with what makes menus lively: a light on a button, pages that snap, cards, long lists, movements, films.

local function path(page) return "Canvas/Pages/" .. page .. "/" end

-- ---- a light on one button after the other ----

function GuidePage()
  local here, buttons, stops = path "Guide", {}, {}
  for i, way in ipairs {{"Garage", "mint"}, {"Courses", "sky"}, {"Friends", "plum"}} do
    buttons[i] = PushButton(way[1], {x = (i - 2) * 460, y = (i - 2) * 120, w = 400, h = 130}, way[1],
      on(here .. "Last", "Text.SetText", way[1]), way[2])
    stops[i] = ref(here .. way[1])
  end
  return {
    buttons,
    Label("Last", "", {rect = {y = -300, w = 600, h = 80}, fontSize = 60, bold = true, color = paint "white", outlineWidth = 3,
      outlineColor = paint "ink"}),
    PushButton("Begin", {y = 300, w = 420, h = 110}, "Show me around", on(here .. "Dark/Catcher", "GuideTour.Next")),
    RawImage "Dark" {
      rect = {fill = true}, active = false, HollowMaskHelper {},
      Object "Catcher" {rect = {w = 10, h = 10}, TouchArea {}, GuideTour {mask = ref(here .. "Dark"), stops = stops}},
      Label("Hint", "Press here", {rect = {y = -400, w = 800, h = 80}, fontSize = 54, bold = true, color = paint "sun"}),
    },
  }
end

-- ---- pages with dots, and two fingers ----

function SnapPage()
  local here = path "Pages"
  local row = {rect = {anchor = "left", pivot = "left", w = 100, high = true},
    HorizontalLayoutGroup {controlWidth = true, controlHeight = true}, ContentSizeFitter {fitWidth = true, fitHeight = false}}
  for i, tint in ipairs {"sky", "mint", "sun", "orange", "pink"} do
    row[i + 2] = Image("Page" .. i) {rect = {w = 10, h = 10}, color = paint(tint),
      Label("Number", tostring(i), {fontSize = 220, bold = true, color = paint "white"})}
  end
  return {
    Object "View" {
      rect = {x = -400, y = 0, w = 840, h = 560}, RectMask {}, ScrollPage {Width = 840, Height = 560},
      ScrollRect {content = ref(here .. "View/Row"), horizontal = true, vertical = false}, Object "Row" (row),
    },
    Object "Dots" {
      rect = {x = -400, y = -340, w = 500, h = 50}, ToggleGroup {},
      HorizontalLayoutGroup {spacing = 18, alignment = TextAlign.MiddleCenter},
      ScrollPagePoint {scrollPage = ref(here .. "View"), toggleGroup = ref(here .. "Dots"), togglePrefab = ref(here .. "Dots/Dot")},
      Image "Dot" {rect = {w = 36, h = 36}, sprite = ui "dot", color = paint("ink", 0.4), raycastTarget = false,
        Toggle {graphic = ref(here .. "Dots/Dot/On"), group = ref(here .. "Dots")},
        Image "On" {rect = {fill = true, inset = 4}, sprite = ui "dot", raycastTarget = false}},
    },
    Image "Pinch" {
      rect = {x = 100, y = -280, w = 760, h = 560, pivot = "bottomleft"}, sprite = ui "panel", color = paint "paper",
      MulitTouchScale {}, PinchShow {shown = ref(here .. "Pinch/Star")}, Icon("Star", {w = 200, h = 200}, "star"),
    },
    Label("Hint", "Two fingers pull the star",
      {rect = {x = 480, y = -340, w = 700, h = 60}, color = paint "white", outlineWidth = 2, outlineColor = paint "ink"}),
  }
end

-- ---- cards ----

Template "Prefab/GachaItem" {
  rect = {w = 360, h = 500}, Image {sprite = ui "panel"},
  Icon("Coin", {y = 40, w = 220, h = 220}, "coin"), Icon("Star", {y = -150, w = 90, h = 90}, "star"),
}
function CardsPage()
  local here = path "Cards"
  return {
    Object "View" {
      rect = {fill = true, inset = {60, 100, 60, 180}, pivot = {0, 0.5}}, RectMask {},
      Component "CScaleScrollView" {ScrollViewContent = ref(here .. "View/Row"), ScrollRectObj = ref(here .. "View"),
        layoutGroup = ref(here .. "View/Row"), totalCount = 12, darkColor = 0.92},
      ScrollRect {content = ref(here .. "View/Row"), horizontal = true, vertical = false}, CardShow {cards = ref(here .. "View")},
      Object "Row" {
        rect = {anchor = "left", pivot = "left", w = 100, h = 800}, ContentSizeFitter {fitWidth = true, fitHeight = false},
        GridLayoutGroup {cellSize = {360, 500}, spacing = {-120, 0}, columns = 12, padding = {left = 60, right = 1400, top = 0, bottom = 0},
          alignment = TextAlign.MiddleLeft}},
    },
  }
end

-- ---- a list of thousands ----

function GridPage()
  local here = path "Grid"
  return {
    Image "Row" {
      rect = {w = 900, h = 84}, active = false, sprite = ui "flat", color = paint "white", LayoutElement {preferredHeight = 84},
      Toggle {graphic = ref(here .. "Row/On"), group = ref(here .. "Card/View/Rows")},
      Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false},
      Label("Text", "", {rect = {fill = true, inset = {30, 0, 30, 0}}, alignment = TextAlign.MiddleLeft}),
    },
    Panel("Card", {x = -300, y = -40, w = 980, h = 780}, "cream", {
      Object "View" {
        rect = {w = 900, h = 700}, RectMask {}, ScrollRect {content = ref(here .. "Card/View/Rows")},
        Object "Rows" {
          rect = {anchor = "top", w = 900, h = 100}, VerticalLayoutGroup {spacing = 8}, ContentSizeFitter {}, ToggleGroup {},
          Component "TarnEngine.UISystem.DataGrid" {useLoopItems = true, Resolution = {0, 0}},
          GridShow {row = ref(here .. "Row"), chosen = ref(here .. "Chosen"), count = 10000}},
      },
    }),
    Label("Chosen", "", {rect = {x = 560, w = 600, h = 100}, fontSize = 60, bold = true, color = paint "white", outlineWidth = 3,
      outlineColor = paint "ink"}),
  }
end

-- ---- movements ----

function FadesPage()
  local here = path "Fades"
  local function icon(name, x, sprite, tween) return Icon(name, {x = x, y = 60, w = 240, h = 240}, sprite, nil, {tween}) end
  local function play(name, x, caption, call)
    return PushButton("Play" .. name, {x = x, y = -220, w = 360, h = 110}, caption, call, "sea")
  end
  return {
    icon("Chain", -660, "star", TweenMultFade {Loop = -1, From = 0, Fades = {{To = 1, Time = 0.5}, {To = 0, Time = 0.5, DelayTime = 1}}}),
    icon("Beat", -220, "coin",
      TweenMultScale {Loop = -1, From = {1, 1, 1}, Sacales = {{To = {1.3, 1.3, 1}, Time = 0.15}, {To = {1, 1, 1}, Time = 0.35}}}),
    icon("Leaving", 220, "knob", TweenExFade {from = 1, to = 0, time = 1, isAutoHide = true}),
    icon("Arriving", 660, "gear", TweenExScale {from = {0, 0, 1}, to = {1.3, 1.3, 1}, time = 0.3, to2 = {1, 1, 1},
      time2 = 0.2, delayTime = 0.3}),
    play("Leaving", 220, "Fade away", on(here .. "Leaving", "SceneObject.SetActive", true)),
    play("Arriving", 660, "Arrive", on(here .. "Arriving", "TweenExScale.Play")),
  }
end

function MovesPage()
  local body = {Image "Star" {rect = {x = -500, y = 120, w = 260, h = 260}, sprite = ui "star", raycastTarget = false, MoveShow {}}}
  for i, way in ipairs {"Move", "Shake", "Turn", "Bounce", "Grow", "Blink", "Appear"} do
    body[i + 1] = PushButton(way, {x = (i - 4) * 250, y = -260, w = 230, h = 100}, way,
      on(path "Moves" .. "Star", "MoveShow.Play", way), "leaf")
  end
  return body
end

-- ---- films ----

function FilmsPage()
  local here = path "Films"
  local function screen(name, x, film, parts)
    parts.rect = {x = x, y = 70, w = 800, h = 450}
    parts[#parts + 1] = FilmSurface {raycastTarget = false}
    parts[#parts + 1] = FilmPlayer {path = film}
    return Object(name)(parts)
  end
  local function button(name, x, caption, call) return PushButton(name, {x = x, y = -250, w = 250, h = 100}, caption, call, "sea") end
  return {
    screen("Intro", -450, "video/intro.mp4", {VideoUI {ShowWhenReady = true}}),
    button("Play", -720, "Play", on(here .. "Intro", "VideoUI.Play")), button("Pause", -450, "Pause", on(here .. "Intro", "VideoUI.Pause")),
    button("Rewind", -180, "Rewind", on(here .. "Intro", "VideoUI.ReWind", true)),
    screen("Lesson", 450, "video/lesson.mp4", {VideoSectionUI {}, LessonShow {told = ref(here .. "Told")}}),
    button("GoOn", 450, "Go on", on(here .. "Lesson", "VideoSectionUI.Play")),
    Label("Told", "", {rect = {x = 450, y = -350, w = 800, h = 80}, fontSize = 50, bold = true, color = paint "white", outlineWidth = 3,
      outlineColor = paint "ink"}),
  }
end
