-- What carries a race: a tune for each course. They stay on the white keys where they can, as do the signals of
-- race_sounds.lua, so that no coin or countdown ever rubs against the music.

-- Each course has a bank of its own, named after its event, so that there is only one in memory. The last lap is played faster
-- and at the same pitch, in an order of its own; it begins with a roll of drums under the signal.
local function course(name, song)
  song.rate, song.loop, song.loudness, song.air = 22050, true, song.loudness or -21.5, song.air or 0.6
  local bars = song.bar == 3 and 3 or 2
  local strokes = bars * (song.bar or 4) * 2
  song.players[#song.players + 1] = {"roll", band.snare, 0.3, false, side = 0.15}
  song.players[#song.players + 1] = {"rise", band.swell, 0.5, false, side = -0.3}
  song.parts.dash = {chords = ("C "):rep(bars), others = false, rise = "... x:4",
    roll = ("x:0.25 "):rep(strokes) .. ("x!:0.25 "):rep(strokes)}
  Sounds("Play_BGM_" .. name) {
    clips = {[name] = Song(song), [name .. "_Last"] = Song(with(song,
      {tempo = song.tempo * 1.11, order = "dash " .. song.last, loudness = song.loudness + 0.5}))},
    events = {["Play_BGM_" .. name] = {name, action = "Switch", bus = "BGM", loop = true},
      Play_BGM_LastLap = {name .. "_Last", action = "Switch", bus = "BGM", loop = true}},
  }
end

-- Palm Bay: sun, a steel drum, and a step that skips: long, long, short.
local hook = [[
  G4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 E5:0.5 | D5:1.5 B4:1.5 G4:1 | A4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 A4:0.5 | C5:1.5 A4:1.5 F4:1
  F4:0.5 A4:0.5 C5:1 D5:0.5 C5:1 A4:0.5 | G4:1.5 C5:1.5 E5:1 | ]]
local open = hook .. "F5:1 E5:0.5 D5:1 A4:0.5 D5:1 | D5:0.5 E5:0.5 D5:0.5 B4:1 G4:1.5"
local close = hook .. "D5:0.5 E5:0.5 F5:1 D5:0.5 B4:1 D5:0.5 | C5:1.5 G4:1.5 C5:1"
local sail = [[
  A5:2 G5:0.5 F5:1 C5:0.5 | G5:2 D5:1 B4:1 | G5:1.5 E5:1.5 B4:1 | C5:2.5 D5:0.5 E5:1
  F5:2 E5:0.5 D5:1 A4:0.5 | D5:1.5 G5:1.5 F5:1 | E5:2.5 .:0.5 G4:0.5 C5:0.5 | D5:0.5 E5:0.5 D5:0.5 B4:1 G4:1.5]]
-- Out on the water: long notes that call from boat to boat, and then two instruments that dance with each other.
local boats = [[
  E5:3 C5:0.5 D5:0.5 | B4:3 G4:1 | A4:1.5 C5:1.5 F5:1 | E5:3 .:1 | E5:2.5 A5:0.5 G5:1 | D5:3 B4:1 | C5:1.5 A4:1.5 C5:1 | D5:3 .:1]]
local ask = "C5:0.5 A4:0.5 C5:0.5 F5:1 C5:0.5 A4:1 | .:4 | F5:0.5 C5:0.5 F5:0.5 A5:1 F5:0.5 C5:1 | .:4 | "
local answer = ".:4 | E5:0.5 C5:0.5 E5:0.5 G5:1 E5:0.5 C5:1 | .:4 | G5:0.5 E5:0.5 G5:0.5 C6:1 G5:0.5 E5:1 | "
local together = [[
  D5:0.5 F5:0.5 A5:0.5 F5:1 D5:0.5 F5:1 | E5:0.5 A4:0.5 C5:0.5 E5:1 C5:0.5 A4:1
  G4:0.5 B4:0.5 D5:0.5 G5:1 D5:0.5 B4:1 | D5:0.5 B4:0.5 G4:0.5 B4:0.5 D5:0.5 F5:0.5 G5:1]]
local lazy, busy = {"E2", "1:1.5 5:1.5 8:1"}, {"E2", "1:0.5 1:0.5 8:0.5 1:0.5 5:0.5 5:0.5 8:0.5 5:0.5"}
local roll = "... x:0.5 x:0.5 x!:0.5 x!:0.5"
local verse = {chords = "C G Am F  F C Dm G", pan = open}
local home = {chords = "C G Am F  F C G C", pan = close, pan2 = Second(close, "C G Am F  F C G C")}
course("PalmBay", {
  tempo = 166, order = "intro verse home refrain home2 water dance home3", last = "home refrain home2 dance home3",
  players = {
    {"pan", band.pan, 0.5, side = 0.15}, {"pan2", band.pan, 0.24, side = -0.5}, {"reed", band.reed, 0.5, side = -0.25},
    {"whistle", band.whistle, 0.36, side = 0.3},
    {"ukulele", band.ukulele, 0.2, {"G4", "1+3+5:1 1+3+5:0.5 1+3+5:1 1+3+5:0.5 1+3+5:0.5 1+3+5:0.5"}, side = -0.55, strum = 0.012},
    {"lute", band.lute, 0.3, {"G3", ".:0.5 1+3+5:0.5"}, side = 0.55, strum = 0.012}, {"strings", band.strings, 0.1, wide = 0.8},
    {"bass", band.bass, 0.22, lazy}, {"kick", band.kick, 0.75, "x x x x"}, {"snare", band.snare, 0.5, ".:1.5 x:1.5 x!:1", side = 0.1},
    {"shaker", band.shaker, 0.5, "x:0.5 x!:0.5", side = 0.6}, {"conga", band.conga, 0.3, ".:1 x:0.5 x:1 x!:0.5 .:0.5 x:0.5", side = -0.65},
    {"tom", band.tom, 0.42, roll, side = -0.3}, {"cymbal", band.cymbal, 0.4, side = 0.35},
  },
  parts = {
    intro = {chords = "F G C G", cymbal = "x ...", pan = [[A4:0.5 C5:0.5 F5:1 C5:0.5 A4:1 .:0.5 | B4:0.5 D5:0.5 G5:1 D5:0.5 B4:1 .:0.5
      C5:0.5 E5:0.5 G5:1 E5:0.5 C5:1 E5:0.5 | D5:0.5 E5:0.5 F5:0.5 D5:0.5 B4:0.5 A4:0.5 .:1]], bass = busy, conga = false},
    verse = verse, home = home, home2 = with(home, {whistle = Below(close, -7), strings = {"E4", "1+3+5:4"}}),
    home3 = with(home, {reed = Below(close, 7), strings = {"E4", "1+3+5:4"}, bass = busy, cymbal = "x ..."}),
    refrain = {chords = "F G Em Am  Dm G C G", reed = sail, pan2 = {"G4", "1:0.5 3:0.5 5:0.5 8:1 5:0.5 3:0.5 5:0.5"},
      strings = {"E4", "1+3+5:4"}, bass = busy, cymbal = "x ..."},
    water = {chords = "Am G F C  Am G F G", whistle = boats, pan2 = {"G4", "1:0.5 3:0.5 5:0.5 8:0.5 5:0.5 3:0.5 5:0.5 3:0.5"},
      strings = {"E4", "1+3+5:4"}, ukulele = false,
      bass = {"E2", "1:2.5 5:0.5 8:1"}, kick = "x . . x:0.5 x:0.5", snare = ". . x ."},
    dance = {chords = "F C F C  Dm Am G G", pan = ask .. together, reed = answer .. Second(together, "Dm Am G G"), cymbal = "x ..."},
  },
})

-- Rainy Bay: the same tune from under a roof, on bars of metal.
local veiled = "... x:1 x:0.5 x:0.5"
local shelter = {chords = "C6 G7 Am7 F6  F6 C6 G7 C6", vibes = close, clarinet = Second(close, "C G Am F  F C G C")}
course("RainyBay", {
  tempo = 132, swing = 0.08, order = "intro verse home refrain verse2 home2", last = "home refrain verse2 home2", loudness = -22.5,
  players = {
    {"vibes", band.vibes, 0.74, side = 0.15}, {"clarinet", band.clarinet, 0.33, side = -0.25},
    {"piano", band.piano, 0.2, {"E3", ".:0.5 3+5+7:1 3+5+7:1 3+5+7:1.5"}, side = 0.45},
    {"drops", band.box, 0.12, {"E5", "8:0.5 5:0.5 .:1 3:0.5 7:0.5 .:0.5 5:0.5"}, side = -0.6},
    {"strings", band.strings, 0.1, {"C4", "3+5+7:4"}, wide = 0.85},
    {"bass", band.bass, 0.24, {"E2", "1:1.5 5:0.5 5:1.5 8:0.5"}}, {"kick", band.kick, 0.55, "x:1.5 x:0.5 x:1.5 x:0.5"},
    {"rim", band.rim, 0.5, "x:1.5 x:1.5 x:2 x:1 x:2", side = -0.35},
    {"brush", band.brush, 0.55, "x x! x x!", side = 0.3}, {"tap", band.tap, 0.35, veiled, side = 0.2},
    {"shaker", band.shaker, 0.35, "x!:0.5 x:0.5", side = 0.65},
  },
  parts = {
    intro = {chords = "Fmaj7 Em7 Dm7 G7",
      vibes = "A5:1 E5:0.5 C5:1.5 .:1 | G5:1 D5:0.5 B4:1.5 .:1 | F5:1 C5:0.5 A4:1.5 .:1 | B4:0.5 D5:0.5 F5:1 .:2"},
    verse = {chords = "C6 G7 Am7 F6  F6 C6 Dm7 G7", vibes = open},
    verse2 = {chords = "C6 G7 Am7 F6  F6 C6 Dm7 G7", clarinet = open, vibes = {"C5", "5:2 3:2"}, piano = {"E3", "1+5:1.5 3+7:2.5"}},
    home = shelter, home2 = with(shelter, {drops = {"C5", "1:0.5 3:0.5 5:0.5 7:1 5:0.5 3:0.5 5:0.5"}, shaker = "x!:0.5 x:0.25 x:0.25"}),
    refrain = {chords = "F6 G7 Em7 Am7  Dm7 G7 C6 G7", clarinet = sail, drops = {"C5", "1:0.5 3:0.5 5:0.5 7:1 5:0.5 3:0.5 5:0.5"}},
  },
})

-- Owl Pass: a call out of the dark, twice the same note and down, over a bass that does not wait.
local call = [[
  E5:1.5 E5:0.5 .:0.5 C5:1 A4:0.5 | E5:1.5 E5:0.5 .:0.5 C5:1 B4:0.5 | A4:1.5 C5:0.5 F5:1 E5:1 | E5:1.5 D5:0.5 B4:1 G#4:1
  E5:1.5 E5:0.5 .:0.5 C5:1 A4:0.5 | G5:1.5 G5:0.5 .:0.5 E5:1 C5:0.5 | ]]
local dusk = call .. "F5:1.5 E5:0.5 D5:1 A4:1 | B4:1.5 G#4:0.5 E4:2"
local dark = call .. "D5:1 E5:0.5 F5:1 A5:1.5 | G#5:3 .:1"
local climb = [[
  C5:1.5 F5:1.5 A5:1 | B5:1.5 G5:1.5 D5:1 | E5:3 .:0.5 E5:0.5 | C5:0.5 B4:0.5 C5:0.5 E5:1.5 A4:1
  C5:1.5 F5:1.5 A5:1 | B5:1.5 A5:0.5 G5:1 D5:1 | E5:1.5 G5:1.5 C6:1 | B5:2 G#5:2]]
local stars = [[
  A4:0.5 C5:0.5 E5:0.5 A5:1.5 E5:1 | D5:0.5 Bb4:0.5 D5:0.5 Bb5:1.5 F5:1 | E5:0.5 C5:0.5 E5:0.5 A5:1.5 C6:1 | B5:1.5 G#5:1.5 E5:1
  A5:1.5 F5:1.5 C5:1 | D5:1.5 F5:1.5 A5:1 | G#5:1 B5:1 G#5:1 E5:1 | D5:1 B4:1 G#4:1 E4:1]]
-- Something runs beside the road: a hunt in low notes, which the call looks down on.
local hunt = [[
  A4:0.75 A4:0.75 C5:0.5 E5:1 C5:1 | A4:0.75 A4:0.75 C5:0.5 D5:2 | G4:0.75 G4:0.75 B4:0.5 D5:1 B4:1 | G4:0.75 G4:0.75 B4:0.5 A4:2
  F4:0.75 F4:0.75 A4:0.5 C5:1 A4:1 | F4:0.75 F4:0.75 A4:0.5 G4:2 | E4:0.75 E4:0.75 G#4:0.5 B4:1 G#4:1 | E5:1 D5:1 B4:1 G#4:1]]
local above = "A5:3 E5:1 | E5:4 | G5:3 D5:1 | D5:4 | F5:3 C5:1 | C5:4 | B4:2 E5:2 | G#5:3 .:1"
local night = {chords = "Am Am F E  Am C Dm E", clarinet = dusk}
local darker = with(night, {clarinet = dark, echo = dark})
course("OwlPass", {
  tempo = 162, order = "intro dusk dark climb stars hunt dark2", last = "hunt climb dark2 hunt dark2",
  players = {
    {"clarinet", band.clarinet, 0.36, side = 0.2}, {"echo", band.whistle, 0.13, side = -0.6, late = 0.75},
    {"reed", band.reed, 0.48, side = -0.3},
    {"plucked", band.plucked, 0.27, {"A4", "1:0.5 5:0.5 3:0.5 5:0.5"}, side = -0.5},
    {"low", band.plucked, 0.3, {"A3", ".:0.5 1+5:1 1+3:1 1+5:1 1+3:0.5"}, side = 0.55},
    {"box", band.box, 0.5, side = 0.35}, {"strings", band.strings, 0.11, {"C4", "1+3+5:4"}, wide = 0.85},
    {"bass", band.bass, 0.25, {"E2", "1:0.5 1:0.5 8:0.5 1:0.5 1:0.5 8:0.5 1:0.5 5:0.5"}},
    {"kick", band.kick, 0.85, "x:1.5 x:1 x:1.5"}, {"tap", band.tap, 0.75, ". x . x", side = 0.1},
    {"brush", band.brush, 0.55, "x x!:0.5 x:0.5 x x!", side = 0.5},
    {"rim", band.rim, 0.5, ".:0.75 x:0.75 x:1.25 x:1.25", side = -0.6},
    {"tom", band.tom, 0.45, "... x:0.75 x:0.75 x:0.5 x!:0.5 x:0.5 x!:0.5 x!:0.5", side = -0.25}, {"cymbal", band.cymbal, 0.35, side = 0.4},
  },
  parts = {
    intro = {chords = "Am Am F E", echo = "E5:1.5 E5:0.5 .:2 | E5:1.5 E5:0.5 .:2 | C5:1.5 A4:0.5 .:2 | .:4", cymbal = "x ...", tap = false},
    dusk = night, dark = darker, dark2 = with(darker, {reed = Below(dark, 7), cymbal = "x ..."}),
    climb = {chords = "F G Am Am  F G C E", reed = climb, strings = {"C5", "1+3+5:4"}, cymbal = "x ..."},
    stars = {chords = "Am Bb Am E  F Dm E E", box = stars, plucked = false, low = {"A3", "1:1 5:1 8:1 5:1"}, tap = ". . x ."},
    hunt = {chords = "Am Am G G  F F E E", reed = hunt, clarinet = above, plucked = false,
      bass = {"E2", "1:0.75 1:0.75 1:0.5 8:1 5:1"}, cymbal = "x ..."},
  },
})

-- Shell Beach: hands in the pockets, a whistle, and every step the same dance: long, short, long, short, long.
local stroll = [[
  D5:1 G5:0.5 B5:1 A5:0.5 G5:1 | E5:0.5 G5:1 D5:2 .:0.5 | E5:1 G5:0.5 C6:1 B5:0.5 A5:1 | B5:1.5 G5:1 .:1.5
  B5:1 G5:0.5 E5:1 G5:0.5 B5:1 | A5:0.5 G5:1 E5:2 .:0.5 | ]]
local away, back = stroll .. "C6:1 A5:0.5 E5:1 A5:0.5 C6:1 | B5:0.5 A5:1 F#5:1 D5:1 .:0.5",
  stroll .. "C6:1 B5:0.5 A5:1 F#5:0.5 A5:1 | G5:2.5 .:1.5"
local breeze = [[
  E5:0.5 G5:0.5 C6:2 B5:1 | A5:3 .:1 | D5:0.5 F#5:0.5 B5:2 A5:1 | G5:3 .:1
  E5:0.5 G5:0.5 C6:1.5 D6:0.5 C6:1 | B5:0.5 A5:1.5 F#5:1 A5:1 | G5:2.5 .:1.5 | .:4]]
local gulls = "... D5:0.5 E5:0.5 G5:0.5 A5:0.5 B5:0.5 A5:0.5 G5:0.5 E5:0.5"
local pools = [[
  E5:0.5 G5:0.5 E5:0.5 B4:1.5 .:1 | D5:0.5 F#5:0.5 D5:0.5 B4:1.5 .:1 | C5:0.5 E5:0.5 C5:0.5 G4:1.5 .:1 | B4:0.5 D5:0.5 B4:0.5 G4:1.5 .:1
  A4:1 C5:1 E5:1 A5:1 | G5:2 E5:2 | F5:1 A5:1 C6:1 A5:1 | D6:1.5 C6:0.5 A5:1 F#5:1]]
local beach = {chords = "G G C G  Em C Am D", whistle = away}
local homeward = with(beach,
  {chords = "G G C G  Em C D G", whistle = back, friend = Accompany("G G C G  Em C D G", "G4", "1:1 3:0.5 5:1 3:0.5 1:1")})
local wind = {chords = "C D Bm Em  C D G G", whistle = breeze, box = gulls, strings = {"E4", "1+3+5:4"},
  bass = {"E2", "1:0.5 1:0.5 5:0.5 8:1 5:0.5 8:0.5 5:0.5"}}
course("ShellBeach", {
  tempo = 148, swing = 0.12, order = "intro away back breeze pools breeze2 back2", last = "back breeze away breeze2 back2",
  players = {
    {"whistle", band.whistle, 0.27, side = 0.12}, {"friend", band.whistle, 0.16, side = -0.45}, {"box", band.box, 0.4, side = 0.5},
    {"ukulele", band.ukulele, 0.24, {"G4", "1+3+5:1 1+3+5:0.5 1+3+5:0.5 .:0.5 1+3+5:0.5 1+3+5:0.5 1+3+5:0.5"}, side = -0.5, strum = 0.012},
    {"lute", band.lute, 0.26, {"G3", ". 1+3+5 . 1+3+5"}, side = 0.45, strum = 0.012},
    {"strings", band.strings, 0.08, wide = 0.8}, {"bass", band.bass, 0.24, {"E2", "1:1.5 5:0.5 8:1 5:1"}},
    {"kick", band.kick, 0.65, "x . x ."}, {"clap", band.clap, 1.4, ". x . x", side = 0.2},
    {"shaker", band.shaker, 0.5, "x!:0.5 x:0.5", side = 0.65}, {"conga", band.conga, 0.28, ".:1.5 x:0.5 .:1 x:0.5 x!:0.5", side = -0.6},
    {"tom", band.tom, 0.35, roll, side = -0.3},
  },
  parts = {
    intro = {chords = "G C G D", whistle = "... D5:0.5 E5:0.5 F#5:0.5 A5:0.5",
      box = "B5:1 G5:0.5 D5:1 .:1.5 | C6:1 G5:0.5 E5:1 .:1.5 | B5:1 G5:0.5 D5:1 .:1.5 | .:4"},
    away = beach, back = homeward, back2 = with(homeward, {friend = Second(back, homeward.chords), box = back}),
    breeze = wind,
    breeze2 = with(wind, {friend = Second(breeze, wind.chords), box = {"G4", "1:0.5 3:0.5 5:0.5 8:0.5 5:0.5 3:0.5 5:0.5 3:0.5"}}),
    pools = {chords = "Em Bm C G  Am Em F D", box = pools, clap = false, kick = "x . . .", friend = {"B4", "5:4"}},
  },
})

-- Kite Heights: a leap, a step up, and then one hangs in the air. Where the road turns over, so does the tune.
local wake = [[
  E5:1.5 D5:0.5 C5:1 E5:1 | A4:3 C5:1 | G5:1.5 F5:0.5 E5:1 C5:1 | D5:3 .:1
  E5:1.5 D5:0.5 C5:1 E5:1 | A5:3 G5:1 | F5:1.5 E5:0.5 D5:1 F5:1 | G5:1 A5:1 B5:2]]
local rise = [[
  C5:1 A5:2 G5:1 | G5:1.5 E5:0.5 C5:2 | D5:1 B5:2 A5:1 | A5:1.5 E5:0.5 C5:2
  C5:1 C6:2 B5:1 | G5:1.5 E5:0.5 G5:2 | A5:1 F5:1 D5:1 F5:1 | G5:3 .:1]]
local soar = [[
  C5:1 A5:2 G5:1 | G5:1.5 E5:0.5 C5:2 | D5:1 B5:2 D6:1 | C6:3 A5:1
  A5:1 C6:1 F6:2 | D6:1.5 B5:1.5 G5:1 | C6:4 | .:4]]
local turned = [[
  A5:1 D5:2 E5:1 | E5:1.5 A5:0.5 C6:2 | Bb5:1 D5:2 F5:1 | F5:1.5 A5:0.5 C6:2
  A5:1 D5:2 E5:1 | E5:1.5 A5:0.5 C6:2 | D6:2 Bb5:1 F5:1 | G5:1 B5:1 D6:2]]
local flight = {"C4", "1:0.5 5:0.5 8:0.5 5:0.5 3:0.5 5:0.5 8:0.5 5:0.5"}
local march = "x!:1 .:0.5 x:0.5 x:1 x:0.5 x:0.5"
local dawn = {chords = "Am F C G  Am F Dm G", flute = wake, kick = "x . x .", snare = false, drum = "x! . . x:0.5 x:0.5", swell = "... x:4"}
course("KiteHeights", {
  tempo = 156, order = "intro wake rise soar wake2 turned rise soar2", last = "rise soar turned rise soar2",
  players = {
    {"flute", band.whistle, 0.34, side = 0.25}, {"violins", band.violins, 0.66, wide = 0.5}, {"horn", band.horn, 0.2, side = -0.3},
    {"harp", band.harp, 0.16, {"C5", "1:0.5 3:0.5 5:0.5 8:0.5 5:0.5 3:0.5 5:0.5 3:0.5"}, side = 0.55},
    {"plucked", band.plucked, 0.2, flight, side = -0.55},
    {"strings", band.strings, 0.13, {"C4", "1+3+5:4"}, wide = 0.9},
    {"bass", band.bass, 0.24, {"E2", "1:0.5 1:0.5 1:0.5 8:0.5 1:0.5 1:0.5 5:0.5 8:0.5"}},
    {"kick", band.kick, 0.6, "x x x x"}, {"drum", band.drum, 0.5, march}, {"snare", band.snare, 0.42, ". x . x", side = 0.15},
    {"shaker", band.shaker, 0.4, "x!:0.5 x:0.5", side = 0.6},
    {"tom", band.tom, 0.45, "... x:0.5 x:0.5 x:0.5 x:0.5 x!:0.5 x!:0.5 x!:0.5 x!:0.5", side = 0.35},
    {"cymbal", band.cymbal, 0.4, side = 0.3}, {"swell", band.swell, 0.4, side = -0.3},
  },
  parts = {
    intro = {chords = "F G F G", harp = {"C4", "1:0.25 3:0.25 5:0.25 8:0.25 1:0.25 3:0.25 5:0.25 8:0.25 5:2"},
      horn = "C5:1 A5:3 | D5:1 B5:3 | C5:1 A5:3 | D5:1 B5:2 .:1", snare = false, swell = "... x:4"},
    wake = dawn, wake2 = with(dawn, {horn = Second(wake, dawn.chords), snare = ". x . x"}),
    rise = {chords = "F C G Am  F C Dm G", violins = rise, horn = Below(rise, 7), cymbal = "x ..."},
    -- The last time it lands.
    soar = {chords = "F C G Am  F G C G", violins = soar, horn = Below(soar, 7),
      flute = "... E5:0.5 G5:0.5 C6:0.5 G5:0.5 D5:0.5 G5:0.5 B5:0.5 D6:0.5"},
    soar2 = {chords = "F C G Am  F G C C", violins = soar, horn = Second(soar, "F C G Am  F G C C"),
      flute = "... E5:0.5 G5:0.5 C6:0.5 G5:0.5 E5:0.5 G5:0.5 C6:1", cymbal = "x ..."},
    turned = {chords = "Dm Am Bb F  Dm Am Bb G", flute = turned, violins = Accompany("Dm Am Bb F  Dm Am Bb G", "A4", "5:2 1:2"),
      harp = {"C5", "8:0.5 5:0.5 3:0.5 1:0.5 3:0.5 5:0.5 3:0.5 1:0.5"}, kick = "x . x .", swell = "... x:4"},
  },
})

-- Frost Fair: a barrel organ, and skates that push off on every first beat.
local wheel = [[
  G5:1 E5:1 G5:1 | C6:2 G5:1 | A5:1 E5:1 A5:1 | C6:2 A5:1 | F5:1 D5:1 F5:1 | A5:2 F5:1 | D5:1 G5:1 B5:1 | D6:3
  E6:1 C6:1 G5:1 | E5:2 G5:1 | A5:1 C6:1 A5:1 | F5:2 A5:1 | D5:1 F5:1 A5:1 | G5:1 F5:1 D5:1 | C5:1 E5:1 G5:1 | C6:2 .:1]]
local glide = [[
  A5:2 C6:1 | F5:3 | G5:2 B5:1 | E5:3 | F5:2 A5:1 | D5:2 F5:1 | E5:2 D5:1 | C5:3
  A5:2 C6:1 | F6:3 | E6:2 B5:1 | C6:3 | D6:1 C6:1 A5:1 | B5:1 A5:1 F5:1 | C6:3 | .:3]]
local pony = [[
  A5:0.5 B5:0.5 C6:1 A5:1 | E5:2 .:1 | G#5:0.5 A5:0.5 B5:1 G#5:1 | E5:2 .:1 | D6:0.5 C6:0.5 B5:1 G#5:1
  B5:0.5 A5:0.5 G#5:1 E5:1 | A5:1 C6:1 E6:1 | A5:2 .:1
  D6:0.5 E6:0.5 F6:1 D6:1 | A5:2 .:1 | C6:0.5 D6:0.5 E6:1 C6:1 | A5:2 .:1 | F5:1 A5:1 C6:1 | F6:2 C6:1 | D6:1 B5:1 G5:1 | D5:1 F5:1 G5:1]]
local ice = {chords = "C C Am Am  Dm Dm G G  C C F F  Dm G C C", organ = wheel}
local lake = {chords = "F F Em Am  Dm G C C  F F Em Am  Dm G C C", accordion = glide, violins = glide, strings = {"C4", "1+3+5:3"},
  bells = "... G5:0.5 E5:0.5 C6:0.5 G5:0.5 E5:0.5 G5:0.5", cymbal = "x ..."}
course("FrostFair", {
  tempo = 194, bar = 3, air = 0.2, order = "intro wheel glide wheel2 pony glide2", last = "wheel2 glide pony glide2",
  players = {
    {"organ", band.organ, 0.2, side = 0.15}, {"accordion", band.accordion, 0.34, side = -0.3}, {"bells", band.bells, 0.3, side = 0.5},
    {"violins", band.violins, 0.2, wide = 0.6},
    {"offbeat", band.accordion, 0.13, {"E4", ". 1+3+5:0.6 .:0.4 1+3+5:0.6 .:0.4"}, side = -0.5},
    {"plucked", band.plucked, 0.26, {"G4", ".:0.5 5:0.5 3:0.5 5:0.5 8:0.5 5:0.5"}, side = 0.55},
    {"strings", band.strings, 0.09, wide = 0.85}, {"bass", band.bass, 0.26, {"E2", "1:1.5 .:1.5 5:1.5 .:1.5"}},
    {"kick", band.kick, 0.75, "x . ."}, {"tap", band.tap, 0.5, ". x x", side = 0.15},
    {"sleigh", band.sleigh, 0.5, "x!:1 x:0.5 x:0.5 x:0.5 x:0.5", side = 0.6},
    {"snare", band.snare, 0.35, "... x:0.5 x:0.5 x:0.5 x:0.5 x!:0.5 x!:0.5", side = -0.2}, {"cymbal", band.cymbal, 0.35, side = 0.3},
  },
  parts = {
    intro = {chords = "C F C G", bells = "G5:1 E5:1 G5:1 | A5:1 F5:1 A5:1 | G5:1 E5:1 C6:1 | B5:3", cymbal = "x ..."},
    wheel = ice, wheel2 = with(ice, {bells = wheel, accordion = {"C5", "3:2 5:1"}, strings = {"C4", "1+3+5:3"}}),
    glide = lake, glide2 = with(lake, {organ = Second(glide, lake.chords, 3), bells = {"E5", "8:1 5:1 3:1"}}),
    pony = {chords = "Am Am E E  E E Am Am  Dm Dm Am Am  F F G G", accordion = pony, plucked = false, bells = {"E5", "1:3"},
      tap = "x:0.5 x:0.5 . x"},
  },
})

-- Only loaded while there is a race.
Sounds "BGM_Ingame" {
  clips = {
    -- While one flies over the course to the grid, and until the start: drums that come closer under a chord that wants to go home.
    ready = {rate = 16000, tempo = 121, loudness = -22, tracks = {
      {band.harp, volume = 0.5, side = 0.4, notes = [[
        G4:0.5 C5:0.5 D5:0.5 G5:1.5 .:1 | G4:0.5 C5:0.5 E5:0.5 G5:1.5 .:1
        G4:0.5 B4:0.5 D5:0.5 G5:0.5 G4:0.5 B4:0.5 D5:0.5 G5:0.5 | A4:0.5 B4:0.5 D5:0.5 G5:0.5 A5:0.5 B5:0.5 D6:1]]},
      {band.drum, volume = 0.7, side = -0.2, notes = "x!:4 x!:2 x:2 x! x x! x x!:0.5 x:0.5 x!:0.5 x:0.5 x!:0.5 x!:0.5 x!:0.5 x!:0.5"},
      {band.snare, volume = 0.16, side = 0.3, notes = ".:8 " .. ("x:0.25 "):rep(16) .. ("x!:0.25 "):rep(16)},
      {band.strings, volume = 0.3, wide = 0.8, notes = "G3+C4+D4:4 G3+C4+E4:4 G3+B3+D4+G4:4 G3+B3+D4+G4+B4:4"},
      {band.violins, volume = 0.16, wide = 0.5, notes = ".:4 G4:4 B4:2 D5:2 G5:4"},
      {band.bass, volume = 0.34, notes = "G2:4 G2:2 G2:2 G2:1 G2:1 G2:1 G2:1 " .. ("G2:0.5 "):rep(8)},
      {band.swell, volume = 0.5, side = -0.3, notes = ".:12 x:4"},
    }},
    lose = {rate = 16000, tempo = 112, loudness = -20, tracks = {
      {band.whistle, volume = 0.45, side = 0.2, notes = "E5:0.75 D5:0.25 C5 A4 G4:0.75 A4:0.25 | C5:4"},
      {band.lute, volume = 0.4, side = -0.4, notes = Accompany("Am:2 F:1 G:1 C:4", "G3", "1+3+5 1+3+5 1+3+5 1+3+5 1+3+5:4")},
      {band.bass, volume = 0.24, notes = "A2:2 F2 G2 C3:4"},
    }},
  },
  events = {Play_BGM_ReadyGo = {"ready", action = "Switch", bus = "BGM"}, Play_BGM_LoseRace = {"lose", action = "Switch", bus = "BGM"}},
}
