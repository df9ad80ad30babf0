/*
 * Declares the calls for scores, messages and stamina as abstract interfaces, so that match code
 * can drive the screen without knowing the classes behind it. A stamina view that does nothing
 * stands in where none is needed.
 */
#pragma once

#include "engine/core/object.h"

// What the match's systems ask of the screen over the match. "Home" is the local player's side.

namespace presentation {

// SetupScore only gives the current standing, while SetupHomeScore and SetupOpponentScore announce
// a point. Scores are passed as text, so they needn't be numbers.
class IGameplayScoresInterface {
 public:
  // Virtual, so that an implementation can be destroyed through a pointer to its interface.
  virtual ~IGameplayScoresInterface() = default;
  virtual void ShowScores() = 0;
  virtual void HideScores() = 0;
  virtual void SetService(bool isHome) = 0;
  virtual void SetupScore(const std::string& homeScore, const std::string& visitorScore) = 0;
  // A point was made: shows the new score large for a moment.
  virtual void SetupHomeScore(const std::string& homeScore, const std::string& visitorScore,
                              bool isFootballGoal) = 0;
  // The home score still comes first here, although the opponent made the point.
  virtual void SetupOpponentScore(const std::string& homeScore, const std::string& visitorScore,
                                  bool isFootballGoal) = 0;
  virtual void HideChangeScoreView() = 0;
};

class IGameplayMessageInterface {
 public:
  virtual ~IGameplayMessageInterface() = default;
  virtual void Show2ndServeMessage(bool fromPlayer) = 0;
  virtual void ShowMatchPointMessage(bool fromPlayer) = 0;
  virtual void ShowDeuceMessage() = 0;
  virtual void HideHuds() = 0;  // hides what only matters before the first serve
};

// Home and away have matching calls, so a change to one side's signature usually needs the same
// change on the other and in NullStaminaView.
class IStaminaView {
 public:
  virtual ~IStaminaView() = default;
  virtual void SetupHome(float maxStamina, float buffMultiplier, float rallyStamina) = 0;
  virtual void SetHomeStamina(float homeStamina, float energyDrinkStamina) = 0;
  virtual void SetHomeHandicap() = 0;
  virtual void SetupHomeFreeze(bool shouldPlay, bool isActive) = 0;
  virtual void SetupAway(float maxStamina, float buffMultiplier, float rallyStamina) = 0;
  virtual void SetAwayStamina(float awayStamina, float energyDrinkStamina) = 0;
  virtual void SetAwayHandicap() = 0;
  virtual void SetupAwayFreeze(bool shouldPlay, bool isActive) = 0;
};

// Accepts every stamina call and ignores it, so callers need neither a null check nor a special
// case for a match without stamina display.
class NullStaminaView final : public core::Object, public IStaminaView {
 public:
  void SetupHome(float, float, float) override {}
  void SetHomeStamina(float, float) override {}
  void SetHomeHandicap() override {}
  void SetupHomeFreeze(bool, bool) override {}
  void SetupAway(float, float, float) override {}
  void SetAwayStamina(float, float) override {}
  void SetAwayHandicap() override {}
  void SetupAwayFreeze(bool, bool) override {}
};

}  // namespace presentation
