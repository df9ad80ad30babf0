/*
 * Turns an emoji id into a sprite through the collection's sprite id. An unknown id ends the
 * search early and gives null.
 */
#include "presentation/hud/expressions/emoji_assets_factory.h"

#include "engine/ui/sprite.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"

namespace presentation {

std::shared_ptr<ui::Sprite> EmojiAssetsFactory::GetEmojiSprite(std::string_view emojiId) const {
  const EmojiData* emoji = _emojiAssetsCollection->GetEmojiData(emojiId);
  return emoji ? ui::Sprites::Find(emoji->EmojiSpriteId) : nullptr;
}

}  // namespace presentation
