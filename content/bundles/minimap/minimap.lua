-- The courses from above, by the names of their scenes.
Sprites "minimap" (forCourses(function(name) return courseMap(name, 256, 22, 13) end))
