// Pictures between the letters of a chat, and the bubbles around them.
#include "ui/InlineText.h"

#include "../CanvasTest.h"
#include "app/Types.h"
#include "ui/EmojiManager.h"

using namespace engine;

namespace {

class InlineTextTest : public CanvasTest {
 protected:
  static constexpr uint32_t kRed = 0xff0000ff;
  static void SetUpTestSuite() {
    app::RegisterAllTypes();
    // Each line has code points in hex, joined by a dash for a sequence, then left, top, width and
    // height as parts of the sheet. The empty line ends the table, so 1f980 behind it stays
    // unknown.
    EmojiManager::Instance().Read(
        "1f600 0.5 0.25 0.25 0.25\n1f697 0 0 0.25 0.25\n1f697-1f4a8 0.75 0 0.25 0.25\n263a 0 0.75 0.25 0.25\n\n"
        "1f980 0 0 1 1\n");
  }
  template <class T>
  T* Say(const char* words, float width = 600) {
    auto* bubble = SceneObject::Create("bubble", &canvas->GetTransform(), true);
    auto* said = SceneObject::Create("text", &bubble->GetTransform(), true);
    said->GetRect()->SetSizeDelta({width, 60});
    auto* text = said->AddComponent<T>();
    text->SetText(words);
    text->alignment = TextAlign::MiddleLeft;
    text->material = new Material;
    // The whole sheet is red, so any pixel taken from a picture can be told from a letter.
    text->material->texture = Texture::Create(64, 64, std::vector<uint32_t>(64 * 64, kRed));
    // The text may be 400 wide, and the bubble adds 40 to its width: hence the 440 that a long
    // message reaches.
    text->SetInlineTextParam({400, 0}, nullptr, {40, 20}, {5, 0});
    return text;
  }
  static Vector2 BubbleOf(const Text* text) { return text->GetTransform().Parent()->AsRect()->Size(); }
};

TEST_F(InlineTextTest, TheLongestKnownSequenceBecomesOnePicture) {
  struct {
    const char* text;
    std::map<int, float> pictures;  // by their place in the shown text, with the left edge of each on the sheet
  } cases[] = {
      {"a😀b", {{1, 0.5f}}}, {"O", {}}, {"🚗💨🚗", {{0, 0.75f}, {1, 0}}}, {"🚗💩", {{0, 0}}}, {"☺<b>☺</b>", {{0, 0}, {4, 0}}},
      {"🦀", {}},  // stands behind the end of the table
  };
  for (auto& [words, pictures] : cases) {
    auto* text = Say<InlineText>(words);
    // Asking for the width lays the text out, which fills emojiDic. Places count the characters of
    // tags as well: in "☺<b>☺</b>" the second picture is at 1 + 3 = 4. A car with a puff is one
    // picture; with an unknown follower it falls back to the car alone.
    text->PreferredWidth();
    std::map<int, float> found;
    for (auto& [place, emoji] : text->emojiDic) found[place] = emoji.emojiRect.x;
    EXPECT_EQ(found, pictures) << words;
  }
}

TEST_F(InlineTextTest, APictureIsASquareInItsLine) {
  auto* text = Say<InlineText>("a😀b");
  auto* plain = Say<InlineText>("aOb");
  std::vector<UiVertex> quads, letters;
  text->OnPopulateMesh(quads);
  plain->OnPopulateMesh(letters);
  // Three characters of four corners each; the picture is the middle one, corners 4 to 7.
  ASSERT_EQ(quads.size(), 12u);
  const UiVertex* picture = &quads[4];
  float height = picture[0].position.y - picture[3].position.y;
  EXPECT_GT(height, 5);
  EXPECT_EQ(picture[1].position.x - picture[0].position.x, height);
  EXPECT_EQ(picture[3].position, letters[7].position) << "from the letter's lower left corner";
  // Corners 0 and 2 lie opposite each other, so their mean is the middle. The u of a picture is
  // raised by kPicture as a mark, which must come off before the atlas is read.
  Vector2 middle = (picture[0].uv + picture[2].uv) * 0.5f - Vector2{Font::kPicture, 0};
  const Texture& atlas = *text->MainTexture();
  auto at = [](float part, int size) { return static_cast<size_t>(part * static_cast<float>(size)); };
  size_t row = at(middle.y, atlas.Height()) * static_cast<size_t>(atlas.Width());
  EXPECT_EQ(atlas.Pixels()[row + at(middle.x, atlas.Width())], kRed) << "in its own colours";
  EXPECT_EQ(quads[8].position, letters[8].position) << "what follows stays in its place";
  // Scripts may write to the table, which lasts until the text is drawn anew.
  text->emojiDic[100000] = {};
  text->OnPopulateMesh(quads);
  EXPECT_EQ(text->emojiDic.size(), 1u);
}

TEST_F(InlineTextTest, BubblesFitTheirText) {
  auto* brief = Say<ImviewInlineText>("hi 😀");
  auto* wide = Say<ImviewInlineText>("a long message that needs more than a single line of its bubble");
  auto* live = Say<WaitingviewInlineText>("hi");
  // Layout takes a few frames to pass from the text to the bubble around it.
  for (int i = 0; i < 4; ++i) frame::Run(0.01f);
  EXPECT_FLOAT_EQ(BubbleOf(brief).x, brief->PreferredWidth() + 40);
  EXPECT_EQ(BubbleOf(wide).x, 440);
  EXPECT_GT(BubbleOf(wide).y, BubbleOf(brief).y * 1.5f);
  // The other kind goes on following its text.
  float before = BubbleOf(live).x;
  live->SetText("hi there");
  for (int i = 0; i < 2; ++i) frame::Run(0.01f);
  EXPECT_GT(BubbleOf(live).x, before + 20);
}

TEST_F(InlineTextTest, AMessageCannotFillTheScreen) {
  auto* plain = Say<WaitingviewInlineText>("x");
  auto* large = Say<WaitingviewInlineText>("<size=300>x</size>");
  auto* lines = Say<WaitingviewInlineText>(std::string(5000, '\n').c_str());
  for (int i = 0; i < 3; ++i) frame::Run(0.01f);
  // A size of 300 gives little more than twice the height of a plain bubble, and 5000 line breaks
  // less than 14 times that height.
  EXPECT_LT(BubbleOf(large).y, BubbleOf(plain).y * 2.1f);
  EXPECT_LT(BubbleOf(lines).y, BubbleOf(plain).y * 14);
}

TEST_F(InlineTextTest, ADamagedLineEndsTheTableAndKeepsWhatWasRead) {
  for (const char* damaged : {"zz 0 0 0.1 0.1", "41 0  0.1 0.1 0.1", "41 0 0 0.1", "41 0.9 0 0.5 0.5",
                              "41 nan 0 0.1 0.1", "110000 0 0 0.1 0.1"}) {
    EmojiManager table;
    // 42, 41 and 43 are B, A and C. The cases are no hex number, a doubled space, a missing
    // number, a piece that reaches 1.4 on a sheet of 1, no number at all, and a code point past
    // 10ffff. B was read before and stays; C comes after and is not read.
    table.Read(std::string("42 0 0 0.5 0.5\n") + damaged + "\n43 0 0 0.5 0.5\n");
    EXPECT_TRUE(table.Find(u"B")) << damaged;
    EXPECT_FALSE(table.Find(u"A")) << damaged;
    EXPECT_FALSE(table.Find(u"C")) << damaged;
  }
}

}  // namespace
