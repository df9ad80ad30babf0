#pragma once

namespace ui {
class Sprite;
}

namespace presentation {

class EmojiAssetsCollection;

class EmojiAssetsFactory {
 public:
  explicit EmojiAssetsFactory(std::shared_ptr<const EmojiAssetsCollection> collection)
      : _emojiAssetsCollection(std::move(collection)) {}
  // Null for an emoji that this program doesn't know: the other player's may be newer.
  std::shared_ptr<ui::Sprite> GetEmojiSprite(std::string_view emojiId) const;

 private:
  const std::shared_ptr<const EmojiAssetsCollection> _emojiAssetsCollection;
};

}  // namespace presentation
