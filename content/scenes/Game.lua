-- Behind the menus: the start of Palm Bay on a bright morning, with a kart on show.
local karts = {}
for _, name in ipairs {"pebble", "comet", "acorn", "tugboat", "swallow", "cactus"} do
  karts[#karts + 1] = MeshRenderer(name) {active = name == "pebble", mesh = asset("karts:" .. name), sharedMaterials = {asset "karts:paint", asset "karts:rubber"}}
end

Scene "Game" {
  SceneLight "Light" {rot = {44, 222, 0}, fogStart = 160, fogEnd = 900},
  Camera "Eye" {pos = {3.2, 3.25, 12.4}, rot = {4, -167, 0}, tag = "MainCamera", fieldOfView = 44, cullingMask = 0xffffffdf},
  Object "Course" {
    courseObjects "palm_bay",
    Thing("Gate", "scenery:gate", {pos = {0, 2, 0}}),
    Thing("Island", "scenery:island", {pos = {20, 0, 90}}),
    MeshRenderer "Ocean" {pos = {0, -0.8, 80}, mesh = asset "scenery:ocean", sharedMaterials = {asset "scenery:sea"}},
  },
  Object "Show" {
    pos = {0.5, 2.02, 7.2}, rot = {0, 28, 0}, scale = 1.15, Object "Karts" (karts),
    MeshRenderer "Shade" {pos = {0, 0.03, 0}, scale = {1.35, 1, 1.7}, mesh = asset "scenery:shade", sharedMaterials = {asset "scenery:shade"}},
  },
}
