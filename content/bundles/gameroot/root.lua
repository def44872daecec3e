-- Lives as long as the game runs: the roots of the interface, the loading screen, and what drives it all.
-- The camera hangs under the same root as the canvases it draws, and must not move with them. It stands so that the world's
-- origin is the middle of the screen: panels are shown and parked by their place in the world.
local function layer(name, order, options)
  local o = options or {}
  o.rect, o.layer = true, "UI"
  o[#o + 1] = Canvas {camera = ref "Main/UIRoot/UICamera", sortOrder = order, fitsWhole = true}
  return Object(name)(o)
end

-- The course that comes, a tip and how far it is; over them, on the way to the menu, the first picture.
local function loadingView(path)
  local function part(name) return ref(path .. "/" .. name) end
  -- As large as the widest and the highest screen need it.
  local wide, upright = {w = 2560, h = 1440}, {w = 4551, h = 2560}
  return Image "LoadingView" {
    rect = {fill = true}, color = paint "deep", CanvasGroup {},
    LoadingPercent {percentText = part "Foot/Percent", loadingTips = part "Foot/Tip", courseName = part "Course",
      percentSlider = part "Foot/Bar", _objMixType = part "Mixed", _objGameToMenu = part "ToMenu", _objFirstEnter = part "ToMenu",
      _objNewEntrance = part "First", _objFirstPiaoyi = part "First"},
    Image "NormalFullScreen" {rect = wide, upright = upright, active = false, waitsForSprite = true, raycastTarget = false},
    Panel("Normal", {y = 90, w = 1248, h = 702}, "white"),
    Object "Mixed" {rect = {fill = true}, active = false,
      RawImage "Back" {rect = {fill = true}, texture = asset "builtin:cover", covers = true, raycastTarget = false},
      Image "Frame" {rect = {y = 110, w = 1056, h = 606}, sprite = ui "panel", color = paint "white", raycastTarget = false},
      Image "MixSmall" {rect = {y = 110, w = 1024, h = 576}, raycastTarget = false},
    },
    Cover "First",  -- for beginners, on the way to a race
    Text "Course" {rect = {anchor = "topleft", x = 70, y = -44, w = 1500, h = 140}, fontSize = 104, bold = true, color = paint "white",
      outlineWidth = 5, outlineColor = paint "ink",
      alignment = TextAlign.MiddleLeft, wrap = false, raycastTarget = false},
    Object "Foot" {
      rect = {wide = true, h = 210, anchor = "bottom"},
      Image "Back" {rect = {fill = true}, color = paint("ink", 0.72), raycastTarget = false},
      Text "Tip" {rect = {fill = true, inset = {60, 100, 60, 20}}, fontSize = 42, color = paint "white", raycastTarget = false},
      Slider "Bar" {
        rect = {x = -60, y = 46, w = 1240, h = 36, anchor = "bottom"}, interactable = false, fill = part "Foot/Bar/Way/Fill",
        upright = {x = -60, y = 46, w = 780, h = 36, anchor = "bottom"},
        Image "Back" {rect = {fill = true}, sprite = ui "pill", color = paint("white", 0.25), raycastTarget = false},
        Object "Way" {rect = {fill = true, inset = 5},
          Image "Fill" {rect = {min = {0, 0}, max = {0, 1}}, sprite = ui "pill", color = paint "sun", raycastTarget = false}},
      },
      Text "Percent" {rect = {x = 640, y = 34, w = 150, h = 60, anchor = "bottom"},
        upright = {x = 420, y = 34, w = 150, h = 60, anchor = "bottom"}, fontSize = 42, bold = true, color = paint "sun",
        raycastTarget = false},
    },
    Cover("ToMenu"),
  }
end

Template "GameRootView" {
  Object "Main" {
    -- Beside the roots, so that it finds them when it wakes.
    Object "UIRoot" {
      tag = "UIRoot", layer = "UI",
      layer("MainBackImage", 9, {active = false, RawImage {texture = asset "builtin:cover"}}),
      layer("MainPanel", 10), layer("TopPanel", 11), layer("CoverPanel", 12, {
        Image "KeyFocus" {rect = {}, sprite = ui "focus", raycastTarget = false, KeyFocus {}},
      }), layer("SdkUI", 13, {active = false}),
      Camera "UICamera" {layer = "UI", orthographic = true, orthographicSize = 5, depth = 10, clear = ClearKind.Depth, cullingMask = 32,
        farPlane = 200, pos = {0, 0, -100}},
    },
    Object "UIBack" {Camera "UIBackCamera" {depth = -10, clear = ClearKind.Color, backgroundColor = paint "sky", cullingMask = 0}},
    -- Active, since it is found by name; the script hides it once there is a menu. It continues the picture of the launch view.
    Canvas "LoadingRoot" {rect = true, sortOrder = 20, fitsWhole = true, loadingView "Main/LoadingRoot/LoadingView"},
    Main {},
  },
  Object "EventSystem" {EventSystem {}},
  AudioListener "Ears" {SoundBankUser {bank = "Menu"}, SoundBankUser {bank = "Race"}, SoundBankUser {bank = "Voices"}},
}
