-- One page for each thing that can be seen, touched or read. For looking, and for the pictures of the tests.

local pages = {"Widgets", "Texts", "World", "Looks", "Motion", "List", "Fingers", "Chat", "Guide", "Pages", "Cards", "Grid", "Fades",
  "Moves", "Photo", "Atlas", "Panel", "Films"}
local worlds = {Looks = true, Motion = true}  -- pages with a place and a camera of their own

local tabs = {}
for i, page in ipairs(pages) do
  tabs[i] = Image(page) {
    rect = {w = 184, h = 54}, sprite = ui "pill", color = paint("white", 0.35),
    Toggle {isOn = i == 1, graphic = ref("Canvas/Tabs/" .. page .. "/On"), group = ref "Canvas/Tabs",
      onValueChanged = {on("Canvas/Pages/" .. page, "SceneObject.SetActive"), worlds[page] and on(page, "SceneObject.SetActive") or nil}},
    Image "On" {rect = {fill = true}, sprite = ui "pill", color = paint "white", raycastTarget = false},
    Label("Text", page, {bold = true, fontSize = 30}),
  }
end

local function page(name)
  return function(body)
    body.rect, body.active = {fill = true}, name == "Widgets"
    return Object(name)(body)
  end
end

local colours = {"red", "orange", "sun", "leaf", "mint", "sky", "sea", "plum", "pink", "clay"}

local swatches = {GridLayoutGroup {cellSize = {104, 104}, spacing = {14, 14}, columns = 5}}
for i, name in ipairs(colours) do
  swatches[i + 1] = Image(name) {rect = {w = 10, h = 10}, sprite = ui "panel", color = paint(name),
    Icon("Icon", {w = 60, h = 60}, i % 2 == 0 and "star" or "coin")}
end
swatches.rect = {x = 60, y = -20, w = 590, h = 230, anchor = "center", pivot = "left"}

local widgets = page "Widgets" {
  Panel("Card", {x = -440, y = -40, w = 760, h = 780}, "paper", {
    Label("Title", "Controls", {rect = {y = -24, h = 70, wide = true, anchor = "top"}, fontSize = 48, bold = true}),
    PushButton("Push", {y = -120, w = 420, h = 120, anchor = "top"}, "Press me",
      on("Canvas/Pages/Widgets/Card/Answer", "Text.SetText", "Thank you!"), "orange"),
    Text "Answer" {rect = {y = -250, w = 420, h = 60, anchor = "top"}, text = "", fontSize = 44, color = paint "sea", bold = true},
    SlideBar("Canvas/Pages/Widgets/Card/Volume", {y = 60, w = 560, h = 60},
      {value = 0.7, changed = on("Canvas/Pages/Widgets/Card/Answer", "Text.SetText")}),
    SlideBar("Canvas/Pages/Widgets/Card/Steps", {y = -30, w = 560, h = 60}, {min = 1, max = 5, value = 3, whole = true, tint = "orange"}),
    TickBox("Canvas/Pages/Widgets/Card/Tick", {x = -180, y = -130, w = 84, h = 84}, {on = true}),
    Label("TickText", "Show the ghost", {rect = {x = 60, y = -130, w = 360, h = 80}, alignment = TextAlign.MiddleLeft}),
    Image "Field" {
      rect = {y = -250, w = 560, h = 84}, sprite = ui "slot",
      InputField {textComponent = ref "Canvas/Pages/Widgets/Card/Field/Text",
        placeholder = ref "Canvas/Pages/Widgets/Card/Field/Hint", characterLimit = 16},
      Label("Text", "", {rect = {fill = true, inset = {24, 8, 24, 8}}, alignment = TextAlign.MiddleLeft}),
      Label("Hint", "Your name", {rect = {fill = true, inset = {24, 8, 24, 8}}, alignment = TextAlign.MiddleLeft,
        color = paint("slate", 0.7)}),
    },
  }),
  Object "Swatches" (swatches),
  Object "Bars" {
    rect = {x = 60, y = -270, w = 800, h = 130, anchor = "center", pivot = "left"},
    HorizontalLayoutGroup {spacing = 16, alignment = TextAlign.MiddleLeft, expandWidth = true, controlHeight = false},
    Panel("A", {w = 120, h = 110}, "sky"), Panel("B", {w = 120, h = 110}, "mint"), Panel("C", {w = 120, h = 110}, "sun"),
  },
  Object "Fills" {
    rect = {x = 60, y = 210, w = 800, h = 180, anchor = "center", pivot = "left"},
    Image "Round" {rect = {anchor = "left", w = 160, h = 160}, sprite = ui "coin", fillMethod = FillMethod.Radial, fillAmount = 0.7},
    Image "Flat" {rect = {x = 200, anchor = "left", w = 160, h = 160}, sprite = ui "star",
      fillMethod = FillMethod.Horizontal, fillAmount = 0.5},
    Object "Faded" {rect = {x = 400, anchor = "left", w = 160, h = 160}, CanvasGroup {alpha = 0.4}, Icon("Star", {fill = true}, "star")},
    Object "Clipped" {rect = {x = 600, anchor = "left", w = 110, h = 110}, RectMask {},
      Icon("Gear", {x = 30, y = 30, w = 150, h = 150}, "gear", "plum")},
  },
}

local texts = page "Texts" {
  Panel("Card", {y = -40, w = 1640, h = 800}, "paper", {
    VerticalLayoutGroup {padding = {left = 60, right = 60, top = 44, bottom = 40}, spacing = 22, controlWidth = true,
      controlHeight = true, expandWidth = true},
    Label("Title", "卡丁车 · 卡丁車 · Karts", {rect = {h = 10}, fontSize = 76, bold = true, color = paint "sea"}),
    Label("Cn", "漂移过弯可以积攒氮气。松开方向键之前，点燃它，冲出弯道！", {rect = {h = 10}, alignment = TextAlign.UpperLeft}),
    Label("Tw", "甩尾過彎可以累積氮氣。放開方向鍵之前，點燃它，衝出彎道！", {rect = {h = 10}, alignment = TextAlign.UpperLeft}),
    Label("En", "Drifting through a bend fills the boost. Light it before you let go of the wheel, and shoot out of the corner: "
      .. "whoever waits too long will see the others leave.", {rect = {h = 10}, alignment = TextAlign.UpperLeft}),
    Label("Rich", "<color=#f2545b>Red</color>, <size=56>large</size>, <b>bold</b> and <color=#1f86d6><b>both</b></color>",
      {rect = {h = 10}, alignment = TextAlign.UpperLeft}),
    Label("Outlined", "FINISH!", {rect = {h = 10}, fontSize = 120, bold = true, color = paint "sun", outlineWidth = 4,
      outlineColor = paint "ink"}),
    Label("Right", "01:23.456", {rect = {h = 10}, alignment = TextAlign.UpperRight, fontSize = 54, bold = true}),
  }),
}

local rows = {VerticalLayoutGroup {spacing = 12, controlWidth = true, expandWidth = true}, ContentSizeFitter {}}
for i = 1, 30 do
  rows[i + 2] = Image("Row" .. i) {
    rect = {h = 96, w = 10}, sprite = ui "flat", color = paint(i % 2 == 0 and "white" or "mist"),
    Label("Place", tostring(i), {rect = {x = 30, w = 90, high = true, anchor = "left"}, bold = true,
      color = paint "orange", fontSize = 46}),
    Label("Name", "Driver " .. i, {rect = {fill = true, inset = {150, 0, 30, 0}}, alignment = TextAlign.MiddleLeft}),
    Label("Time", string.format("1:%02d.%03d", 10 + i, i * 137 % 1000),
      {rect = {x = -30, w = 300, high = true, anchor = "right"}, alignment = TextAlign.MiddleRight}),
  }
end
rows.rect = {wide = true, anchor = "top", h = 100}

local list = page "List" {
  Panel("Card", {y = -40, w = 1100, h = 800}, "paper", {
    ScrollRect {content = ref "Canvas/Pages/List/Card/View/Rows", viewport = ref "Canvas/Pages/List/Card/View"},
    Object "View" {rect = {fill = true, inset = {30, 34, 30, 30}}, RectMask {}, Object "Rows" (rows)},
  }),
}

local fingers = page "Fingers" {
  Panel("Card", {y = -40, w = 1300, h = 500}, "paper", {
    Label("Title", "Drag both at once", {rect = {y = -30, h = 80, wide = true, anchor = "top"}, fontSize = 50, bold = true}),
    SlideBar("Canvas/Pages/Fingers/Card/Left", {x = -320, w = 520, h = 80}, {value = 0.2, tint = "red"}),
    SlideBar("Canvas/Pages/Fingers/Card/Right", {x = 320, w = 520, h = 80}, {value = 0.8, tint = "sky"}),
  }),
}

local function counter(name, x, caption)
  return Label(name, "0", {
    rect = {x = x, y = 90, w = 300, h = 100, anchor = "bottom"}, fontSize = 90, bold = true, color = paint "white", outlineWidth = 4,
    outlineColor = paint "ink",
    Label("Caption", caption, {rect = {y = -60, w = 300, h = 50, anchor = "bottom"}, bold = true})})
end
local motion = page "Motion" {
  PushButton("Wave", {y = 60, w = 360, h = 110, anchor = "bottom"}, "Wave!", on("Motion/Greeter", "Animator.SetTrigger", "wave"), "orange"),
  counter("Walked", 640, "Rounds"), counter("Shot", -640, "Shots"),
}

Model "garden" {
  {plane = {60, 60}, steps = 12, color = "#7cc85a", dark = "#7cc85a"},
}
Model "tree" {
  {lathe = {0.24, 0, 0.16, 1.4}, color = palette.bark},
  {ball = {1.1, 0.9, 1.1}, at = {0, 1.9, 0}, color = palette.leaf, dark = palette.moss},
  {ball = {0.8, 0.7, 0.8}, at = {0.1, 2.7, 0.1}, color = "#7ed35e", dark = palette.leaf},
}
Model "ball" {{ball = 0.8, steps = 16, color = "#ffffff", dark = "#ffffff"}}
Model "crate" {{box = {1.4, 1.4, 1.4}, round = 0.18, color = "#ffffff", dark = "#e8e8f0"}}

Material "ground" {color = "#ffffff"}
local looks = {
  {"matte", {color = palette.red}},
  {"glossy", {color = palette.sea, gloss = 0.9}},
  {"glass", {shader = "Transparent", color = color("#8fe3ff", 0.45), gloss = 0.8}},
  {"lamp", {shader = "Unlit", color = palette.sun}},
  {"water", {shader = "Water", color = color(palette.sky, 0.8)}},
}
local things = {}
for i, look in ipairs(looks) do
  Material(look[1])(look[2])
  things[#things + 1] = MeshRenderer(look[1]) {pos = {(i - 3) * 2.1, 0.85, 0}, mesh = asset ":ball",
    sharedMaterials = {asset(":" .. look[1])}}
end
for i = 1, 14 do
  local angle = i / 14 * math.pi - 0.1
  things[#things + 1] = MeshRenderer("Tree" .. i) {
    pos = {math.cos(angle) * (9 + i % 3), 0, 3 + math.sin(angle) * (8 + i % 4)}, scale = 0.8 + i % 4 * 0.25, rot = {0, i * 50, 0},
    mesh = asset ":tree", sharedMaterials = {asset ":ground"}}
end

Scene "gallery" {
  SceneLight "Light" {rot = {48, -36, 0}},
  Camera "Eye" {pos = {0, 2.6, -8.5}, rot = {10, 0, 0}, tag = "MainCamera", fieldOfView = 50},
  Object "World" {
    MeshRenderer "Ground" {mesh = asset ":garden", sharedMaterials = {asset ":ground"}},
    Object "Things" (things),
    MeshRenderer "Crate" {pos = {-3.2, 0.7, 3}, rot = {0, 30, 0}, mesh = asset ":crate", sharedMaterials = {asset ":matte"}},
    ParticleSystem "Sparks" {pos = {3.2, 0.2, -2.5}, rot = {-90, 0, 0}, sharedMaterials = {asset ":spark"}, rate = 60,
      lifetime = {0.8, 1.4}, speed = {4, 6}, size = {0.18, 0.3}, startColor = paint "sun", endColor = paint("red", 0),
      gravity = {0, -6, 0}, spread = 18},
    ParticleSystem "Smoke" {pos = {-3.2, 0.6, -2.5}, rot = {-90, 0, 0}, sharedMaterials = {asset ":smoke"}, rate = 12, lifetime = {2, 3},
      speed = {0.8, 1.3}, size = {0.5, 0.8}, endSize = 2.4, startColor = paint("white", 0.6), endColor = paint("mist", 0), spread = 12},
  },
  LooksWorld(),
  MotionWorld "Canvas/Pages/Motion/",
  PhotoWorld(),
  Canvas "Canvas" {
    rect = true, leastWidth = 1920,
    Object "Pages" {rect = {fill = true}, widgets, texts, page "World" {}, page "Looks" (LooksPage()), motion, list, fingers,
      page "Chat" (ChatPage()), page "Guide" (GuidePage()), page "Pages" (SnapPage()), page "Cards" (CardsPage()), page "Grid" (GridPage()),
      page "Fades" (FadesPage()), page "Moves" (MovesPage()),
      page "Photo" (PhotoPage()), page "Atlas" (AtlasPage()), page "Panel" (PanelPage()), page "Films" (FilmsPage())},
    Object "Tabs" {rect = {y = -12, w = 1800, h = 116, anchor = "top"}, ToggleGroup {},
      GridLayoutGroup {cellSize = {184, 54}, spacing = {16, 8}, columns = 9, alignment = TextAlign.UpperCenter}, tabs},
  },
}
