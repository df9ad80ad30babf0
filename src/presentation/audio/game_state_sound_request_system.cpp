#include "match/ecs/reactive_system.h"
#include "match/model/components/point_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_entity.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/dialog_event.h"
#include "presentation/audio/sound_requests.h"

namespace presentation {

namespace {

using match::GameStateEntity;
using match::SoundEventType;
using S = match::GameStateMatcher;

// Tells the audience what has happened in the match. Each kind of event has a system of its own.
class GameStateSoundRequestSystem : public ecs::ReactiveSystem<match::GameStateEntity> {
 public:
  struct Kind {
    ecs::Trigger<match::GameStateEntity> Begins, AlsoBegins;
    bool (*Holds)(match::GameStateEntity&);
    DialogEvent::GameState State;
    bool MovesCrowd;  // the crowd's applause swells or ends
  };
  GameStateSoundRequestSystem(match::Contexts& contexts, const Kind& kind)
      : ReactiveSystem(contexts.gameState, {kind.Begins, kind.AlsoBegins}),
        _contexts(contexts),
        _kind(kind) {}

 protected:
  bool Filter(GameStateEntity& state) override { return state.isLocalGameState() && _kind.Holds(state); }

  void ExecuteOn(const std::vector<GameStateEntity*>& states) override {
    for (size_t i = 0; i < states.size(); ++i) {
      CreateSoundRequest(_contexts.game, SoundEventType::DialogEvent)
          .AddSingleIntParameter(int32_t(_kind.State));
      if (_kind.MovesCrowd)
        CreateSoundRequest(_contexts.game, SoundEventType::CrowdReaction)
            .AddSingleIntParameter(int32_t(_kind.State));
    }
  }

 private:
  match::Contexts& _contexts;
  const Kind _kind;
};

}  // namespace

void RegisterGameStateSoundRequestSystem(match::SystemRegistry& registry) {
  using enum DialogEvent::GameState;
  const auto on = [](const auto& component) { return component.Added(); };
  static const std::pair<match::SystemId, GameStateSoundRequestSystem::Kind> kinds[] = {
      {"EndMatchSoundRequestSystem",
       {on(S::EndGame), on(S::EndGame), [](GameStateEntity& state) { return state.hasEndGame(); }, EndMatch,
        true}},
      {"FaultSoundRequestSystem",
       {on(S::Fault), on(S::Fault),
        [](GameStateEntity& state) { return state.isFault() && !state.hasEndGame(); }, Fault, false}},
      {"LetSoundRequestSystem",
       {on(S::Let), on(S::Let), [](GameStateEntity& state) { return state.isLet(); }, Let, false}},
      {"OfficialReviewSoundRequestSystem",
       {on(S::OfficialReview), on(S::OfficialReview),
        [](GameStateEntity& state) { return state.isOfficialReview(); }, OfficialReview, false}},
      {"PointSoundRequestSystem",
       {on(S::Point), on(S::Point),
        [](GameStateEntity& state) {
          return state.hasPoint() && !state.hasEndGame() && !state.point().IsFootballGoal;
        },
        Point, true}},
      {"StartRallySoundRequestSystem",
       {on(S::StartRally), on(S::RetryServe),
        [](GameStateEntity& state) { return state.hasStartRally() || state.hasRetryServe(); }, StartRally,
        true}},
  };
  for (const auto& [id, kind] : kinds)
    registry.Add(id, [&kind](match::MatchBuild& build) {
      return std::make_shared<GameStateSoundRequestSystem>(build.Contexts, kind);
    });
}

}  // namespace presentation
