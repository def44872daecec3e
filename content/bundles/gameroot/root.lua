-- Lives as long as the game runs: the roots of the interface, the loading screen, and what drives it all.
-- The camera hangs under the same root as the canvases it draws, and must not move with them. It stands so that the world's
-- origin is the middle of the screen: panels are shown and parked by their place in the world.
local function layer(name, order, options)
  local o = options or {}
  o.rect, o.layer = true, "UI"
  o[#o + 1] = Canvas {camera = ref "Main/UIRoot/UICamera", sortOrder = order}
  return Object(name)(o)
end

Template "GameRootView" {
  Object "Main" {
    -- Beside the roots, so that it finds them when it wakes.
    Object "UIRoot" {
      tag = "UIRoot", layer = "UI",
      layer("MainBackImage", 9, {active = false, RawImage {texture = asset "builtin:cover"}}),
      layer("MainPanel", 10), layer("TopPanel", 11), layer("CoverPanel", 12), layer("SdkUI", 13, {active = false}),
      Camera "UICamera" {layer = "UI", orthographic = true, orthographicSize = 5, depth = 10, clear = ClearKind.Depth, cullingMask = 32, farPlane = 200, pos = {0, 0, -100}},
    },
    Object "UIBack" {Camera "UIBackCamera" {depth = -10, clear = ClearKind.Color, backgroundColor = paint "sky", cullingMask = 0}},
    -- Active, since it is found by name; the script hides it once there is a menu. It continues the picture of the launch view.
    Canvas "LoadingRoot" {
      rect = true, sortOrder = 20,
      Object "LoadingView" {
        rect = {fill = true}, LoadingPercent {}, LocalizationRoot {},
        RawImage "Back" {rect = {fill = true}, texture = asset "builtin:cover"},
        Image "Wheel" {rect = {y = 200, w = 300, h = 300}, sprite = ui "wheel", raycastTarget = false},
        Text "Name" {rect = {y = -40, w = 1400, h = 190}, text = "RONDEL", fontSize = 170, bold = true, color = paint "white", outlineWidth = 6, outlineColor = paint "ink"},
        Image "Tip" {
          rect = {y = 120, w = 1500, h = 84, anchor = "bottom"}, sprite = ui "pill", color = paint("ink", 0.6), raycastTarget = false,
          LocalLabel("Text", "LoadingTip_0", {fontSize = 42, color = paint "white"}),
        },
      },
    },
    Main {},
  },
  Object "EventSystem" {},
  AudioListener "Ears" {SoundBankUser {bank = "Menu"}, SoundBankUser {bank = "Race"}, SoundBankUser {bank = "Voices"}},
}
