-- Rain on a course: its air, its wet ground, and what falls, shines and splashes there. Dry courses have none of it.

-- A course as it is in the rain, when it has a name of its own.
function rainyCourse(name)
  local function painted(...) return {sharedMaterials = {...}} end
  return changedCourse(name, {Tile = painted(asset "rain:wet", asset "rain:wetpad", asset "rain:wetroad", asset "rain:wetrock"),
    Cloud = painted(asset "rain:cloud"), Water = painted(asset "rain:water", asset "scenery:surf"),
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
        MeshRenderer "Post" {scale = {side, 1, 1}, mesh = asset "rain:lamp",
          sharedMaterials = {asset "scenery:plain", asset "scenery:shining"}},
        MeshRenderer "Glow" {pos = {side * -2.4, 5.1, 0}, scale = 1.6, mesh = asset "rain:glow",
          sharedMaterials = {asset "rain:glow"}, showTo = 130}}
      list[#list + 1] = MeshRenderer("Pool" .. i) {pos = light.pos, rot = light.rot, scale = {3, 1, 4}, mesh = asset "scenery:shade",
        sharedMaterials = {asset "rain:pool"}, showTo = 60}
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
  local puddles = asset("rain:" .. name .. "_puddles")
  objects[#objects + 1] = MeshRenderer "Puddles" {mesh = puddles, sharedMaterials = {asset "rain:puddle"}}
  local light = with(rainyAir, {wetness = 1, cover = asset("scenery:" .. name .. "_rain_cover"), coverArea = coverArea(name)})
  return {
    objects = objects,
    light = SceneLight "Light" (light),
    rain = Object "Rain" {RzRain {rain_drop_mat = asset "rain:drop", rain_rot = {3, 0, 5}, rain_size = 17, rain_drop_cnt = 160,
      rain_drop_size = 0.24, rain_grid_len = 2}},
  }
end

-- What the rear wheels of a kart throw up on wet roads, the more the faster it goes, and to the sides in a puddle.
function WheelSpray()
  local function side(name, which, turn, more)
    return ParticleSystem(name)(with({pos = {which * 0.6, 0.14, -0.9}, rot = turn, sharedMaterials = {asset "rain:mist"}, radius = 0.08,
      startColor = color("#eef5fc", 0.62), endColor = color("#dfe8f2", 0)}, more))
  end
  local mist, splash = {Spray {}}, {Spray {puddlesAlone = true}}
  for _, which in ipairs {-1, 1} do
    mist[#mist + 1] = side("Mist", which, {-24, 180 - which * 8, 0}, {rate = 30, lifetime = {0.16, 0.32}, speed = {2, 4.5},
      size = {0.32, 0.46}, endSize = 1.8, spread = 20, gravity = {0, 1, 0}, largest = 10})
    splash[#splash + 1] = side("Splash", which, {-50, which * 100, 0}, {rate = 90, lifetime = {0.3, 0.5}, speed = {4, 7},
      size = {0.28, 0.5}, endSize = 1.6, spread = 24, gravity = {0, -11, 0}, largest = 45})
  end
  return Object "Spray" {Object "Mist" (mist), Object "Splash" (splash)}
end
