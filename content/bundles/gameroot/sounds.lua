-- The sounds of the menus. Their music is the tune of Palm Bay on a lazy afternoon.
local afternoon = "Cmaj7 Am7 Dm7 G7  Em7 Am7 Dm7 G7  Fmaj7 Em7 Dm7 Cmaj7  Fmaj7 Em7 Dm7 G7"
local melody = [[
  G4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 E5:0.5 | C5:1.5 A4:1.5 G4:1 | F4:0.5 A4:0.5 C5:1 D5:0.5 C5:1 A4:0.5 | B4:2.5 .:1.5
  G4:0.5 B4:0.5 D5:1 E5:0.5 D5:1 B4:0.5 | C5:1.5 E5:1.5 G5:1 | F5:1.5 E5:0.5 D5:1 A4:1 | B4:1.5 D5:0.5 G5:2
  A5:2 E5:1 C5:1 | G5:2 D5:1 E5:1 | F5:1.5 D5:1.5 A4:1 | E5:3 .:1
  A4:0.5 C5:0.5 E5:1 F5:0.5 E5:1 C5:0.5 | G4:0.5 B4:0.5 D5:1 E5:0.5 D5:1 B4:0.5 | A4:1 D5:1 F5:1 E5:1 | D5:1.5 B4:1.5 .:1 ]]

local function bell(note, start, length) return {ratio = 3, strike = 0.07, from = note, start = start, length = length or 0.3, decay = 0.08} end

-- The same while a race loads, while players wait for each other, and under the results.
local events = {}
for _, place in ipairs {"Hall", "Preparing", "Preparing_ok", "ScoreBoard"} do events["Play_BGM_" .. place] = {"hall", action = "Switch", bus = "BGM",
  loop = true} end
events.Play_ui_click, events.Play_ui_switch, events.Play_ui_btn_back, events.Play_ui_btn_locked, events.Play_ui_GoldCoin = {"click"}, {"switch"}, {"back"},
  {"locked"}, {"money"}
events.Stop_BGM, events.Stop_VOCAL = {action = "Switch", bus = "BGM"}, {action = "Switch", bus = "Voice"}
events.Stop_ALL, events.Stop_All_exept_bgm = {action = "StopAll"}, {action = "StopAllButMusic"}

Sounds "Menu" {
  clips = {
    click = {loudness = -22, bell("G5", 0, 0.12), {from = 500, to = 900, length = 0.04, volume = 0.5}},
    switch = {loudness = -22, bell("E5", 0, 0.12), bell("A5", 0.06, 0.2)},
    back = {loudness = -22, bell("G5", 0, 0.12), bell("D5", 0.06, 0.2)},
    locked = {loudness = -22, {wave = "triangle", from = 440, to = 415, length = 0.09, volume = 0.6},
      {wave = "triangle", from = 349, to = 311, start = 0.11, length = 0.14, volume = 0.6}},
    money = {loudness = -20, bell("A5", 0), bell("E6", 0.07, 0.5)},
    hall = {rate = 12000, tempo = 108, loop = true, loudness = -22, tracks = {
      {band.piano, volume = 0.7, notes = melody},
      {band.lute, volume = 0.36, notes = Accompany(afternoon, "E3", ".:0.5 1+3+5+7:1 1+3+5+7:1 1+3+5+7:1.5")},
      {band.strings, volume = 0.1, notes = Accompany(afternoon, "C4", "3+5+7:4")},
      {band.bass, volume = 0.23, notes = Accompany(afternoon, "E2", "1:1.5 5:0.5 5:1.5 1:0.5")},
      {band.kick, volume = 0.5, notes = "x:1.5 x:0.5 x:1.5 x:0.5"},
      {band.rim, volume = 0.55, notes = "x:1.5 x:1.5 x:2 x:1 x:2"},
      {band.shaker, volume = 0.4, notes = "x!:0.5 x:0.5"},
    }},
  },
  events = events,
}
