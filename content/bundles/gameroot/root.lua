-- Lives as long as the game runs: the roots of the interface, the loading screen, and what drives it all.
-- The camera hangs under the same root as the canvases it draws, and must not move with them. It stands so that the world's
-- origin is the middle of the screen: panels are shown and parked by their place in the world.
local function layer(name, order, options)
  local o = options or {}
  o.rect, o.layer = true, "UI"
  o[#o + 1] = Canvas {camera = ref "Main/UIRoot/UICamera", sortOrder = order, fitsWhole = true}
  return Object(name)(o)
end

Template "GameRootView" {
  Object "Main" {
    -- Beside the roots, so that it finds them when it wakes.
    Object "UIRoot" {
      tag = "UIRoot", layer = "UI",
      layer("MainBackImage", 9, {active = false, RawImage {texture = asset "builtin:cover"}}),
      layer("MainPanel", 10), layer("TopPanel", 11), layer("CoverPanel", 12, {
        Image "KeyFocus" {rect = {}, sprite = ui "frame", color = paint "sun", raycastTarget = false, KeyFocus {}},
      }), layer("SdkUI", 13, {active = false}),
      Camera "UICamera" {layer = "UI", orthographic = true, orthographicSize = 5, depth = 10, clear = ClearKind.Depth, cullingMask = 32, farPlane = 200, pos = {0, 0, -100}},
    },
    Object "UIBack" {Camera "UIBackCamera" {depth = -10, clear = ClearKind.Color, backgroundColor = paint "sky", cullingMask = 0}},
    -- Active, since it is found by name; the script hides it once there is a menu. It continues the picture of the launch view.
    Canvas "LoadingRoot" {
      rect = true, sortOrder = 20, fitsWhole = true,
      Cover("LoadingView", {CanvasGroup {}, LoadingPercent {}}),
    },
    Main {},
  },
  Object "EventSystem" {},
  AudioListener "Ears" {SoundBankUser {bank = "Menu"}, SoundBankUser {bank = "Race"}, SoundBankUser {bank = "Voices"}},
}
