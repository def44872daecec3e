-- Rain on a course: its air, its wet ground, and what falls, shines and splashes there. Dry courses have none of it.

-- A course as it is in the rain, when it has a name of its own.
function rainyCourse(name)
  local function painted(...) return {sharedMaterials = {...}} end
  return changedCourse(name, {Tile = painted(asset "rain:wet", asset "rain:wetpad", asset "rain:wetroad", asset "rain:wetrock"), Cloud = painted(asset "rain:cloud"), Water = painted(asset "rain:water", asset "scenery:surf"),
    Name = {mesh = asset "scenery:board_rainy_bay"}})
end

-- Lamps that burn on such days, every so many metres of the lap, on both sides in turn.
local function lamps(name)
  local list = {}
  for i = 0, math.floor(lapOf(name) / 34) - 1 do
    local along, side = i * 34 + 14, i % 2 == 0 and 1 or -1
    -- Behind the rail; none on another road, or where land is in its way.
    local off = placeOn(name, along)[side > 0 and "right" or "left"] + 0.9
    local foot, light = placeOn(name, along, side * off, 0), placeOn(name, along, side * (off - 3.3), 0.06)
    local ground = groundAt(name, foot.pos.x, foot.pos.z)
    if ground and ground < foot.pos.y + 0.6 then
      list[#list + 1] = Object("Lamp" .. i) {pos = foot.pos, rot = {0, foot.rot.y, 0},
        MeshRenderer "Post" {scale = {side, 1, 1}, mesh = asset "rain:lamp", sharedMaterials = {asset "scenery:plain", asset "scenery:shining"}},
        MeshRenderer "Glow" {pos = {side * -2.4, 5.1, 0}, scale = 1.6, mesh = asset "rain:glow", sharedMaterials = {asset "rain:glow"}, showTo = 130}}
      list[#list + 1] = MeshRenderer("Pool" .. i) {pos = light.pos, rot = light.rot, scale = {3, 1, 4}, mesh = asset "scenery:shade", sharedMaterials = {asset "rain:pool"}, showTo = 60}
    end
  end
  return Object "Lamps" (list)
end

-- The air of such a day, for scenes and for pictures.
rainyAir = {rot = {70, -52, 0}, sunColor = color "#2c3038", skyAmbient = color "#93a1b8", groundAmbient = color "#6c7486",
  skyTop = color "#4d5d78", skyHorizon = color "#a3b1c0", fogColor = color "#98a7b7", fogStart = 25, fogEnd = 420}

-- What stands before a picture of it: clouds' shade, and drops.
function rainBefore(width, height)
  local list, chance = {{box = {0, 0, width, height, 0}, fill = "#46586f", to = "#8496aa", alpha = 0.12}}, chanceFrom(11)
  for i = 2, 90 * width / 480 do
    local x, y, long = chance(width), chance(height), height * 0.035 + chance(20)
    list[i] = {line = {x, y, x + long * 0.25, y + long, height * 0.0045}, fill = "#e8f2fb", alpha = 0.35 + chance() * 0.45}
  end
  return list
end

function rainOn(name)
  local objects = rainyCourse(name)
  objects[#objects + 1] = lamps(name)
  local light = {wetness = 1, cover = asset("scenery:" .. name .. "_rain_cover"), coverArea = coverArea(name)}
  for key, value in pairs(rainyAir) do light[key] = value end
  return {
    objects = objects,
    light = SceneLight "Light" (light),
    rain = Object "Rain" {RzRain {rain_drop_mat = asset "rain:drop", rain_rot = {3, 0, 5}, rain_size = 17, rain_drop_cnt = 190, rain_drop_size = 0.24, rain_grid_len = 2}},
  }
end

-- What the rear wheels of a kart throw up on wet roads, the more the faster it goes.
function WheelSpray()
  local list = {Spray {}}
  for _, side in ipairs {-1, 1} do
    list[#list + 1] = ParticleSystem "Mist" {pos = {side * 0.6, 0.14, -0.9}, rot = {-24, 180 - side * 8, 0}, sharedMaterials = {asset "rain:mist"}, rate = 30, lifetime = {0.16, 0.32}, speed = {2, 4.5},
      size = {0.32, 0.46}, endSize = 1.8, startColor = color("#eef5fc", 0.62), endColor = color("#dfe8f2", 0), spread = 20, radius = 0.08, gravity = {0, 1, 0}, largest = 10}
  end
  return Object "Spray" (list)
end
