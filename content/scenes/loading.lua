-- What stands between the menu and a race: nothing to see but the loading screen; then the scenery of the course alone.
Scene "Loading" {Camera "Eye" {clear = ClearKind.Color, backgroundColor = paint "deep", cullingMask = 0}}

for _, name in ipairs(courses) do
  Scene("Art_" .. name) {courseLight(name), Object "Course" (courseObjects(name)), courseJump(name), courseIntro(name),
    courseFilm(name), courseSounds(name)}
end
local rainy, flight = rainOn "palm_bay", courseIntro "palm_bay"
-- Seen through a wet lens.
table.insert(flight[1].components, ChromaticAberrationBlur {intensity = 0.9})
Scene "Art_palm_bay_rain" {rainy.light, Object "Course" (rainy.objects), rainy.rain, courseJump "palm_bay", courseBarrier("palm_bay", 84),
  flight, courseFilm "palm_bay", courseSounds("palm_bay", {{"Play_Rain"}, {"Play_Sea"}})}
