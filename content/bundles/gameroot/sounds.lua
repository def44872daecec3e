-- The sounds of the menus, heard as long as the game runs.
local half = ":0.5 "
local function eighths(notes) return (notes:gsub("%S+", function(note) return note .. half end)) end

-- Eight bars: C, Am, F, G, C, Am, F, G and home.
local bass = eighths "C2 . C3 . G2 . C3 . A2 . A3 . E2 . A2 . F2 . F3 . C3 . F2 . G2 . G3 . D3 . G2 B2"
local chords = eighths [[. E4 . E4 . E4 . E4  . C4 . C4 . C4 . C4  . A4 . A4 . A4 . A4  . B4 . B4 . B4 . B4]]
local fifths = eighths [[. G4 . G4 . G4 . G4  . E4 . E4 . E4 . E4  . C5 . C5 . C5 . C5  . D5 . D5 . D5 . D5]]
local melody = [[
  G4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 G4:0.5   A4:0.5 C5:0.5 E5:0.5 C5:1 A4:1 .:0.5
  F4:0.5 A4:0.5 C5:1 A4:0.5 C5:1 D5:0.5   B4:1 G4:0.5 A4:0.5 B4:1 D5:1
  G5:0.5 E5:0.5 C5:1 D5:0.5 E5:1 G4:0.5   A4:0.5 C5:0.5 E5:0.5 G5:1 E5:1 .:0.5
  F5:0.5 E5:0.5 D5:0.5 C5:1 A4:0.5 C5:1   D5:1 B4:0.5 D5:0.5 C5:2 ]]

Sounds "Menu" {
  clips = {
    click = {{wave = "sine", from = 720, to = 980, length = 0.07, volume = 0.5}, {wave = "triangle", from = 1440, to = 1900, length = 0.04, volume = 0.15}},
    switch = {{wave = "sine", from = 520, to = 780, length = 0.09, volume = 0.45}, {wave = "sine", from = 780, to = 1170, start = 0.06, length = 0.09, volume = 0.35}},
    back = {{wave = "sine", from = 860, to = 520, length = 0.1, volume = 0.5}},
    locked = {{wave = "square", from = 180, to = 150, length = 0.08, volume = 0.2, soften = 0.7}, {wave = "square", from = 160, to = 130, start = 0.11, length = 0.12, volume = 0.2, soften = 0.7}},
    coin = {{wave = "triangle", from = 988, length = 0.08, volume = 0.4}, {wave = "triangle", from = 1319, start = 0.07, length = 0.35, volume = 0.4}},
    hall = {tempo = 138, tracks = {
      {wave = "triangle", volume = 0.34, notes = bass},
      {wave = "pulse", volume = 0.05, soften = 0.6, length = 0.12, notes = chords},
      {wave = "pulse", volume = 0.05, soften = 0.6, length = 0.12, notes = fifths},
      {wave = "triangle", volume = 0.3, vibrato = 0.004, attack = 0.01, notes = melody},
      {wave = "noise", volume = 0.1, length = 0.05, notes = ". x . x"},
      {wave = "noise", volume = 0.04, length = 0.025, notes = "x:0.5 x:0.5"},
    }},
  },
  events = {
    Play_ui_click = {"click"}, Play_ui_switch = {"switch"}, Play_ui_btn_back = {"back"}, Play_ui_btn_locked = {"locked"}, Play_ui_GoldCoin = {"coin"},
    Play_BGM_Hall = {"hall", action = "Switch", bus = "BGM", loop = true, volume = 0.6},
    Stop_BGM = {"hall", action = "Stop"}, Stop_ALL = {action = "StopAll"}, Stop_All_exept_bgm = {action = "StopAllButMusic"},
  },
}
