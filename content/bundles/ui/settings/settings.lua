-- Language, sound and rumble on one card, controls and pictures on the other.
local function row(name, id, y, control)
  return Object(name .. "Row") {
    rect = {y = y, w = 780, h = 76, anchor = "top"},
    LocalLabel("Name", id, {rect = {w = 640, high = true, anchor = "left"}, fontSize = 38, alignment = TextAlign.MiddleLeft}), control,
  }
end
local function box(path) return TickBox(path, {w = 68, h = 68, anchor = "right"}, {sound = "Play_ui_switch"}) end
local function volume(name, id, y)
  local path = "Sound/" .. name .. "Row/"
  return row(name, id, y,
    {SlideBar(path .. name, {x = -90, w = 440, h = 64, anchor = "right"}, {max = 100, value = 100, tint = "sky"}), box(path .. "On")})
end
-- The whole row is the switch, so that keys which walk down the card pass none of them.
local function tick(path, id, y)
  local name = path:match "%w+$"
  return row(name, id, y or 0, Object(name) {
    rect = {fill = true, inset = {-16, 6, -16, 6}}, TouchArea {},
    Toggle {sound = "Play_ui_switch", graphic = ref(path .. "Row/" .. name .. "/Box/Tick")},
    Image "Box" {rect = {x = -16, w = 68, h = 68, anchor = "right"}, sprite = ui "slot", color = paint "white", raycastTarget = false,
      Icon("Tick", {fill = true, inset = 8}, "tick", "leaf")},
  })
end
-- What each key does, or each button of a gamepad that the player holds.
local function keys()
  local cells = {rect = {y = -56, w = 780, h = 204, anchor = "top"}, GridLayoutGroup {cellSize = {250, 48}, spacing = {15, 4}, columns = 3}}
  for _, control in ipairs {"Right", "Drift", "Brake", "Item", "ItemForwards", "ItemBackwards", "SecondStage", "Start", "RoleSkill",
      "LookBack", "Respawn", "Pause"} do
    local cell, x = {rect = {}}, 0
    for _, key in ipairs(control == "Right" and {"Left", control} or {control}) do
      cell[#cell + 1] = Image(key) {rect = {x = x, w = 64, h = 64, anchor = "left"}, scale = 0.75, sprite = ui "slot", raycastTarget = false,
        Label("Text", "", {DrivingKey {control = key}, rect = {fill = true, inset = 10}, fontSize = 38, bold = true,
          wrap = false, fits = true})}
      x = x + 52
    end
    cell[#cell + 1] = LocalLabel("Does", "Key_" .. control, {rect = {fill = true, inset = {x + 10, 0, 0, 0}}, fontSize = 28, wrap = false,
      fits = true, alignment = TextAlign.MiddleLeft})
    cells[#cells + 1] = Object(control .. "Key") (cell)
  end
  return Object "Keys" {rect = {w = 780, h = 260}, Object "Cells" (cells),
    LocalLabel("Title", "Settings_Keys", {rect = {w = 780, h = 52, anchor = "top"}, fontSize = 36, color = paint "slate"})}
end
local function choice(name, title, captions, y) return Choice(name, {y = y, w = 780, anchor = "top"}, title, captions) end

Template "SettingsView" {
  rect = {fill = true}, LocalizationRoot {}, ScreenFit {},
  ViewTitle "Menu_Settings",
  Panel("Sound", {x = -450, y = -12, w = 860, h = 724}, "paper", {
    choice("Languages", "Settings_Language", {"=简体中文", "=English", "=繁體中文"}, -24),
    volume("Music", "Settings_Music", -220), volume("Effects", "Settings_Effects", -326), tick("Sound/Rumble", "Settings_Rumble", -432),
    MenuButton("Restart", {y = 40, w = 560, h = 110, anchor = "bottom"}, "Menu_Restart", "slate", "again"),
  }, {y = -190, w = 860, h = 704, anchor = "top"}),
  Panel("Play", {x = 450, y = -12, w = 860, h = 724}, "paper", {
    -- They share the card's height.
    VerticalLayoutGroup {padding = {top = 20, bottom = 24}, alignment = TextAlign.UpperCenter, expandHeight = true},
    choice("Controls", "Settings_Controls", {"Hud_Layout1", "Hud_Layout2", "Hud_Layout3", "Hud_Layout4"}),
    Label("Info", "", {rect = {w = 800, h = 44}, fontSize = 30, color = paint "slate"}),
    keys(),
    tick("Play/Help", "Hud_Assist"),
    choice("Pictures", "Settings_Pictures", {"Settings_Low", "Settings_Middle", "Settings_High"}),
    tick("Play/Smooth", "Settings_Smooth"), tick("Play/Sharp", "Settings_Sharp"),
  }, {y = -934, w = 860, h = 724, anchor = "top"}),
  BackButton(),
}
