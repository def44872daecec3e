-- Behind the menus: the start of Palm Bay on a bright morning, with a kart on show.
local karts = {}
for i, name in ipairs(kartBodies) do
  karts[i] = OwnKart(name, i - 1)
  karts[i].active = i == 1
end

-- Where the road runs, so that it stands on its wheels.
local stand = placeOn("palm_bay", 8.2, 3.5)
Scene "Game" {
  courseLight "palm_bay",
  Camera "Eye" {pos = {2.6, 3.4, 2.2}, rot = {1.2, -13, 0}, tag = "MainCamera", fieldOfView = 44, farPlane = 1500, cullingMask = 0xffffffdf},
  Object "Course" {courseObjects "palm_bay"},
  Object "Show" {
    pos = stand.pos, rot = {0, 152, 0}, scale = 1.15, Object "Karts" (karts),
  },
}
