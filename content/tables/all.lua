-- Every table of the game, under its name in the program. Look-ups take a row's place in its list, counted from 0, for
-- its id: `numbered` of rows.lua writes the ids, nobody types them.
local all = {}
for _, file in ipairs {"world", "roads", "karts", "drivers", "decorations", "items", "skills", "opponents", "races",
                       "belongings", "progress", "devices"} do
  for name, rows in pairs(require("tables." .. file)) do
    assert(not all[name], name .. " stands in two files")
    all[name] = rows
  end
end
return all
