#pragma once

namespace presentation {

// The screen over a match, as the match's systems ask it to show things. Players are named by their ids in
// the match.
class IGameplayViewController {
 public:
  virtual ~IGameplayViewController() = default;
  virtual bool GameplayLoaded() const = 0;  // true from a moment after the screen appeared
  // The scores are for the analytics.
  virtual void ShowEmoji(int32_t publicId, const std::string& emojiId, int32_t playerScore,
                         int32_t opponentScore) = 0;
  virtual void ShowSpeech(int32_t publicId, const std::string& emojiId, int32_t playerScore,
                          int32_t opponentScore) = 0;
  virtual void UpdateEnergyDrinkAmount(bool isLocalPlayer, int32_t amount) = 0;
};

}  // namespace presentation
