/*
 * Chooses which of a player's two bubbles shows, and keeps it in place. The emoji and speech paths
 * look up their content first; then, as for a forfeit, the bubble is placed, the other one hidden
 * and the new one shown. SetPositionCalculator must come before the first bubble, since placing
 * uses the calculator without a check.
 */
#include "presentation/hud/expressions/expression_handler.h"

#include "presentation/hud/expressions/bubble_position_calculator.h"
#include "presentation/hud/expressions/emoji_assets_collection.h"
#include "presentation/hud/expressions/emoji_assets_factory.h"
#include "presentation/hud/expressions/emoji_bubble.h"
#include "presentation/hud/expressions/speech_bubble.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

ExpressionHandler::ExpressionHandler(std::shared_ptr<const EmojiAssetsCollection> emojiAssetsCollection,
                                     std::shared_ptr<const EmojiAssetsFactory> emojiAssetsFactory,
                                     EmojiBubble& emojiBubble, SpeechBubble& speechBubble, bool isMuted)
    : _emojiAssetsCollection(std::move(emojiAssetsCollection)),
      _emojiAssetsFactory(std::move(emojiAssetsFactory)),
      _emojiBubble(&emojiBubble),
      _speechBubble(&speechBubble),
      _isMuted(isMuted) {}

// Both bubbles get their layout at once, as either may show next. Position and scale follow when
// the callback from Place next runs, since it asks for the current calculator.
void ExpressionHandler::SetPositionCalculator(std::shared_ptr<const IBubblePositionCalculator> calculator) {
  _positionCalculator = std::move(calculator);
  _emojiBubble->ApplySetup(_positionCalculator->GetEmojiBubbleSetup());
  _speechBubble->ApplySetup(_positionCalculator->GetSpeechBubbleSetup());
}

void ExpressionHandler::SetParent(core::Transform& parent) {
  _emojiBubble->SetParent(parent);
  _speechBubble->SetParent(parent);
}

// Both checks come before Place and Hide, so a muted or unknown emoji leaves a bubble that is
// already showing untouched.
void ExpressionHandler::SetupEmojiBubble(std::string_view emojiId) {
  if (_isMuted) return;
  auto sprite = _emojiAssetsFactory->GetEmojiSprite(emojiId);
  if (!sprite) return;
  Place(*_emojiBubble);
  _speechBubble->Hide();
  _emojiBubble->ShowEmoji(std::move(sprite));
}

void ExpressionHandler::SetupSpeechBubble(std::string_view messageId) {
  if (_isMuted) return;
  const SpeechBubbleData* message = _emojiAssetsCollection->GetSpeechBubbleData(messageId);
  if (!message) return;
  Place(*_speechBubble);
  _emojiBubble->Hide();
  _speechBubble->ShowText(ui::Localizer::Localize(message->MessageLocalizationKey));
}

void ExpressionHandler::SetupForfeitBubble(std::shared_ptr<ui::Sprite> sprite) {
  Place(*_emojiBubble);
  _speechBubble->Hide();
  _emojiBubble->ShowForfeit(std::move(sprite));
}

void ExpressionHandler::Place(Bubble& bubble) {
  // The bubble keeps this callback and may outlive the handler, hence the Ref and the test.
  const auto place = [handler = core::Ref<ExpressionHandler>(this), &bubble] {
    if (!handler) return;
    bubble.SetAnchor(handler->CalculateBubblePosition());
    bubble.SetScale(handler->CalculateBubbleScale());
    // Comes last, because it has to work with the position and scale just set.
    bubble.KeepOnScreen();
  };
  bubble.SetUpdatePositionCallback(place);
  // Run at once as well, so that the bubble is in place before it shows.
  place();
}

core::Vector2 ExpressionHandler::CalculateBubblePosition() const {
  return _positionCalculator->CalculateBubblePosition();
}
float ExpressionHandler::CalculateBubbleScale() const { return _positionCalculator->CalculateBubbleScale(); }

}  // namespace presentation
