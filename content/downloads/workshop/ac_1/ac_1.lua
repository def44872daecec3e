-- Templates that have this file as a sound play the event with the bank's name.
Sounds "ac_1" {
  clips = {ding = {loudness = -20, {wave = "sine", from = "E5", length = 0.6, decay = 0.2}}},
  events = {ac_1 = {"ding"}},
}
