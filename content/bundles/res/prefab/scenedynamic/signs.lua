-- What answers karts beside a road: signs that light up for a drift, and a barrier.

-- ---- signs: arrows that point to the right, and the frame around them ----

local function arrows(name, back, backTo, ink)
  local list = {size = {256, 128}, back = back, backTo = backTo}
  for i = 0, 2 do
    local x = 34 + i * 68
    list[i + 1] = {poly = {x, 20, x + 26, 20, x + 58, 64, x + 26, 108, x, 108, x + 32, 64}, fill = ink, soft = 2}
  end
  Picture(name)(list)
end
arrows("arrows", "#2b4a74", "#22314f", "#8fb4cc")
arrows("litarrows", "#ff4a2a", "#ff9a1f", "#fffbe0")
Material "face" {texture = asset ":arrows"}
Material "litface" {shader = "Unlit", texture = asset ":litarrows"}
Material "frame" {color = color "#b9c8d6"}
Material "litframe" {shader = "Unlit", color = color "#ffe25a"}

Model "face" {{plane = {4.4, 2.2}, turn = {90, 0, 0}, color = "#ffffff", dark = "#ffffff"}}
local rim = {{tube = {0.1, -2.3, -1.2, 0, -2.3, 1.2, 0, 2.3, 1.2, 0, 2.3, -1.2, 0, -2.3, -1.2, 0}, steps = 4,
  color = "#ffffff", dark = "#ffffff"}}
for i = 0, 6 do
  for _, y in ipairs {-1.2, 1.2} do
    rim[#rim + 1] = {ball = 0.19, steps = 3, at = {i * 0.767 - 2.3, y, 0.06}, color = "#ffffff", dark = "#ffffff"}
  end
end
Model "frame" (rim)
Model "stand" {
  {box = {4.5, 2.3, 0.12}, at = {0, 3.1, -0.1}, color = "#33476b", dark = "#22314f"},
  pairOf {{lathe = {0.13, -4, 0.11, 2}, steps = 5, at = {1.4, 0, -0.1}, color = "#ffffff", dark = "#c9d6e6"}},
}

-- Three of them on the outer side of each bend. Whoever comes sees them light up one after the other, each from some thirty
-- metres before it on.
local function signs(name)
  local group = {DriftMarkManager {A1NormalMat = asset ":face", A1SpecialMat = asset ":litface", A2NormalMat = asset ":frame",
    A2SpecialMat = asset ":litframe"}}
  for _, bend in ipairs(bendsOf(name)) do
    for _, off in ipairs {-10, 4, 18} do
      local foot, zones = placeOn(name, bend.middle + off, -bend.side * 12.6), {}
      -- They look at whoever comes, and not straight back along the road.
      local function part(model, material, high)
        return MeshRenderer "Part" {pos = {foot.pos.x, foot.pos.y + high * 1.5, foot.pos.z},
          rot = {0, foot.rot.y + 180 - bend.side * 24, 0}, scale = {-bend.side * 1.5, 1.5, 1.5}, mesh = asset(":" .. model),
          sharedMaterials = {asset(material)}, showTo = 170}
      end
      for i = 1, 3 do
        local middle = placeOn(name, bend.middle + off + 5 - i * 11)
        zones[i] = Object("Zone" .. i) {pos = middle.pos, rot = middle.rot,
          BoxCollider {isTrigger = true, center = {0, 3, 0}, size = {26, 8, 12}}, DriftMarkTrigger {}}
      end
      group[#group + 1] = Object("Sign" .. #group) {DriftMarkObject {}, Object "A1" {part("face", ":face", 3.1)},
        Object "A2" {part("frame", ":frame", 3.1)}, part("stand", "scenery:plain", 0), Object "Zones" (zones)}
    end
  end
  return group
end

-- ---- the barrier that courseBarrier puts on a road ----

local arm = {{box = {0.5, 0.6, 1.1}, round = 0.1, at = {0, 0, 0.5}, color = "#33476b", dark = "#22314f"}}
for i = 0, 7 do
  local tint = i % 2 == 0 and "#ff5f58" or "#ffffff"
  arm[i + 2] = {box = {0.16, 0.34, 1.28}, at = {0, 0, -0.64 - i * 1.28}, color = tint, dark = tint}
end
Model "arm" (arm)
Model "armpost" {{lathe = {0.34, -3, 0.3, 1.5, 0, 1.75}, steps = 7, color = "#ffffff", dark = "#c9d6e6"},
  {ball = 0.22, steps = 4, at = {0, 1.9, 0}, color = "#ffc93c", dark = "#ff9a2e"}}

Template "Art_palm_bay_PYRoot" {Object "Signs" (signs "palm_bay"), courseBarrier("palm_bay", 84)}
Template "Art_palm_bay_rain_PYRoot" {Object "Signs" (signs "palm_bay")}  -- this course always has its barrier
Template "Art_shell_beach_PYRoot" {Object "Signs" (signs "shell_beach")}
