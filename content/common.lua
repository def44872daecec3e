-- Colours, controls and small helpers that all of the content shares.

palette = {
  ink = "#22314f", white = "#ffffff", paper = "#fff6e4", cream = "#ffe9c2", mist = "#dfeaf5", slate = "#5d7394",
  sun = "#ffc93c", orange = "#ff8a3d", red = "#f2545b", pink = "#ff7eb6", plum = "#8e5bd0",
  sky = "#46b6f2", sea = "#1f86d6", deep = "#173a73", mint = "#3fd0a4", leaf = "#58b947", moss = "#2f7d4a",
  sand = "#f3d9a0", clay = "#c98a52", bark = "#7d5236", night = "#141c3a",
}

setmetatable(palette, {__index = function(_, name) error("the palette has no " .. name, 2) end})

function paint(name, alpha) return color(rawget(palette, name) or name, alpha) end
function ui(sprite) return asset("builtin:" .. sprite) end

-- A table like another one, with some fields changed or added.
function with(base, changes)
  local new = {}
  for key, value in pairs(base) do new[key] = value end
  for key, value in pairs(changes or {}) do new[key] = value end
  return new
end

-- Chance that falls the same way every time: a function for whole numbers below `most`, or for parts of 1.
function chanceFrom(seed)
  return function(most)
    seed = (seed * 16807) % 2147483647
    return most and seed % most or seed / 2147483647
  end
end

-- Shapes on both sides, written for the right one.
function pairOf(shapes) return {group = {{group = shapes}, {group = shapes, scale = {-1, 1, 1}}}} end

-- A line of text. `options` are fields of Text, beside rect.
function Label(name, text, options)
  return Text(name)(with({text = text, rect = {fill = true}, fontSize = 34, color = paint "ink", raycastTarget = false}, options))
end

-- A surface with round corners.
function Panel(name, rect, tint, parts, upright)
  local body = {rect = rect, upright = upright, sprite = ui "panel", color = paint(tint or "paper")}
  for i, part in ipairs(parts or {}) do body[i] = part end
  return Image(name)(body)
end

-- One that is as high as what it holds, one below the other.
function Stack(name, rect, tint, parts, upright)
  parts[#parts + 1] = VerticalLayoutGroup {spacing = 16, padding = {top = 26, bottom = 36}, alignment = TextAlign.UpperCenter}
  parts[#parts + 1] = ContentSizeFitter {}
  return Panel(name, rect, tint, parts, upright)
end
-- A text that is as high as its lines.
function Lines(name, width, size)
  return Label(name, "", {rect = {w = width, h = 50}, fontSize = size, color = paint "slate",
    alignment = TextAlign.UpperLeft, ContentSizeFitter {}})
end

-- A button with a caption that calls one operation: PushButton("Play", rect, "Play", on(...), "orange"). With the `id` of a
-- text as an option, its caption is in the player's language.
function PushButton(name, rect, caption, call, tint, options)
  options = options or {}
  return Image(name) {
    rect = rect, sprite = ui "button", color = paint(tint or "orange"),
    Button {onClick = call, pressedScale = 0.95, sound = options.sound},
    Label("Text", caption, {rect = {fill = true, inset = {16, 10, 16, 6}}, fontSize = options.fontSize or 40, bold = true,
      color = paint "white", outlineWidth = 2, outlineColor = paint("ink", 0.55), options.id and LocalizationText {TextID = options.id}}),
  }
end

function Icon(name, rect, sprite, tint, parts)
  local body = {rect = rect, sprite = ui(sprite), color = paint(tint or "white"), raycastTarget = false}
  for i, part in ipairs(parts or {}) do body[i] = part end
  return Image(name)(body)
end

-- A slider; `path` is its own path from the template's root.
function SlideBar(path, rect, options)
  local o = options or {}
  return Object(path:match("[^/]+$")) {
    rect = rect,
    Slider {minValue = o.min or 0, maxValue = o.max or 1, startValue = o.value or 0.5, wholeNumbers = o.whole or false,
      fill = ref(path .. "/Way/Fill"), handle = ref(path .. "/Way/Handle"), targetGraphic = ref(path .. "/Way/Handle"),
      onValueChanged = o.changed},
    TouchArea {},
    Image "Back" {rect = {fill = true, inset = {0, 14, 0, 14}}, sprite = ui "pill", color = paint("ink", 0.25)},
    Object "Way" {
      rect = {fill = true, inset = {22, 0, 22, 0}},
      Image "Fill" {rect = {min = {0, 0}, max = {0.5, 1}, inset = {-18, 16, 0, 16}}, sprite = ui "pill", color = paint(o.tint or "mint"),
        raycastTarget = false},
      Image "Handle" {rect = {min = {0.5, 0.5}, max = {0.5, 0.5}, w = 52, h = 52}, sprite = ui "knob", raycastTarget = false},
    },
  }
end

-- A switch with a tick. `path` as above.
function TickBox(path, rect, options)
  local o = options or {}
  return Image(path:match("[^/]+$")) {
    rect = rect, sprite = ui "slot", color = paint "white",
    Toggle {isOn = o.on or false, sound = o.sound, graphic = ref(path .. "/Tick"),
      group = o.group and ref(o.group) or nil, onValueChanged = o.changed},
    Icon("Tick", {fill = true, inset = 8}, "tick", "leaf"),
  }
end

-- The picture from the first moment to the menu, the same in every part of the start, so that nobody sees one take over.
function Cover(name, parts, logo)
  return Object(name) {
    rect = {fill = true},
    RawImage "Back" {rect = {fill = true}, texture = asset "builtin:cover", covers = true, raycastTarget = false},
    Image "Logo" {rect = {y = 200, w = 300, h = 300}, sprite = ui "wheel", color = paint("white", logo or 1), raycastTarget = false},
    Text "Name" {rect = {y = -40, w = 1000, h = 190}, text = "RONDEL", fontSize = 170, bold = true, color = paint "white", outlineWidth = 6,
      outlineColor = paint "ink", raycastTarget = false},
    parts,
  }
end

-- A line of text by its id, in the player's language.
function LocalLabel(name, id, options)
  return Label(name, "", with(options or {}, {LocalizationText {TextID = id}}))
end
-- A button whose caption is a text id; scripts bind what it does. In a column, captions of one `size` begin one below the other.
function MenuButton(name, rect, id, tint, icon, upright, columnSize)
  local size = columnSize or 46
  return Image(name) {
    rect = rect, upright = upright, sprite = ui "button", color = paint(tint or "orange"), Button {pressedScale = 0.95},
    HorizontalLayoutGroup {spacing = 20, padding = {left = columnSize and 34 or 0, bottom = 4},
      alignment = columnSize and TextAlign.MiddleLeft or TextAlign.MiddleCenter},
    icon and Icon("Icon", {w = size * 1.35, h = size * 1.35}, icon) or {},
    LocalLabel("Text", id, {rect = {w = 100, h = size * 1.3}, fontSize = size, bold = true, wrap = false, color = paint "white",
      outlineWidth = 2, outlineColor = paint("ink", 0.55), [2] = ContentSizeFitter {fitWidth = true}}),
  }
end
-- Buttons of which one is on, in a row, or in two if they are many; scripts bind and mark them (Views.New). A caption is the id
-- of a text, or the text itself behind a "=".
function Choice(name, rect, title, captions)
  local rows = #captions > 4 and 2 or 1
  local columns, high = math.ceil(#captions / rows), rows == 1 and 88 or 66
  local width = (rect.w - 15 * (columns - 1)) / columns
  rect.h = 62 + rows * high + (rows - 1) * 10
  local chips = {rect = {y = -56, w = rect.w, h = rect.h - 62, anchor = "top"},
    GridLayoutGroup {cellSize = {width, high}, spacing = {15, 10}, columns = columns}}
  for i, caption in ipairs(captions) do
    local label, plain = {fontSize = columns > 3 and 28 or 34, bold = true, wrap = false}, caption:match "^=(.*)"
    chips[i + 1] = Image(tostring(i)) {
      rect = {w = width, h = high}, sprite = ui "flat", color = paint "mist", Button {pressedScale = 0.96},
      Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
      plain and Label("Text", plain, label) or LocalLabel("Text", caption, label),
    }
  end
  return Object(name) {
    rect = rect, LocalLabel("Title", title, {rect = {w = rect.w, h = 52, anchor = "top"}, fontSize = 36, color = paint "slate"}),
    Object "Chips" (chips),
  }
end
-- The head of a view, beside its button back.
function ViewTitle(id)
  return LocalLabel("Title", id, {rect = {x = 180, y = -42, w = 700, h = 92, anchor = "topleft"}, fontSize = 72, bold = true,
    color = paint "white", outlineWidth = 4, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft})
end
function BackButton()
  return Image "Back" {rect = {x = 40, y = -36, w = 104, h = 104, anchor = "topleft"}, sprite = ui "button", color = paint "red",
    Button {pressedScale = 0.92}, Image "Icon" {rect = {w = 52, h = 52}, rot = {0, 0, 180}, sprite = ui "arrow", raycastTarget = false}}
end
-- A way to another page, beside the title of this one.
function SideWay(name, id, size, icon, tint)
  return Image(name) {rect = {anchor = "topleft", x = 420, y = -44, w = 290, h = 84}, sprite = ui "flat", color = paint("white", 0.88),
    Button {pressedScale = 0.96}, Icon("Icon", {anchor = "left", x = 14, w = 58, h = 58}, icon, tint),
    LocalLabel("Text", id, {rect = {fill = true, inset = {78, 4, 10, 4}}, fontSize = size, bold = true})}
end

-- The field in which the player changes his name (AskName). As long as he has chosen none, the one that he has is a hint.
function DriverName(rect, upright)
  local line = {fontSize = 40, bold = true, color = paint "sea", alignment = TextAlign.MiddleLeft, wrap = false, richText = false}
  return Image "Driver" {
    rect = rect, upright = upright, sprite = ui "slot",
    InputField {textComponent = ref "Driver/Window/Text", placeholder = ref "Driver/Window/Hint", characterLimit = 14},
    Object "Window" {rect = {fill = true, inset = {24, 8, 74, 8}}, RectMask {}, Label("Text", "", line), Label("Hint", "", line)},
    Image "Pencil" {rect = {anchor = "right", x = -18, w = 44, h = 44}, sprite = asset "ui/career:pencil", color = paint "slate",
      raycastTarget = false},
  }
end
-- How many coins; a script writes it.
function CoinCount(rect, tint, upright)
  local size = rect.h * 0.8
  return Object "Coins" {rect = rect, upright = upright,
    Icon("Coin", {anchor = "left", w = size, h = size}, "dot", "#e08a1e",
      {Icon("Face", {w = size * 0.8, h = size * 0.8}, "dot", "sun",
        {Icon("Mark", {w = size * 0.46, h = size * 0.46}, "star", "#fff3c0")})}),
    Label("Text", "", {rect = {fill = true, inset = {size + rect.h * 0.24, 0, 0, 0}}, fontSize = math.floor(rect.h * 0.72), bold = true,
      color = paint(tint), wrap = false, fits = true, alignment = TextAlign.MiddleLeft})}
end
-- Those that the player has (ShowCoins). It may be a `button`.
function Purse(rect, upright, button)
  return Image "Purse" {rect = rect, upright = upright, sprite = ui "pill", color = paint("ink", 0.72), raycastTarget = button ~= nil,
    CoinCount({x = 8, w = 152, h = 48}, "white"), button}
end

-- Drivers or rooms in two columns (Seats.lua), inside the panel of this name.
function SeatList(panel, rect)
  local function cells(name, more)
    return Object(name) {rect = {wide = true, anchor = "top", h = 100},
      GridLayoutGroup {cellSize = {386, 126}, spacing = {8, 8}, columns = 2}, ContentSizeFitter {}, more}
  end
  -- Drivers have eight seats, and one sees those that are free.
  local free = {}
  for i = 1, 8 do
    free[i] = Image(tostring(i)) {rect = true, sprite = ui "flat", color = paint("mist", 0.45), raycastTarget = false,
      Icon("Head", {w = 60, h = 60}, "headicon", "white")}
  end
  return Object "Seats" {rect = rect, RectMask {}, TouchArea {}, ScrollRect {content = ref(panel .. "/Seats/Cells")},
    cells("Free", free), cells "Cells"}
end
-- The race that comes, for those who have not chosen it (Seats.ShowCourse).
function NextRace(name, rect, upright)
  return Stack(name, rect, "cream", {Image "Map" {rect = {w = 672, h = 560}, waitsForSprite = true, raycastTarget = false},
    Label("Text", "", {rect = {w = 740, h = 110}, fontSize = 38, color = paint "slate"})}, upright)
end

-- The fields of a component that have the names of objects below its own; others by the field's name.
function fieldsOf(path, names, more)
  local fields = more or {}
  for name, below in pairs(names) do fields[type(name) == "number" and below or name] = ref(path .. "/" .. below) end
  return fields
end
