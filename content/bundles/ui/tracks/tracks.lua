-- The courses, each with its map.
local maps = {}
for _, name in ipairs {"palm_bay", "owl_pass"} do
  local line, low, high = mapOf(name), {1e9, 1e9}, {-1e9, -1e9}
  for _, p in ipairs(line) do
    low = {math.min(low[1], p.x), math.min(low[2], p.y)}
    high = {math.max(high[1], p.x), math.max(high[2], p.y)}
  end
  local size = 300 / math.max(high[1] - low[1], high[2] - low[2])
  local function at(i)
    local p = line[(i - 1) % #line + 1]
    return 180 + (p.x - (low[1] + high[1]) / 2) * size, 180 + (p.y - (low[2] + high[2]) / 2) * size
  end
  local shapes = {size = {360, 360}}
  for pass, look in ipairs {{26, "#22314f"}, {16, "#ffffff"}} do
    for i = 1, #line, 2 do
      local x, y = at(i)
      local nx, ny = at(i + 2)
      shapes[#shapes + 1] = {line = {x, y, nx, ny, look[1]}, fill = look[2]}
    end
  end
  local x, y = at(1)
  shapes[#shapes + 1] = {circle = {x, y, 13}, fill = "#f2545b"}
  maps[name] = shapes
end
Sprites "maps" (maps)

Template "TrackCell" {
  rect = {w = 560, h = 700}, Image {sprite = ui "panel", color = paint "paper"},
  Image "Map" {rect = {y = -50, w = 400, h = 400, anchor = "top"}, raycastTarget = false},
  Label("Name", "", {rect = {y = 150, w = 500, h = 80, anchor = "bottom"}, fontSize = 56, bold = true, color = paint "sea"}),
  Label("Length", "", {rect = {y = 106, w = 500, h = 50, anchor = "bottom"}, fontSize = 32, color = paint "slate"}),
  Object "Stars" {rect = {y = 34, w = 300, h = 56, anchor = "bottom"}, HorizontalLayoutGroup {spacing = 8, alignment = TextAlign.MiddleCenter},
    Icon("1", {w = 52, h = 52}, "star"), Icon("2", {w = 52, h = 52}, "star"), Icon("3", {w = 52, h = 52}, "star"), Icon("4", {w = 52, h = 52}, "star"), Icon("5", {w = 52, h = 52}, "star")},
}
Template "TracksView" {
  rect = {fill = true}, LocalizationRoot {}, BackButton(),
  LocalLabel("Title", "Menu_Tracks", {rect = {x = 180, y = -42, w = 700, h = 92, anchor = "topleft"}, fontSize = 72, bold = true, color = paint "white", outlineWidth = 4, outlineColor = paint "ink", alignment = TextAlign.MiddleLeft}),
  Object "Cells" {rect = {y = -60, w = 1600, h = 720}, HorizontalLayoutGroup {spacing = 60, alignment = TextAlign.MiddleCenter}},
}
