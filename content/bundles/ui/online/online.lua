-- The way to the others: the account, the game servers to choose from, and how the line to the chosen one is.
Template "ServerCell" {
  rect = {w = 780, h = 96}, Image {sprite = ui "flat", color = paint "mist"}, Button {pressedScale = 0.97}, LayoutElement {preferredHeight = 96, preferredWidth = 780}, RectMask {},
  Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
  Label("Name", "", {rect = {fill = true, inset = {32, 0, 240, 0}}, fontSize = 38, bold = true, richText = false, alignment = TextAlign.MiddleLeft}),
  Label("Mark", "", {rect = {x = -32, w = 220, high = true, anchor = "right"}, fontSize = 30, color = paint "slate", alignment = TextAlign.MiddleRight}),
}

Template "OnlineView" {
  rect = {fill = true}, LocalizationRoot {},
  ViewTitle "Menu_Online",
  Panel("Line", {x = -450, y = -65, w = 860, h = -250, high = true}, "paper", {
    Icon("Lamp", {x = 44, y = -50, w = 48, h = 48, anchor = "topleft"}, "dot"),
    Label("State", "", {rect = {x = 112, y = -34, w = 708, h = 80, anchor = "topleft"}, fontSize = 52, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft}),
    Label("Info", "", {rect = {y = -124, w = 780, h = 100, anchor = "top"}, fontSize = 34, color = paint "slate", alignment = TextAlign.UpperLeft}),
    Object "Servers" {
      rect = {y = -35, w = 780, h = -410, high = true}, RectMask {}, TouchArea {}, ScrollRect {content = ref "Line/Servers/Cells"},
      Object "Cells" {rect = {wide = true, anchor = "top", h = 100}, VerticalLayoutGroup {spacing = 14, controlWidth = true, expandWidth = true}, ContentSizeFitter {}},
    },
    MenuButton("SignIn", {y = -270, w = 560, h = 110, anchor = "top"}, "Online_SignIn", "leaf", "headicon"),
    Object "Do" {
      rect = {y = 40, w = 780, h = 110, anchor = "bottom"}, HorizontalLayoutGroup {spacing = 20, alignment = TextAlign.MiddleCenter},
      MenuButton("SignOut", {w = 360, h = 110}, "Online_SignOut", "slate", "cross"),
      MenuButton("Find", {w = 400, h = 110}, "Find_Race", "leaf", "flagicon"),
    },
  }, {y = 60, w = 860, h = 690, anchor = "bottom"}),
  ChatCard({x = 450, y = -65, w = 860, h = -250, high = true}, {y = 307, w = 860, h = -995, high = true}),
  BackButton(),
}
