#include "presentation/audio/stroke_counter_sound_systems.h"

#include "match/model/components/audience_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "presentation/audio/sound_requests.h"

namespace presentation {

using match::GameEntity;
using match::SoundEventType;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

namespace {
constexpr int32_t kMinRallyCount = 6;
constexpr double kRallyCheerChance = 0.5;
}  // namespace

RallyLengthSounds::RallyLengthSounds(match::Contexts& contexts)
    : _contexts(contexts),
      _audiences(contexts.game.GetGroup(G::Audience)),
      _rallies(contexts.game.GetGroup(G::RallyStrokeCounter)) {}

void RallyLengthSounds::Request(std::initializer_list<SoundEventType> types, int32_t leastStrokes) const {
  for (const GameEntity& audience : _audiences)
    for (const GameEntity& rally : _rallies) {
      const int32_t strokes = rally.rallyStrokeCounter().Count;
      if (strokes < leastStrokes) continue;
      for (const SoundEventType type : types)
        CreateSoundRequest(_contexts.game, type, audience.audience().gameObject.Get())
            .AddSingleIntParameter(strokes);
    }
}

StrokeCounterOneShotResetSoundRequestSystem::StrokeCounterOneShotResetSoundRequestSystem(
    match::Contexts& contexts)
    : _sounds(contexts),
      _starts(contexts.gameState.GetGroup(S::StartRally)),
      _retries(contexts.gameState.GetGroup(S::RetryServe)) {}

void StrokeCounterOneShotResetSoundRequestSystem::Execute() {
  if (!_starts.IsEmpty() || !_retries.IsEmpty()) _sounds.Request({SoundEventType::StrokeCounterOneShotRTCP});
}

StrokeCounterResetSoundRequestSystem::StrokeCounterResetSoundRequestSystem(match::Contexts& contexts)
    : ReactiveSystem(contexts.gameState, {S::Intermission.Added()}), _sounds(contexts) {}

void StrokeCounterResetSoundRequestSystem::ExecuteOn(const std::vector<match::GameStateEntity*>& states) {
  for (size_t i = 0; i < states.size(); ++i) _sounds.Request({SoundEventType::StrokeCounterRTCP});
}

StrokeCounterStrokeSoundRequestSystem::StrokeCounterStrokeSoundRequestSystem(match::Contexts& contexts)
    : _sounds(contexts), _collisions(contexts.game.GetGroup(G::StrokeCollision)) {}

void StrokeCounterStrokeSoundRequestSystem::Execute() {
  for (uint32_t i = 0; i < _collisions.Count(); ++i)
    if (std::bernoulli_distribution(kRallyCheerChance)(_random))
      _sounds.Request({SoundEventType::StrokeCounterRTCP, SoundEventType::StrokeCounterOneShotRTCP},
                      kMinRallyCount);
}

}  // namespace presentation
