-- What the loading screen shows on the way to a race: moments on the courses.
local function moment(name, eye, to, view, racers)
  local look, seen = lookOf(name), courseObjects(name)
  for i, racer in ipairs(racers) do
    local at = placeOn(name, racer[2], racer[3], 0)
    seen[#seen + 1] = Object("Racer" .. i) {pos = at.pos, rot = {at.rot.x, at.rot.y + (racer[4] or 0), at.rot.z}, OwnKart("Kart", racer[1])}
  end
  local from, aim = placeOn(name, eye[1], eye[2], eye[3]).pos, placeOn(name, to[1], to[2], to[3]).pos
  return {size = {1280, 720}, back = look.air.skyHorizon, backTo = look.air.skyTop,
    {photo = seen, eye = {from.x, from.y, from.z}, to = {aim.x, aim.y, aim.z}, view = 46, light = look.air}}
end

Sprites "moments" {
  tip_0 = moment("palm_bay", {40, -2.2, 1.1}, {30, 0.6, 0.9}, 46, {{0, 33.5, -0.6, 8}, {2, 28, 2.6, -4}, {5, 24, -2.4}, {6, 14, 0.5}}),
  tip_1 = moment("owl_pass", {60, 2.4, 1.2}, {50, -0.8, 0.9}, 46, {{1, 53.5, 0.4, -8}, {3, 47, -2.4, 5}, {7, 42, 1.6}}),
  tip_2 = moment("palm_bay", {236, 5, 3.4}, {250, 0, 0.6}, 46, {{4, 246, 1.6, 6}, {1, 252, -1.8, 4}, {7, 262, 1}, {3, 272, -2}}),
}
