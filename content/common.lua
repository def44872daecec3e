-- Colours, controls and instruments that all of the content shares.

palette = {
  ink = "#22314f", white = "#ffffff", paper = "#fff6e4", cream = "#ffe9c2", mist = "#dfeaf5", slate = "#5d7394",
  sun = "#ffc93c", orange = "#ff8a3d", red = "#f2545b", pink = "#ff7eb6", plum = "#8e5bd0",
  sky = "#46b6f2", sea = "#1f86d6", deep = "#173a73", mint = "#3fd0a4", leaf = "#58b947", moss = "#2f7d4a",
  sand = "#f3d9a0", clay = "#c98a52", bark = "#7d5236", road = "#5a6472", night = "#141c3a",
}
for name, hex in pairs(palette) do palette[name] = hex end

function paint(name, alpha) return color(palette[name] or name, alpha) end
function ui(sprite) return asset("builtin:" .. sprite) end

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
  local o = {text = text, size = nil}
  for key, value in pairs(options or {}) do o[key] = value end
  o.rect = o.rect or {fill = true}
  o.fontSize = o.fontSize or 34
  o.color = o.color or paint "ink"
  if o.raycastTarget == nil then o.raycastTarget = false end
  return Text(name)(o)
end

-- A surface with round corners.
function Panel(name, rect, tint, parts, upright)
  local body = {rect = rect, upright = upright, sprite = ui "panel", color = paint(tint or "paper")}
  for i, part in ipairs(parts or {}) do body[i] = part end
  return Image(name)(body)
end

-- A button with a caption that calls one operation: PushButton("Play", rect, "Play", on(...), "orange"). With the `id` of a
-- text as an option, its caption is in the player's language.
function PushButton(name, rect, caption, call, tint, options)
  options = options or {}
  return Image(name) {
    rect = rect, sprite = ui "button", color = paint(tint or "orange"),
    Button {onClick = call, pressedScale = 0.95},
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
      fill = ref(path .. "/Way/Fill"), handle = ref(path .. "/Way/Handle"), targetGraphic = ref(path .. "/Way/Handle"), onValueChanged = o.changed},
    TouchArea {},
    Image "Back" {rect = {fill = true, inset = {0, 14, 0, 14}}, sprite = ui "pill", color = paint("ink", 0.25)},
    Object "Way" {
      rect = {fill = true, inset = {22, 0, 22, 0}},
      Image "Fill" {rect = {min = {0, 0}, max = {0.5, 1}, inset = {-18, 16, 0, 16}}, sprite = ui "pill", color = paint(o.tint or "mint"), raycastTarget = false},
      Image "Handle" {rect = {min = {0.5, 0.5}, max = {0.5, 0.5}, w = 52, h = 52}, sprite = ui "knob", raycastTarget = false},
    },
  }
end

-- A switch with a tick. `path` as above.
function TickBox(path, rect, options)
  local o = options or {}
  return Image(path:match("[^/]+$")) {
    rect = rect, sprite = ui "slot", color = paint "white",
    Toggle {isOn = o.on or false, graphic = ref(path .. "/Tick"), group = o.group and ref(o.group) or nil, onValueChanged = o.changed},
    Icon("Tick", {fill = true, inset = 8}, "tick", "leaf"),
  }
end

-- The picture from the first moment to the menu, the same in every part of the start, so that nobody sees one take over.
function Cover(name, parts, logo)
  return Object(name) {
    rect = {fill = true},
    RawImage "Back" {rect = {fill = true}, texture = asset "builtin:cover", covers = true, raycastTarget = false},
    Image "Logo" {rect = {y = 200, w = 300, h = 300}, sprite = ui "wheel", color = paint("white", logo or 1), raycastTarget = false},
    Text "Name" {rect = {y = -40, w = 1000, h = 190}, text = "RONDEL", fontSize = 170, bold = true, color = paint "white", outlineWidth = 6, outlineColor = paint "ink", raycastTarget = false},
    parts,
  }
end

-- A line of text by its id, in the player's language.
function LocalLabel(name, id, options)
  local o = {}
  for key, value in pairs(options or {}) do o[key] = value end
  o[1] = LocalizationText {TextID = id}
  return Label(name, "", o)
end
-- A button whose caption is a text id; scripts bind what it does.
function MenuButton(name, rect, id, tint, icon, upright)
  local body = {
    rect = rect, upright = upright, sprite = ui "button", color = paint(tint or "orange"), Button {pressedScale = 0.95},
    LocalLabel("Text", id, {rect = {fill = true, inset = {icon and 110 or 20, 10, 20, 6}}, fontSize = 46, bold = true, color = paint "white", outlineWidth = 2, outlineColor = paint("ink", 0.55),
      alignment = icon and TextAlign.MiddleLeft or TextAlign.MiddleCenter}),
  }
  if icon then body[#body + 1] = Icon("Icon", {x = 34, w = 62, h = 62, anchor = "left"}, icon) end
  return Image(name)(body)
end
-- A row of buttons of which one is on; scripts bind and mark them (Views.New). A caption is the id of a text, or the text
-- itself behind a "=".
function Choice(name, rect, title, captions)
  local width = (rect.w - 15 * (#captions - 1)) / #captions
  local chips = {rect = {y = -56, w = rect.w, h = 88, anchor = "top"}, HorizontalLayoutGroup {spacing = 15, alignment = TextAlign.MiddleCenter}}
  for i, caption in ipairs(captions) do
    local label, plain = {fontSize = #captions > 3 and 28 or 34, bold = true, wrap = false}, caption:match "^=(.*)"
    chips[i + 1] = Image(tostring(i)) {
      rect = {w = width, h = 88}, sprite = ui "flat", color = paint "mist", Button {pressedScale = 0.96},
      Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
      plain and Label("Text", plain, label) or LocalLabel("Text", caption, label),
    }
  end
  rect.h = 150
  return Object(name) {
    rect = rect, LocalLabel("Title", title, {rect = {w = rect.w, h = 52, anchor = "top"}, fontSize = 36, color = paint "slate"}), Object "Chips" (chips),
  }
end
-- The head of a view, beside its button back.
function ViewTitle(id)
  return LocalLabel("Title", id, {rect = {x = 180, y = -42, w = 700, h = 92, anchor = "topleft"}, fontSize = 72, bold = true, color = paint "white", outlineWidth = 4,
    outlineColor = paint "ink", alignment = TextAlign.MiddleLeft})
end
function BackButton() return Image "Back" {rect = {x = 40, y = -36, w = 104, h = 104, anchor = "topleft"}, sprite = ui "button", color = paint "red", Button {pressedScale = 0.92},
  Image "Icon" {rect = {w = 52, h = 52}, rot = {0, 0, 180}, sprite = ui "arrow", raycastTarget = false}} end

-- Drivers or rooms in two columns (Seats.lua), inside the panel of this name.
function SeatList(panel, rect)
  return Object "Seats" {
    rect = rect, RectMask {}, TouchArea {}, ScrollRect {content = ref(panel .. "/Seats/Cells")},
    Object "Cells" {rect = {wide = true, anchor = "top", h = 100}, GridLayoutGroup {cellSize = {386, 118}, spacing = {8, 8}, columns = 2}, ContentSizeFitter {}},
  }
end
-- The race that comes, for those who have not chosen it (Seats.ShowCourse).
function NextRace(name)
  return Object(name) {
    rect = {fill = true},
    Image "Map" {rect = {y = 120, w = 460, h = 460}, raycastTarget = false},
    Icon("Head", {y = 60, w = 190, h = 190}, "headicon", "sand"),
    Label("Text", "", {rect = {y = -260, w = 740, h = 240}, fontSize = 38, color = paint "slate", alignment = TextAlign.UpperCenter}),
  }
end

-- The fields of a component that have the names of objects below its own; others by the field's name.
function fieldsOf(path, names, more)
  local fields = more or {}
  for name, below in pairs(names) do fields[type(name) == "number" and below or name] = ref(path .. "/" .. below) end
  return fields
end

-- Music: what accompanies a tune, written as steps of its chords: 1 3 5 7, and 8 for 1 an octave higher. `pattern` is like the
-- notes of a track and repeats; each step is played at its lowest place from the note `from` up. A chord lasts a bar of four
-- beats, or as many beats as stand behind its colon.
local places = {C = 0, D = 2, E = 4, F = 5, G = 7, A = 9, B = 11}
local sharps = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"}
local kinds = {[""] = {0, 4, 7}, m = {0, 3, 7}, ["7"] = {0, 4, 7, 10}, m7 = {0, 3, 7, 10}, maj7 = {0, 4, 7, 11}, sus = {0, 5, 7}}
function Accompany(chords, from, pattern)
  local list, total = {}, 0
  for chord in chords:gmatch "[^%s|]+" do
    local name, sign, kind, beats = chord:match "^(%u)([#b]?)(%w*):?([%d.]*)$"
    local root = (places[name] or error("no chord " .. chord)) + (sign == "#" and 1 or sign == "b" and -1 or 0)
    total = total + (tonumber(beats) or 4)
    list[#list + 1] = {root = root, steps = kinds[kind] or error("no chord " .. chord), ends = total}
  end
  local letter, octave = from:match "^(%u)(%d)$"
  local lowest = places[letter] + octave * 12
  local notes, time, at = {}, 0, 1
  while time < total - 0.01 do
    for word in pattern:gmatch "%S+" do
      if time > total - 0.01 then break end
      while time > list[at].ends - 0.01 do at = at + 1 end
      local body, beats = word:match "^([^:]+):?([%d.]*)$"
      notes[#notes + 1] = body:gsub("%d", function(step)
        local half = list[at].root + (list[at].steps[(step + 1) / 2] or 0)
        half = lowest + (half - lowest) % 12 + (step == "8" and 12 or 0)
        return sharps[half % 12 + 1] .. math.floor(half / 12)
      end) .. (beats ~= "" and ":" .. beats or "")
      time = time + (tonumber(beats) or 1)
    end
  end
  return table.concat(notes, " ")
end

-- Instruments of tracks.
band = {
  kick = {{from = 170, to = 46, glide = 0.07, length = 0.26, decay = 0.11}, {wave = "noise", pass = "low", edge = 3000, length = 0.012, volume = 0.25}},
  snare = {{wave = "noise", pass = "high", edge = 1400, length = 0.2, decay = 0.05, volume = 0.6, room = 0.15},
    {wave = "triangle", from = 240, to = 170, length = 0.12, decay = 0.05, volume = 0.7}},
  rim = {{wave = "triangle", from = 1150, to = 900, length = 0.05, decay = 0.014, volume = 0.6, room = 0.3},
    {wave = "noise", pass = "band", edge = 2400, ring = 2, length = 0.03, volume = 0.5}},
  hat = {{wave = "noise", pass = "high", edge = 6000, length = 0.06, decay = 0.018}},
  shaker = {{wave = "noise", pass = "band", edge = 5200, ring = 1.2, length = 0.09, attack = 0.025, decay = 0.05}},
  tom = {{from = 210, to = 105, glide = 0.16, length = 0.3, decay = 0.12, room = 0.2}, {wave = "noise", pass = "band", edge = 700, length = 0.03, volume = 0.3}},
  cymbal = {{wave = "noise", pass = "high", edge = 4200, length = 1.8, decay = 0.45, volume = 0.5, room = 0.3}},

  bass = {{wave = "triangle", release = 0.03}, {wave = "saw", pass = "low", edge = 420, ring = 1, volume = 0.5, release = 0.03}},
  strings = {{wave = "saw", detune = 0.007, pass = "low", edge = 1100, attack = 0.18, release = 0.3, room = 0.5}},
  lute = {{wave = "pulse", width = 0.28, pass = "low", edge = 3200, edgeTo = 500, length = 0.4, decay = 0.1, room = 0.15}},
  piano = {{ratio = 1, strike = 0.16, length = 1.6, decay = 0.5, room = 0.3}, {pitch = 4, length = 0.3, decay = 0.05, volume = 0.12}},
  -- A steel drum, a music box, a whistle, a reed.
  pan = {{ratio = 2, strike = 0.2, length = 0.9, decay = 0.26, room = 0.3}, {pitch = 2.01, length = 0.5, decay = 0.12, volume = 0.35},
    {pitch = 3.02, length = 0.2, decay = 0.05, volume = 0.2}},
  box = {{ratio = 3.5, strike = 0.1, length = 1.2, decay = 0.28, room = 0.5}, {pitch = 3, length = 0.25, decay = 0.06, volume = 0.18}},
  whistle = {{vibrato = 0.006, vibratoRate = 5.5, attack = 0.03, release = 0.08, room = 0.45},
    {wave = "triangle", pitch = 2, vibrato = 0.006, vibratoRate = 5.5, attack = 0.05, release = 0.06, volume = 0.12}},
  reed = {{wave = "saw", detune = 0.006, pass = "low", edge = 2600, edgeTo = 1500, attack = 0.015, release = 0.07, vibrato = 0.003, room = 0.3}},
}
