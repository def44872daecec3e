-- What carries a race: 64 bars for each course, whose second half has an idea of its own, and which end where they begin. Both stay on the white keys where they can, as do
-- the signals of race_sounds.lua, so that no coin or countdown ever rubs against the music.

-- The same tune so many white keys lower.
local function below(notes, keys)
  local letters = "CDEFGAB"
  return (notes:gsub("(%u)(%d)", function(letter, octave)
    local key = letters:find(letter) - 1 + octave * 7 - keys
    return letters:sub(key % 7 + 1, key % 7 + 1) .. math.floor(key / 7)
  end))
end

-- Palm Bay: sun, a steel drum, and a step that skips: long, long, short.
local verse = "C G Am F  F C Dm G "
local home = "C G Am F  F C G C "
local chorus = "F G Em Am  Dm G C G "
local shore = verse .. home .. chorus .. home
local lagoon, swell, dance = "Am G F C  Am G F G ", "Am G F C  Dm F G G ", "F C F C  Dm Am G G "
local water = lagoon .. swell .. dance .. home
local hook = [[
  G4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 E5:0.5 | D5:1.5 B4:1.5 G4:1 | A4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 A4:0.5 | C5:1.5 A4:1.5 F4:1
  F4:0.5 A4:0.5 C5:1 D5:0.5 C5:1 A4:0.5 | G4:1.5 C5:1.5 E5:1 | ]]
local open = hook .. "F5:1 E5:0.5 D5:1 A4:0.5 D5:1 | D5:0.5 E5:0.5 D5:0.5 B4:1 G4:1.5 | "
local close = hook .. "D5:0.5 E5:0.5 F5:1 D5:0.5 B4:1 D5:0.5 | C5:1.5 G4:1.5 C5:1 | "
local sail = [[
  A5:2 G5:0.5 F5:1 C5:0.5 | G5:2 D5:1 B4:1 | G5:1.5 E5:1.5 B4:1 | C5:2.5 D5:0.5 E5:1
  F5:2 E5:0.5 D5:1 A4:0.5 | D5:1.5 G5:1.5 F5:1 | E5:2.5 .:0.5 G4:0.5 C5:0.5 | D5:0.5 E5:0.5 D5:0.5 B4:1 G4:1.5 | ]]
-- Out on the water: long notes that call from boat to boat, and then two instruments that dance with each other.
local boats = "E5:3 C5:0.5 D5:0.5 | B4:3 G4:1 | A4:1.5 C5:1.5 F5:1 | "
local far = boats .. "E5:3 .:1 | E5:2.5 A5:0.5 G5:1 | D5:3 B4:1 | C5:1.5 A4:1.5 C5:1 | D5:3 .:1 | "
local near = boats .. "G5:3 E5:1 | F5:1.5 E5:1.5 D5:1 | A5:2 F5:1 C5:1 | B4:1 D5:1 G5:1 F5:1 | D5:2 B4:2 | "
local ask = "C5:0.5 A4:0.5 C5:0.5 F5:1 C5:0.5 A4:1 | .:4 | F5:0.5 C5:0.5 F5:0.5 A5:1 F5:0.5 C5:1 | .:4 | "
local answer = ".:4 | E5:0.5 C5:0.5 E5:0.5 G5:1 E5:0.5 C5:1 | .:4 | G5:0.5 E5:0.5 G5:0.5 C6:1 G5:0.5 E5:1 | "
local together = [[
  D5:0.5 F5:0.5 A5:0.5 F5:1 D5:0.5 F5:1 | E5:0.5 A4:0.5 C5:0.5 E5:1 C5:0.5 A4:1
  G4:0.5 B4:0.5 D5:0.5 G5:1 D5:0.5 B4:1 | D5:0.5 B4:0.5 G4:0.5 B4:0.5 D5:0.5 F5:0.5 G5:1 | ]]

-- Owl Pass: a call out of the dark, twice the same note and down, over a bass that does not wait.
local woods = "Am Am F E  Am C Dm E " .. "Am Am F E  Am C Dm E " .. "F G Am Am  F G C E " .. "Am Bb Am E  F Dm E E "
local call = [[
  E5:1.5 E5:0.5 .:0.5 C5:1 A4:0.5 | E5:1.5 E5:0.5 .:0.5 C5:1 B4:0.5 | A4:1.5 C5:0.5 F5:1 E5:1 | E5:1.5 D5:0.5 B4:1 G#4:1
  E5:1.5 E5:0.5 .:0.5 C5:1 A4:0.5 | G5:1.5 G5:0.5 .:0.5 E5:1 C5:0.5 | ]]
local dusk = call .. "F5:1.5 E5:0.5 D5:1 A4:1 | B4:1.5 G#4:0.5 E4:2 | "
local dark = call .. "D5:1 E5:0.5 F5:1 A5:1.5 | G#5:3 .:1 | "
local climb = [[
  C5:1.5 F5:1.5 A5:1 | B5:1.5 G5:1.5 D5:1 | E5:3 .:0.5 E5:0.5 | C5:0.5 B4:0.5 C5:0.5 E5:1.5 A4:1
  C5:1.5 F5:1.5 A5:1 | B5:1.5 A5:0.5 G5:1 D5:1 | E5:1.5 G5:1.5 C6:1 | B5:2 G#5:2 | ]]
local stars = [[
  A4:0.5 C5:0.5 E5:0.5 A5:1.5 E5:1 | D5:0.5 Bb4:0.5 D5:0.5 Bb5:1.5 F5:1 | E5:0.5 C5:0.5 E5:0.5 A5:1.5 C6:1 | B5:1.5 G#5:1.5 E5:1
  A5:1.5 F5:1.5 C5:1 | D5:1.5 F5:1.5 A5:1 | G#5:1 B5:1 G#5:1 E5:1 | D5:1 B4:1 G#4:1 E4:1 | ]]
-- Something runs beside the road: a hunt in low notes, which the call looks down on.
local hunted, ridge = "Am Am G G  F F E E ", "F G Em Am  F G E E "
local deep = hunted .. hunted .. ridge .. "Am Am F E  Am C Dm E "
local hunt = [[
  A4:0.75 A4:0.75 C5:0.5 E5:1 C5:1 | A4:0.75 A4:0.75 C5:0.5 D5:2 | G4:0.75 G4:0.75 B4:0.5 D5:1 B4:1 | G4:0.75 G4:0.75 B4:0.5 A4:2
  F4:0.75 F4:0.75 A4:0.5 C5:1 A4:1 | F4:0.75 F4:0.75 A4:0.5 B4:2 | E4:0.75 E4:0.75 G#4:0.5 B4:1 G#4:1 | E5:1 D5:1 B4:1 G#4:1 | ]]
local above = "A5:3 E5:1 | E5:4 | G5:3 D5:1 | D5:4 | F5:3 C5:1 | C5:4 | B4:2 E5:2 | G#5:3 .:1 | "
local free = "A5:3 C6:1 | B5:3 G5:1 | G5:2 B5:2 | A5:3 E5:1 | F5:1 A5:1 C6:2 | D6:1.5 B5:1.5 G5:1 | G#5:3 B5:1 | E5:3 .:1 | "

-- The podium.
local podium = "C F:2 G:2 C C  Am F:2 G:2 C G"
local fanfare = [[
  G4:0.5 G4:0.5 G4:0.5 C5:1.5 G4:0.5 C5:0.5 | A4:0.5 C5:0.5 F5:1 D5:0.5 B4:0.5 G5:1 | E5:0.5 G5:3.5 | .:2 G5:0.5 E5:0.5 C5:0.5 G4:0.5 | ]]
local cheer = [[
  A4:0.5 C5:0.5 E5:1 D5:0.5 C5:1 A4:0.5 | F4:0.5 A4:0.5 C5:1 B4:0.5 D5:1.5 | E5:1.5 C5:1.5 G4:1 | G4:0.5 A4:0.5 B4:0.5 D5:1.5 .:1 | ]]

local bars = function(count) return ".:" .. count * 4 .. " " end

-- Only loaded while there is a race.
Sounds "BGM_Ingame" {
  clips = {
    palm_bay = {rate = 14500, tempo = 166, loop = true, tracks = {
      {band.pan, volume = 0.5, notes = open .. close .. bars(8) .. close .. bars(16) .. ask .. together .. close},
      {band.pan, volume = 0.22, notes = bars(8) .. below(close, 2) .. bars(8) .. below(close, 2) .. bars(8) .. Accompany(swell, "G4", "1:0.5 3:0.5 5:0.5 8:0.5 5:0.5 3:0.5 5:0.5 3:0.5") .. " " .. bars(8) .. below(close, 2)},
      {band.reed, volume = 0.54, notes = bars(16) .. sail .. bars(24) .. answer .. below(together, 2) .. bars(8)},
      {band.whistle, volume = 0.14, notes = bars(24) .. below(close, -7) .. bars(32)},
      {band.whistle, volume = 0.36, notes = bars(32) .. far .. near .. bars(16)},
      {band.lute, volume = 0.36, notes = Accompany(shore .. water, "G3", ".:0.5 1+3+5:0.5")},
      {band.strings, volume = 0.1, notes = bars(16) .. Accompany(chorus .. home .. water, "E4", "1+3+5:4")},
      {band.bass, volume = 0.22, notes = Accompany(verse .. home, "E2", "1:1.5 5:1.5 8:1") .. " " .. Accompany(chorus, "E2", "1:0.5 1:0.5 8:0.5 1:0.5 5:0.5 5:0.5 8:0.5 5:0.5")
        .. " " .. Accompany(home, "E2", "1:1.5 5:1.5 8:1") .. " " .. Accompany(lagoon .. swell, "E2", "1:2.5 5:0.5 8:1") .. " " .. Accompany(dance .. home, "E2", "1:1.5 5:1.5 8:1")},
      {band.kick, volume = 0.75, notes = "x x x x"},
      {band.snare, volume = 0.5, notes = ".:1.5 x:1.5 x!:1"},
      {band.shaker, volume = 0.45, notes = "x:0.5 x!:0.5"},
      {band.tom, volume = 0.4, notes = bars(7) .. ".:2 x:0.5 x:0.5 x!:0.5 x!:0.5"},
      {band.cymbal, volume = 0.45, notes = "x:64 x:32 x:32"},
    }},
    owl_pass = {rate = 14500, tempo = 162, loop = true, tracks = {
      {band.whistle, volume = 0.33, notes = dusk .. dark .. bars(24) .. above .. free .. dark},
      {band.whistle, volume = 0.12, late = 0.75, notes = dusk .. dark .. bars(24) .. above .. free .. dark},
      {band.reed, volume = 0.47, notes = bars(16) .. climb .. bars(8) .. hunt .. hunt .. bars(16)},
      {band.reed, volume = 0.13, notes = bars(8) .. Accompany("Am Am F E  Am C Dm E", "E3", "1+5:1.5 1+5:2.5") .. " " .. bars(32) .. Accompany(ridge .. "Am Am F E  Am C Dm E", "E3", "1+5:1.5 1+5:2.5")},
      {band.box, volume = 0.54, notes = bars(24) .. stars .. bars(32)},
      {band.box, volume = 0.17, late = 0.75, notes = bars(24) .. stars .. bars(32)},
      {band.box, volume = 0.15, notes = Accompany(woods .. deep, "A4", "1:0.5 5:0.5 3:0.5 5:0.5")},
      {band.strings, volume = 0.11, notes = Accompany(woods .. deep, "C4", "1+3+5:4")},
      {band.bass, volume = 0.25, notes = Accompany(woods, "E2", "1:0.5 1:0.5 8:0.5 1:0.5 1:0.5 8:0.5 1:0.5 5:0.5") .. " " .. Accompany(hunted .. hunted, "E2", "1:0.75 1:0.75 1:0.5 8:1 5:1")
        .. " " .. Accompany(ridge .. "Am Am F E  Am C Dm E", "E2", "1:0.5 1:0.5 8:0.5 1:0.5 1:0.5 8:0.5 1:0.5 5:0.5")},
      {band.kick, volume = 1, notes = "x:1.5 x:1 x:1.5"},
      {band.snare, volume = 0.75, notes = ". x . x"},
      {band.hat, volume = 0.5, notes = "x!:0.5 x:0.25 x:0.25"},
      {band.rim, volume = 0.55, notes = ".:0.75 x:0.75 x:1.25 x:1.25"},
      {band.tom, volume = 0.5, notes = bars(7) .. "x:0.75 x:0.75 x:0.5 x!:0.5 x:0.5 x!:0.5 x!:0.5"},
      {band.cymbal, volume = 0.5, notes = "x:64 x:32 x:32"},
    }},

    -- Five seconds to the start: a drum that grows under a chord that wants to go home.
    ready = {rate = 12000, tempo = 120, loudness = -21, tracks = {
      {band.tom, volume = 0.8, notes = "x! . x . x! x x! x x!:0.5 x:0.5 x!:0.5 x!:0.5"},
      {band.snare, volume = 0.2, notes = ".:6 x:0.25 x:0.25 x:0.25 x:0.25 x:0.25 x:0.25 x:0.25 x:0.25 x!:0.25 x!:0.25 x!:0.25 x!:0.25 x!:0.25 x!:0.25 x!:0.25 x!:0.25"},
      {band.strings, volume = 0.4, notes = "G3+D4+G4:4 G3+D4+G4:4 G3+D4+G4+D5:2"},
      {band.bass, volume = 0.4, notes = "G2:0.5 G2:0.5 G2:0.5 G2:0.5"},
    }},
    -- A fanfare, and then the tune of the first course until everybody is there.
    win = {rate = 12000, tempo = 150, loop = true, loudness = -19, tracks = {
      {band.reed, volume = 0.5, notes = fanfare .. bars(4)},
      {band.pan, volume = 0.5, notes = bars(4) .. cheer},
      {band.pan, volume = 0.25, notes = below(fanfare, 2) .. bars(4)},
      {band.lute, volume = 0.36, notes = Accompany(podium, "G3", ".:0.5 1+3+5:0.5")},
      {band.strings, volume = 0.1, notes = Accompany(podium, "E4", "1+3+5:2")},
      {band.bass, volume = 0.22, notes = Accompany(podium, "E2", "1:1.5 1:0.5 1:1 5:1")},
      {band.kick, volume = 0.75, notes = "x x x x"},
      {band.snare, volume = 0.5, notes = ".:1.5 x:1.5 x!:1"},
      {band.cymbal, volume = 0.5, notes = "x:8 x:24"},
    }},
    lose = {rate = 12000, tempo = 112, loudness = -20, tracks = {
      {band.whistle, volume = 0.45, notes = "E5:0.75 D5:0.25 C5 A4 G4:0.75 A4:0.25 | C5:4"},
      {band.lute, volume = 0.4, notes = Accompany("Am:2 F:1 G:1 C:4", "G3", "1+3+5 1+3+5 1+3+5 1+3+5 1+3+5:4")},
      {band.bass, volume = 0.24, notes = "A2:2 F2 G2 C3:4"},
    }},
  },
  events = {
    Play_BGM_PalmBay = {"palm_bay", action = "Switch", bus = "BGM", loop = true},
    Play_BGM_OwlPass = {"owl_pass", action = "Switch", bus = "BGM", loop = true},
    Play_BGM_ReadyGo = {"ready", action = "Switch", bus = "BGM"},
    Play_BGM_WinRace = {"win", action = "Switch", bus = "BGM", loop = true},
    Play_BGM_LoseRace = {"lose", action = "Switch", bus = "BGM"},
  },
}
