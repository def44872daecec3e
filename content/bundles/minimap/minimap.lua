-- The courses from above, by the names of their scenes.
local maps = {}
for _, name in ipairs(courses) do maps["Art_" .. name] = courseMap(name, 256, 22, 13) end
maps.Art_palm_bay_rain = maps.Art_palm_bay
Sprites "minimap" (maps)
