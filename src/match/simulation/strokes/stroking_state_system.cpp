/*
 * Turns stroke inputs into a Stroking component on the player and removes it when the swing is
 * over. Execute first starts swings for players who have a planned StrokeContact, then ends those
 * whose time has passed on the player's own clock. A swing combines the contact's type and point
 * with the input's velocity and target, and takes its length from the animation data. Tick counts
 * are scaled by the character's pace, so a faster character swings in fewer ticks.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/stroke_type.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/strokes/character_util.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Starts a player's swing when their stroke input comes, plans the tick in which the racket meets the ball,
// and ends the swing.
class StrokingStateSystem : public ecs::IExecuteSystem {
 public:
  StrokingStateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _strokeInputs(contexts.input.GetGroup(InputMatcher::StrokeInput)),
        _stroking(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Stroking, GameMatcher::Clock))) {}

  void Execute() override {
    for (const InputEntity& entity : _strokeInputs) {
      const StrokeInputComponent& input = entity.strokeInput();
      // An input without a planned contact starts nothing. One that comes during a swing replaces
      // the Stroking component, so the swing begins again from the current tick.
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.OwnerId))
        if (player.hasStrokeContact()) Swing(player, input);
    }
    for (GameEntity& player : _stroking) {
      const StrokingComponent& stroking = player.stroking();
      // The last tick still belongs to the swing: one started at 100 with a duration of 30 is kept
      // at 130 and removed at 131.
      if (stroking.StartTick + stroking.TicksDuration >= player.clock().Tick) continue;
      player.RemoveStroking();
      player.isStroked(false);
    }
  }

  // Returns the planned contact's type, with the strength of this shot.
  StrokeType GetStrokeType(core::Vector3 initialVelocity, const GameEntity& stroker) const {
    const StrokeType contact = stroker.strokeContact().StrokeType;
    const GameplayAttributes& attributes = *stroker.gameplayAttributes().CharacterAttributes;
    // Scales the speed by how this stroke's power compares with the character's best. A velocity
    // of 30 with power 0.8, best power 1 and a maximum shot speed of 40 gives 0.6, which the curve
    // then maps before the strength is chosen.
    const float speed = initialVelocity.Magnitude() * StrokeUtil::GetRallyPower(contact, attributes) /
                        (StrokeUtil::GetMaxPower(attributes) * attributes.MaxShotSpeed());
    return StrokeUtil::AddStrokeTypeStrenght(contact, _config->Parameters.StrokeSpeedCurve().Evaluate(speed));
  }

 private:
  void Swing(GameEntity& player, const StrokeInputComponent& input) const {
    // The type must include the strength before the animation is looked up, since both tick counts
    // below depend on it.
    const StrokeType type = GetStrokeType(input.InitialVelocity, player);
    const float pace =
        CharacterUtil::GetCharacterSpeedMultiplier(player.speed().Value, _contexts.game.timeScale().Factor);
    const AnimationMetadata& animations = _config->AnimationMetadata;
    const float step = _contexts.time.FixedStep;
    // Converts animation ticks to ticks at this pace: 40 ticks at a pace of 1.25 become 32. The
    // pace must not be zero.
    const auto atPace = [&](int32_t ticks) { return core::RoundToInt32(static_cast<float>(ticks) / pace); };
    const int32_t duration = atPace(animations.GetStrokeTickDuration(type, step));
    const int32_t contact = atPace(animations.GetStrokeContactTimeTickDuration(type, step));
    // Clocks count per entity, so the start has to come from the same clock that Execute compares
    // with.
    const int32_t start = player.clock().Tick;

    // A contact that rounds to 0 ticks is planned 2 ticks after the start, so that it never falls
    // in the starting tick; a start at 100 then gives 102.
    player.ReplaceStroking(input.OwnerId, start, duration, start + (contact == 0 ? 2 : contact), type,
                           input.InitialVelocity, input.TargetPosition, player.strokeContact().StrokePoint,
                           input.SwipeNormalizedSpeed, pace, input.TimeToLand,
                           input.TimeToLandWithoutPowerDump, input.MinTimeToLand);
  }

  // Held by reference, so the contexts must outlive the system.
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
  const ecs::Group<GameEntity> _stroking;
};

}  // namespace

void RegisterStrokingStateSystem(SystemRegistry& registry) {
  AddSystem<StrokingStateSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<StrokingStateSystem>(build.Contexts, build.Config);
  });
}

}  // namespace match
