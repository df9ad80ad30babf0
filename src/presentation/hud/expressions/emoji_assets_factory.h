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
  // Returns null for an unknown emoji. The other player may have a newer version of the game.
  std::shared_ptr<ui::Sprite> GetEmojiSprite(std::string_view emojiId) const;

 private:
  const std::shared_ptr<const EmojiAssetsCollection> _emojiAssetsCollection;
};

}  // namespace presentation
