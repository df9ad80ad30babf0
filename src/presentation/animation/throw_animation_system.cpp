/*
 * Waits for the tick at which the ball leaves the server's hand, then adds a ThrowAnimation with
 * its start tick, its end tick and a curve through four points. The curve runs from the hand to
 * the contact point, with two points between them whose heights depend on the kind of serve. Once
 * the component is there, the group drops the server, so a toss is planned once.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/serving_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/cubic_polynomial_interpolation.h"
#include "presentation/animation/stroke_preparation.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

// Plans the path of the tossed ball, from the hand to where the racket will meet it.
class ThrowAnimationSystem : public ecs::IExecuteSystem {
 public:
  ThrowAnimationSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _servers(contexts.game.GetGroup(
            G::AllOf(G::Clock, G::CharacterVisual, G::Serving, G::StrokeContact).NoneOf(G::ThrowAnimation))) {
  }

  void Execute() override {
    constexpr float LeavesHandAfter = 0.55f;  // seconds
    const float step = _contexts.time.FixedStep;
    for (GameEntity& server : _servers) {
      const int32_t toss = server.serving().StartTick + core::SecondsToTicks(LeavesHandAfter, step);
      // The hand's place is right for the toss only on this very tick, so the system has to run on
      // it; other ticks are passed over.
      if (server.clock().Tick != toss) continue;

      const Vector3 hand = server.characterVisual().Visual->GetBallSlotOnHand();
      Vector3 contact = server.strokeContact().StrokePoint;
      float early, late;  // heights above the hand, along the ball's path
      if (server.isUnderarmServeAnimation()) {
        // The ball only drops: from a hand at height 1 it passes 0.9 and 0.6 on its way to 0.3.
        contact.y = 0.3f;
        early = -0.1f * hand.y;
        late = -0.4f * hand.y;
      } else {
        float rise = contact.y - hand.y;
        if (server.hasBossModeGiant() && server.bossModeGiant().CurrentScale() > 1.25f)
          rise = std::max(rise, 0.35f * hand.y);  // a giant's hand may be above the contact point
        // The ball climbs above the contact point and falls back to it. With the hand at 1.5 and
        // the contact at 2.75, `rise` is 1.25 and the heights are 1.5, 2.35, 3.1 and 2.75.
        early = rise / 1.25f * 0.85f;
        late = rise / 1.25f * 1.6f;
      }
      // Flat on purpose, as `early` and `late` bring in the heights separately.
      const Vector3 way{contact.x - hand.x, 0, contact.z - hand.z};
      const int32_t swing =
          core::RoundToInt32(float(_config->AnimationMetadata.GetStrokeContactTimeTickDuration(
                                 match::StrokeType::Service | match::StrokeType::Body, step)) /
                             PaceOf(server, _contexts));
      // The path ends when the racket meets the ball, which is `swing` ticks after the stroke
      // begins: a stroke at tick 200 with a swing of 20 gives 220.
      server.AddThrowAnimation(toss, server.strokeContact().StrokeTick + swing,
                               std::make_shared<match::CubicPolynomialInterpolation>(
                                   0.25f, 0.65f, hand, hand + way * 0.25f + Vector3::Up * early,
                                   hand + way * 0.7f + Vector3::Up * late, contact));
    }
  }

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _servers;
};

}  // namespace

void RegisterThrowAnimationSystem(match::SystemRegistry& registry) {
  match::AddSystem<ThrowAnimationSystem>(registry);
}

}  // namespace presentation
