Sounds "ac_7" {clips = {bell = {{wave = "triangle", from = 880, to = 880, length = 0.1}}}, events = {ac_7 = {"bell"}}}
