-- The way to the others: the account, the game servers to choose from, and how the line to the chosen one is.
Template "ServerCell" {
  rect = {w = 780, h = 96}, Image {sprite = ui "flat", color = paint "mist"}, Button {pressedScale = 0.97},
  LayoutElement {preferredHeight = 96, preferredWidth = 780}, RectMask {},
  Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
  Label("Name", "", {rect = {fill = true, inset = {32, 0, 240, 0}}, fontSize = 38, bold = true, richText = false,
    alignment = TextAlign.MiddleLeft}),
  Label("Mark", "", {rect = {x = -32, w = 220, high = true, anchor = "right"}, fontSize = 30, color = paint "slate",
    alignment = TextAlign.MiddleRight}),
}

-- For those who have signed in.
local chat = ChatCard({x = 450, y = -60, w = 860, h = -220, high = true}, {y = -450, w = 860, h = -980, high = true})
chat.active = false

Template "OnlineView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  ViewTitle "Menu_Online",
  Stack("Line", {x = -450, y = -36, w = 860, h = 500}, "paper", {
    Icon("Lamp", {x = -44, y = -40, w = 48, h = 48, anchor = "topright"}, "dot", "white", {LayoutElement {ignoreLayout = true}}),
    Label("State", "", {rect = {w = 780, h = 70}, fontSize = 52, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft}),
    Lines("Info", 780, 34),
    Object "Servers" {
      rect = {w = 780, h = 100}, RectMask {}, TouchArea {}, ScrollRect {content = ref "Line/Servers/Cells"},
      Object "Cells" {rect = {wide = true, anchor = "top", h = 100},
        VerticalLayoutGroup {spacing = 14, controlWidth = true, expandWidth = true}, ContentSizeFitter {}},
    },
    MenuButton("SignIn", {w = 560, h = 110}, "Online_SignIn", "leaf", "headicon"),
    Object "Do" {
      rect = {w = 780, h = 110}, HorizontalLayoutGroup {spacing = 20, alignment = TextAlign.MiddleCenter},
      MenuButton("SignOut", {w = 360, h = 110}, "Online_SignOut", "slate", "cross"),
      MenuButton("Find", {w = 400, h = 110}, "Find_Race", "leaf", "flagicon"),
    },
  }, {y = -160, w = 860, h = 500, anchor = "top"}),
  chat,
  BackButton(),
  DriverName {anchor = "topright", x = -40, y = -44, w = 400, h = 84},
}
