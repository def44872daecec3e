-- The words that content is written with. Everything becomes plain tables, which the packer turns into assets:
--
--   Template "RankRow" { rect = {w = 320, h = 44}, layer = "UI",
--     Text "Name" { size = 28, color = palette.ink },        an object "Name" with the component Text
--     Object "Group" { Image { sprite = asset ":dot" } } }   an object with the component Image added
--
-- Keys of an object: rect, upright, uprightScale, pos, rot, scale, layer, tag, active. All others are fields of its component.

local function where()
  for level = 3, 12 do
    local info = debug.getinfo(level, "Sl")
    if not info then break end
    if info.currentline > 0 and not info.short_src:find("vocabulary.lua", 1, true) then
      return info.short_src .. ":" .. info.currentline
    end
  end
  return ""
end

local nodeKeys = {rect = true, upright = true, uprightScale = true, pos = true, rot = true, scale = true, layer = true,
  tag = true, active = true}

-- Corners and edges by word; two numbers (0 to 1) for anything else.
local anchors = {
  center = {0.5, 0.5}, left = {0, 0.5}, right = {1, 0.5}, top = {0.5, 1}, bottom = {0.5, 0},
  topleft = {0, 1}, topright = {1, 1}, bottomleft = {0, 0}, bottomright = {1, 0},
}

local rectKeys = {x = true, y = true, w = true, h = true, anchor = true, pivot = true, fill = true, inset = true, wide = true,
  high = true, min = true, max = true}

-- rect = {x, y, w, h, anchor = "topleft", pivot = ...}; with fill = true it covers its parent, less the margins
-- {left, bottom, right, top} of `inset`. "wide" and "high" stretch in one direction only. Gives the lower and upper anchor,
-- the pivot, the position and the size delta.
local function placeOf(rect)
  if rect == true then rect = {fill = true} end
  for key in pairs(rect) do if not rectKeys[key] then error(where() .. ": a rect has no " .. tostring(key), 0) end end
  local at = type(rect.anchor) == "table" and rect.anchor or anchors[rect.anchor or "center"]
    or error(where() .. ": unknown anchor " .. tostring(rect.anchor), 0)
  local low, high = {at[1], at[2]}, {at[1], at[2]}
  if rect.fill or rect.wide then low[1], high[1] = 0, 1 end
  if rect.fill or rect.high then low[2], high[2] = 0, 1 end
  if rect.min then low, high = rect.min, rect.max end
  local pivot = rect.pivot or at
  if type(pivot) == "string" then pivot = anchors[pivot] end
  if rect.fill or rect.min then pivot = rect.pivot or {0.5, 0.5} end
  local x, y, w, h = rect.x or 0, rect.y or 0, rect.w or 0, rect.h or 0
  if rect.inset then
    local i = type(rect.inset) == "number" and {rect.inset, rect.inset, rect.inset, rect.inset} or rect.inset
    w, h = -i[1] - i[3], -i[2] - i[4]
    x, y = i[1] + pivot[1] * w, i[2] + pivot[2] * h
  end
  return {low, high, pivot, {x, y}, {w, h}}
end
local function placeRect(rect)
  local place, out = placeOf(rect), {}
  for i, name in ipairs {"anchorMin", "anchorMax", "pivot", "anchoredPosition", "sizeDelta"} do out[i] = {name, place[i]} end
  return out
end

local function node(name, componentType, body)
  local source = where()
  local made = {isNode = true, name = name, source = source, components = {}, children = {}, placement = {}}
  local fields = {}
  for key, value in pairs(body) do
    if type(key) == "string" and not nodeKeys[key] then
      if not componentType then error(source .. ": an object has no key " .. key, 0) end
      fields[key] = value
    end
  end
  if componentType then made.components[1] = {type = componentType, fields = fields, source = source} end
  for _, part in ipairs(body) do
    if type(part) ~= "table" then error(source .. ": only objects and components belong here", 0) end
    if part.isNode then made.children[#made.children + 1] = part
    elseif part.isComponent then made.components[#made.components + 1] = part
    else for _, inner in ipairs(part) do  -- a list of objects, as functions return them
      local into = inner.isNode and made.children or made.components
      into[#into + 1] = inner end
    end
  end
  made.tag, made.active, made.layer = body.tag, body.active, body.layer
  made.rect = body.rect ~= nil
  if body.rect then made.placement = placeRect(body.rect) end
  -- On a screen that is higher than wide: another rect, another scale, or both.
  if body.upright or body.uprightScale then
    local fields = {}
    if body.upright then fields.wide, fields.upright = placeOf(body.rect), placeOf(body.upright) end
    if body.uprightScale then fields.wideScale, fields.uprightScale = body.scale or 1, body.uprightScale end
    made.components[#made.components + 1] = {type = "UprightPlace", fields = fields, source = source}
  end
  local function place(name, value) if value then made.placement[#made.placement + 1] = {name, value} end end
  place("localPosition", body.pos)
  place("localEulerAngles", body.rot)
  place("localScale", type(body.scale) == "number" and {body.scale, body.scale, body.scale} or body.scale)
  return made
end

-- For classes whose name has a dot, or is also a word of this language.
function Component(typeName)
  if not isComponent(typeName) then error(where() .. ": unknown component " .. typeName, 0) end
  return function(first)
    if type(first) == "string" then return function(body) return node(first, typeName, body or {}) end end
    local fields, enabled = {}, nil
    for key, value in pairs(first or {}) do
      if key == "enabled" then enabled = value else fields[key] = value end
    end
    return {isComponent = true, type = typeName, fields = fields, enabled = enabled, source = where()}
  end
end

function Object(name) return function(body) return node(name, nil, body or {}) end end

function Template(name) return function(body) addTemplate(node(name, nil, body), "template") end end
-- A template made by a function or a component call: Add(Text "Label" {...})
function Add(made) addTemplate(made, "template") end
-- One template under every path by which races and the garage ask for it: Prefab {"Items/Star", "Items/Star_shield"} (made)
function Prefab(paths)
  return function(made) for _, path in ipairs(paths) do addPrefab(path, made) end end
end
function Scene(name) return function(body) addTemplate(node(name, nil, body), "scene") end end

-- A file beside the bundles.
function File(path) return function(text) addFile(path, text) end end

-- A film, which the game finds by this name with the ending ".mp4".
function Film(name) return function(body) addFilm(name, body) end end

-- Another object of the same template, by its path from the root.
function ref(path) return localReference(path) end
-- "bundle:name"; ":name" is in the same bundle.
function asset(text) return assetReference(text, where()) end

-- Binds an event of the interface: on("Panel", "LaunchView.OnClickOk", argument).
function on(path, operation, argument) return {target = ref(path), call = operation, with = argument} end

function color(hex, alpha)
  local r, g, b = hex:match("^#(%x%x)(%x%x)(%x%x)$")
  if not r then error(where() .. ": a colour is written #rrggbb, not " .. hex, 0) end
  return Color(tonumber(r, 16) / 255, tonumber(g, 16) / 255, tonumber(b, 16) / 255, alpha or 1)
end

-- Curves from time, value, time, value ... : smooth through all points, straight from one to the next, or every value
-- until the next one. A gradient goes from number, colour to number, colour.
function smooth(points) return {smooth = points} end
function straight(points) return {straight = points} end
function steps(points) return {steps = points} end
function gradient(stops)
  local made = {times = {}, colors = {}}
  for i = 1, #stops, 2 do made.times[#made.times + 1], made.colors[#made.colors + 1] = stops[i], stops[i + 1] end
  return made
end

-- A list of configuration rows, and a single one, by their names in the game's tables.
function Table(name) return function(rows) setTable(name, rows) end end
Record = Table

-- Words for the kinds of assets that the packer can make: Picture "star" {...}
for _, word in ipairs(assetWords) do
  _G[word] = function(name) return function(body) addAsset(word, name, body, where()) end end
end

setmetatable(_G, {__index = function(_, name)
  if isComponent(name) then return Component(name) end
  local constants = constantsOf(name)
  if constants then
    return setmetatable(constants, {__index = function(_, constant) error(where() .. ": " .. name .. " has no " .. constant, 0) end})
  end
  error(where() .. ": unknown word " .. tostring(name), 0)
end})
