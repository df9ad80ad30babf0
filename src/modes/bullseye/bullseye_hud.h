#pragma once

#include "engine/core/scene_object.h"
#include "ui/framework/view_controller.h"

namespace ui {
class FxActionPlayer;
class Image;
class Text;
}  // namespace ui

namespace modes {

// A prize, and the points that it takes.
struct BullseyeHUDRewardInfo {
  int32_t Score = 0;
  std::string Icon;  // of its bag
};

// Over a bullseye match: points, the next prize, balls that are left, and which round comes.
class BullseyeHUDView : public ui::RegularView {
 public:
  static BullseyeHUDView& Create(core::Transform& parent);

  void Setup(std::vector<BullseyeHUDRewardInfo> rewardInfos);  // in the order of their scores
  // Golden balls are those that the player has paid for. `roundStart` is added to the round numbers, as a run
  // may consist of several matches.
  void ResetBallsLeft(bool goldenBalls);
  void ResetTurnCounter(bool goldenBalls, int32_t roundStart);
  void SetBallsLeft(int32_t ballsLeft);
  void SetScore(int32_t score);

  void IntroStarted();
  void GameplayStarted();
  void HideView();
  void DisplayRoundMessage(int32_t round);
  void DisplayEnding(std::string_view message);  // the message stays
  bool IsDisplayingMessage() const;

 private:
  void CreateMessage();
  void CreateLockedStats();
  void ShowHUDElements(bool shouldShow) { _hideUntilStart->SetActive(shouldShow); }

  core::Ref<core::SceneObject> _hideUntilStart;
  core::Ref<ui::Text> _score, _nextPrizeScore, _ballsLeft, _gameMessage;
  core::Ref<ui::Image> _nextPrizeGroup, _nextPrizeBagImage, _ballsLeftPlate, _ballsLeftImage,
      _gameMessageGroup;
  core::Ref<core::SceneObject> _lockedStatsGroup;
  core::Ref<ui::FxActionPlayer> _gameMessageAnimation, _gameEndAnimation, _lockedStatsAnimation;
  std::vector<BullseyeHUDRewardInfo> _rewardInfos;
  int32_t _roundStart = 0, _shownScore = -1, _shownBalls = -1;
  bool _goldenBalls = false;
};

}  // namespace modes
