-- A yard whose things are files of their own. It exists twice: as a scene, and as the description from which the same is
-- put together piece by piece.
local shapes = {
  yard_ground = {{plane = {26, 26}, steps = 40, color = "#8fc46a", dark = "#8fc46a"}},
  yard_crate = {{box = {1.4, 1.4, 1.4}, at = {0, 0.7, 0}, round = 0.16, color = palette.clay}},
  yard_tree = {
    {lathe = {0.26, 0, 0.18, 1.5}, color = palette.bark},
    {ball = {1.2, 1, 1.2}, at = {0, 2.1, 0}, color = palette.leaf, dark = palette.moss},
    {ball = {0.85, 0.75, 0.85}, at = {0.1, 3, 0.1}, color = "#7ed35e", dark = palette.leaf},
  },
  yard_fence = {{box = {2.9, 0.16, 0.1}, at = {0, 0.95, 0}, color = palette.cream},
    {box = {2.9, 0.16, 0.1}, at = {0, 0.5, 0}, color = palette.cream},
    {box = {0.2, 1.3, 0.2}, at = {-1.4, 0.65, 0}, color = palette.white}},
}
yardThings = {"yard_ground", "yard_crate", "yard_tree", "yard_fence", "yard_sun"}
local air = {sky = "#a9c8ea", fog = {14, 60}, ambient = 0.46}

local sun = {48, -36}  -- how far it looks down, and which way

-- {thing, x, z, turn, scale, group}
local places = {{"yard_ground", 0, 0}, {"yard_crate", -2, 1, 20}, {"yard_crate", -0.5, 1.6, -12}, {"yard_crate", 3.2, -2, 40, 0.8}}
for i = 1, 7 do
  places[#places + 1] = {"yard_fence", (i - 4) * 2.8, 7, 0, 1, "Fence"}
  places[#places + 1] = {"yard_tree", (i - 4) * 3.2, 9 + i * 37 % 3, i * 50, 0.8 + i % 3 * 0.2, "Trees"}
end
places[#places + 1] = {"yard_sun", 0, 0}

-- Light falls on the ground as this picture says, which has the shadows of what stands there.
function YardLight(name)
  local picture = {size = {128, 128}, {box = {0, 0, 128, 128, 0}, fill = "#7d8078"}}
  for _, place in ipairs(places) do
    if place[1] == "yard_crate" or place[1] == "yard_tree" then
      picture[#picture + 1] = {circle = {(place[2] / 26 + 0.5) * 128 + 2, (place[3] / 26 + 0.5) * 128 + 3,
        place[1] == "yard_tree" and 6 or 4}, fill = "#3c4058", soft = 5}
    end
  end
  Picture(name)(picture)
end

-- The thing under this name, with its shape and its paint in the bundle at hand.
function YardThing(thing, name, o)
  o = o or {}
  if thing == "yard_sun" then
    o.tag, o.skyTop, o.skyHorizon, o.fogColor, o.fogStart, o.fogEnd = "Light", color(palette.sky), color(air.sky),
      color(air.sky), air.fog[1], air.fog[2]
    o.skyAmbient, o.groundAmbient = Color(air.ambient, air.ambient, air.ambient, 1), Color(air.ambient, air.ambient, air.ambient, 1)
    o.rot = {sun[1], sun[2], 0}
    return SceneLight(name)(o)
  end
  o.mesh, o.sharedMaterials = asset(":" .. thing), {asset ":yard_paint"}
  return MeshRenderer(name)(o)
end
function YardShape(thing) if shapes[thing] then Model(thing)(shapes[thing]) end end
-- All of one thing, in a bundle of its own.
function YardFile(thing)
  Material "yard_paint" {color = "#ffffff"}
  YardShape(thing)
  Add(YardThing(thing, "main"))
end

function YardScene()
  local objects = {}
  for i, place in ipairs(places) do
    local thing, x, z, turn, scale = unpack(place)
    objects[i] = YardThing(thing, thing,
      {pos = {x, 0, z}, rot = {0, turn or 0, 0}, scale = scale, lightmapIndex = thing == "yard_ground" and 0 or nil})
  end
  return objects
end

function YardDescription()
  local lines = {'<scene name="yard">'}
  local function add(...) lines[#lines + 1] = string.format(...) end
  for _, place in ipairs(places) do
    local thing, x, z, turn, scale, group = unpack(place)
    local isSun = thing == "yard_sun"
    local down, round = math.rad(isSun and sun[1] or 0) / 2, math.rad(isSun and sun[2] or turn or 0) / 2
    local rot = string.format("%.6f,%.6f,%.6f,%.6f", math.cos(round) * math.sin(down), math.sin(round) * math.cos(down),
      -math.sin(round) * math.sin(down), math.cos(round) * math.cos(down))
    add('  <go prefab="%s" pos="%g,0,%g" rot="%s" scale="%g,%g,%g"%s/>', thing, x, z, rot, scale or 1, scale or 1, scale or 1,
      group and ' group="' .. group .. '"' or "")
  end
  add '  <lightmap index="0" far="sun"/>'
  add '  <lm_attrib key="1" index="0" offset="1,1,0,0"/>'
  local sky = color(air.sky)
  add('  <rs fog="1" fogMode="1" fogColor="%g,%g,%g,1" fogStartDistance="%g" fogEndDistance="%g" ambientLight="%g,%g,%g,1"/>', sky.r, sky.g,
    sky.b, air.fog[1], air.fog[2], air.ambient, air.ambient, air.ambient)
  add "</scene>"
  return table.concat(lines, "\n") .. "\n"
end
