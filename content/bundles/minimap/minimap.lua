-- The courses from above, by the names of their scenes, on dark glass like the other news of the HUD.
local maps = {}
for _, name in ipairs(courses) do
  maps["Art_" .. name] = {size = {256, 256}, {box = {0, 0, 256, 256, 18}, fill = palette.ink, alpha = 0.55},
    {group = courseMap(name, smallMap, 22, 13), at = {128 - smallMap / 2, 128 - smallMap / 2}}}
end
maps.Art_palm_bay_rain = maps.Art_palm_bay
Sprites "minimap" (maps)
