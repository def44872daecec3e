-- Offers the driving lesson to whoever starts the game for the first time.
Template "LessonView" {
  rect = {fill = true}, LocalizationRoot {},
  Image "Shade" {rect = {fill = true}, color = paint("ink", 0.6)},
  Panel("Card", {w = 1080, h = 520}, "paper", {
    MenuButton("Start", {x = 240, y = 44, w = 440, h = 120, anchor = "bottom"}, "Lesson_Go", "orange", "wheel"),
    LocalLabel("Title", "Lesson_Offer",
      {rect = {y = -44, w = 980, h = 130, anchor = "top"}, fontSize = 64, bold = true, color = paint "sea"}),
    LocalLabel("Info", "Lesson_OfferInfo", {rect = {y = 20, w = 900, h = 130}, fontSize = 38, color = paint "slate"}),
    MenuButton("Later", {x = -240, y = 44, w = 440, h = 120, anchor = "bottom"}, "Lesson_Later", "slate"),
  }, {w = 1000, h = 520}),
}
