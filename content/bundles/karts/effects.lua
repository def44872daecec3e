-- What flies behind karts: puffs of tyre smoke, sparks, fire. All round and plain, as everything here.
Picture "puff" {size = {64, 64}, {circle = {32, 32, 25}, fill = "#ffffff", soft = 7}}
Picture "glint" {size = {64, 64}, {poly = {32, 2, 39, 25, 62, 32, 39, 39, 32, 62, 25, 39, 2, 32, 25, 25}, fill = "#ffffff", soft = 3},
  {circle = {32, 32, 9}, fill = "#ffffff", soft = 4}}
Picture "glow" {size = {64, 64}, {circle = {32, 32, 12}, fill = "#ffffff", soft = 38}}
Material "puff" {shader = "Unlit", queue = 3000, texture = asset ":puff"}
Material "fire" {shader = "Unlit", queue = 3001, texture = asset ":puff"}
Material "glint" {shader = "Unlit", queue = 3002, texture = asset ":glint"}
Material "glow" {shader = "Additive", texture = asset ":glow"}

-- Air that rushes by.
Model "streak" {{plane = {0.07, 6}, color = "#ffffff", dark = "#ffffff"}}
Material "wind" {shader = "Unlit", queue = 3003, texture = asset ":glow", color = color("#ffffff", 0.7), doubleSided = true}

-- What headlamps throw on the road at night.
Picture "headlight" {size = {64, 64}, {circle = {32, 30, 9}, fill = "#ffffff", soft = 40}}
Material "headlight" {shader = "Beam", texture = asset ":headlight", color = color("#a08a54", 0.7)}
Model "headlight" {{plane = {5.6, 8}, at = {0, 0.1, 5.2}, color = "#ffffff", dark = "#ffffff"}}
