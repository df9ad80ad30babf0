/*
 * Asks for crowd sounds that follow the length of a rally. Three systems decide when: while a
 * rally or a repeated serve starts, when an intermission begins, and at random on strokes in long
 * rallies. All of them go through RallyLengthSounds, which attaches the raw stroke count to each
 * request. SoundOutputSystem later turns that count into an intensity.
 */
#include "engine/core/shared_random.h"
#include "match/ecs/reactive_system.h"
#include "match/model/components/audience_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_entity.h"
#include "match/model/game_state_matcher.h"
#include "match/model/sound_event_type.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/sound_requests.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::SoundEventType;
using G = match::GameMatcher;
using S = match::GameStateMatcher;
// The sixth stroke is the first that can be cheered.
constexpr int32_t kMinRallyCount = 6;
constexpr float kRallyCheerChance = 0.5f;

// Lets the audience know how long the rally is.
class RallyLengthSounds {
 public:
  explicit RallyLengthSounds(match::Contexts& contexts)
      : _contexts(contexts),
        _audiences(contexts.game.GetGroup(G::Audience)),
        _rallies(contexts.game.GetGroup(G::RallyStrokeCounter)) {}

  // Makes one request for each pairing of audience, rally and type, and none if there is no
  // audience or no rally counter.
  void Request(std::initializer_list<match::SoundEventType> types, int32_t leastStrokes = 0) const {
    for (const GameEntity& audience : _audiences)
      for (const GameEntity& rally : _rallies) {
        const int32_t strokes = rally.rallyStrokeCounter().Count;
        // With a least count of 6, a rally of 5 strokes is passed over and one of 6 is requested.
        // The default of 0 lets a rally without strokes through as well.
        if (strokes < leastStrokes) continue;
        // A new request has neither an audience nor a counter component, so it doesn't join the
        // groups that are being walked here.
        for (const SoundEventType type : types)
          CreateSoundRequest(_contexts.game, type, audience.audience().gameObject.Get())
              .AddSingleIntParameter(strokes);
      }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _audiences, _rallies;
};

// Requests applause for the last rally while the next one begins.
class StrokeCounterOneShotResetSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCounterOneShotResetSoundRequestSystem(match::Contexts& contexts)
      : _sounds(contexts),
        _starts(contexts.gameState.GetGroup(S::StartRally)),
        _retries(contexts.gameState.GetGroup(S::RetryServe)) {}

  // Checks for presence, not for a change, so it asks again on every run while either state lasts.
  void Execute() override {
    if (!_starts.IsEmpty() || !_retries.IsEmpty())
      _sounds.Request({SoundEventType::StrokeCounterOneShotRTCP});
  }

 private:
  const RallyLengthSounds _sounds;
  const ecs::Group<match::GameStateEntity> _starts, _retries;
};

// Tells the audience the rally's length when it has ended.
class StrokeCounterResetSoundRequestSystem : public ecs::ReactiveSystem<match::GameStateEntity> {
 public:
  explicit StrokeCounterResetSoundRequestSystem(match::Contexts& contexts)
      : ReactiveSystem(contexts.gameState, {S::Intermission.Added()}), _sounds(contexts) {}

 protected:
  // The component may be gone again by the time the system runs, so its addition alone isn't
  // enough.
  bool Filter(match::GameStateEntity& state) override { return state.isIntermission(); }
  void ExecuteOn(const std::vector<match::GameStateEntity*>& states) override {
    // The state's contents don't matter, only how many states entered an intermission.
    for (size_t i = 0; i < states.size(); ++i) _sounds.Request({SoundEventType::StrokeCounterRTCP});
  }

 private:
  const RallyLengthSounds _sounds;
};

// In long rallies about every second stroke is cheered.
class StrokeCounterStrokeSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCounterStrokeSoundRequestSystem(match::Contexts& contexts)
      : _sounds(contexts), _collisions(contexts.game.GetGroup(G::StrokeCollision)) {}

  void Execute() override {
    // Each collision draws its own number, so two in one run can bring two cheers, one or none.
    for (uint32_t i = 0; i < _collisions.Count(); ++i)
      if (core::SharedRandom::Value() <= kRallyCheerChance)
        _sounds.Request({SoundEventType::StrokeCounterRTCP, SoundEventType::StrokeCounterOneShotRTCP},
                        kMinRallyCount);
  }

 private:
  const RallyLengthSounds _sounds;
  const ecs::Group<match::GameEntity> _collisions;
};

}  // namespace

void RegisterStrokeCounterSoundSystems(match::SystemRegistry& registry) {
  match::AddSystems<StrokeCounterOneShotResetSoundRequestSystem, StrokeCounterResetSoundRequestSystem,
                    StrokeCounterStrokeSoundRequestSystem>(registry);
}

}  // namespace presentation
