-- The courses from above, by the names of their scenes.
Sprites "minimap" {palm_bay = courseMap("palm_bay", 256, 22, 13), owl_pass = courseMap("owl_pass", 256, 22, 13)}
