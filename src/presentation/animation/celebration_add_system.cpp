/*
 * Watches the shown balls and marks the rally's winner with a Celebration component, along with a
 * request for a voice line. A ball that lands in can make its striker the winner; one that lands
 * out can make the receivers the winners. Time is read from the warped flight, so the decision
 * follows the ball as shown. The component carries the start tick to the systems that play and
 * remove the celebration.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/audio/gameplay_vo_audio_collection.h"
#include "presentation/audio/sound_requests.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// The winner of a rally starts to celebrate as soon as the shown ball has decided it.
class CelebrationAddSystem : public ecs::IExecuteSystem {
 public:
  // Balls marked CloseToLine decide nothing while marked. Receivers who already celebrate are left
  // out of their group, which keeps their start tick from being set again.
  explicit CelebrationAddSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(
            G::AllOf(G::Ball, G::FlightState, G::WarpedParametricTime, G::BallVisual, G::Owner)
                .NoneOf(G::CloseToLine))),
        _receivers(contexts.game.GetGroup(G::AllOf(G::Clock, G::Player, G::Receiver).NoneOf(G::Celebration))),
        _games(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Rules).NoneOf(S::EndGame))) {}

  void Execute() override {
    for (match::GameStateEntity& game : _games)
      for (GameEntity& ball : _balls) {
        const auto& flight = ball.flightState().Trajectory();
        const float time = ball.warpedParametricTime().ParametricTime;
        const bool hasBounced = time > flight.TimeTillNthBounce(1);
        const auto strikers = _contexts.game.GetEntitiesWithPlayer(ball.owner().Id);
        if (LandsIn(ball)) {
          // A ball without a stroke contact is decided at its first bounce if a receiver is there
          // to miss it, otherwise not until the second. With bounces at 1.0 and 1.8, the missed
          // ball counts from just after 1.0, the other from just after 1.8.
          const bool isMissed = hasBounced && !ball.hasStrokeContact() && !_receivers.IsEmpty();
          if (!isMissed && time <= flight.TimeTillNthBounce(2)) continue;
          // hasCelebration keeps later runs from starting it anew. Ball machines and a striker who
          // still has Server are passed over.
          for (GameEntity& striker : strikers)
            if (!striker.hasBallMachine() && !striker.hasServer() && !striker.hasCelebration())
              Celebrate(striker);
        } else {
          const GameEntity* striker = strikers.GetSingleEntity();
          // The serving player still has a second serve.
          if (striker && striker->hasServer() && striker->server().TimesTried == 0) continue;
          const Vector3 place = flight.PositionAtTime(time);
          // A ball that will land out is not decided while it is still above the court. It counts
          // once it has bounced or has left the limits in x and z; height plays no part.
          if (!hasBounced && game.rules().Rules->GetCourtLimits().Contains({place.x, place.z})) continue;
          for (GameEntity& receiver : _receivers) Celebrate(receiver);
        }
      }
  }

 private:
  // The player must have a clock and no Celebration yet. The clock's tick becomes the start that
  // CelebrationPlaySystem counts from. Without a visual, no sound is requested.
  void Celebrate(GameEntity& player) const {
    player.AddCelebration(player.clock().Tick);
    if (player.hasCharacterVisual())
      CreateSoundRequest(_contexts.game, match::SoundEventType::PlayerVO,
                         &player.characterVisual().Visual->GetObject())
          .AddIntIntParameter(-1, int32_t(PlayerVOType::CongratulateSelf));  // -1: no effort level
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _receivers;
  const ecs::Group<match::GameStateEntity> _games;
};

}  // namespace

void RegisterCelebrationAddSystem(match::SystemRegistry& registry) {
  match::AddSystem<CelebrationAddSystem>(registry);
}

}  // namespace presentation
