-- What music is written with: chords, the form of a tune, and its players.

-- What accompanies a tune, written as steps of its chords: 1 3 5 7, and 8 for 1 an octave higher. `pattern` is like the
-- notes of a track and repeats; each step is played at its lowest place from the note `from` up. A chord lasts a bar, or as
-- many beats as stand behind its colon.
local places = {C = 0, D = 2, E = 4, F = 5, G = 7, A = 9, B = 11}
local sharps = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"}
local kinds = {[""] = {0, 4, 7}, m = {0, 3, 7}, ["7"] = {0, 4, 7, 10}, m7 = {0, 3, 7, 10}, maj7 = {0, 4, 7, 11},
  ["6"] = {0, 4, 7, 9}, sus = {0, 5, 7}}
local function readChords(chords, bar)
  local list, total = {}, 0
  for chord in chords:gmatch "[^%s|]+" do
    local name, sign, kind, beats = chord:match "^(%u)([#b]?)(%w*):?([%d.]*)$"
    local root = (places[name] or error("no chord " .. chord)) + (sign == "#" and 1 or sign == "b" and -1 or 0)
    total = total + (tonumber(beats) or bar or 4)
    list[#list + 1] = {root = root, steps = kinds[kind] or error("no chord " .. chord), ends = total}
  end
  return list, total
end
local function nameOf(half) return sharps[half % 12 + 1] .. math.floor(half / 12) end
local function beatsOf(word) return tonumber(word:match ":([%d.]+)$") or 1 end

function Accompany(chords, from, pattern, bar)
  local list, total = readChords(chords, bar)
  local letter, octave = from:match "^(%u)(%d)$"
  local lowest = places[letter] + octave * 12
  local notes, time, at = {}, 0, 1
  while time < total - 0.01 do
    for word in pattern:gmatch "%S+" do
      if time > total - 0.01 then break end
      while time > list[at].ends - 0.01 do at = at + 1 end
      local body, beats = word:match "^([^:]+)(.*)$"
      notes[#notes + 1] = body:gsub("%d", function(step)
        local half = list[at].root + (list[at].steps[(step + 1) / 2] or 0)
        return nameOf(lowest + (half - lowest) % 12 + (step == "8" and 12 or 0))
      end) .. beats
      time = time + beatsOf(word)
    end
  end
  return table.concat(notes, " "), total
end

-- A second voice for a tune: each note is the next one of the chord that is a third or more below.
function Second(notes, chords, bar)
  local list, time, at = readChords(chords, bar), 0, 1
  return (notes:gsub("[^%s|]+", function(word)
    while time > list[at].ends - 0.01 do at = at + 1 end
    time = time + beatsOf(word)
    local letter, sign, octave, beats = word:match "^(%u)([#b]?)(%d)(.*)$"
    local tone = letter and places[letter] + (sign == "#" and 1 or sign == "b" and -1 or 0) + octave * 12
    for below = 3, tone and 9 or 0 do
      for step = 1, 3 do
        if (tone - below - list[at].root - list[at].steps[step]) % 12 == 0 then return nameOf(tone - below) .. beats end
      end
    end
  end))
end

-- A tune from its parts, in their order. A player is {name, instrument, volume, what he plays where a part does not say it},
-- with the options of a track. What he plays are notes, or {from, pattern} for the part's chords, or false. Short notes repeat;
-- "..." in them is the silence that fills the part, so that "... x x" ends it and "x ..." begins it. In a part with `others =
-- false`, only those play whom it names.
local function lengthOf(notes)
  local sum = 0
  for word in notes:gmatch "[^%s|]+" do sum = sum + beatsOf(word) end
  return sum
end
function Song(song)
  local tracks = {}
  for _, player in ipairs(song.players) do
    local line = {}
    for name in song.order:gmatch "%S+" do
      local part = song.parts[name] or error("no part " .. name)
      local _, beats = readChords(part.chords, song.bar)
      local notes = part[player[1]]
      if notes == nil and part.others ~= false then notes = player[4] end
      if type(notes) == "table" then notes = Accompany(part.chords, notes[1], notes[2], song.bar) end
      notes = notes or "..."
      local before, after = notes:match "^(.-)%.%.%.(.*)$"
      if before then notes = before .. " .:" .. beats - lengthOf(before) - lengthOf(after) .. " " .. after end
      local length = lengthOf(notes)
      if beats % length > 0.01 then error(player[1] .. " plays " .. length .. " beats in " .. name .. ", which has " .. beats) end
      line[#line + 1] = (notes .. " "):rep(beats / length)
    end
    local track = {player[2], volume = player[3], notes = table.concat(line, " ")}
    for key, value in pairs(player) do if type(key) == "string" then track[key] = value end end
    tracks[#tracks + 1] = track
  end
  return with(song, {tracks = tracks})
end
-- The same notes so many white keys lower.
function Below(notes, keys)
  local letters = "CDEFGAB"
  return (notes:gsub("(%u)(%d)", function(letter, octave)
    local key = letters:find(letter) - 1 + octave * 7 - keys
    return letters:sub(key % 7 + 1, key % 7 + 1) .. math.floor(key / 7)
  end))
end

band = {
  kick = {{from = 170, to = 46, glide = 0.07, length = 0.26, decay = 0.11},
    {wave = "noise", pass = "low", edge = 3000, length = 0.012, volume = 0.25}},
  snare = {{wave = "noise", pass = "high", edge = 1400, length = 0.2, decay = 0.05, volume = 0.6, room = 0.15},
    {wave = "triangle", from = 240, to = 170, length = 0.12, decay = 0.05, volume = 0.7}},
  rim = {{wave = "triangle", from = 1150, to = 900, length = 0.05, decay = 0.014, volume = 0.6, room = 0.3},
    {wave = "noise", pass = "band", edge = 2400, ring = 2, length = 0.03, volume = 0.5}},
  shaker = {{wave = "noise", pass = "band", edge = 5200, ring = 1.2, length = 0.09, attack = 0.025, decay = 0.05}},
  tom = {{from = 210, to = 105, glide = 0.16, length = 0.3, decay = 0.12, room = 0.2},
    {wave = "noise", pass = "band", edge = 700, length = 0.03, volume = 0.3}},
  cymbal = {{wave = "noise", pass = "high", edge = 4200, length = 1.8, decay = 0.45, volume = 0.5, room = 0.3}},
  conga = {{from = 330, to = 255, glide = 0.05, length = 0.24, decay = 0.08, room = 0.15},
    {wave = "noise", pass = "band", edge = 1300, length = 0.02, volume = 0.5}},
  clap = {{wave = "noise", pass = "band", edge = 1500, ring = 1.4, length = 0.014, volume = 0.8},
    {wave = "noise", pass = "band", edge = 1700, ring = 1.4, start = 0.016, length = 0.014, volume = 0.8},
    {wave = "noise", pass = "band", edge = 1600, ring = 1.4, start = 0.03, length = 0.16, decay = 0.035, room = 0.3}},
  -- A drum of a man's height, a stroke and a tap of brushes, bells on a harness, a cymbal that grows towards the next part.
  drum = {{from = 128, to = 64, glide = 0.12, length = 0.7, decay = 0.22, room = 0.4},
    {wave = "noise", pass = "low", edge = 900, length = 0.1, decay = 0.03, volume = 0.6, room = 0.3}},
  brush = {{wave = "noise", pass = "band", edge = 3200, ring = 0.7, length = 0.2, attack = 0.025, decay = 0.05, room = 0.12}},
  tap = {{wave = "noise", pass = "high", edge = 1900, length = 0.12, decay = 0.03, volume = 0.6, room = 0.2},
    {wave = "triangle", from = 215, to = 170, length = 0.08, decay = 0.035, volume = 0.5}},
  sleigh = {{wave = "noise", pass = "band", edge = 6400, ring = 2, length = 0.16, decay = 0.045},
    {wave = "noise", pass = "band", edge = 3900, ring = 5, length = 0.14, decay = 0.035, volume = 0.3}},
  swell = {{wave = "noise", pass = "high", edge = 3400, length = 1.5, attack = 1.4, release = 0.1, volume = 0.5, room = 0.2}},

  bass = {{wave = "triangle", release = 0.03}, {wave = "saw", pass = "low", edge = 420, ring = 1, volume = 0.5, release = 0.03}},
  strings = {{wave = "saw", detune = 0.007, pass = "low", edge = 1100, attack = 0.18, release = 0.3, room = 0.5}},
  violins = {{wave = "saw", detune = 0.004, pass = "low", edge = 2500, attack = 0.07, release = 0.14, slide = 0.008, vibrato = 0.006,
    vibratoRate = 5.5, calm = 0.35, room = 0.5}},
  lute = {{wave = "pulse", width = 0.28, pass = "low", edge = 3200, edgeTo = 500, length = 0.4, decay = 0.1, room = 0.15}},
  ukulele = {{wave = "pulse", width = 0.37, pass = "low", edge = 3800, edgeTo = 700, length = 0.4, decay = 0.09, room = 0.12},
    {wave = "triangle", length = 0.4, decay = 0.12, volume = 0.6}},
  plucked = {{wave = "saw", pass = "low", edge = 2600, edgeTo = 350, length = 0.34, decay = 0.07, room = 0.35},
    {wave = "triangle", length = 0.4, decay = 0.09, volume = 0.8, room = 0.3}},
  harp = {{ratio = 2, strike = 0.05, length = 1.2, decay = 0.3, room = 0.4},
    {wave = "triangle", length = 0.5, decay = 0.1, volume = 0.5, room = 0.3}},
  piano = {{ratio = 1, strike = 0.16, length = 1.6, decay = 0.5, room = 0.3}, {pitch = 4, length = 0.3, decay = 0.05, volume = 0.12}},
  -- A steel drum, a music box, bars of metal whose sound trembles, small bells.
  pan = {{ratio = 2, strike = 0.2, length = 0.9, decay = 0.26, room = 0.3}, {pitch = 2.01, length = 0.5, decay = 0.12, volume = 0.35},
    {pitch = 3.02, length = 0.2, decay = 0.05, volume = 0.2}},
  box = {{ratio = 3.5, strike = 0.1, length = 1.2, decay = 0.28, room = 0.5}, {pitch = 3, length = 0.25, decay = 0.06, volume = 0.18}},
  vibes = {{ratio = 4, strike = 0.04, length = 1.8, decay = 0.5, tremble = 0.35, trembleRate = 5, room = 0.4},
    {pitch = 4, length = 0.25, decay = 0.05, volume = 0.16}},
  bells = {{ratio = 1.41, strike = 0.05, length = 1.5, decay = 0.34, room = 0.5}, {pitch = 2.76, length = 0.4, decay = 0.09, volume = 0.25},
    {pitch = 5.4, length = 0.1, decay = 0.025, volume = 0.15}},
  -- A whistle, a reed, a clarinet, a horn, an accordion, a barrel organ.
  whistle = {{slide = 0.035, vibrato = 0.008, vibratoRate = 5.5, calm = 0.4, attack = 0.03, release = 0.08, room = 0.45},
    {wave = "triangle", pitch = 2, slide = 0.035, vibrato = 0.008, vibratoRate = 5.5, calm = 0.4, attack = 0.05,
      release = 0.06, volume = 0.12}},
  reed = {{wave = "saw", detune = 0.006, pass = "low", edge = 2600, edgeTo = 1500, attack = 0.015, release = 0.07,
    vibrato = 0.003, room = 0.3}},
  clarinet = {{wave = "pulse", pass = "low", edge = 1900, edgeTo = 1400, attack = 0.03, release = 0.06, slide = 0.01, vibrato = 0.004,
    vibratoRate = 5, calm = 0.45, room = 0.35}},
  horn = {{wave = "saw", pass = "low", edge = 800, edgeTo = 1200, attack = 0.05, release = 0.12, slide = 0.02, vibrato = 0.002, room = 0.5},
    {wave = "triangle", attack = 0.05, release = 0.1, volume = 0.6}},
  accordion = {{wave = "pulse", width = 0.3, detune = 0.008, pass = "low", edge = 2400, attack = 0.025, release = 0.05, room = 0.2}},
  organ = {{attack = 0.012, release = 0.05, room = 0.25}, {pitch = 2.004, attack = 0.012, release = 0.05, volume = 0.4, room = 0.25},
    {pitch = 3, attack = 0.012, release = 0.04, volume = 0.12},
    {pitch = 4, attack = 0.012, release = 0.04, volume = 0.1}, {wave = "noise", pass = "band", edge = 3600, length = 0.035, volume = 0.12}},
}
