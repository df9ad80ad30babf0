#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace analytics {
class RudaraAnalytics;
}
namespace match {
class Contexts;
class FreeKickGameState;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;
}  // namespace match

namespace modes {

// The coach who explains free kick to new players, over the match.
class IFreeKickTutorialView {
 public:
  virtual ~IFreeKickTutorialView() = default;
  virtual void ShowCoachMessage(std::string_view localizationKey) = 0;
  virtual void ShowBallCounter(int32_t totalBalls, int32_t filledBalls) = 0;
  virtual void SetBallsResolved(int32_t resolved) = 0;  // never fewer than before
  virtual void SetBallCounterShown(bool isShown) = 0;   // without animation
  virtual void ShowHandDemo(bool show) = 0;
  virtual bool ConsumeContinueTap() = 0;  // true once, after the player has tapped the coach away
  virtual bool ConsumeSkip() = 0;         // true once, after the player has confirmed skipping the tutorial
  virtual void Dispose() = 0;             // hides all of it
};

// Lets the player shoot two balls at a low target and three at a high one, with the coach's words between
// them. No-op in other matches.
class FreeKickTutorialSystem : public ecs::IExecuteSystem {
 public:
  FreeKickTutorialSystem(match::Contexts& contexts, std::shared_ptr<analytics::RudaraAnalytics> analytics);
  void Execute() override;

 private:
  enum class Step : uint8_t { IntroOne, IntroTwo, PlayFirst, Lob, PlaySecond, Outro, Completed };

  void Play(match::GameStateEntity& match);
  void CoachStep(IFreeKickTutorialView* view, std::string_view key, Step next);
  void PlayStep(IFreeKickTutorialView* view, const match::FreeKickGameState& state);
  void LobPlayStep(IFreeKickTutorialView* view, const match::FreeKickGameState& state);
  bool IsOutcomeShown();
  void EndFeedback(IFreeKickTutorialView* view, bool isDone);
  void Transition(Step next);
  void Complete(match::GameStateEntity& match, IFreeKickTutorialView* view, bool wasSkipped);
  void Pause(bool isPaused = true);
  void ResumeOnce();
  void AdvanceStage();

  match::Contexts& _contexts;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _swappers, _machines, _huds;
  const ecs::Group<match::TimeoutEntity> _requests;
  Step _step = Step::IntroOne;
  bool _messageShown = false, _counterShown = false, _resumed = false, _hudHidden = false,
       _inFeedback = false;
  int32_t _lastLobBallSeen = -1, _outcomeSteps = 0;
};

}  // namespace modes
