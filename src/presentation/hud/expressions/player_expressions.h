#pragma once

#include "engine/core/object.h"

namespace core {
class Transform;
}

namespace presentation {

class ExpressionHandler;
class IBubblePositionCalculator;

// Shows what the players of a match say, beside the place where each of them currently appears.
class PlayerExpressions : public core::Object {
 public:
  using Place = std::shared_ptr<const IBubblePositionCalculator>;
  struct Places {
    Place Gameplay, ScoreChange, Victory;
  };

  void Add(int32_t publicId, std::shared_ptr<ExpressionHandler> handler, Places places);
  const std::shared_ptr<ExpressionHandler>& HandlerOf(int32_t publicId) const {
    return _players.at(publicId).handler;
  }
  void ShowEmoji(int32_t publicId, std::string_view emojiId);
  void ShowSpeech(int32_t publicId, std::string_view messageId);
  void ChangeMuteStatus();
  bool IsMuted() const;

  void OnScoreChange(bool shows);
  // Call when the victory animation begins. From then on, bubbles appear at the players' `Victory` places.
  void OnVictoryAnimation();

 private:
  struct Player {
    std::shared_ptr<ExpressionHandler> handler;
    Places places;
  };
  void Move(Place Places::*to);

  std::map<int32_t, Player> _players;  // by public id
  bool _isPlayingVictoryAnimation = false;
};

}  // namespace presentation
