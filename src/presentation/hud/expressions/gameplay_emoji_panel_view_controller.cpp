/*
 * Gathers what the chat panel shows and hands it to the view. Setup reads the emojis and quick
 * messages from the collection, gets a sprite for each emoji and the localized text of each
 * message, and passes them on in a single SetContent call.
 */
#include "presentation/hud/expressions/gameplay_emoji_panel_view_controller.h"

#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "presentation/hud/expressions/emoji_assets_factory.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

GameplayEmojiPanelViewController::GameplayEmojiPanelViewController(
    std::shared_ptr<const EmojiAssetsCollection> emojiAssetsCollection,
    std::shared_ptr<const EmojiAssetsFactory> emojiAssetsFactory, GameplayEmojiPanelView& view)
    : ViewControllerImplementation(view),
      _emojiAssetsCollection(std::move(emojiAssetsCollection)),
      _emojiAssetsFactory(std::move(emojiAssetsFactory)) {}

void GameplayEmojiPanelViewController::Setup(const ExpressionButton::Callback& messageCallback,
                                             std::function<void()> muteCallback, bool mute) {
  const auto& emojis = _emojiAssetsCollection->GetAllEmojiData();
  const auto& messages = _emojiAssetsCollection->GetAllSpeechBubbleData();
  // Both loops walk the same lists that go to the view, so entry i of `sprites` belongs to entry i
  // of `emojis`, and likewise for the texts. Skipping an entry here would shift the ones after it.
  std::vector<std::shared_ptr<ui::Sprite>> sprites;
  for (const EmojiData& emoji : emojis) sprites.push_back(_emojiAssetsFactory->GetEmojiSprite(emoji.EmojiId));
  std::vector<std::string> texts;
  for (const SpeechBubbleData& message : messages)
    texts.push_back(ui::Localizer::Localize(message.MessageLocalizationKey).Text);
  TView().SetContent(emojis, sprites, messages, texts, messageCallback, mute, std::move(muteCallback));
}

}  // namespace presentation
