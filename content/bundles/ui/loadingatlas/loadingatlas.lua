-- What the loading screen shows on the way to a race: moments on the courses. One is seen at a time, so each is a texture of
-- its own.
Sprites "moment_0" {tip_0 = CourseMoment("palm_bay", {40, -2.2, 1.1}, {30, 0.6, 0.9}, {{0, 33.5, -0.6, 8}, {2, 28, 2.6, -4}, {5, 24, -2.4}, {6, 14, 0.5}})}
Sprites "moment_1" {tip_1 = CourseMoment("owl_pass", {60, 2.4, 1.2}, {50, -0.8, 0.9}, {{1, 53.5, 0.4, -8}, {3, 47, -2.4, 5}, {7, 42, 1.6}})}
Sprites "moment_2" {tip_2 = CourseMoment("palm_bay", {236, 5, 3.4}, {250, 0, 0.6}, {{4, 246, 1.6, 6}, {1, 252, -1.8, 4}, {7, 262, 1}, {3, 272, -2}})}
