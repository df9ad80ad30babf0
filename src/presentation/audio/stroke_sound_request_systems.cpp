/*
 * Requests the sounds of rackets: the swing with the player's voice, and the hit on the ball.
 * Confirmed strokes are timed by comparing the player's clock with the stroke's ticks, while a
 * swing shown ahead of confirmation is triggered by its component being added. Both kinds of swing
 * use RequestSwingSound. The hit system alone keeps a memory, so that a hit whose tick is
 * corrected isn't heard twice.
 */
#include "match/ecs/reactive_system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/fake_stroke_animation_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/model/stroke_type.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/gameplay_vo_audio_collection.h"
#include "presentation/audio/sound_requests.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::SoundEventType;
using match::StrokeType;
using G = match::GameMatcher;

// Makes two requests with the same owner, one for the racket and one for the voice. The player
// must have a visual, because its scene object is the owner by which PlayStroke finds the strings.
void RequestSwingSound(match::GameContext& game, const GameEntity& player, StrokeType type, bool hitsBall,
                       PlayerEffortLevel effort, PlayerVOType voice) {
  core::SceneObject* owner = &player.characterVisual().Visual->GetObject();
  CreateSoundRequest(game, SoundEventType::Stroke, owner).AddIntBoolParameter(int32_t(type), hitsBall);
  CreateSoundRequest(game, SoundEventType::PlayerVO, owner)
      .AddIntIntParameter(int32_t(effort), int32_t(voice));
}

// Requests a sound when a racket begins to swing.
class StrokeSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeSoundRequestSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _strokes(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Stroking, G::Clock))) {}

  void Execute() override {
    for (const GameEntity& player : _strokes) {
      const auto& stroking = player.stroking();
      // Only the exact start tick counts, which gives one request for a stroke as long as the
      // system runs once a tick. A start tick that was skipped isn't made up for.
      if (player.clock().Tick != stroking.StartTick) continue;
      // The strongest class is tested first, and what is neither strong nor medium counts as
      // light.
      const PlayerEffortLevel effort = IsStrongOrStronger(stroking.StrokeType) ? PlayerEffortLevel::Strong
                                       : IsMedium(stroking.StrokeType)         ? PlayerEffortLevel::Medium
                                                                               : PlayerEffortLevel::Light;
      RequestSwingSound(_contexts.game, player, stroking.StrokeType, true, effort,
                        IsService(stroking.StrokeType) ? PlayerVOType::Serve : PlayerVOType::Effort);
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _strokes;
};

// Requests a sound when a racket meets the ball. The request comes in the step whose frames show the hit. The
// rules handle the hit one step later, which would be audibly late.
class StrokeCollisionSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCollisionSoundRequestSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _strokes(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual, G::Stroking, G::Clock))) {}

  void Execute() override {
    constexpr int32_t shortestPause = 5;  // corrections from the server move a hit by a tick or two
    for (const GameEntity& player : _strokes) {
      const auto& stroking = player.stroking();
      // A player seen for the first time starts at -5, so even a hit at tick 0 is 5 ticks away and
      // passes the test below.
      int32_t& last = _lastHits.try_emplace(player.player().Id, -shortestPause).first->second;
      // After a hit at tick 200, a correction to 198 or 202 is taken for the same hit, while 205
      // counts as a new one.
      if (std::abs(stroking.CollisionTick - last) < shortestPause) continue;
      // Looks one tick ahead of the clock. With a hit at 200 and a delay of 3, the request comes
      // at tick 202. Later ticks pass too, so a hit that arrives late is still heard.
      if (player.clock().Tick + 1 < stroking.CollisionTick + DisplayDelayTicks(player)) continue;
      // Stored only once the sound is requested, so a hit that isn't due yet is tested again on
      // the next run.
      last = stroking.CollisionTick;
      CreateSoundRequest(_contexts.game, SoundEventType::StrokeCollision,
                         &player.characterVisual().Visual->GetObject())
          .AddSingleIntParameter(int32_t(stroking.StrokeType));
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _strokes;
  std::map<int32_t, int32_t> _lastHits;  // the last hit's tick, by player id
};

// Requests the sound of a racket that swings before the match has confirmed the stroke.
class FakeStrokeSoundRequestSystem : public ecs::ReactiveSystem<match::GameEntity> {
 public:
  explicit FakeStrokeSoundRequestSystem(match::Contexts& contexts)
      : ReactiveSystem(contexts.game, {G::FakeStrokeAnimation.Added()}), _contexts(contexts) {}

 protected:
  // The component can be removed between its addition and this run, and ExecuteOn reads it
  // unchecked.
  bool Filter(match::GameEntity& entity) override { return entity.hasFakeStrokeAnimation(); }
  void ExecuteOn(const std::vector<GameEntity*>& strokes) override {
    // The fake stroke names its player by id. Players without a visual are skipped, since
    // RequestSwingSound dereferences it. The real stroke isn't known yet, so medium type and
    // effort are used and the ball counts as not hit.
    for (const GameEntity* stroke : strokes)
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(stroke->fakeStrokeAnimation().Id))
        if (player.hasCharacterVisual())
          RequestSwingSound(_contexts.game, player, StrokeType::Medium, false, PlayerEffortLevel::Medium,
                            PlayerVOType::Effort);
  }

 private:
  match::Contexts& _contexts;
};

}  // namespace

void RegisterStrokeSoundRequestSystems(match::SystemRegistry& registry) {
  match::AddSystems<StrokeSoundRequestSystem, StrokeCollisionSoundRequestSystem,
                    FakeStrokeSoundRequestSystem>(registry);
}

}  // namespace presentation
