Sounds "main" {
  clips = {ding = {loudness = -20, {wave = "sine", from = "E5", length = 0.6, decay = 0.2}}},
  events = {Play_ding = {"ding"}},
}
