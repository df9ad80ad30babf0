/*
 * Turns changes in the free kick state into HUD numbers, an animation over the player and sounds.
 * Each of the three systems compares the state's counters with the values it stored on its last
 * Execute and acts when they differ. The simulation therefore sends no events, but several changes
 * between two runs show as one. The stored values belong to a system and not to a match entity, so
 * the systems reckon with one match at a time.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/follow_player_component.h"
#include "match/model/components/free_kick_config_component.h"
#include "match/model/components/free_kick_game_state_component.h"
#include "match/model/components/free_kick_hud_component.h"
#include "match/model/components/stroke_type_indicator_view_component.h"
#include "match/model/contexts.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/free_kick/free_kick_hud.h"
#include "presentation/audio/mode_audio_collections.h"
#include "presentation/hud/messages/message_views.h"

// What players see and hear of their shots.
namespace modes {

namespace {

using match::FreeKickBallOutcome;
using FeedbackMatcher = match::GameMatcher;
using FeedbackStateMatcher = match::GameStateMatcher;

// A text is rewritten when its own counter changes, so a new MaxScore or TotalBalls alone doesn't
// reach the HUD until then.
class FreeKickHUDSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickHUDSystem(match::Contexts& contexts)
      : _matches(contexts.gameState.GetGroup(FeedbackStateMatcher::AllOf(
            FeedbackStateMatcher::FreeKickGameState, FeedbackStateMatcher::FreeKickConfig))),
        _huds(contexts.game.GetGroup(FeedbackMatcher::FreeKickHUD)) {}

  void Execute() override {
    for (const match::GameStateEntity& match : _matches)
      for (const match::GameEntity& hud : _huds) {
        const match::FreeKickGameState& state = *match.freeKickGameState().State;
        FreeKickGameplayHUDViewController& shown = *hud.freeKickHUD().HUDViewController;
        // The exchange stores the new score and yields the old one in one step. With -1 stored at
        // the start and a score of 0 the two differ, so the first run writes the opening text.
        if (std::exchange(_lastScore, state.Score) != state.Score)
          shown.UpdateScore(state.Score, state.MaxScore);
        if (std::exchange(_lastBallsLaunched, state.BallsLaunched) != state.BallsLaunched)
          shown.UpdateBallsRemaining(state.BallsLaunched, match.freeKickConfig().TotalBalls);
      }
  }

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _huds;
  int32_t _lastScore = -1, _lastBallsLaunched = -1;
};

// There is no default case, so compilers that check switches over enums can point out an outcome
// added later.
void Tell(presentation::IStrokeTypeIndicatorView& view, FreeKickBallOutcome outcome) {
  switch (outcome) {
    case FreeKickBallOutcome::Goal: return view.PlayGoalAnimation();
    case FreeKickBallOutcome::TargetGoal: return view.PlayOnTargetAnimation();
    case FreeKickBallOutcome::Miss: return view.PlayMissAnimation();
    case FreeKickBallOutcome::Blocked: return view.PlayBlockedAnimation();
    case FreeKickBallOutcome::None: return;
  }
}

// Shows each shot's outcome over the player's head.
class FreeKickOutcomeIndicatorSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickOutcomeIndicatorSystem(match::Contexts& contexts)
      : _matches(contexts.gameState.GetGroup(FeedbackStateMatcher::FreeKickGameState)),
        _indicators(contexts.game.GetGroup(FeedbackMatcher::AllOf(FeedbackMatcher::StrokeTypeIndicatorView,
                                                                  FeedbackMatcher::FollowPlayer))) {}

  void Execute() override {
    for (const match::GameStateEntity& match : _matches) {
      const match::FreeKickGameState& state = *match.freeKickGameState().State;
      const int32_t before = std::exchange(_lastBallsResolved, state.BallsResolved);
      // If a match is first seen with 4 balls resolved, the -1 from the start is replaced by 4 and
      // nothing plays. The next ball makes it 5, and its outcome is shown.
      if (before < 0 || before == state.BallsResolved) continue;  // just resumed, or nothing has happened
      for (match::GameEntity& indicator : _indicators) {
        indicator.followPlayer().Lerp = false;
        Tell(*indicator.strokeTypeIndicatorView().View, state.LastBallOutcome);
      }
    }
  }

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _indicators;
  int32_t _lastBallsResolved = -1;
};

class FreeKickAudioSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickAudioSystem(match::Contexts& contexts)
      : _matches(contexts.gameState.GetGroup(FeedbackStateMatcher::FreeKickGameState)),
        _source(&core::SceneObject::Create("FreeKickAudioSource")),
        _sounds(*_source) {}

  // The source may be gone before this system is, and then there is nothing left to stop.
  // Otherwise the crowd is stopped first, while the object that the sounds were built on still
  // exists.
  ~FreeKickAudioSystem() override {
    if (!_source) return;
    _sounds.StopCrowdIdle();
    _source->Destroy();
  }

  void Execute() override {
    for (const match::GameStateEntity& match : _matches) {
      // The crowd starts with the first match entity and not with the system, and the flag keeps
      // later runs from starting it again.
      if (!std::exchange(_crowdStarted, true)) _sounds.PlayCrowdIdle();
      const match::FreeKickGameState& state = *match.freeKickGameState().State;
      // Only a rise in the count is heard: with 2 stored and 3 now, the sound plays. A fall to 0
      // is stored in silence, so that the next shot, number 1, is heard again.
      if (std::exchange(_lastResolvedCount, state.BallsResolved) >= state.BallsResolved) continue;
      switch (state.LastBallOutcome) {
        case FreeKickBallOutcome::Goal: _sounds.PlayGoalRegular(); break;
        case FreeKickBallOutcome::TargetGoal: _sounds.PlayGoalSpecial(); break;
        case FreeKickBallOutcome::Miss: _sounds.PlayOut(); break;
        case FreeKickBallOutcome::Blocked: _sounds.PlayBlock(); break;
        case FreeKickBallOutcome::None: break;
      }
    }
  }

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  // Must stay declared before _sounds, because members are initialised in this order and _sounds
  // is built from *_source.
  const core::Ref<core::SceneObject> _source;
  const presentation::FreeKickAudioCollection _sounds;
  bool _crowdStarted = false;
  int32_t _lastResolvedCount = 0;
};

}  // namespace

void RegisterFreeKickFeedback(match::SystemRegistry& registry) {
  match::AddSystems<FreeKickHUDSystem, FreeKickOutcomeIndicatorSystem, FreeKickAudioSystem>(registry);
}

}  // namespace modes
