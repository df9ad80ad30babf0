#pragma once

namespace presentation {

struct EmojiData {
  std::string EmojiId, EmojiSpriteId;
};
// A quick message. Its id contains "bubble", by which clients tell messages from emojis.
struct SpeechBubbleData {
  std::string MessageId, MessageLocalizationKey;
};

// What players may send each other, in the order of the panel.
class EmojiAssetsCollection {
 public:
  EmojiAssetsCollection(std::vector<EmojiData> emojis, std::vector<SpeechBubbleData> speechBubbles)
      : _emojiData(std::move(emojis)), _speechBubbleData(std::move(speechBubbles)) {}
  static const std::shared_ptr<const EmojiAssetsCollection>& Standard();

  const std::vector<EmojiData>& GetAllEmojiData() const { return _emojiData; }
  const std::vector<SpeechBubbleData>& GetAllSpeechBubbleData() const { return _speechBubbleData; }
  const EmojiData* GetEmojiData(std::string_view emojiId) const;  // null: unknown
  const SpeechBubbleData* GetSpeechBubbleData(std::string_view speechBubbleId) const;

 private:
  std::vector<EmojiData> _emojiData;
  std::vector<SpeechBubbleData> _speechBubbleData;
};

}  // namespace presentation
