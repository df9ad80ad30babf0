#pragma once

#include "engine/core/object.h"
#include "engine/core/ref.h"

namespace core {
class Transform;
struct Vector2;
}  // namespace core
namespace ui {
class Sprite;
}

namespace presentation {

class Bubble;
class EmojiAssetsCollection;
class EmojiAssetsFactory;
class EmojiBubble;
class IBubblePositionCalculator;
class SpeechBubble;

// Shows what one player says: an emoji or a quick message at a time. The position calculator decides where,
// and may be exchanged while a bubble shows.
class ExpressionHandler : public core::Object {
 public:
  ExpressionHandler(std::shared_ptr<const EmojiAssetsCollection> emojiAssetsCollection,
                    std::shared_ptr<const EmojiAssetsFactory> emojiAssetsFactory, EmojiBubble& emojiBubble,
                    SpeechBubble& speechBubble, bool isMuted);

  void SetPositionCalculator(std::shared_ptr<const IBubblePositionCalculator> calculator);
  void SetParent(core::Transform& parent);

  // Unknown ids show nothing, nor does anything while the player is muted.
  void SetupEmojiBubble(std::string_view emojiId);
  void SetupSpeechBubble(std::string_view messageId);
  void SetupForfeitBubble(std::shared_ptr<ui::Sprite> sprite);  // even while the player is muted

  core::Vector2 CalculateBubblePosition() const;
  float CalculateBubbleScale() const;

  bool IsMuted() const { return _isMuted; }
  void SetMuted(bool muted) { _isMuted = muted; }
  void ChangeMuteStatus() { _isMuted = !_isMuted; }

 private:
  void Place(Bubble& bubble);

  const std::shared_ptr<const EmojiAssetsCollection> _emojiAssetsCollection;
  const std::shared_ptr<const EmojiAssetsFactory> _emojiAssetsFactory;
  const core::Ref<EmojiBubble> _emojiBubble;
  const core::Ref<SpeechBubble> _speechBubble;
  std::shared_ptr<const IBubblePositionCalculator> _positionCalculator;
  bool _isMuted;
};

}  // namespace presentation
