-- Small helpers that the tables are written with.
local M = {}

-- Gives each row its place in the list as its id.
function M.numbered(rows, field)
  for i, row in ipairs(rows) do row[field or "id"] = i - 1 end
  return rows
end

-- A copy of `row` with some fields changed.
function M.with(row, changes)
  local copy = {}
  for key, value in pairs(row) do copy[key] = value end
  for key, value in pairs(changes or {}) do copy[key] = value end
  return copy
end

function M.map(list, make)
  local made = {}
  for i, value in ipairs(list) do made[i] = make(value, i - 1) end
  return made
end

-- The place of the row that has this name.
function M.placeOf(rows, name, field)
  for i, row in ipairs(rows) do
    if row[field or "name"] == name then return i - 1 end
  end
  error("no row is called " .. tostring(name), 2)
end

-- Items and skills are put together from parts, each a kind with up to two numbers. In the tables a part takes three
-- fields: `physicComp = {body.roll, 42}` becomes physicComp, physicCompParam1 and physicCompParam2. "_hold" and "_back" go
-- to the end of all three names.
function M.spreadParts(row)
  local flat = {}
  for key, value in pairs(row) do
    local part, variant = key:match("^(%a+Comp)(_?%a*)$")
    if part and type(value) == "table" then
      flat[part .. variant] = value[1]
      flat[part .. "Param1" .. variant] = value[2]
      flat[part .. "Param2" .. variant] = value[3]
    else
      flat[key] = value
    end
  end
  flat.effects = M.map(row.effects or {}, function(effect)
    return {effectComp = effect[1], effectCompParam1 = effect[2], effectCompParam2 = effect[3], effectCompParam3 = effect[4]}
  end)
  return flat
end

return M
