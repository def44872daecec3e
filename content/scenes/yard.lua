-- The yard as a scene, and its description; see content/yard.lua.
File "scenes/yard.xml" (YardDescription())
YardLight "yard_light"
Material "yard_paint" {color = "#ffffff"}
for _, thing in ipairs(yardThings) do YardShape(thing) end
Scene "yard" {
  Camera "Eye" {pos = {0, 4, -9}, rot = {16, 0, 0}, tag = "MainCamera", fieldOfView = 55},
  Component "LightmapDataBehaviour" "Yard" {far = asset ":yard_light", YardScene()},
}
