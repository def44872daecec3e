-- What a race sounds like: the player's own kart, the others from where they are, the signals, and the place around them.
-- Signals keep to C, D, E, G and A, which fit the music of every course. Loops are quiet, what happens is loud.

local function loop(length, loudness, layers)
  layers.loop, layers.loudness = length, loudness
  return layers
end

-- Notes one after the other: the signal of everything that is won.
local function run(notes, gap, layer, options)
  local layers, at = options or {}, 0
  for note in notes:gmatch "%S+" do
    layers[#layers + 1] = with(layer, {from = note, to = note, start = at})
    at = at + gap
  end
  return layers
end
local chime = {ratio = 3, strike = 0.09, length = 0.5, decay = 0.13, room = 0.25}
local drop = {ratio = 2, strike = 0.14, length = 0.3, decay = 0.07, room = 0.15}

-- An engine at rest; `low` is its pitch. Its pitches fit its length, and so a second one beside it beats once.
local function engine(low, edge, grit)
  return loop(1, -26, {
    rate = 12000,
    {wave = "saw", from = low, detune = 1 / low, pass = "low", edge = edge, ring = 1.3, volume = 0.35},
    {wave = "pulse", width = 0.18, from = low / 2, pass = "low", edge = edge * 0.8, volume = 0.3},
    {wave = "saw", from = low * 2, pass = "band", edge = edge * 1.2, ring = 1.2, volume = 0.7, tremble = 0.4, trembleRate = 5},
    {wave = "noise", pass = "band", edge = edge * 1.6, ring = 0.9, tremble = 0.95, trembleRate = low, volume = grit},
  })
end
-- Its driver's foot before the start.
local function rev(low, edge, grit)
  return loop(0.5, -24, {
    rate = 12000,
    {wave = "saw", from = low * 2, detune = 2 / low, pass = "low", edge = edge * 1.8, ring = 1.6, volume = 0.35,
      tremble = 0.35, trembleRate = 10},
    {wave = "saw", from = low * 4, pass = "band", edge = edge * 1.6, volume = 0.5, tremble = 0.35, trembleRate = 10},
    {wave = "pulse", width = 0.2, from = low, pass = "low", edge = edge, volume = 0.4, tremble = 0.35, trembleRate = 10},
    {wave = "noise", pass = "band", edge = edge * 2.5, ring = 1, tremble = 0.9, trembleRate = low * 2, volume = grit},
  })
end

local function rush(from, to, length, volume)
  return {wave = "noise", pass = "band", edge = from, edgeTo = to, ring = 1.4, length = length, attack = 0.03, volume = volume}
end
local function thud(from, to, length, volume)
  return {from = from, to = to, glide = 0.09, length = length, decay = length * 0.35, volume = volume}
end
local function crack(edge, length, volume)
  return {wave = "noise", pass = "band", edge = edge, ring = 0.8, length = length, decay = length * 0.3, volume = volume, attack = 0.001}
end
local function honk(note, start, length)
  return {wave = "saw", from = note, start = start, length = length, release = 0.04, pass = "low", edge = 1800, volume = 0.4}
end

-- Two of each, so that a scrape along a wall does not stutter.
local function wall(size)
  return {thud(190 * size, 55, 0.28, 0.7), crack(900 * size, 0.2, 1.8), crack(2300, 0.06, 0.7),
    {wave = "triangle", from = 520 * size, to = 380 * size, length = 0.18, decay = 0.06, volume = 0.6}}
end
local function bump(size)
  return {thud(320 * size, 120, 0.18, 0.7), crack(1200, 0.06, 0.8),
    {wave = "triangle", from = 380 * size, to = 760 * size, start = 0.03, length = 0.2, vibrato = 0.05, vibratoRate = 26, volume = 0.7}}
end

-- All layers of some lists.
local function mix(options, ...)
  for _, list in ipairs {...} do for _, layer in ipairs(list) do options[#options + 1] = layer end end
  return options
end

-- Many throats or hands: each has a side, a moment and a pitch of its own. They fall silent together, or go `on`.
local function crowd(seed, options)
  local chance, layers = chanceFrom(seed), options
  local length = options.seconds
  for i = 1, options.voices or 0 do
    local from, start = 170 * 2 ^ (chance() * 1.4), chance() * length * (options.on and 1 or 0.3)
    local lasts = options.on and 1 + chance() * 1.5 or length - start - chance() * length * 0.3
    layers[#layers + 1] = {wave = "voice", vowels = ({"a e", "o a", "i e a", "u a"})[i % 4 + 1], from = from,
      to = from * (1.05 + chance() * 0.35), glide = 0.3, start = start, length = lasts,
      attack = 0.12, release = lasts * 0.6, vibrato = 0.02, vibratoRate = 4 + chance() * 3, throat = 0.9 + chance() * 0.35, volume = 0.3,
      side = options.flat and 0 or chance() * 1.8 - 0.9, room = 0.2}
  end
  for _ = 1, options.hands or 0 do
    layers[#layers + 1] = {wave = "noise", pass = "band", edge = 1000 + chance() * 1500, ring = 1.6, start = chance() * (length - 0.05),
      length = 0.045, decay = 0.011, volume = 0.5 + chance(), side = options.flat and 0 or chance() * 1.8 - 0.9, room = 0.2}
  end
  layers.seconds, layers.voices, layers.hands, layers.flat, layers.on = nil
  return layers
end
-- A breath of noise on both sides of the head.
local function air(edge, ring, volume, options)
  local both = {}
  for i, side in ipairs {-0.9, 0.9} do
    both[i] = with({wave = "noise", pass = "band", edge = edge, ring = ring, volume = volume, side = side}, options)
  end
  return both
end
-- A wave that comes in and runs out.
local function surf(start, side, volume)
  return {{wave = "noise", pass = "band", edge = 420, edgeTo = 900, ring = 0.6, start = start, length = 5, attack = 2.2, release = 2.8,
    volume = volume, side = side},
    {wave = "noise", pass = "high", edge = 2600, start = start + 1.8, length = 2.6, attack = 0.5, release = 2.1,
      volume = volume * 0.3, side = side}}
end
-- Rain is heard as drops near by, over the murmur of all the others.
local function rainfall()
  local chance, layers = chanceFrom(5), mix({rate = 22050}, air(600, 0.5, 0.5), air(1600, 0.4, 0.4), air(4200, 0.5, 0.09))
  for _ = 1, 420 do
    local near = chance() ^ 3
    layers[#layers + 1] = {wave = "noise", pass = "band", edge = 600 + chance() * 1700, ring = 2.5, start = chance() * 5, length = 0.03,
      attack = 0.001, decay = 0.007, volume = 0.4 + near * 2.4, side = chance() * 1.8 - 0.9}
    if near > 0.4 then
      local pitch = 500 + chance() * 900
      layers[#layers + 1] = {from = pitch, to = pitch * 1.5, start = chance() * 5, length = 0.05, attack = 0.002, decay = 0.012,
        volume = near * 0.5, side = chance() * 1.8 - 0.9, room = 0.2}
    end
  end
  return loop(5, -26, layers)
end
local function gull(side, pitch, count)
  local layers = {rate = 16000, loudness = -27}
  for i = 0, count - 1 do
    layers[#layers + 1] = {wave = "saw", from = pitch * 0.8, to = pitch * 1.25, glide = 0.07, start = i * 0.34, length = 0.3, attack = 0.03,
      release = 0.2, pass = "band", edge = pitch * 2, ring = 1.5, vibrato = 0.03, vibratoRate = 13, volume = 0.5, side = side, room = 0.5}
    layers[#layers + 1] = {from = pitch * 1.25, to = pitch * 0.8, start = i * 0.34 + 0.07, length = 0.22, release = 0.2, volume = 0.25,
      side = side, room = 0.5}
  end
  return layers
end
-- Crickets sing in bursts of three, each in a time of its own that fits the loop, in the breath of the wood.
local function crickets()
  local layers = mix({rate = 16000}, air(420, 0.6, 0.09, {tremble = 0.5, trembleRate = 0.25}))
  for _, one in ipairs {{3650, -0.8, 6, 0.4}, {3980, 0.7, 5, 0.3}, {3420, 0.2, 8, 0.2}} do
    for i = 0, one[3] - 1 do
      for k = 0, 2 do
        layers[#layers + 1] = {from = one[1], start = (i + one[2] * 0.3 + 0.3) * 4 / one[3] + k * 0.045, length = 0.036, attack = 0.01,
          release = 0.024, volume = one[4], side = one[2], room = 0.35}
      end
    end
  end
  return loop(4, -35, layers)
end
local function hoot(side, pitch)
  local function call(start, length, to)
    return {from = pitch, to = pitch * to, start = start, length = length, attack = 0.05, release = length * 0.6, vibrato = 0.01,
      room = 0.8, side = side}
  end
  return {rate = 11025, loudness = -26, call(0, 0.35, 0.97), call(0.75, 0.16, 1.02), call(0.97, 0.6, 0.92)}
end

local clips = {
  -- The place.
  rain = rainfall(),
  sea = loop(11, -29, mix({rate = 11025}, air(300, 0.6, 0.25), surf(0, -0.7, 1), surf(3.6, 0.6, 0.8), surf(7, -0.1, 0.9))),
  gull = gull(-0.7, 1150, 3), gull_2 = gull(0.75, 1290, 2), gull_3 = gull(0.3, 1030, 4),
  crickets = crickets(), owl = hoot(-0.6, 392), owl_2 = hoot(0.7, 349),
  heights = loop(8, -31, mix({rate = 11025}, air(520, 2.5, 0.7, {tremble = 0.7, trembleRate = 0.25}), air(240, 1, 0.5),
    air(1100, 5, 0.25, {tremble = 0.9, trembleRate = 0.375}))),
  fair = loop(6, -33, crowd(61, mix({rate = 11025, seconds = 5.9, on = true, voices = 26, hands = 10}, air(600, 0.7, 0.12)))),
  stand = loop(4, -20, crowd(23, {rate = 11025, seconds = 3.9, on = true, voices = 30, hands = 60, flat = true,
    {wave = "noise", pass = "band", edge = 900, ring = 0.7, volume = 0.12}})),
  crowd = crowd(7, {rate = 16000, loudness = -19, seconds = 2.2, voices = 26, hands = 30}),
  roar = crowd(31, {rate = 16000, loudness = -18, seconds = 4, voices = 34, hands = 160,
    {from = 1900, to = 2900, start = 0.9, length = 0.5, attack = 0.05, release = 0.2, volume = 0.12, side = -0.6, room = 0.4},
    {from = 2100, to = 3000, start = 1.7, length = 0.4, attack = 0.05, release = 0.2, volume = 0.12, side = 0.7, room = 0.4}}),
  applause = crowd(43, {rate = 16000, loudness = -20, seconds = 5, voices = 8, hands = 420}),
  wind = loop(2, -21, mix({rate = 16000}, air(620, 1.4, 0.8, {tremble = 0.4, trembleRate = 1}),
    air(1700, 3, 0.3, {tremble = 0.6, trembleRate = 1.5}))),

  -- The kart.
  engine_small = engine(66, 850, 0.35), engine_sport = engine(84, 1150, 0.25), engine_big = engine(48, 620, 0.5),
  rev_small = rev(66, 620, 0.4), rev_sport = rev(84, 860, 0.3), rev_big = rev(48, 460, 0.6),
  squeal = loop(1, -22.5, {
    {wave = "saw", from = 660, vibrato = 0.012, vibratoRate = 7, pass = "band", edge = 1250, ring = 3, volume = 0.4,
      tremble = 0.4, trembleRate = 11},
    {wave = "saw", from = 784, vibrato = 0.015, vibratoRate = 5, pass = "band", edge = 900, ring = 3, volume = 0.3,
      tremble = 0.5, trembleRate = 8},
    {wave = "noise", pass = "band", edge = 950, ring = 5, volume = 0.9}, {wave = "noise", pass = "low", edge = 400, volume = 0.3},
  }),
  -- Ice is not gripped: it crunches under wheels that roll, and sings under those that slide.
  ice_roll = loop(1, -28, {{wave = "noise", pass = "band", edge = 1300, ring = 1.2, tremble = 0.8, trembleRate = 19, volume = 0.8},
    {wave = "noise", pass = "band", edge = 2700, ring = 1, tremble = 0.9, trembleRate = 31, volume = 0.35},
    {wave = "noise", pass = "low", edge = 300, volume = 0.5}}),
  ice_slide = loop(1, -23.5, {{wave = "noise", pass = "band", edge = 2300, ring = 3, tremble = 0.4, trembleRate = 13, volume = 0.9},
    {wave = "noise", pass = "band", edge = 900, ring = 1, tremble = 0.5, trembleRate = 9, volume = 0.7},
    {from = "E6", vibrato = 0.006, vibratoRate = 6, tremble = 0.6, trembleRate = 4, volume = 0.09},
    {from = "G5", vibrato = 0.008, vibratoRate = 5, tremble = 0.5, trembleRate = 3, volume = 0.12}}),
  -- Wheels that hover: a fifth that beats.
  hover = loop(1, -27, {{wave = "saw", from = 262, detune = 3 / 262, pass = "low", edge = 1400, volume = 0.3, tremble = 0.3,
    trembleRate = 6}, {wave = "triangle", from = 392, detune = 4 / 392, volume = 0.3, tremble = 0.4, trembleRate = 4},
    {wave = "noise", pass = "band", edge = 1500, ring = 3, tremble = 0.5, trembleRate = 3, volume = 0.5}}),
  brake = loop(0.8, -23.5, {
    {wave = "saw", from = 520, vibrato = 0.01, vibratoRate = 10, pass = "band", edge = 1040, ring = 4, volume = 0.4,
      tremble = 0.5, trembleRate = 15},
    {wave = "noise", pass = "band", edge = 700, ring = 2, volume = 0.8, tremble = 0.5, trembleRate = 25},
  }),
  -- Two stages of sparks: the second rings higher and faster.
  sparks_1 = loop(0.6, -20.5, run("E5 G5 A5", 0.2, drop, {
    {wave = "noise", pass = "band", edge = 3000, ring = 1.5, volume = 0.3, tremble = 1, trembleRate = 30},
    {from = 330, vibrato = 0.01, vibratoRate = 10, volume = 0.12}})),
  sparks_2 = loop(0.4, -20, run("A5 C6 E6 G6", 0.1, drop, {
    {wave = "noise", pass = "band", edge = 3600, ring = 1.5, volume = 0.4, tremble = 1, trembleRate = 45},
    {wave = "saw", from = 440, detune = 5 / 440, pass = "low", edge = 1800, volume = 0.14, tremble = 0.5, trembleRate = 20}})),
  -- The small one jumps up and is gone, the big one pushes a chord upwards, the long one roars under a whining turbine.
  boost = {rush(1200, 5200, 0.32, 0.9),
    {wave = "triangle", from = 392, to = 1176, length = 0.26, vibrato = 0.04, vibratoRate = 24, volume = 0.55},
    {from = 784, to = 1568, start = 0.07, length = 0.2, volume = 0.3}},
  big_boost = {loudness = -16, thud(190, 45, 0.4, 0.8), rush(500, 2600, 0.8, 0.8), crack(1600, 0.12, 0.5),
    {wave = "saw", from = "G3", to = "G4", glide = 0.3, length = 0.85, detune = 0.01, pass = "low", edge = 900,
      edgeTo = 2800, volume = 0.35},
    {wave = "saw", from = "D4", to = "D5", glide = 0.3, length = 0.85, detune = 0.01, pass = "low", edge = 900,
      edgeTo = 2800, volume = 0.25}},
  nitro = {loudness = -16, thud(210, 40, 0.6, 1.2), crack(900, 0.3, 0.9),
    {wave = "noise", pass = "low", edge = 420, edgeTo = 900, length = 1.6, attack = 0.03, release = 0.6, tremble = 0.5,
      trembleRate = 22, volume = 1.3},
    {wave = "triangle", from = 620, to = 2480, glide = 1.1, length = 1.6, release = 0.5, vibrato = 0.01, vibratoRate = 30, volume = 0.4}},
  burner = loop(0.6, -24, {{wave = "noise", pass = "low", edge = 700, volume = 0.9, tremble = 0.3, trembleRate = 20},
    {wave = "saw", from = 110, pass = "band", edge = 900, ring = 1.5, volume = 0.3}}),
  slipstream = loop(1, -27, {{wave = "noise", pass = "band", edge = 800, ring = 2, volume = 0.7, tremble = 0.5, trembleRate = 3},
    {wave = "noise", pass = "band", edge = 1900, ring = 4, volume = 0.3, tremble = 0.6, trembleRate = 2}}),
  gust = {rush(2600, 500, 0.5, 1), rush(700, 2400, 0.35, 0.5)},
  jump = run("C5 E5 G5 C6", 0.06, chime,
    {{wave = "triangle", from = 180, to = 620, length = 0.32, vibrato = 0.06, vibratoRate = 22, volume = 0.55},
    rush(600, 2000, 0.3, 0.3)}),
  land = {thud(170, 60, 0.22, 0.6), crack(650, 0.14, 1.6),
    {wave = "triangle", from = 620, to = 430, start = 0.05, length = 0.16, vibrato = 0.06, vibratoRate = 28, volume = 0.5}},
  wall = wall(1), wall_2 = wall(0.84),
  bump = bump(1), bump_2 = bump(1.19),
  change = {{wave = "pulse", from = 220, to = 880, length = 0.35, pass = "low", edge = 700, edgeTo = 3000, volume = 0.35},
    rush(900, 2600, 0.35, 0.4)},
  reborn = run("G4 C5 D5 G5", 0.09, chime, {rush(2600, 700, 0.5, 0.4)}),
  horn = {honk("C4", 0, 0.12), honk("E4", 0, 0.12), honk("C4", 0.17, 0.3), honk("E4", 0.17, 0.3)},

  -- Items: the box, the choice, the throw, what they do.
  box = run("G5 C6 E6", 0.05, chime, {rate = 22050, crack(2600, 0.08, 0.35), thud(500, 260, 0.09, 0.4)}),
  rolling = loop(0.4, -24, run("C5 E5 G5 E5", 0.1, {wave = "triangle", length = 0.07, decay = 0.03, room = 0.1})),
  chosen = run("G5 C6", 0.09, chime, {loudness = -18}),
  coin = run("E6 A6", 0.07, {ratio = 2, strike = 0.06, length = 0.4, decay = 0.1}, {rate = 22050, loudness = -18}),
  throw = {loudness = -18, rush(900, 2600, 0.22, 1), {wave = "triangle", from = 300, to = 760, length = 0.16, volume = 0.4}},
  slip = {{wave = "triangle", from = 900, to = 260, length = 0.6, vibrato = 0.12, vibratoRate = 9, volume = 0.6},
    {wave = "noise", pass = "band", edge = 1000, ring = 5, length = 0.5, volume = 0.5}},
  splat = {thud(280, 90, 0.2, 0.6), crack(800, 0.2, 1.5),
    {wave = "noise", pass = "low", edge = 1500, edgeTo = 250, start = 0.05, length = 0.25, volume = 0.5}},
  drops = {rate = 8000, loudness = -18, {from = 1400, to = 420, length = 0.7, vibrato = 0.01, volume = 0.5, room = 0.3}},
  fizz = {{wave = "noise", pass = "high", edge = 2500, length = 0.5, decay = 0.2, volume = 0.5},
    {wave = "noise", pass = "band", edge = 900, edgeTo = 400, length = 0.5, volume = 0.6}, thud(200, 80, 0.3, 0.6)},
  bang = {loudness = -14, thud(160, 34, 0.7, 1.3),
    {wave = "noise", pass = "low", edge = 3500, edgeTo = 200, length = 0.9, decay = 0.25, volume = 1, room = 0.25},
    crack(1800, 0.1, 0.7)},
  tick = {loudness = -18, {ratio = 1.5, strike = 0.1, from = "A5", length = 0.1, decay = 0.03}},
  fuse = loop(0.6, -25, {{wave = "noise", pass = "band", edge = 1900, ring = 1, tremble = 0.8, trembleRate = 25, volume = 0.5},
    {from = "A4", length = 0.08, decay = 0.03, volume = 0.4}, {from = "A4", start = 0.3, length = 0.08, decay = 0.03, volume = 0.4}}),
  stick = {thud(600, 180, 0.12, 0.9), {from = 260, to = 700, start = 0.06, length = 0.1, volume = 0.5}},
  spray = {{wave = "noise", pass = "band", edge = 1700, edgeTo = 1100, ring = 0.8, length = 0.5, attack = 0.02,
    release = 0.2, volume = 0.8},
    {wave = "noise", pass = "low", edge = 600, length = 0.3, volume = 0.4}},
  shield = run("C5 G5 E5 C6", 0.07, chime, {
    {wave = "saw", from = 130, to = 390, length = 0.6, attack = 0.1, pass = "low", edge = 500, edgeTo = 1800,
      detune = 0.01, volume = 0.25}}),
  parry = {{ratio = 2.76, strike = 0.25, from = "E5", length = 0.8, decay = 0.2, room = 0.3},
    {ratio = 1.41, strike = 0.2, from = "A5", length = 0.5, decay = 0.12, volume = 0.4}, crack(2400, 0.04, 0.5)},
  star = loop(1.6, -21, run("C5 E5 G5 A5 G5 E5 C5 E5 A4 C5 E5 G5 E5 C5 A4 C5", 0.1,
    {wave = "pulse", width = 0.3, length = 0.11, decay = 0.06, pass = "low", edge = 3000, room = 0.2},
    {{wave = "triangle", from = "C4", length = 0.7, volume = 0.35},
      {wave = "triangle", from = "A3", start = 0.8, length = 0.7, volume = 0.35}})),
  ice = run("A6 E6 G6 D6 E6", 0.05, chime, {rate = 22050, rush(3000, 1200, 0.5, 0.4)}),
  frozen = run("G6 E6 C6 A5", 0.04, {ratio = 2.4, strike = 0.2, length = 0.5, decay = 0.09},
    {crack(2800, 0.2, 0.7), thud(300, 90, 0.2, 0.6)}),
  current = loop(0.5, -24, {{wave = "saw", from = 100, pass = "band", edge = 1400, ring = 1, volume = 0.5, tremble = 0.8, trembleRate = 26},
    {wave = "noise", pass = "band", edge = 1900, ring = 1, volume = 0.4, tremble = 1, trembleRate = 34}}),
  zap = {{wave = "saw", from = 1400, to = 130, length = 0.3, vibrato = 0.3, vibratoRate = 45, pass = "low", edge = 2800, volume = 0.5},
    crack(2200, 0.2, 0.7)},
  shout = {loudness = -15, {wave = "voice", from = 190, to = 150, length = 0.7, vowels = "a a o", volume = 1, room = 0.5},
    {wave = "saw", from = "C4", length = 0.7, attack = 0.02, release = 0.2, pass = "low", edge = 2200, volume = 0.4},
    thud(120, 50, 0.4, 0.7)},
  pop = {thud(900, 200, 0.1, 0.9), crack(1700, 0.06, 0.6), rush(1200, 3000, 0.2, 0.3)},
  dizzy = {rate = 8000, loudness = -20, {from = 500, to = 420, length = 1.4, vibrato = 0.14, vibratoRate = 3.5, release = 0.4,
    volume = 0.5, room = 0.3},
    {from = 750, to = 640, length = 1.4, vibrato = 0.14, vibratoRate = 3, release = 0.4, volume = 0.3}},
  siren = loop(1.2, -22, {{wave = "triangle", from = "A4", length = 0.62, attack = 0.02, release = 0.03, volume = 0.5},
    {wave = "triangle", from = "E5", start = 0.6, length = 0.62, attack = 0.02, release = 0.03, volume = 0.5}}),

  -- What drivers can do.
  flames = loop(0.8, -24, {{wave = "noise", pass = "low", edge = 900, volume = 0.9, tremble = 0.6, trembleRate = 15},
    {wave = "noise", pass = "band", edge = 1700, ring = 1, volume = 0.25, tremble = 0.9, trembleRate = 10}}),
  ghost = {rate = 8000, {from = "A4", to = "E5", length = 1, attack = 0.2, vibrato = 0.03, room = 0.7, volume = 0.5},
    {from = "C5", to = "G5", length = 1, attack = 0.25, vibrato = 0.03, vibratoRate = 5, room = 0.7, volume = 0.35}},
  grow = {rate = 8000, {wave = "saw", from = 110, to = 330, length = 0.6, detune = 0.01, pass = "band", edge = 500,
    edgeTo = 1500, volume = 0.9},
    thud(160, 60, 0.3, 0.3)},
  shrink = {rate = 8000, {wave = "saw", from = 330, to = 130, length = 0.4, detune = 0.01, pass = "band", edge = 1400,
    edgeTo = 500, volume = 0.8}},
  blink = run("C6 G6", 0.05, chime, {{from = 300, to = 2200, length = 0.18, volume = 0.5}}),

  -- The race itself.
  count = {loudness = -17, {ratio = 1, strike = 0.08, from = "G4", length = 0.35, decay = 0.12, room = 0.2},
    {from = "G5", length = 0.2, decay = 0.06, volume = 0.4},
    crack(1500, 0.02, 0.3)},
  go = {loudness = -15.5, {wave = "saw", from = "C5", detune = 0.006, length = 0.9, decay = 0.35, pass = "low", edge = 3000, edgeTo = 900,
    volume = 0.4, room = 0.3},
    {wave = "saw", from = "G5", length = 0.9, decay = 0.35, pass = "low", edge = 3000, edgeTo = 900, volume = 0.25, room = 0.3},
    {ratio = 1, strike = 0.1, from = "C6", length = 0.7, decay = 0.2, volume = 0.5, room = 0.3}},
  lap = run("G5 C6 E6 G6", 0.09, chime),
  -- After the lap's own signal.
  last_lap = {tempo = 180, loudness = -16, tracks = {
    {band.reed, volume = 0.5, notes = ".:1.5 G4+C5:0.5 G4+C5:0.5 G4+C5:0.5 C5+E5 A4+D5:0.5 C5+E5:0.5 D5+G5:2"}}},
  fireworks = loop(2.6, -24, {rate = 10000,
    {from = 500, to = 1500, length = 0.5, attack = 0.1, release = 0.1, volume = 0.12}, thud(130, 45, 0.4, 0.8),
    {wave = "noise", pass = "low", edge = 2600, edgeTo = 300, start = 0.55, length = 0.8, decay = 0.2, volume = 0.9, room = 0.4},
    {wave = "noise", pass = "high", edge = 3000, start = 0.9, length = 0.9, tremble = 1, trembleRate = 19, volume = 0.14, room = 0.4},
    {wave = "noise", pass = "low", edge = 3200, edgeTo = 400, start = 1.7, length = 0.7, decay = 0.15, volume = 0.6, room = 0.4}}),
  wrong_way = loop(1, -21,
    {{wave = "pulse", from = "A4", length = 0.22, attack = 0.01, release = 0.03, pass = "low", edge = 1800, volume = 0.4},
    {wave = "pulse", from = "D4", start = 0.25, length = 0.3, attack = 0.01, release = 0.04, pass = "low", edge = 1800, volume = 0.4}}),
  point = run("C6 G6", 0.05, {ratio = 2, strike = 0.05, length = 0.25, decay = 0.06}, {loudness = -19}),
  combo = {loudness = -19, {ratio = 3, strike = 0.09, from = "C5", length = 0.4, decay = 0.1}},
  drift_points = run("E5 A5", 0.06, chime, {loudness = -20}),
}

local events = {
  Play_UI_round_fin = {"lap"}, LastRound = {"last_lap"}, LastRound_clear = {"last_lap", action = "Stop"},
  Play_countdown_click = {"count"}, Play_countdown_go = {"go"},
  Play_ui_coins = {"coin", volume = 0.45},  -- many of them, one after the other
  Play_ui_scroll_get = {"point"}, Play_ui_drift_start = {"point"}, Play_ui_drift_score = {"drift_points"},

  Play_car_accerate_small = {"boost"}, Play_car_accerate_big = {"big_boost"}, Play_car_accerate_3s = {"nitro"},
  Stop_car_accerate_3s = {"nitro", action = "Stop"},
  Play_Pofeng_Blast = {"gust"}, Play_Jump_Great = {"jump"}, Play_car_land = {"land"}, Play_car_impact_to_things = {"wall", "wall_2"},
  Play_car_impact_to_car = {"bump", "bump_2"},
  Play_car_burnt = {"fizz"}, Play_car_morph_transform = {"change"}, Play_ReBorn = {"reborn"}, Play_CarHorn = {"horn"},

  Play_QuestionMarkBox = {"box"}, Play_RollingEnd = {"chosen"}, Play_ThrowItem = {"throw"}, Play_Item_Coin = {"coin"},
  Play_Item_slip = {"slip"},
  Play_Item_donut_crack = {"splat"}, Play_Item_donut_appear = {"drops"}, Play_Item_bomb = {"bang"},
  Play_item_bomb_countdown_click = {"tick"},
  Play_item_bomb_hook = {"stick"},
  Play_Item_SprayPaint = {"spray"}, Play_Item_SprayPaint_attacking = {"splat", pitch = 0.8}, Play_Item_crystal_equip = {"shield"},
  Play_Item_crystal_ball = {"parry"},
  Play_Item_IceDrone_Deploy = {"ice"}, Play_Item_IceDrone_Hit = {"frozen"}, Play_Item_ElectricBang_Deploy = {"zap", pitch = 1.3},
  Play_Item_ElectricBang_hit = {"zap"},
  Play_Item_horn = {"shout"}, Play_Item_Pistol = {"pop"}, Play_Item_Pistol_Hit = {"pop", pitch = 0.7}, Play_Item_Dizzy = {"dizzy"},
  Break_Item_Dizzy = {"dizzy", action = "Stop"},

  Play_skill_marla_jump = {"jump", pitch = 1.1}, Play_skill_rasko_ghost = {"ghost"}, Play_brumbly_tiantianquan = {"chosen", pitch = 0.8},
  Play_skill_elephent_energy = {"nitro", pitch = 0.8},
  Play_skill_garrow_big = {"grow"}, Play_skill_garrow_end = {"shrink"}, Play_Skill_Dormo = {"shield", pitch = 0.75},
  Stop_skill_dormo_loop = {"shield", action = "Stop"},
  Play_skill_sheep = {"throw", pitch = 0.8}, Play_skill_bunny_flash = {"blink"},
}
for name, clip in pairs {
  Slide = "squeal", Ice_Slide = "ice_slide", car_brake = "brake", Spark_1 = "sparks_1", Spark_2 = "sparks_2",
  car_accerate_nitrogen_tail = "burner", Pofeng = "slipstream", Wind = "wind",
  Rolling = "rolling",
  item_bomb_hold_loop = "fuse", BGM_Star = "star", Item_ElectricBang_inUse = "current", PoliceSiren = "siren",
  skill_elephent_loop = "flames",
  skill_xiniu_rocket = "burner",
  ui_Wrong_Direction_Siren_Loop = "wrong_way", Firework_Loop = "fireworks",
} do events["Play_" .. name], events["Stop_" .. name] = {clip, loop = true}, {clip, action = "Stop"} end

-- What rises with the kart's speed.
local function bySpeed(clip, pitchAtEnd)
  return {clip, loop = true, parameter = "Car_Speed_1P", from = 0, to = 140, pitchAtEnd = pitchAtEnd}
end
events.Play_Ice, events.Stop_Ice = bySpeed("ice_roll", 1.7), {"ice_roll", action = "Stop"}
events.Play_Hover, events.Stop_Hover = bySpeed("hover", 1.5), {"hover", action = "Stop"}

-- Engines by the names that the garage gives them; the plain one is for karts without a name.
local function engineEvents(go, stop, hum, size)
  events["Play_" .. go] = bySpeed("engine_" .. size, 2.7)
  events["Stop_" .. stop] = {"engine_" .. size, action = "Stop"}
  events["Far_Stop_" .. stop] = events["Stop_" .. stop]  -- of who has left the road, until he is back
  events["Play_" .. hum], events["Stop_" .. hum] = {"rev_" .. size, loop = true}, {"rev_" .. size, action = "Stop"}
end
engineEvents("car1_go", "car1", "hum", "small")
for _, size in ipairs {"Small", "Sport", "Big"} do
  engineEvents("car_Engine_" .. size, "car_Engine_" .. size, "car_Hum_Engine_" .. size, size:lower())
end

-- Combos climb a ladder of ten notes.
for i, half in ipairs {0, 2, 4, 7, 9, 12, 14, 16, 19, 21} do
  events[("Play_ui_combo_%02d"):format(i)] = {"combo", pitch = 2 ^ (half / 12)}
end

-- What a driver has to hear.
for _, name in ipairs {"ui_Wrong_Direction_Siren_Loop", "PoliceSiren", "item_bomb_hold_loop", "countdown_go", "UI_round_fin"} do
  events["Play_" .. name].overMusic = true
end
events.LastRound.overMusic = true

-- Where one is.
events.Play_Rain, events.Play_Sea, events.Play_Crickets, events.Play_Heights, events.Play_Fair = {"rain", loop = true},
  {"sea", loop = true}, {"crickets", loop = true}, {"heights", loop = true}, {"fair", loop = true}
events.Play_Gulls, events.Play_Owls, events.Play_Stand = {"gull", "gull_2", "gull_3"}, {"owl", "owl_2"}, {"stand", loop = true, in3D = true}
events.Play_Fans = {"stand", loop = true, in3D = true, volume = 0.6, pitch = 1.12}
events.Play_Crowd, events.Play_Crowd_Roar, events.Play_Applause = {"crowd"}, {"roar"}, {"applause"}

-- What is heard of others, from where they are.
for _, name in ipairs {"car_Engine_Small", "car_Engine_Sport", "car_Engine_Big", "car1_go", "car_accerate_small", "car_accerate_big",
    "car_accerate_3s", "car_impact_to_things", "car_impact_to_car", "car_land",
    "ThrowItem", "Item_slip", "Item_bomb", "Item_donut_crack", "Item_IceDrone_Hit", "Item_ElectricBang_hit", "Item_horn", "Item_Pistol_Hit",
    "CarHorn", "Jump_Great"} do
  local own = events["Play_" .. name]
  -- Slightly lower, so that two sounds of one crash do not become one loud one.
  events["Far_Play_" .. name] = with(own, {in3D = true, volume = own.loop and 0.28 or 0.5, pitch = (own.pitch or 1) * 0.93})
end

Sounds "Race" {clips = clips, events = events}
