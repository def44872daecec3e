-- Screens that no menu opens, each on a page of its own over the running menu: ./play screens

local pages = {
  {"World challenge", WorldChallengePage()}, {"Rivals", DevChallengePage()}, {"Teams", TeamsPage()}, {"Training", TrainingPage()},
  {"Awards", AwardPage()},
  {"Assembly", AssemblyPanel()}, {"Modes", ModesPage()}, {"Loading", LoadingPage()}, {"Login", LoginPage()},
  {"Studio", StudioPage()},
  {"Wheels", WheelsPage()}, {"View", ViewPage()}, {"Race kart", RaceKartPage()}, {"Show kart", ShowKartPage()},
  {"Two parts", TwoPartsPage()}, {"Morph", MorphPage()}, {"Tables", TablesPage()}, {"Collection", CollectionPage()},
}

local ways = {rect = {fill = true, inset = {60, 40, 60, 300}},
  GridLayoutGroup {cellSize = {420, 116}, spacing = {24, 20}, alignment = TextAlign.UpperCenter}}
local tints = {"orange", "leaf", "sky", "plum", "pink", "mint"}
for i, page in ipairs(pages) do
  Template("screens/" .. page[1]) {active = false, page[2]}
  ways[i + 1] = PushButton(page[1], {w = 420, h = 116}, page[1], on("Screens", "Screens.Open", page[1]), tints[(i - 1) % #tints + 1])
end
local samples = {rect = {x = -30, w = 800, h = 80, anchor = "right"},
  HorizontalLayoutGroup {spacing = 10, alignment = TextAlign.MiddleRight}}
for _, name in ipairs {"Usual", "Other", "Empty", "Huge", "Unknown"} do
  samples[#samples + 1] = PushButton(name, {w = 148, h = 72}, name, on("Screens", "Screens.Fill", name), "sky", {fontSize = 28})
end
-- As the menu's own.
local function canvas(order) return Canvas {sortOrder = order, fitsWhole = true} end
local function close(call)
  return Image "Back" {rect = {x = 24, w = 84, h = 76, anchor = "left"}, sprite = ui "button", color = paint "red",
    Button {pressedScale = 0.92, onClick = on("Screens", "Screens." .. call)},
    Image "Icon" {rect = {w = 42, h = 42}, rot = {0, 0, 180}, sprite = ui "arrow", raycastTarget = false}}
end

Scene "screens" {
  Object "Screens" {
    Screens {list = ref "Screens/List", bar = ref "Screens/Bar", samples = ref "Screens/Bar/Foot/Samples",
      title = ref "Screens/Bar/Foot/Title"},
    Object "List" {rect = true, active = false, layer = "UI", canvas(11), Image "Veil" {rect = {fill = true}, color = paint("ink", 0.45)},
      Object "Head" {rect = {wide = true, y = -60, h = 100, anchor = "top"}, close "Leave",
        Label("Title", "Screens", {rect = {x = 140, w = 900, h = 100, anchor = "left"}, fontSize = 72, bold = true, color = paint "white",
          outlineWidth = 4, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft})},
      Object "Ways" (ways)},
    Object "Bar" {rect = true, active = false, layer = "UI", canvas(11),
      Image "Foot" {rect = {wide = true, h = 96, anchor = "bottom"}, color = paint("ink", 0.72), close "Close",
        Label("Title", "", {rect = {x = 126, w = 330, h = 80, anchor = "left"},
          upright = {x = 30, y = 100, w = 700, h = 80, anchor = "bottomleft"}, outlineWidth = 3, outlineColor = paint "ink", fontSize = 40,
          bold = true, color = paint "white", alignment = TextAlign.MiddleLeft, wrap = false}), Object "Samples" (samples)}},
  },
}
