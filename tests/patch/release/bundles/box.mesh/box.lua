Model "box" {{box = {1, 1, 1}, round = 0.1, steps = 1, color = "#ffffff", dark = "#c0c8e0"}}
