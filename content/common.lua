-- Colours and controls that all of the content shares.

palette = {
  ink = "#22314f", white = "#ffffff", paper = "#fff6e4", cream = "#ffe9c2", mist = "#dfeaf5", slate = "#5d7394",
  sun = "#ffc93c", orange = "#ff8a3d", red = "#f2545b", pink = "#ff7eb6", plum = "#8e5bd0",
  sky = "#46b6f2", sea = "#1f86d6", deep = "#173a73", mint = "#3fd0a4", leaf = "#58b947", moss = "#2f7d4a",
  sand = "#f3d9a0", clay = "#c98a52", bark = "#7d5236", road = "#5a6472", night = "#141c3a",
}
for name, hex in pairs(palette) do palette[name] = hex end

function paint(name, alpha) return color(palette[name] or name, alpha) end
function ui(sprite) return asset("builtin:" .. sprite) end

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
function Panel(name, rect, tint, parts)
  local body = {rect = rect, sprite = ui "panel", color = paint(tint or "paper")}
  for i, part in ipairs(parts or {}) do body[i] = part end
  return Image(name)(body)
end

-- A button with a caption that calls one operation: PushButton("Play", rect, "Play", on(...), "orange").
function PushButton(name, rect, caption, call, tint, options)
  options = options or {}
  return Image(name) {
    rect = rect, sprite = ui "button", color = paint(tint or "orange"),
    Button {onClick = call, pressedScale = 0.95},
    Label("Text", caption, {rect = {fill = true, inset = {16, 10, 16, 6}}, fontSize = options.fontSize or 40, bold = true,
      color = paint "white", outlineWidth = 2, outlineColor = paint("ink", 0.55)}),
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

-- A model of a bundle with its usual materials.
function Thing(name, model, options)
  local o = {mesh = asset(model), sharedMaterials = {asset "scenery:plain", asset "scenery:pad"}}
  for key, value in pairs(options or {}) do o[key] = value end
  return MeshRenderer(name)(o)
end

-- A whole course to look at: road, start gate and scenery.
function courseObjects(name)
  local list = {Thing("Road", "scenery:" .. name, {sharedMaterials = {asset "scenery:ground", asset "scenery:pad"}})}
  for i, thing in ipairs(sceneryOf(name)) do
    list[i + 1] = Thing(thing.kind .. i, "scenery:" .. thing.kind, {pos = thing.pos, rot = {0, thing.yaw, 0}, scale = thing.scale})
  end
  return list
end

-- A line of text by its id, in the player's language.
function LocalLabel(name, id, options)
  local o = {}
  for key, value in pairs(options or {}) do o[key] = value end
  o[1] = LocalizationText {TextID = id}
  return Label(name, "", o)
end
-- A button whose caption is a text id; scripts bind what it does.
function MenuButton(name, rect, id, tint, icon)
  local body = {
    rect = rect, sprite = ui "button", color = paint(tint or "orange"), Button {pressedScale = 0.95},
    LocalLabel("Text", id, {rect = {fill = true, inset = {icon and 110 or 20, 10, 20, 6}}, fontSize = 46, bold = true, color = paint "white", outlineWidth = 2, outlineColor = paint("ink", 0.55),
      alignment = icon and TextAlign.MiddleLeft or TextAlign.MiddleCenter}),
  }
  if icon then body[#body + 1] = Icon("Icon", {x = 34, w = 62, h = 62, anchor = "left"}, icon) end
  return Image(name)(body)
end
function BackButton() return Image "Back" {rect = {x = 40, y = -36, w = 104, h = 104, anchor = "topleft"}, sprite = ui "button", color = paint "red", Button {pressedScale = 0.92},
  Image "Icon" {rect = {w = 52, h = 52}, rot = {0, 0, 180}, sprite = ui "arrow", raycastTarget = false}} end
