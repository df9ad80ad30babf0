/*
 * Captures a ball's state at the tick of a racket contact and queues it for the players and
 * spectators. The system walks the stroke collisions, finds the ball of each by its id, serializes
 * it once, and creates one request per recipient in the remote state context. Sending is left to
 * whatever reads those requests.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/spectator_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// When a racket meets the ball, everybody gets the ball's state at that tick. It is written at once, because
// the server may simulate many more ticks before it sends anything.
class BallStateWatcherSystem : public ecs::OccasionalSystem {
 public:
  explicit BallStateWatcherSystem(Contexts& contexts)
      : OccasionalSystem(contexts.game.GetGroup(GameMatcher::StrokeCollision)),
        _contexts(contexts),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _spectators(contexts.game.GetGroup(GameMatcher::Spectator)),
        _collisions(contexts.game.GetGroup(GameMatcher::StrokeCollision)) {}

  void Execute() override {
    // A collision whose ball id matches no ball leaves no request behind.
    for (const GameEntity& collision : _collisions)
      for (const GameEntity& ball : _contexts.game.GetEntitiesWithBall(collision.strokeCollision().BallId))
        Broadcast(ball);
  }

 private:
  void Broadcast(const GameEntity& ball) {
    // All requests made below share this writer, so the ball is serialized once however many
    // recipients there are. Nothing may be written to it afterwards, or the message would change
    // for everyone.
    const auto writer = std::make_shared<ByteWriter>();
    writer->StartMessage(GameplayMsg::StateChangeBall);
    EntityNetworkSerializer::Serialize(ball, *writer);
    const auto sendTo = [&](int32_t recipientId) {
      RemoteStateEntity& request = _contexts.remoteState.CreateEntity();
      request.AddNetworkWriter(writer);
      request.AddResyncRecipient(recipientId);
      // With recipient and ball id set, the request also counts as scheduled in InputAckSystem,
      // which adds none of its own for the same pair while this one exists.
      request.AddResyncBall(ball.ball().Id);
    };
    for (const GameEntity& player : _players) sendTo(player.player().Id);
    for (const GameEntity& spectator : _spectators) sendTo(spectator.spectator().Id);
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _spectators, _collisions;
};

}  // namespace

void RegisterBallStateWatcherSystem(SystemRegistry& registry) { AddSystem<BallStateWatcherSystem>(registry); }

}  // namespace match
