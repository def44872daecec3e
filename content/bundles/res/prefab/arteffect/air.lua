-- What is in the air of a course, near the road.

-- `spots` are metres along the lap and to the right of its middle.
local function air(name, spots, emitter)
  local list = {}
  for i, spot in ipairs(spots) do
    list[i] = ParticleSystem("Air" .. i)(with(emitter, {pos = placeOn(name, spot[1], spot[2]).pos + Vector3(0, spot[3] or 1.5, 0)}))
  end
  Template(name .. "_EffectRoot")(list)
end

-- Paper that is thrown at the start, and petals over the village.
air("palm_bay", {{4, -7, 5}, {4, 7, 5}, {672, -6, 5}, {700, 6, 5}}, {sharedMaterials = {asset "karts:puff"}, rate = 7, lifetime = {3, 5},
  speed = {0.3, 1.2}, size = {0.1, 0.2}, spread = 180, radius = 5,
  startColor = color "#ff7eb6", endColor = color "#ffc93c", gravity = {0.3, -0.5, 0}, largest = 40})
-- Fireflies.
air("owl_pass", {{60, 12}, {180, -12}, {330, 12}, {757, 12}, {880, -12}, {1120, 12}},
  {sharedMaterials = {asset "karts:glow"}, rate = 4, lifetime = {2.5, 4.5}, speed = {0.2, 0.7}, size = {0.16, 0.3},
    spread = 180, radius = 6,
  startColor = color "#e8ff8a", endColor = color("#9fe05a", 0), largest = 24})
-- Petals that the wind has taken.
air("kite_heights", {{30, -9, 4}, {110, 9, 4}, {230, -9, 3}, {374, 9, 4}, {984, 9, 4}, {1274, -9, 4}},
  {sharedMaterials = {asset "karts:puff"}, rate = 7, lifetime = {3, 5}, speed = {0.4, 1.4}, size = {0.1, 0.2}, spread = 180, radius = 6,
  startColor = color "#ffb3c8", endColor = color "#fff0ee", gravity = {0.6, -0.35, 0}, largest = 40})
