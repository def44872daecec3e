-- Small pictures for between the letters, and a chat that uses them: a page of the gallery.

-- In the order of resources/emoji.txt, four in a row of the sheet.
local ink = "#6b4300"
local head, eyes, mouth, laugh, heart = face.head, face.eyes, face.mouth, face.laugh, face.heart
local function tear(x, y) return {poly = {x - 4, y - 4, x, y + 8, x + 4, y - 4}, round = 2.5, fill = "#46b6f2"} end
local function car() return {{poly = {12, 30, 20, 46, 42, 46, 50, 32, 60, 29, 60, 20, 6, 20, 6, 29}, round = 2, fill = "#f2545b"},
  {poly = {22, 33, 26, 42, 39, 42, 45, 33}, fill = "#dff4ff"},
  {circle = {18, 18, 8}, fill = "#22314f"}, {circle = {47, 18, 8}, fill = "#22314f"}, {circle = {18, 18, 3}, fill = "#dfeaf5"},
  {circle = {47, 18, 3}, fill = "#dfeaf5"}} end
local pictures = {
  head(eyes(40), laugh()),
  head({pen = {{15, 38, 21, 43, 27, 38}, {37, 38, 43, 43, 49, 38}}, width = 4, fill = ink}, laugh(), tear(8, 32), tear(56, 32)),
  head(heart(21, 41, 0.62), heart(43, 41, 0.62), mouth {19, 22, 26, 16, 38, 16, 45, 22}),
  head({box = {9, 35, 21, 13, 5}, fill = "#22314f"}, {box = {34, 35, 21, 13, 5}, fill = "#22314f"},
    {box = {26, 43, 12, 4}, fill = "#22314f"}, mouth {22, 20, 32, 16, 44, 22}),
  head(eyes(38), mouth {22, 16, 28, 21, 36, 21, 42, 16}, tear(45, 27)),
  {{circle = {32, 32, 29}, fill = "#d92b3a", to = "#ff8a5c"}, eyes(34), {pen = {{14, 46, 27, 40}, {50, 46, 37, 40}}, width = 5, fill = ink},
    mouth {22, 16, 28, 20, 36, 20, 42, 16}},
  head(eyes(42), {circle = {32, 20, 8}, fill = ink}),
  head({pen = {{17, 39, 22, 43, 27, 39}, {37, 39, 42, 43, 47, 39}}, width = 4.5, fill = ink}, mouth {18, 26, 25, 18, 39, 18, 46, 26}),
  {{box = {4, 8, 14, 32, 3}, fill = "#46b6f2"}, {box = {20, 8, 36, 32, 9}, fill = "#ffb52e", to = "#ffdf6b"},
    {poly = {22, 34, 32, 60, 40, 58, 38, 36}, round = 3, fill = "#ffd85c"}},
  {heart(32, 32, 1.7)},
  {{poly = {10, 22, 18, 42, 24, 36, 32, 60, 42, 40, 46, 46, 54, 24, 44, 8, 20, 8}, round = 3, fill = "#f2545b", to = "#ff8a3d"},
    {poly = {22, 18, 31, 38, 42, 20, 36, 9, 27, 9}, round = 2, fill = "#ffe066"}},
  {{ring = {32, 44, 20, 5}, fill = "#ef9d12"}, {poly = {16, 58, 48, 58, 44, 34, 32, 26, 20, 34}, round = 2, fill = "#ffb52e",
    to = "#ffe680"}, {box = {28, 12, 8, 18}, fill = "#ef9d12"}, {box = {18, 5, 28, 9, 3}, fill = "#8a5a2b"}},
  {{line = {12, 5, 12, 59, 5}, fill = "#8a5a2b"}, {box = {14, 24, 44, 34, 2}, fill = "#ffffff"}, {box = {14, 46, 11, 12}, fill = "#22314f"},
    {box = {36, 46, 11, 12}, fill = "#22314f"},
    {box = {25, 35, 11, 11}, fill = "#22314f"}, {box = {47, 35, 11, 11}, fill = "#22314f"}, {box = {14, 24, 11, 11}, fill = "#22314f"},
    {box = {36, 24, 11, 11}, fill = "#22314f"}},
  car(),
  {{star = {32, 31, 28, 13, 5}, round = 3, fill = "#ff9a1f", to = "#ffe066"}},
  {{group = car(), at = {14, 6}, scale = 0.78}, {circle = {9, 14, 6}, fill = "#c4d3e6"}, {circle = {5, 24, 4}, fill = "#dfeaf5"},
    {line = {2, 36, 18, 36, 3}, fill = "#c4d3e6"}, {line = {6, 44, 22, 44, 3}, fill = "#c4d3e6"}},
}
local sheet = {size = {256, 256}}
for i, picture in ipairs(pictures) do sheet[i] = {group = picture, at = {(i - 1) % 4 * 64, 192 - math.floor((i - 1) / 4) * 64}} end
Picture "emoji" (sheet)
Material "emoji" {texture = asset ":emoji"}

local said = {
  "Ready? 🏁", "终点见！😎", "That last bend was mine 😂😂", "🚗💨 … and gone 😮",
  "Who threw the bomb? 😡 I had the <color=#f2545b>lead</color> until the bridge, and then this came flying out of nowhere!",
  "不好意思 ☺", "Three in a row 🏆🏆🏆", "New best lap: 0:42.318 ⭐", "👍", "My boost ran out 😢 right before the line", "🔥 OOO 🔥",
  "❤ Palm Bay ❤", "再来一局？😀",
}
local function bubble(i)
  local own = i % 3 == 2
  return Image("Line" .. i) {
    rect = {w = 700, h = 70}, sprite = ui "pill", color = paint(own and "mint" or "white"),
    Component "ImviewInlineText" "Text" {
      rect = {w = 760, h = 50}, text = said[(i - 1) % #said + 1], fontSize = 36, color = paint "ink", alignment = TextAlign.MiddleLeft,
      material = asset ":emoji", raycastTarget = false,
      _expectSize = {760, 0}, _padding = {52, 30}, _maskGO = ref "Canvas/Pages/Chat/Card/View"},
  }
end

function ChatPage()
  local lines = {rect = {wide = true, anchor = "top", h = 100}, VerticalLayoutGroup {spacing = 6}, ContentSizeFitter {}}
  for i = 1, 50 do lines[i + 2] = bubble(i) end
  local path = "Canvas/Pages/Chat/"
  return {
    Panel("Card", {x = -360, y = -40, w = 960, h = 800}, "cream", {
      ScrollRect {content = ref(path .. "Card/View/Lines"), viewport = ref(path .. "Card/View")},
      Object "View" {rect = {fill = true, inset = {34, 34, 30, 30}}, RectMask {}, Object "Lines" (lines)},
    }),
    Image "Field" {
      rect = {x = 500, y = -380, w = 640, h = 90}, sprite = ui "slot",
      InputField {textComponent = ref(path .. "Field/Text"), placeholder = ref(path .. "Field/Hint"),
        onValueChanged = on(path .. "Bubble/Text", "InlineText.SetText")},
      Component "InlineText" "Text" {
        rect = {fill = true, inset = {24, 8, 24, 8}}, fontSize = 34, color = paint "ink", alignment = TextAlign.MiddleLeft, wrap = false,
        material = asset ":emoji", raycastTarget = false, RectMask {}},
      Label("Hint", "Say something", {rect = {fill = true, inset = {24, 8, 24, 8}}, alignment = TextAlign.MiddleLeft,
        color = paint("slate", 0.7)}),
    },
    Image "Bubble" {
      rect = {x = 500, y = -310, w = 200, h = 80, pivot = "bottom"}, sprite = ui "pill", color = paint "sun",
      Component "WaitingviewInlineText" "Text" {
        rect = {w = 500, h = 50}, text = "😀", fontSize = 44, color = paint "ink", alignment = TextAlign.LowerCenter,
        material = asset ":emoji", raycastTarget = false,
        _expectSize = {560, 402}, _padding = {70, 44}, RectMask {}},
    },
  }
end
