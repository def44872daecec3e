-- Screens of older menus, for the scene "screens". The program finds their parts by the names that they have here.

-- A canvas of a page, in place of the menu's own.
function PageCanvas(name, parts, o)
  parts.rect, parts.layer = true, "UI"
  table.insert(parts, 1, Canvas(with({sortOrder = 10, fitsWhole = true}, o)))
  return Object(name)(parts)
end

local left = TextAlign.MiddleLeft
local function words(name, text, rect, size, o)
  o = o or {}
  o.rect, o.fontSize = rect, size
  if o.fits == nil then o.fits = o.wrap == false end
  return Label(name, text, o)
end
-- Buttons for which the program itself listens.
local function button(name, rect, text, tint, size)
  return Image(name) {rect = rect, sprite = ui "button", color = paint(tint or "sky"), Button {pressedScale = 0.95},
    words("Text", text, {fill = true, inset = {10, 6, 10, 4}}, size or 40,
      {bold = true, color = paint "white", outlineWidth = 2, outlineColor = paint("ink", 0.55)})}
end
local function arrow(name, rect, turn)
  return Image(name) {rect = rect, sprite = ui "button", color = paint "sky", Button {pressedScale = 0.92},
    Image "Icon" {rect = {w = 40, h = 40}, rot = {0, 0, turn or 0}, sprite = ui "arrow", raycastTarget = false}}
end
local function back()
  return Image "BackButton" {rect = {x = 24, y = -24, w = 92, h = 92, anchor = "topleft"}, sprite = ui "button", color = paint "red",
    Button {pressedScale = 0.92}, Image "Icon" {rect = {w = 46, h = 46}, rot = {0, 0, 180}, sprite = ui "arrow", raycastTarget = false}}
end
-- A list that scrolls: View/Content, as older menus name them.
local function scrolling(path, rect, layout, cell)
  return Object(path:match "[^/]+$") {rect = rect,
    Object "Viewport" {rect = {fill = true}, RectMask {}, TouchArea {}, ScrollRect {content = ref(path .. "/Viewport/Content")}, cell or {},
      Object "Content" {rect = {anchor = "top", wide = true, h = 100}, layout, ContentSizeFitter {}}}}
end

-- ---- putting karts together ----

-- Six axes: speed, weight, handling, grip, rough ground, acceleration.
local function radar(rect)
  local parts = {rect = rect, sprite = ui "panel", color = paint("white", 0.92), raycastTarget = false}
  local web = {rect = {w = 190, h = 190}, RectMask {}}
  -- The program fills the first chart that it finds.
  web[2] = Object "Figures" {rect = {w = 176, h = 176}, UIFactoryRadarView {values = {0, 0, 0, 0, 0, 0}, minSpeed = 85, maxSpeed = 110,
    minAcc = 5, maxAcc = 17, minWeight = 60, maxWeight = 180, operBase = 5, useStateLine = true, lineColor = paint("slate", 0.5),
    lineWidth = 1.5, lineLength = 1, color = paint("orange", 0.75), raycastTarget = false}}
  for i = 1, 3 do
    web[i + 2] = Object("Ring" .. i) {rect = {w = 176, h = 176}, UIFactoryRadarView {values = {i / 3, i / 3, i / 3, i / 3, i / 3, i / 3},
      isFill = false, fillPercent = 1 - 0.05 / i, color = paint("slate", 0.5), raycastTarget = false}}
  end
  parts[1] = Object "Web" (web)
  for i, name in ipairs {"Speed", "Weight", "Handling", "Grip", "Rough", "Start"} do
    local angle = (i - 1) * math.pi / 3
    parts[i + 1] = words(name, name, {x = math.cos(angle) * 120, y = math.sin(angle) * 112, w = 76, h = 26}, 19,
      {color = paint "slate", wrap = false})
  end
  return Image "Radar" (parts)
end
local function row(name, parts)
  return Image(name) {rect = {w = 330, h = 70}, active = false, sprite = ui "flat", color = paint "white", raycastTarget = false,
    LayoutElement {preferredWidth = 330, preferredHeight = 70}, parts}
end

local pictures = {driver = {}, kart = {}, wheel = {}}
for i, name in ipairs(kartDrivers) do pictures.driver[i] = asset("ui/garage:" .. name) end
for i, name in ipairs(kartBodies) do pictures.kart[i] = asset("ui/garage:" .. name) end
for i, wheel in ipairs(kartWheels) do pictures.wheel[i] = asset("ui/garage:" .. wheel.name) end

-- Laid out for 1334 x 750. `buttons`: what else lies on it.
function AssemblyPanel(buttons)
  local at = "UI_Factory/"
  local function tab(name, y, icon)
    return Image(name) {rect = {x = -519, y = y, w = 228, h = 96}, sprite = ui "button", Button {},
      Icon("Icon", {w = 56, h = 56}, icon, "slate")}
  end
  local plans = {rect = {x = 0, y = -250, w = 620, h = 80}, HorizontalLayoutGroup {spacing = 12, alignment = TextAlign.MiddleCenter}}
  for i = 0, 3 do
    plans[#plans + 1] = Image(tostring(i)) {rect = {w = 80, h = 74}, sprite = ui "button", Button {pressedScale = 0.95},
      words("Text", tostring(i + 1), {fill = true}, 34, {bold = true})}
  end
  plans[#plans + 1] = button("Save", {w = 250, h = 74}, "Save", "leaf", 26)
  local function plan(i) return ref(at .. "AssemblePanel/Plans/" .. i) end
  return PageCanvas("UI_Factory", {
    UIFactoryView {
      charTextture = pictures.driver, kartTexture = pictures.kart, wheelTexture = pictures.wheel,
      myTex = {asset "builtin:flat", asset "builtin:button"}, KartShowPanel = ref(at .. "KartDisplayShow"),
      ItemParts = ref(at .. "AssemblePanel/Part"), ItemPartsExtra = ref(at .. "AssemblePanel/Extra"),
      ItemPartsParent = ref(at .. "AssemblePanel/Places/Viewport/Content"),
      ItemPartDetailParent = ref(at .. "AssemblePanel/Owned"), s1 = plan(0), s2 = plan(1), s3 = plan(2), s4 = plan(3),
      saveText = ref(at .. "AssemblePanel/Plans/Save/Text"),
    },
    Object "MainObjects" {rect = {w = 1334, h = 750},
      tab("CharacterButton", 170, "headicon"), tab("KartButton", 50, "karticon"), tab("WheelButton", -70, "wheel"),
      scrolling(at .. "MainObjects/Scroll View", {x = -262, y = 30, w = 164, h = 470},
        GridLayoutGroup {cellSize = {160, 104}, spacing = {0, 10}, columns = 1},
        Image "Item" {rect = {w = 160, h = 104}, sprite = ui "flat", color = paint("white", 0.92),
          Image "Icon" {rect = {w = 140, h = 90}, raycastTarget = false},
          words("Text", "", {x = -10, w = 60, h = 36, anchor = "bottomright"}, 26, {bold = true})}),
      button("AssembleBtn", {x = 470, y = -246, w = 300, h = 84}, "Parts", "plum", 36),
    },
    Object "AssemblePanel" {rect = {w = 1334, h = 750}, active = false,
      row("Part", {Object "BasicInfos" {rect = {fill = true}, words("PartsName", "", {x = 16, w = 300, h = 60, anchor = "left"}, 28,
        {bold = true, alignment = left, wrap = false}), words("Info", "", {x = -16, w = 90, h = 60, anchor = "right"}, 24)}}), row "Extra",
      scrolling(at .. "AssemblePanel/Places", {x = -440, y = 20, w = 340, h = 440}, VerticalLayoutGroup {spacing = 10}),
      Object "Owned" {rect = {w = 10, h = 10}}, Object "Plans" (plans),
    },
    Object "KartDisplayShow" {rect = {x = 199, y = -43, w = 480, h = 330}, Object "RotPad" {rect = {fill = true}, TouchArea {}}},
    radar {x = 500, y = 190, w = 320, h = 290}, back(), buttons,
  }, {referenceResolution = {1334, 750}, fitsWhole = false, leastWidth = 1334})
end

-- ---- how to race ----

local screen = "UI_ModelSelect"
local function call(operation, argument) return on(screen, "UIModelSelectView." .. operation, argument) end
local function card(name, parts) return Panel(name, {y = 40, w = 1000, h = 860}, "paper", parts) end
-- Hidden at first.
local function hidden(node) node.active = false return node end
local function cup(name)
  return Image(name) {rect = {w = 400, h = 130}, active = false, sprite = ui "flat", color = paint "mist",
    Icon("Icon", {x = 20, w = 80, h = 80, anchor = "left"}, "star"), words("Text", "Cup", {x = 50, w = 220, h = 70}, 40, {bold = true})}
end

function ModesPage()
  local modes = {GridLayoutGroup {cellSize = {440, 220}, spacing = {30, 30}, columns = 2, alignment = TextAlign.UpperCenter},
    ContentSizeFitter {}, rect = {anchor = "top", wide = true, h = 100}}
  for i, mode in ipairs {{"Cell", "flagicon", "orange"}, {"Cell1", "globe", "leaf"}, {"Cell2", "headicon", "plum"},
      {"Cell3", "again", "sky"}, {"Cell4", "star", "red"}} do
    modes[#modes + 1] = Image(mode[1]) {rect = {w = 440, h = 220}, sprite = ui "button", color = paint(mode[3]),
      Button {pressedScale = 0.96}, Icon("Icon", {y = 30, w = 90, h = 90}, mode[2]),
      words("Text", ({Cell2 = "Ghosts", Cell3 = "Against the clock", Cell4 = "Match"})[mode[1]] or "",
        {y = 16, w = 410, h = 56, anchor = "bottom"}, 36,
        {bold = true, color = paint "white", outlineWidth = 2, outlineColor = paint("ink", 0.55)})}
  end
  local function stepper(name, y, text, value)
    return Object(name) {rect = {y = y, w = 640, h = 100, anchor = "top"},
      words("Title", text, {w = 150, h = 80, anchor = "left"}, 38, {color = paint "slate", alignment = left}),
      arrow("LeftBtn", {x = 170, w = 90, h = 90, anchor = "left"}, 180),
      words(value, "", {x = 85, w = 250, h = 80}, 46, {bold = true, wrap = false}),
      arrow("RightBtn", {w = 90, h = 90, anchor = "right"})}
  end
  local chapters = {rect = {y = -30, w = 900, h = 560},
    GridLayoutGroup {cellSize = {420, 250}, spacing = {40, 40}, columns = 2, alignment = TextAlign.MiddleCenter}}
  for i, tint in ipairs {"sky", "plum", "leaf"} do
    chapters[i + 1] = PushButton("Chapter" .. i - 1, {w = 420, h = 250}, "", call("OnShowSectionView", i - 1), tint,
      {id = "Chapter_" .. i - 1})
  end
  local maps = {}  -- by the courses' numbers
  for _, name in ipairs(courses) do
    local isSea = lookOf(name).water.sea
    maps[lookOf(name).number + 1] = asset(":map_" .. name)
    Picture("map_" .. name) {size = {400, 290}, {box = {0, 0, 400, 290}, fill = isSea and "#2f9fe0" or palette.moss,
      to = isSea and "#8fdcf5" or palette.leaf}, {group = courseMap(name, 230, 20, 12), at = {85, 30}}}
  end
  maps[3] = maps[1]  -- in the rain
  local sections, ghosts = screen .. "/ChapterTrackPanel/", screen .. "/GhostActivityView/"
  return PageCanvas(screen, {
    UIModelSelectView {SceneTexture = maps, sectionContent = ref(sections .. "Content"), sectionCell = ref(sections .. "Cell"),
      GhostActivityView = ref(screen .. "/GhostActivityView"), GhostPrepareView = ref(screen .. "/GhostPrepareView"),
      GhostActCell = ref(ghosts .. "Cell"), GhostActCellParent = ref(ghosts .. "List/Viewport/Content")},
    card("BackImage",
      {words("Title", "How do you want to race?", {y = -30, w = 900, h = 90, anchor = "top"}, 54, {bold = true, color = paint "sea"}),
      Object "Scroll View" {rect = {y = -50, w = 940, h = 700}, Object "Viewport" {rect = {fill = true}, RectMask {}, TouchArea {},
        ScrollRect {content = ref(screen .. "/BackImage/Scroll View/Viewport/Content")}, Object "Content" (modes)}}}),
    hidden(Image "CreateGamePanel" {rect = {fill = true}, color = paint("ink", 0.6),
      Panel("CreateInit", {w = 760, h = 420}, "paper", {button("CreateGame", {y = 90, w = 560, h = 130}, "Open a room", "orange", 48),
        button("JoinGame", {y = -80, w = 560, h = 130}, "Join friends", "leaf", 48)})}),
    hidden(card("CreateSetting",
      {PushButton("BackBtn", {x = 24, y = -24, w = 180, h = 84, anchor = "topleft"}, "Back", call "OnLeaveWanRoom", "red"),
      words("Text", "Room", {x = -60, y = -24, w = 200, h = 84, anchor = "topright"}, 40,
        {color = paint "slate", words("RoomNum", "", {x = 30, w = 200, h = 60, anchor = "right"}, 40, {bold = true, wrap = false})}),
      Object "ParamPanel" {rect = {y = 0, w = 900, h = 860}, stepper("Lap", -150, "Laps", "Num"), stepper("Model", -280, "Kind", "ModelT")},
      Object "TrackPanel" {rect = {y = -180, w = 900, h = 420}, ToggleGroup {},
        Image "0" {rect = {w = 400, h = 290}, active = false, Toggle {graphic = ref(screen .. "/CreateSetting/TrackPanel/0/On"),
          group = ref(screen .. "/CreateSetting/TrackPanel")},
          Image "On" {rect = {fill = true, inset = -8}, sprite = ui "frame", color = paint "orange", raycastTarget = false}},
        scrolling(screen .. "/CreateSetting/TrackPanel/ScrollView", {fill = true},
          GridLayoutGroup {cellSize = {400, 290}, spacing = {30, 30}, columns = 2, padding = {top = 12},
            alignment = TextAlign.UpperCenter})},
    })),
    hidden(card("WaitingPanel", {PushButton("BackBtn", {x = 24, y = -24, w = 180, h = 84, anchor = "topleft"}, "Back",
      call "OnLeaveWanRoom", "red"), words("RoomNum", "", {x = -40, y = -24, w = 420, h = 84, anchor = "topright"}, 52,
        {bold = true, color = paint "sea"}),
      scrolling(screen .. "/WaitingPanel/PlayerList", {y = 0, w = 900, h = 560},
        GridLayoutGroup {cellSize = {430, 90}, spacing = {24, 16}, columns = 2},
        Image "PlayerItem" {rect = {w = 430, h = 90}, sprite = ui "flat", color = paint "mist", raycastTarget = false,
          words("Name", "", {fill = true, inset = {30, 0, 20, 0}}, 40, {bold = true, alignment = left, wrap = false})}),
      button("StartBtn", {y = 34, w = 420, h = 112, anchor = "bottom"}, "", "leaf", 48)})),
    hidden(Image "JoinGamePanel" {rect = {fill = true}, color = paint("ink", 0.6),
      Panel("Back", {w = 760, h = 420}, "paper",
        {words("Title", "Number of the room", {y = -40, w = 660, h = 70, anchor = "top"}, 42, {color = paint "slate"}),
      Image "InputField" {rect = {y = 20, w = 560, h = 100}, sprite = ui "slot",
        InputField {textComponent = ref(screen .. "/JoinGamePanel/Back/InputField/Text"), characterLimit = 9},
        words("Text", "", {fill = true, inset = 14}, 48, {bold = true})},
      button("Cancel", {x = -160, y = 36, w = 280, h = 100, anchor = "bottom"}, "Cancel", "slate"),
      button("OK", {x = 160, y = 36, w = 280, h = 100, anchor = "bottom"}, "OK", "leaf")})}),
    hidden(card("ChapterPanel", {back(), words("Title", "Chapters", {y = -30, w = 700, h = 90, anchor = "top"}, 54,
      {bold = true, color = paint "sea"}), Object "Chapters" (chapters)})),
    hidden(card("ChapterTrackPanel",
      {back(), words("Title", "Races", {y = -30, w = 700, h = 90, anchor = "top"}, 54, {bold = true, color = paint "sea"}),
      Image "Cell" {rect = {w = 270, h = 230}, active = false, sprite = ui "flat", color = paint "mist",
        Image "ChapterImg" {rect = {w = 130, h = 130}, sprite = ui "flagicon", color = paint "sea", raycastTarget = false},
        Object "CoverImg" {rect = {fill = true}, active = false,
          Image "Veil" {rect = {fill = true}, sprite = ui "flat", color = paint("ink", 0.5), raycastTarget = false}}},
      Object "Content" {rect = {y = -50, w = 900, h = 560},
        GridLayoutGroup {cellSize = {270, 230}, spacing = {30, 30}, columns = 3, alignment = TextAlign.UpperCenter}}})),
    hidden(card("ChapterTrackDetailPanel", {back(),
      Object "DetailBack" {rect = {fill = true}, Icon("Track", {y = 100, w = 220, h = 220}, "flagicon", "sea"),
        words("Name", "", {y = -30, w = 700, h = 90, anchor = "top"}, 54, {bold = true, color = paint "sea"}),
        Object "Text" {rect = {y = -110, w = 600, h = 70}, words("Num", "", {fill = true}, 44, {bold = true})},
        words("Tip", "", {y = -190, w = 800, h = 70}, 36, {color = paint "slate"})},
      button("Button", {y = 34, w = 420, h = 112, anchor = "bottom"}, "Start", "leaf", 48)})),
    hidden(card("GhostActivityView", {back(), words("Title", "Cups", {y = -30, w = 700, h = 90, anchor = "top"}, 54,
      {bold = true, color = paint "sea"}), cup "Cell", scrolling(ghosts .. "List", {y = -50, w = 900, h = 620},
        GridLayoutGroup {cellSize = {400, 130}, spacing = {30, 30}, columns = 2, alignment = TextAlign.UpperCenter})})),
    hidden(card("GhostPrepareView", {back(), words("Title", "Ready for the ghost?", {w = 800, h = 90}, 54,
      {bold = true, color = paint "sea"}), button("StartBtn", {y = 34, w = 420, h = 112, anchor = "bottom"}, "Start", "leaf", 48)})),
  })
end

-- ---- a room loads its race ----

function LoadingPage()
  local bar = "UI_LanLoading/Cell/Bottom/Slider"
  return PageCanvas("UI_LanLoading", {
    UIRzLoadingView {}, RawImage "Back" {rect = {fill = true}, texture = asset "builtin:cover", covers = true, raycastTarget = false},
    Image "Veil" {rect = {fill = true}, color = paint("ink", 0.35), raycastTarget = false},
    Image "Cell" {rect = {w = 240, h = 330}, sprite = ui "panel", color = paint "paper", raycastTarget = false,
      Icon("Head", {y = 60, w = 150, h = 150}, "headicon", "sky"),
      Object "Bottom" {rect = {y = 16, w = 210, h = 124, anchor = "bottom"},
        words("Name", "", {w = 200, h = 44, anchor = "top"}, 32, {bold = true, wrap = false}),
        words("Num", "", {w = 200, h = 40, anchor = "bottom"}, 30, {color = paint "slate"}),
        Slider "Slider" {rect = {w = 190, h = 24}, interactable = false, maxValue = 100, startValue = 0, fill = ref(bar .. "/Way/Fill"),
          Image "Back" {rect = {fill = true}, sprite = ui "pill", color = paint("ink", 0.2), raycastTarget = false},
          Object "Way" {rect = {fill = true, inset = 3},
            Image "Fill" {rect = {min = {0, 0}, max = {0, 1}}, sprite = ui "pill", color = paint "leaf", raycastTarget = false}}}}},
    scrolling("UI_LanLoading/Scroll View", {fill = true, inset = {30, 150, 30, 60}},
      GridLayoutGroup {cellSize = {240, 330}, spacing = {24, 24}, alignment = TextAlign.UpperCenter}),
  })
end

-- ---- the door ----

function LoginPage()
  local function field(name, y, text)
    return Object(name) {rect = {y = y, w = 700, h = 100},
      words("Text", text, {w = 170, h = 90, anchor = "left"}, 40, {color = paint "slate", alignment = left}),
      Image "Input" {rect = {w = 510, h = 96, anchor = "right"}, sprite = ui "slot",
        InputField {textComponent = ref("UI_Login/" .. name .. "/Input/Window/Text"), characterLimit = 40},
        Object "Window" {rect = {fill = true, inset = 16}, RectMask {},
          words("Text", "", {fill = true}, 42,
            {bold = true, color = paint "sea", alignment = left, wrap = false, fits = false, richText = false})}}}
  end
  return {
    PageCanvas("UI_Login", {UILoginView {}, Panel("Back", {y = 40, w = 860, h = 640}, "paper",
      {words("Title", "Who is driving?", {y = -34, w = 760, h = 90, anchor = "top"}, 60, {bold = true, color = paint "sea"})}),
      field("NamePanel", 80, "Name"), field("KeyPanel", -50, "Key"), button("LoginBtn", {x = 150, y = -170, w = 400, h = 116}, "Log in",
        "orange", 48), button("Button", {x = -215, y = -170, w = 260, h = 116}, "Test", "slate", 44)}),
    PageCanvas("UI_Start", {Image "CoverImage" {rect = {fill = true}, color = paint "deep",
      RawImage "Back" {rect = {fill = true}, texture = asset "builtin:cover", covers = true, raycastTarget = false},
      words("Name", "RONDEL", {y = 60, w = 1000, h = 190}, 170, {bold = true, color = paint "white", outlineWidth = 6,
        outlineColor = paint "ink"}), words("Hint", "Touch to begin", {y = -120, w = 900, h = 80}, 52,
          {bold = true, color = paint "sun", outlineWidth = 4, outlineColor = paint "ink"})}}),
  }
end
