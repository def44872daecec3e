-- How Shell Beach looks: a piece of the same coast as Palm Bay.
local bay, look = lookOf "palm_bay", {}
for _, part in ipairs {"paint", "light", "rails", "air", "models", "gate", "arch", "flags", "wheel", "birds", "leaping",
  "balloons", "clouds", "isles"} do look[part] = bay[part] end

look.water = with(bay.water, {level = -0.4})  -- below the inner side of the bends
look.number, look.stars, look.music, look.names = 5, 1, "Play_BGM_ShellBeach", {22}
look.sounds = {{"Play_Sea"}, {"Play_Gulls", 6}}
look.lesson = "TutorialPrefab"  -- here the game also teaches
look.land = {inside = {level = -5, over = 24}, outside = {level = -9, over = 50}, cell = 10.5, beach = 4.4,
  hills = {{-60, 236, 40, 20, 30}, {-302, 176, 42, 30, 28}, {116, 90, 36, 18, 24}, {-226, -100, 42, 24, 30}, {92, -172, 36, 20, 26}}}
look.landmarks = {"sundae", "duck", "pineapple"}
look.woods = {model = "farpalm", count = 190, from = {-345, -210}, to = {160, 290},
  grows = function(x, z, ground) return ground > 3.6 and ground < 30 end}
look.card = {eye = {208, 0, 1.8}, to = {194, 1.4, 2.6}, racers = {{6, 201.6, 0.2, 8}, {0, 195, 3.4}}}

function look.props()
  local list = {}
  for i, at in ipairs {{-120, 90, 40}, {-90, 40, 200}, {-150, 60, 120}} do
    list[i] = Standing("Boat" .. i, "sailboat", {at[1], look.water.level - 0.1, at[2]}, at[3], 1.3)
  end
  local x, z = -144, 195
  list[#list + 1] = Standing("Shell", "shell", {x, groundAt("shell_beach", x, z) - 0.3, z}, 118, 1.7)
  return list
end

return look
