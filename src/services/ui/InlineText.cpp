/*
 * Draws pictures inside a text by putting one letter O in place of each and later turning that
 * letter's quad into a piece of the sheet. Both the measuring and the drawing get the replaced
 * text through ShownText(), which rebuilds it and the table of pictures when the text's version
 * has changed. The two kinds of chat text then measure themselves and size their parent, the
 * bubble: one a frame after its start, the other whenever its mesh has changed.
 */
#include "ui/InlineText.h"

#include <algorithm>

#include "scripting/LuaUtil.h"
#include "ui/EmojiManager.h"

using namespace engine;

// Longer messages are cut, and further lines run on: nobody can fill the others' screens.
static constexpr size_t kLongest = 500;
static constexpr int kMostLines = 12;

void InlineText::OnEnable() {
  richText = true;
  Text::OnEnable();
}

// An ImviewInlineText fits its bubble by itself only once, a frame after Start, so these values
// have to be there by then.
void InlineText::SetInlineTextParam(Vector2 expSize, Transform* maskGO, Vector2 padding, Vector2 positionOffset) {
  _expectSize = expSize;
  _maskGO = maskGO;
  _padding = padding;
  _posOffset = positionOffset;
  SetAllDirty();
}

Routine InlineText::waitOneFrameUpdate() {
  co_yield nullptr;
  UpdateAfterOneFrame();
}

// ---- pictures between the letters ----

// Where the picture that the text begins with lies on the sheet, and how many letters it stands for. None for a plain
// letter.
static std::pair<const Rect*, size_t> FirstPicture(std::u16string_view text) {
  // The longest comes first, or a picture of four units could be taken for a shorter one that
  // begins alike. Lengths count UTF-16 units.
  for (size_t length : {4u, 2u, 1u})
    if (length <= text.size())
      if (const Rect* found = EmojiManager::Instance().Find(text.substr(0, length))) return {found, length};
  // The length is 1 even without a picture, so that the loops over the text move on.
  return {nullptr, 1};
}

std::string InlineText::Drawable(const std::string& words) const {
  const std::u16string units = ToUtf16(words);
  std::u16string drawn;
  for (size_t i = 0; i < units.size();) {
    auto [picture, length] = FirstPicture(std::u16string_view(units).substr(i));
    if (picture || UsedFont().Has(units[i])) drawn.append(units, i, length);
    i += length;
  }
  return ToUtf8(drawn);
}

std::u16string InlineText::Written() const {
  std::u16string units = ToUtf16(text).substr(0, kLongest);
  int lines = 1;
  for (char16_t& unit : units)
    if (unit == u'\n' && ++lines > kMostLines) unit = u' ';
  return units;
}

void InlineText::ReplaceEmojis() {
  if (std::exchange(replacedFor_, version_) == version_) return;
  std::u16string units = Written(), shown;
  emojiDic.clear();
  for (size_t i = 0; i < units.size();) {
    auto [picture, length] = FirstPicture(std::u16string_view(units).substr(i));
    // The key is the place in the shown text, not in the written one. With a picture of two units,
    // "a", picture, "b" becomes "aOb" with key 1, and reading goes on at unit 3.
    if (picture) emojiDic[static_cast<int>(shown.size())] = {*picture};
    shown += picture ? u'O' : units[i];
    i += length;
  }
  cachedStr = ToUtf8(shown);
}

// The letter's left edge, top and bottom, and as wide as it is high. Pictures are square; one in 64 parts on each side
// is left to the neighbours on the sheet.
void InlineText::TurnIntoPicture(UiVertex* quad, Texture& sheet, Rect place) const {
  // The corners run from top left over top right and bottom right to bottom left. A picture 64
  // wide on the sheet loses 1 on each side, which leaves 62.
  float side = quad[0].position.y - quad[3].position.y, inset = place.width / 64, inner = place.width - 2 * inset;
  auto pixels = static_cast<int>(std::lround(side * GetCanvas()->ScaleFactor()));
  Rect uv = UsedFont().GetPicture(sheet, {place.x + inset, place.y + inset, inner, inner}, pixels);
  quad[1].position.x = quad[2].position.x = quad[0].position.x + side;
  quad[0].uv = {uv.x, uv.YMax()};
  quad[1].uv = {uv.XMax(), uv.YMax()};
  quad[2].uv = {uv.XMax(), uv.y};
  quad[3].uv = {uv.x, uv.y};
}

void InlineText::OnPopulateMesh(std::vector<UiVertex>& quads) {
  // This must come before ShownText(), which keeps the table as it is while the version is the
  // same.
  replacedFor_ = 0;  // scripts may have written to the table
  quads = GenerateQuads(ShownText(), PixelAdjustedRect().Size());
  // Drops the last quad, so GenerateQuads has to return at least one, even for an empty text. The
  // others must match the shown units one to one, as the table's keys times four pick the corners
  // below.
  quads.resize(quads.size() - 4);
  if (Texture* sheet = material ? material->texture.Get() : nullptr)
    for (auto& [unit, emoji] : emojiDic)
      TurnIntoPicture(&quads[static_cast<size_t>(unit) * 4], *sheet, emoji.emojiRect);
}

// ---- bubbles ----

void InlineText::FitBubble(Vector2 size, Vector2 position) {
  RectTransform& own = *Needed(GetTransform().AsRect());
  own.SetSize(size);
  own.SetAnchoredPosition(position);
  // The padding counts once for both sides together: a text of 200 by 40 with a padding of 20 by
  // 10 gets a bubble of 220 by 50.
  if (RectTransform* bubble = own.Parent() ? own.Parent()->AsRect() : nullptr) bubble->SetSize(size + _padding);
  // The mask clips to the bubble's new size.
  if (auto* mask = _maskGO ? _maskGO->Owner().GetComponent<RectMask>() : nullptr) {
    mask->SetEnabled(false);
    mask->SetEnabled(true);
  }
}

void ImviewInlineText::UpdateAfterOneFrame() {
  Vector2 size = SizeOf(ShownText());
  // A text that takes 420 in one line where 300 is allowed becomes 300 wide, and as high as it is
  // when wrapped at 300.
  if (size.x > _expectSize.x) size = {_expectSize.x, WrittenSize(_expectSize.x).y};
  FitBubble(size, _posOffset);
  Transform* bubble = GetTransform().Parent();
  float height = bubble && bubble->AsRect() ? bubble->AsRect()->Size().y : size.y;
  // Comes after FitBubble, so that the script gets the bubble's final height.
  LuaSystem::LuaUtil::CallMethod("ChatView", "ShowMsgLayout", &GetTransform(), height, textType, isAudioItem);
}

void WaitingviewInlineText::LateUpdate() {
  uint32_t version = MeshVersion();
  if (std::exchange(fittedFor_, version) == version) return;
  float width = std::min(WrittenSize().x, _expectSize.x), height = WrittenSize(width).y;
  // The height is limited only for a text that fills the whole width, and only if a limit above 1
  // was set. With 300 by 100 allowed, a wrapped height of 140 becomes 100.
  if (width == _expectSize.x && _expectSize.y > 1) height = std::min(height, _expectSize.y);
  FitBubble({width, height}, {});
}

static void DescribeInlineText() {
  using I = InlineText;
  Describe<EmojiIndex>("EmojiIndex").Field("emojiRect", &EmojiIndex::emojiRect).Field("len", &EmojiIndex::len);
  Describe<I>("InlineText", "Text")
      .Field("_expectSize", &I::_expectSize)
      .Field("_maskGO", &I::_maskGO)
      .Field("_padding", &I::_padding)
      .Field("_posOffset", &I::_posOffset)
      .Field("emojiDic", &I::emojiDic)
      .Property("preferredWidth", &I::PreferredWidth)
      .Property("preferredHeight", &I::PreferredHeight)
      .Operation("SetInlineTextParam", &I::SetInlineTextParam)
      .Operation("SetExtraInfo", &I::SetExtraInfo);
  Describe<ImviewInlineText>("ImviewInlineText", "InlineText");
  Describe<WaitingviewInlineText>("WaitingviewInlineText", "InlineText");
}
static const Description kInlineTextTypes(&DescribeInlineText);
