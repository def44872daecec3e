-- Behind the menus: the start of Palm Bay on a bright morning, with the player's kart on show.
-- Where the road runs, so that it stands on its wheels.
local stand = placeOn("palm_bay", 12.2, 3.5)
Scene "Game" {
  courseLight "palm_bay",
  Object "CameraGroup" {
    Camera "Main" {pos = {2.6, 3.4, 6.2}, rot = {1.2, -13, 0}, tag = "MainCamera", fieldOfView = 35, farPlane = 1500,
      cullingMask = 0xffffffdf},
  },
  Object "ModelRoot" {
    Object "Background" {Object "Course" {courseObjects "palm_bay"}},
    -- The game poses its turntable by a turn about z, so z points upwards here.
    Object "kartShowCamera" {
      pos = stand.pos, rot = {-90, 287, 0}, scale = 1.15,
      Object "RotRoot" {
        rot = {0, 0, -135}, AutoMoveAndRotate {moveUnitsPerSecond = {space = Space.World}},
        MeshRenderer "Board" {pos = {0, 0, 0.04}, rot = {90, 0, 0}, scale = {1.3, 1, 1.75}, mesh = asset "scenery:shade",
          sharedMaterials = {asset "scenery:shade"}},
        Object "KartShow" {rot = {90, 0, 0}, KartShow {}, KartShowInitData {}},
      },
    },
  },
}
