-- The sounds of the menus. Their music is the tune of Palm Bay on a lazy afternoon.
local function part(chords, melody) return {chords = chords, piano = melody} end
local hall = Song {
  rate = 22050, tempo = 108, loop = true, loudness = -23.5, air = 0.8, order = "first second shade second",
  players = {
    {"piano", band.piano, 0.7, side = 0.1}, {"whistle", band.whistle, 0.28, side = -0.3}, {"vibes", band.vibes, 0.2, side = 0.5},
    {"ukulele", band.ukulele, 0.2, {"E4", ".:0.5 3+5+7:1 3+5+7:1 3+5+7:1.5"}, side = -0.5, strum = 0.012},
    {"strings", band.strings, 0.1, {"C4", "3+5+7:4"}, wide = 0.85},
    {"bass", band.bass, 0.23, {"E2", "1:1.5 5:0.5 5:1.5 1:0.5"}}, {"kick", band.kick, 0.5, "x:1.5 x:0.5 x:1.5 x:0.5"},
    {"rim", band.rim, 0.55, "x:1.5 x:1.5 x:2 x:1 x:2", side = 0.35},
    {"shaker", band.shaker, 0.4, "x!:0.5 x:0.5", side = -0.6},
  },
  parts = {
    first = part("C6 Am7 Dm7 G7  Em7 Am7 Dm7 G7", [[
      G4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 E5:0.5 | C5:1.5 A4:1.5 G4:1 | F4:0.5 A4:0.5 C5:1 D5:0.5 C5:1 A4:0.5 | B4:2.5 .:1.5
      G4:0.5 B4:0.5 D5:1 E5:0.5 D5:1 B4:0.5 | C5:1.5 E5:1.5 G5:1 | F5:1.5 E5:0.5 D5:1 A4:1 | B4:1.5 D5:0.5 G5:2]]),
    second = part("Fmaj7 Em7 Dm7 Cmaj7  Fmaj7 Em7 Dm7 G7", [[
      A5:2 E5:1 C5:1 | G5:2 D5:1 E5:1 | F5:1.5 D5:1.5 A4:1 | E5:3 .:1
      A4:0.5 C5:0.5 E5:1 F5:0.5 E5:1 C5:0.5 | G4:0.5 B4:0.5 D5:1 E5:0.5 D5:1 B4:0.5 | A4:1 D5:1 F5:1 E5:1 | D5:1.5 B4:1.5 .:1]]),
    -- Somebody passes by, whistling.
    shade = {chords = "Am7 Em7 Fmaj7 Cmaj7  Am7 Em7 Fmaj7 G7", rim = false, vibes = {"C5", ".:2 7:0.5 5:0.5 3:1"}, whistle = [[
      E5:2.5 D5:0.5 C5:1 | D5:2 B4:1 G4:1 | A4:1.5 C5:1.5 E5:1 | E5:3 .:1
      E5:2.5 G5:0.5 A5:1 | G5:2 D5:1 B4:1 | C5:1.5 A4:1.5 C5:1 | D5:1.5 F5:0.5 B4:2]]},
  },
}

-- What the winner hears, on the podium too: a fanfare, and then a lap of honour until everybody is there.
local fanfare = [[
  G4:0.5 G4:0.5 G4:0.5 C5:1.5 G4:0.5 C5:0.5 | A4:0.5 C5:0.5 F5:1 D5:0.5 B4:0.5 G5:1 | E5:0.5 G5:3.5 | .:2 G5:0.5 E5:0.5 C5:0.5 G4:0.5]]
local cheer = [[
  A4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 A4:0.5 | F4:0.5 A4:0.5 C5:1 B4:0.5 D5:1.5 | E5:1.5 C5:1.5 G4:1 | G4:0.5 A4:0.5 B4:0.5 D5:1.5 .:1]]
local honour = [[
  A5:1.5 G5:0.5 F5:1 C5:1 | B5:1.5 A5:0.5 G5:1 D5:1 | G5:1 E5:0.5 B4:1 E5:0.5 G5:1 | A5:2 E5:1 C5:1
  F5:1.5 E5:0.5 D5:1 A4:1 | G5:1.5 F5:0.5 D5:1 B4:1 | C5:0.5 E5:0.5 G5:1 E5:0.5 G5:0.5 C6:1 | C6:2.5 .:1.5]]
local waving = [[
  E5:3 D5:0.5 C5:0.5 | B4:2 G4:2 | A4:1.5 C5:1.5 F5:1 | E5:3 .:1 | E5:2.5 G5:0.5 A5:1
  G5:2 E5:1 B4:1 | A4:1 C5:1 F5:1 A5:1 | G5:2 B5:1 .:1]]
local arrival, joy, round = "C F:2 G:2 C C", {chords = "Am F:2 G:2 C G", pan = cheer}, {chords = "F G Em Am  Dm G C C", reed = honour}
local win = Song {
  rate = 22050, tempo = 150, loop = true, loudness = -21, order = "fanfare joy round joy2 waving round2",
  players = {
    {"reed", band.reed, 0.5, side = -0.2}, {"pan", band.pan, 0.5, side = 0.2}, {"pan2", band.pan, 0.25, side = 0.4},
    {"whistle", band.whistle, 0.34, side = -0.35},
    {"lute", band.lute, 0.36, {"G3", ".:0.5 1+3+5:0.5"}, side = 0.5, strum = 0.012},
    {"strings", band.strings, 0.1, {"E4", "1+3+5:2"}, wide = 0.8}, {"bass", band.bass, 0.22, {"E2", "1:1.5 1:0.5 1:1 5:1"}},
    {"kick", band.kick, 0.75, "x x x x"}, {"snare", band.snare, 0.5, ".:1.5 x:1.5 x!:1"},
    {"cymbal", band.cymbal, 0.5, side = 0.3},
  },
  parts = {
    fanfare = {chords = arrival, reed = fanfare, pan2 = Second(fanfare, arrival), cymbal = "x ..."},
    joy = joy, joy2 = with(joy, {whistle = Below(cheer, -7), pan2 = Second(cheer, joy.chords), cymbal = "x ..."}),
    round = round, round2 = with(round, {pan = Second(honour, round.chords), cymbal = "x ..."}),
    waving = {chords = "Am Em F C  Am Em F G", whistle = waving, pan2 = {"G4", "1:0.5 3:0.5 5:0.5 8:0.5 5:0.5 3:0.5 5:0.5 3:0.5"},
      kick = "x . x .", snare = "... x:0.5 x:0.5 x!:0.5 x!:0.5"},
  },
}

local function bell(note, start, length)
  return {ratio = 3, strike = 0.07, from = note, start = start, length = length or 0.3, decay = 0.08}
end

-- The same while a race loads, while players wait for each other, and under the results.
local events = {}
for _, place in ipairs {"Hall", "Preparing", "Preparing_ok", "ScoreBoard"} do
  events["Play_BGM_" .. place] = {"hall", action = "Switch", bus = "BGM", loop = true}
end
events.Play_ui_click, events.Play_ui_switch, events.Play_ui_btn_back = {"click"}, {"switch"}, {"back"}
events.Play_ui_btn_locked, events.Play_ui_GoldCoin = {"locked"}, {"money"}
events.Play_BGM_WinRace = {"win", action = "Switch", bus = "BGM", loop = true}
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
    hall = hall, win = win,
  },
  events = events,
}
