#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/point_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/gameplay_audio_objects.h"

namespace presentation {

namespace {

using S = match::GameStateMatcher;

// The crowd celebrates a goal, one celebration at a time.
class FootballCelebrationSystem : public ecs::IExecuteSystem {
 public:
  FootballCelebrationSystem(match::Contexts& contexts, std::shared_ptr<const GameplayAudioObjects> sounds)
      : _contexts(contexts),
        _sounds(std::move(sounds)),
        _points(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Point))) {}

  void Execute() override {
    constexpr double duration = 5;  // seconds
    const double now = _contexts.time.Now;
    for (const match::GameStateEntity& state : _points) {
      if (!state.point().IsFootballGoal || !_sounds->footballAudioPlayer || now < _celebrationEnd) continue;
      _sounds->footballAudioPlayer->PlayGoalCelebration(nullptr);
      _celebrationEnd = now + duration;
    }
  }

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const GameplayAudioObjects> _sounds;
  const ecs::Group<match::GameStateEntity> _points;
  double _celebrationEnd = 0;  // when the last celebration ends
};

}  // namespace

void RegisterFootballCelebrationSystem(match::SystemRegistry& registry) {
  match::AddSystem<FootballCelebrationSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<FootballCelebrationSystem>(build.Contexts,
                                                       build.Services.Get<GameplayAudioObjects>());
  });
}

}  // namespace presentation
