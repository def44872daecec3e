-- Drivers say no words, but each says them in a voice of its own: a pitch, a throat (above 1 for small ones), a temper, which is
-- how far the voice jumps, and what comes out in joy.
local drivers = complete(kartDrivers, {
  mika = {290, 1.18, 1, "woohoo"}, bram = {135, 0.98, 0.8, "hoho"}, suki = {340, 1.25, 1.15, "yahoo"}, otis = {165, 0.94, 0.7, "woohoo"},
  fern = {255, 1.12, 0.85, "hihi"}, rook = {185, 1.04, 1.2, "yahoo"}, pipa = {390, 1.32, 1.1, "hihi"}, gus = {105, 0.88, 0.9, "hoho"},
})

-- Each syllable: start, length, vowels, pitch at its begin and end.
local cheers = {
  woohoo = {{0, 0.16, "u u", 1, 1.15}, {0.17, 0.34, "u o u", 1.7, 1.35}},
  yahoo = {{0, 0.18, "i a", 1.1, 1.35}, {0.19, 0.34, "u o u", 1.75, 1.4}},
  hihi = {{0, 0.1, "i e", 1.35, 1.25}, {0.12, 0.1, "i e", 1.5, 1.35}, {0.24, 0.22, "i e", 1.65, 1.25}},
  hoho = {{0, 0.13, "o o", 1.3, 1.1}, {0.15, 0.13, "o o", 1.25, 1.05}, {0.3, 0.24, "o a", 1.35, 0.95}},
}
local sayings = {
  go = {{0, 0.42, "i i e", 1.15, 1.8}},
  hurt = {{0, 0.3, "a o u", 1.7, 0.9}},
  won = {{0, 0.15, "i a", 1.1, 1.3}, {0.17, 0.15, "i a", 1.3, 1.5}, {0.34, 0.42, "i a a", 1.5, 1.9}},
  lost = {{0, 0.6, "a o u", 1.1, 0.7}},
  hup = {{0, 0.16, "a u", 1.4, 1.25}},
  -- He throws and boosts often, and would soon be heard to repeat himself.
  there = {{0, 0.1, "e", 1.2, 1.25}, {0.11, 0.17, "e a", 1.55, 1.3}},
  ha = {{0, 0.2, "a a", 1.25, 1.6}},
  dash = {{0, 0.13, "e i", 1.15, 1.35}, {0.15, 0.28, "i a", 1.6, 1.85}},
  glee = {{0, 0.12, "u", 1.2, 1.3}, {0.13, 0.12, "u", 1.35, 1.45}, {0.26, 0.22, "u i", 1.5, 1.8}},
}
-- Sentences, of which only the tune is understood: they fall at the end, or rise as questions do.
local function sentence(seed, count, rises)
  local chance, list, time = chanceFrom(seed), {}, 0
  for i = 1, count do
    local from, length = 1.02 + chance() * 0.3, 0.09 + chance() * 0.06
    local to = from * (i < count and 0.94 + chance() * 0.14 or rises and 1.4 or 0.78)
    if i == count then length = 0.2 end
    list[i] = {time, length, ({"a e", "o a", "i e", "u o", "e i", "a o"})[chance(6) + 1], from, to}
    time = time + length + (chance() < 0.25 and 0.1 or 0.015)
  end
  return list
end
sayings.say, sayings.tell, sayings.ask = sentence(11, 8), sentence(29, 11), sentence(47, 7, true)
-- What the game asks for: one of these.
local meanings = {
  Cheer = {"cheer"}, Jump = {"cheer", "go"}, ChongCi = {"go", "cheer", "dash", "glee"}, Hurt = {"hurt"}, Resist = {"hurt", "hup"},
  Attack = {"hup", "there", "ha"}, Bypass = {"hup"},
  Victory = {"won"}, Celebrate = {"won", "cheer"}, Lose = {"lost"}, Choose = {"cheer"}, Say = {"say", "tell"}, Ask = {"ask"},
}

local clips, events = {}, {}
for name, voice in pairs(drivers) do
  local pitch, throat, temper, cheer = unpack(voice)
  local function sung(height) return pitch * height ^ temper end
  local function say(saying, syllables)
    local layers = {rate = 11025, loudness = -17}
    for _, s in ipairs(syllables) do
      layers[#layers + 1] = {wave = "voice", start = s[1], length = s[2], vowels = s[3], from = sung(s[4]), to = sung(s[5]),
        throat = throat, attack = 0.025, release = s[2] * 0.45, vibrato = 0.012, vibratoRate = 6.5}
      layers[#layers + 1] = {wave = "noise", pass = "band", edge = 1500 * throat, ring = 1, start = s[1], length = 0.05, attack = 0.015,
        volume = 0.09}  -- the breath before it
    end
    clips[name .. "_" .. saying] = layers
  end
  say("cheer", cheers[cheer])
  for saying, syllables in pairs(sayings) do say(saying, syllables) end
  for meaning, choice in pairs(meanings) do
    local event = {in3D = meaning == "Victory"}  -- rivals over the internet cheer, too, and may be far away
    for i, saying in ipairs(choice) do event[i] = name .. "_" .. saying end
    events["Play_" .. name .. "_" .. meaning] = event
  end
end

Sounds "Voices" {clips = clips, events = events}

-- Mika leads through the menus.
Sounds "VO_Tuto" {clips = {hello = clips.mika_cheer, show = clips.mika_tell, ask = clips.mika_ask},
  events = {Play_Guide_Hello = {"hello"}, Play_Guide_Show = {"show"}, Play_Guide_Ask = {"ask"}}}
