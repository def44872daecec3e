// Texts with small pictures between their letters, and the bubbles of a chat around them.
#pragma once

#include <map>
#include <string>

#include "engine/Routine.h"
#include "engine/Text.h"

struct EmojiIndex {
  engine::Rect emojiRect;  // on the texture of the text's material
  int len = 1;             // letters that it stands for in the shown text
};

class InlineText : public engine::Text {
 public:
  engine::Vector2 _expectSize;  // the widest that a bubble's text gets, and the highest
  engine::Ref<engine::Transform> _maskGO;
  engine::Vector2 _padding, _posOffset;  // of the bubble around the text, and of the text inside of it
  int textType = 0;                      // what this and the next say is the scripts' business
  bool isAudioItem = false;
  std::map<int, EmojiIndex> emojiDic;  // by the unit of the shown text that makes room for it

  void SetInlineTextParam(engine::Vector2 expSize, engine::Transform* maskGO, engine::Vector2 padding,
                          engine::Vector2 positionOffset);
  void SetExtraInfo(int type, bool isAudio) { textType = type, isAudioItem = isAudio; }
  engine::Routine waitOneFrameUpdate();
  virtual void UpdateAfterOneFrame() {}

  std::string Drawable(const std::string& words) const override;
  void OnEnable() override;
  void OnPopulateMesh(std::vector<engine::UiVertex>& quads) override;

 protected:
  const std::string& ShownText() override {
    ReplaceEmojis();
    return cachedStr;
  }
  // What others write must not push the rest of the chat away.
  int LargestMarkup() const override { return fontSize * 2; }
  // The room for the text as it was written, with its own letters in place of pictures.
  engine::Vector2 WrittenSize(float width = kOneLine) const { return SizeOf(engine::ToUtf8(Written()), width); }
  // Sizes the text and the bubble around it, which is its parent.
  void FitBubble(engine::Vector2 size, engine::Vector2 position);

 private:
  // The text as it was written, cut where it is too long.
  std::u16string Written() const;
  void ReplaceEmojis();
  void TurnIntoPicture(engine::UiVertex* quad, engine::Texture& sheet, engine::Rect place) const;
  std::string cachedStr;      // the text with a letter in place of each picture
  uint32_t replacedFor_ = 0;  // the version of the text that it belongs to
};

// Sizes its bubble once, a frame after it starts, and hands it to the chat's script.
class ImviewInlineText : public InlineText {
 public:
  void Start() override { StartRoutine(waitOneFrameUpdate()); }
  void UpdateAfterOneFrame() override;
};

// Sizes its bubble each time the text has changed.
class WaitingviewInlineText : public InlineText {
 public:
  void LateUpdate() override;

 private:
  uint32_t fittedFor_ = 0;  // the version of the text
};
