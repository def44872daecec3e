-- What courses need when it rains; see content/rain.lua.

-- The ground, as on dry days and darker. Only the road mirrors, and not the paint on it.
Material "wet" {shader = "Ground", texture = asset "scenery:grain", color = color "#aeb7ca"}
Material "wetroad" {shader = "RainyGround", texture = asset "scenery:surface", color = color "#aeb7ca"}
Material "wetrock" {shader = "Ground", texture = asset "scenery:layers", color = color "#aeb7ca"}
Material "wetpad" {shader = "Unlit", texture = asset "scenery:arrows", color = color "#d0d6e0"}
-- Where the road is slippery.
Puddles "palm_bay_puddles" {course = "palm_bay"}
Material "puddle" {shader = "Decal", texture = asset "scenery:ripples", color = color "#dfe9f2"}
Material "cloud" {shader = "Unlit", color = color "#7d8ba0"}
Material "water" {shader = "Water", texture = asset "scenery:ripples", gloss = 0.2, queue = 2000, color = color "#a9b4c4"}

Picture "drop" {size = {16, 64}, {box = {6.5, 3, 3, 58, 1.5}, fill = "#ffffff", soft = 3}}
Material "drop" {shader = "Additive", texture = asset ":drop", color = color "#66707e"}
Picture "mist" {size = {64, 64}, {circle = {32, 32, 9}, fill = "#ffffff", soft = 42}}
Material "mist" {shader = "Unlit", queue = 3000, texture = asset ":mist"}

Model "lamp" {
  {lathe = {0.16, -6, 0.16, 0.3, 0.08, 0.4, 0.07, 5.2}, steps = 6, color = "#4a5f82", dark = "#33476b"},
  {box = {2.6, 0.1, 0.12}, at = {-1.24, 5.22, 0}, color = "#4a5f82"}, {box = {0.74, 0.12, 0.36}, at = {-2.3, 5.2, 0}, color = "#33476b"},
  {box = {0.66, 0.12, 0.3}, at = {-2.3, 5.09, 0}, color = "#fff0b8", dark = "#ffe08a", part = 2},
}
Picture "halo" {size = {64, 64}, {circle = {32, 32, 4}, fill = "#ffffff", soft = 56}}
Material "glow" {shader = "Additive", texture = asset ":halo", color = color "#c08a3c", doubleSided = true}
Model "glow" {{plane = {2, 2}, turn = {-90, 0, 0}, color = "#ffffff", dark = "#ffffff"}}
Material "pool" {shader = "Beam", texture = asset ":halo", color = color "#8a6228"}
