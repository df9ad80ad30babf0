#include "match/ecs/reactive_system.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/umpire_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_entity.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/gameplay_vo_audio_collection.h"
#include "presentation/audio/sound_requests.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using match::SoundEventType;
using G = match::GameMatcher;

// The umpire calls the score after each point.
class UmpireScoresVOSoundRequestSystem : public ecs::ReactiveSystem<match::GameStateEntity> {
 public:
  explicit UmpireScoresVOSoundRequestSystem(match::Contexts& contexts)
      : ReactiveSystem(contexts.gameState, {match::GameStateMatcher::Intermission.Added()}),
        _contexts(contexts),
        _homePlayers(contexts.game.GetGroup(G::AllOf(G::CameraAnchor, G::Team))),
        _umpires(contexts.game.GetGroup(G::Umpire)) {}

  static bool IsDeuce(int32_t a, int32_t b, int32_t goal) { return a == goal - 1 && b == goal - 1; }

  static bool IsAdvantage(int32_t a, int32_t b, int32_t goal) {
    return (a == goal && b == goal - 1) || (a == goal - 1 && b == goal);
  }

  static bool IsMatchPoint(int32_t a, int32_t b, int32_t goal) {
    return IsAdvantage(a, b, goal) || a == goal - 1 || b == goal - 1;
  }

  static bool IsGamePoint(int32_t a, int32_t b, int32_t goal) {
    return !IsAdvantage(a, b, goal) && (a >= goal || b >= goal);
  }

 protected:
  bool Filter(GameStateEntity& state) override {
    return state.isGameState() && state.hasPoint() && state.hasScore();
  }

  void ExecuteOn(const std::vector<GameStateEntity*>& states) override {
    const match::Team home = _homePlayers.Single().team().Team;
    for (const GameStateEntity* state : states) {
      const int32_t own = state->score().GetTeamScore(home),
                    other = state->score().GetOpponentTeamScore(home),
                    goal = state->rules().Rules->PointsToWinGame();
      if (IsGamePoint(own, other, goal)) continue;
      for (const GameEntity& umpire : _umpires) {
        core::SceneObject* voice = umpire.umpire().GameObject.Get();
        if (IsMatchPoint(own, other, goal))
          CreateSoundRequest(_contexts.game, SoundEventType::UmpireScoreOneShotVO, voice)
              .AddSingleIntParameter(int32_t(IsDeuce(own, other, goal) ? UmpireScoreOneShot::Deuce
                                                                       : UmpireScoreOneShot::MatchPoint));
        else
          CreateSoundRequest(_contexts.game, SoundEventType::UmpireScoreVO, voice)
              .AddIntIntParameter(own, other);
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _homePlayers, _umpires;
};

}  // namespace

void RegisterUmpireScoresVoSoundRequestSystem(match::SystemRegistry& registry) {
  match::AddSystem<UmpireScoresVOSoundRequestSystem>(registry);
}

}  // namespace presentation
