-- The career: a road for each chapter, with a card for every race beside it.

-- ---- pictures ----

local function moment(course, eye, to, racers, isRaining) return CourseMoment(course, eye, to, racers, {462, 285}, isRaining) end
-- The last one is sent home, on a dry day and in the rain.
local function elimination(isRaining)
  return moment("palm_bay", {57, 2.4, 1.5}, {48, -0.2, 0.6}, {{7, 53.2, 1.1, 6}, {3, 50.4, -1.2}, {2, 46, 1.2}, {6, 37, -0.6}}, isRaining)
end
local races = {
  race_0 = moment("palm_bay", {10.4, -1.9, 1.2}, {4, 0.3, 0.8}, {{0, 7, -0.5, -10}, {1, 4.4, 1.6}, {6, 2.4, -1.9}, {2, -1, 0.7}}),
  race_1 = moment("palm_bay", {247, 2, 1.1}, {240, -0.2, 0.8}, {{4, 243.4, 0.7, -8}, {1, 240.4, -1.5}, {7, 236, 1.3}}),
  race_2 = moment("owl_pass", {57.2, 2, 1.1}, {50, -0.8, 0.9}, {{1, 53.5, 0.5, -8}, {3, 50, -1.6, 5}, {7, 46, 1.4}}),
  race_3 = moment("owl_pass", {18.4, 0.1, 1}, {12, 0, 0.8}, {{4, 14.6, -1.05, 9}, {5, 14.4, 1.15, -9}}),
  race_4 = moment("palm_bay", {36.8, -1.3, 1}, {30, 0.3, 0.7}, {{0, 33, -0.1, 46}}),
  race_5 = moment("owl_pass", {27, 3, 2.6}, {17, 0, 0.4},
    {{5, 22.4, 1.2}, {1, 20, -1.4}, {2, 18.6, 2.2}, {3, 16.5, 0.2}, {4, 14, -2.2}, {6, 12, 1.8}, {7, 9, -0.6}}),
  race_6 = moment("palm_bay", {-3.2, 1.7, 1}, {6, -0.2, 2}, {{0, 0.6, 0, 10}}),
  race_7 = moment("owl_pass", {93.4, -1.5, 1}, {86, 0.4, 0.7}, {{4, 89.6, 0, 44}}),
  race_8 = elimination(),
  race_9 = moment("owl_pass", {-4.4, 1.6, 1}, {6, -0.4, 1.8}, {{0, -0.4, 0, 8}}),
  race_10 = moment("frost_fair", {30, -2.4, 1.4}, {20, 0.4, 0.8}, {{3, 25.4, -0.4, -8}, {2, 21, 2.2}, {1, 18, -2.2}, {7, 13, 0.6}}),
  race_11 = moment("kite_heights", {500, 2, 2.6}, {514, 0.4, 0.2}, {{6, 507, 1.2, 5}, {4, 513, -1.8}, {0, 524, 0.8}}),
  race_12 = moment("shell_beach", {126, -1.6, 1.1}, {118, 0.3, 0.7}, {{2, 122, 0, -44}}),
  race_13 = elimination(true),
  race_14 = moment("kite_heights", {18.4, 0.1, 1}, {12, 0, 0.8}, {{0, 14.6, -1.05, 9}, {6, 14.4, 1.15, -9}}),
  test_0 = moment("palm_bay", {116.6, -1.5, 1}, {110, 0.3, 0.7}, {{6, 113, 0.1, -44}}),
  test_1 = moment("owl_pass", {136.6, 1.4, 1.1}, {130, -0.3, 0.8}, {{2, 133, 0, -12}}),
  test_2 = moment("owl_pass", {197, -1.2, 1}, {190, 0.1, 0.8}, {{3, 193.4, 1, 10}, {0, 190.6, -0.9}}),
}
local white = "#ffffff"
Sprites "career" (with(races, {
  -- Where a star can go.
  socket = {size = {96, 96}, {star = {48, 46, 42, 20, 5}, round = 4, fill = "#d3dae6", stroke = 3, ink = "#a9b4c7"}},
  -- Kinds of races.
  items = {size = {96, 96}, {box = {16, 14, 64, 52, 7}, fill = white}, {box = {10, 56, 76, 20, 6}, fill = white},
    {box = {43, 14, 10, 62}, cut = true}, {pen = {{48, 78, 34, 90, 26, 82, 48, 76, 70, 82, 62, 90, 48, 78}}, width = 6, fill = white}},
  speed = {size = {96, 96}, {pen = {{14, 22, 38, 48, 14, 74}, {44, 22, 68, 48, 44, 74}}, width = 15, fill = white}},
  drift = {size = {96, 96}, {pen = {{18, 14, 20, 40, 32, 58, 52, 68, 66, 70}, {44, 14, 46, 28, 54, 38, 66, 42}}, width = 12, fill = white},
    {poly = {62, 90, 62, 50, 88, 70}, round = 4, fill = white}},
  duel = {size = {96, 96}, {line = {16, 16, 76, 80, 10}, fill = white}, {line = {80, 16, 20, 80, 10}, fill = white},
    {poly = {50, 84, 84, 88, 80, 54}, round = 3, fill = white}, {poly = {46, 84, 12, 88, 16, 54}, round = 3, fill = white}},
  last = {size = {96, 96}, {box = {12, 60, 72, 16, 8}, fill = white}, {box = {12, 36, 72, 16, 8}, fill = white},
    {line = {36, 8, 60, 26, 8}, fill = white}, {line = {60, 8, 36, 26, 8}, fill = white}},
  gates = {size = {96, 96}, {pen = {{18, 12, 18, 78, 78, 78, 78, 12}}, width = 13, fill = white},
    {poly = {34, 28, 62, 28, 48, 56}, round = 3, fill = white}},
  clock = {size = {96, 96}, {ring = {48, 42, 30, 11}, fill = white}, {pen = {{48, 42, 48, 58}, {48, 42, 59, 36}}, width = 8, fill = white},
    {box = {38, 78, 20, 10, 4}, fill = white}},
  lock = {size = {96, 96}, {pen = {{30, 46, 30, 62, 36, 74, 48, 79, 60, 74, 66, 62, 66, 46}}, width = 11, fill = white},
    {box = {18, 12, 60, 42, 9}, fill = white}, {circle = {48, 34, 7}, cut = true}, {line = {48, 32, 48, 22, 6}, cut = true}},
  pencil = {size = {96, 96}, {line = {30, 30, 70, 70, 20}, fill = white}, {poly = {12, 12, 18, 36, 36, 18}, round = 3, fill = white}},
  -- A piece of road, as wide as a stop.
  road = {size = {384, 100}, {box = {-10, 0, 404, 100}, fill = "#f3efe6"}, {box = {-10, 9, 404, 82}, fill = "#4c5664", to = "#616c7b"},
    {box = {26, 46, 60, 8, 3}, fill = white, alpha = 0.9}, {box = {298, 46, 60, 8, 3}, fill = white, alpha = 0.9},
    {box = {0, 0, 96, 9}, fill = palette.red}, {box = {192, 0, 96, 9}, fill = palette.red}, {box = {0, 91, 96, 9}, fill = palette.red},
    {box = {192, 91, 96, 9}, fill = palette.red}},
}))
local function pic(name) return asset("ui/career:" .. name) end

-- ---- a race ----

local goals = {}
for i = 1, 3 do
  goals[i] = Object("Goal" .. i) {rect = {anchor = "top", y = -268 - i * 66, w = 320, h = 64},
    Image "Socket" {rect = {anchor = "left", w = 50, h = 50}, sprite = pic "socket", raycastTarget = false},
    Icon("Got", {anchor = "left", w = 50, h = 50}, "star"),
    Label("Text", "", {rect = {fill = true, inset = {58, 0, -8, 0}}, fontSize = 28, alignment = TextAlign.MiddleLeft})}
end
local function pill(name, tint, parts)
  return Image(name) {rect = {anchor = "bottom", y = 20, w = 318, h = 76}, sprite = ui "flat", color = paint(tint),
    raycastTarget = false, parts}
end

local function stop(number) return Object("Race" .. number) {
  rect = {w = 384, h = 800},
  Image "Stone" {rect = {anchor = "bottom", y = 10, w = 80, h = 80}, sprite = ui "dot", color = paint "white", raycastTarget = false,
    Icon("Done", {fill = true}, "dot", "sun"), Label("Text", "", {fontSize = 46, bold = true, color = paint "ink"})},
  Image "Here" {rect = {anchor = "bottom", x = -100, y = 6, w = 92, h = 92}, waitsForSprite = true, raycastTarget = false},
  Image "Card" {
    rect = {anchor = "top", y = -8, w = 352, h = 672}, sprite = ui "panel", color = paint "paper", Button {pressedScale = 0.97},
    Image "Picture" {rect = {anchor = "top", y = -17, w = 318, h = 196}, waitsForSprite = true, raycastTarget = false},
    Image "Veil" {rect = {anchor = "top", y = -17, w = 318, h = 196}, color = paint("night", 0.5), raycastTarget = false,
      Image "Lock" {rect = {w = 92, h = 92}, sprite = pic "lock", raycastTarget = false}},
    Image "Kind" {rect = {anchor = "topright", x = -24, y = -152, w = 72, h = 72}, sprite = ui "dot", color = paint "orange",
      raycastTarget = false, Image "Icon" {rect = {w = 46, h = 46}, waitsForSprite = true, raycastTarget = false}},
    Label("Name", "", {rect = {anchor = "top", y = -216, w = 320, h = 72}, fontSize = 30, bold = true, color = paint "sea"}),
    Label("Line", "", {rect = {anchor = "top", y = -286, w = 320, h = 36}, fontSize = 28, color = paint "slate"}),
    goals,
    Label("Best", "", {rect = {anchor = "bottom", y = 100, w = 312, h = 38}, fontSize = 28, bold = true, color = paint "slate"}),
    pill("Go", "leaf", {HorizontalLayoutGroup {spacing = 16, alignment = TextAlign.MiddleCenter},
      Icon("Icon", {w = 46, h = 46}, "flagicon"), LocalLabel("Text", "Race_Start",
        {rect = {w = 100, h = 76}, [2] = ContentSizeFitter {fitWidth = true}, fontSize = 38, bold = true, color = paint "white",
          outlineWidth = 2, outlineColor = paint("ink", 0.5)})}),
    pill("Locked", "slate", {Icon("Star", {x = 98, w = 52, h = 52, anchor = "left"}, "star"),
      Label("Text", "", {rect = {x = 30, w = 90, h = 76}, fontSize = 40, bold = true, color = paint "white"})}),
  },
} end

-- ---- the view ----

-- The road goes on beyond the last card.
local way = {rect = {anchor = "bottomleft", w = 100, h = 100}, LayoutElement {ignoreLayout = true}}
for i = -4, 9 do
  way[#way + 1] = Image("Piece" .. i) {rect = {anchor = "bottomleft", x = i * 384, w = 385, h = 100},
    sprite = pic "road", raycastTarget = false}
end
local cells = {rect = {w = 1920, h = 800, anchor = "top"}, HorizontalLayoutGroup {},
  ContentSizeFitter {fitWidth = true, fitHeight = false}, Object "Way" (way)}
local number = 0
for _ in pairs(races) do
  number = number + 1
  cells[#cells + 1] = stop(number)
end

local chips = {rect = {fill = true}, HorizontalLayoutGroup {spacing = 12, controlWidth = true, expandWidth = true}}
-- Each with the number of its road, in the order in which stars open them.
for _, chapter in ipairs {{1, "Chapter_0"}, {3, "Chapter_2"}, {2, "Chapter_1"}, {4, "Career_Tests"}} do
  local road, id = unpack(chapter)
  chips[#chips + 1] = Image(tostring(road)) {
    rect = {h = 96}, sprite = ui "flat", color = paint("white", 0.88), Button {pressedScale = 0.96},
    Image "On" {rect = {fill = true}, sprite = ui "flat", color = paint "sun", raycastTarget = false, active = false},
    LocalLabel("Text", id, {rect = {fill = true, inset = {8, 36, 8, 4}}, fontSize = 30, bold = true, wrap = false}),
    Icon("Star", {anchor = "bottom", x = -52, y = 6, w = 36, h = 36}, "star"),
    Label("Stars", "", {rect = {anchor = "bottom", x = 22, y = 4, w = 110, h = 38}, fontSize = 28, bold = true, color = paint "slate"}),
  }
end

Template "CareerView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  Object "Road" {
    rect = {wide = true, y = -132, h = 800}, upright = {wide = true, y = 50, h = 800, anchor = "bottom"},
    RectMask {}, TouchArea {}, ScrollRect {content = ref "Road/Cells", horizontal = true, vertical = false},
    Object "Cells" (cells),
  },
  Object "Chapters" {rect = {y = 326, w = 1200, h = 96}, upright = {y = 870, w = 1040, h = 96, anchor = "bottom"}, Object "Chips" (chips)},
  ViewTitle "Menu_Career",
  SideWay("Lesson", "Lesson_Button", 30, "wheel"),
  DriverName({anchor = "topright", x = -320, y = -44, w = 400, h = 84}, {anchor = "topright", x = -40, y = -154, w = 400, h = 84}),
  Image "Stars" {rect = {anchor = "topright", x = -40, y = -44, w = 260, h = 84}, sprite = ui "pill",
    color = paint("ink", 0.72), raycastTarget = false,
    Icon("Star", {anchor = "left", x = 16, w = 64, h = 64}, "star"),
    Label("Text", "", {rect = {fill = true, inset = {84, 0, 16, 0}}, fontSize = 42, bold = true, color = paint "white"})},
  Purse({anchor = "topright", x = -40, y = -136, w = 180, h = 84}, {anchor = "topright", x = -460, y = -154, w = 180, h = 84},
    Button {pressedScale = 0.95}),
  BackButton(),
}
