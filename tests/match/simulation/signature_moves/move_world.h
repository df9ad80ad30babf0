#pragma once

#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/signature_move_audio_trigger_component.h"
#include "match/model/components/signature_move_match_stats_component.h"
#include "match/model/components/signature_move_trigger_component.h"
#include "match/model/components/signature_move_vfx_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/game_matcher.h"
#include "match/model/sm_sfx_trigger_type.h"
#include "match/netcode/messages/signature_move_match_stats.h"
#include "match/simulation/match_world.h"

namespace match::testing {

// A match in which player 1 has a signature move, against player 2 without one. Both start at the middle of
// their baselines, and nobody has struck the ball yet.
class MoveWorld : public MatchWorld {
 public:
  explicit MoveWorld(const AttributesWrapper& attributes = AveragePlayer())
      : MatchWorld({"SignatureMovesSystems", "PlayerStrokeCollisionSystem"}),
        player(AddPlayer(1, {0, 0, -11}, attributes)) {
    gameState.AddRallyCounter(1, 1);
  }

  // Call this after adding the move's component. It adds what the match's assembly would add.
  void Begin(int32_t maxStack) {
    player.AddSignatureMoveMatchStats(std::make_shared<SignatureMoveMatchStats>(), maxStack);
  }

  // `owner` strikes a ball that lands at `landing`, then a step passes.
  void StrikeTo(int32_t owner, core::Vector2 landing, float fromX = 0, float depth = 11) {
    for (GameEntity* other : {&player, &opponent}) {
      if (other->player().Id == owner)
        ++other->rallyPlayerStrokeCounter().count;
      else if (!other->hasReceiver())
        other->AddReceiver(1);
    }
    if (GameEntity& striker = owner == 1 ? player : opponent; striker.hasReceiver()) striker.RemoveReceiver();
    for (GameEntity& ball : contexts.game.GetGroup(GameMatcher::Ball)) ball.Destroy();
    const core::Vector3 from(fromX, 1, owner == 1 ? -depth : depth);
    AddBall(owner, from,
            config->TrajectoryMath->GetWorldSpaceInitialVelocity(*config->WorldConstants, from,
                                                                 {landing.x, 0, landing.y}, 1.2f))
        .isValidTrajectory(true);
    if (owner != 1) return Step();
    Swing(player);
    player.stroking().CollisionTick = NextTick() - 1;
    player.isStroked(true);
    Step();
    player.RemoveStroking();
    player.isStroked(false);
  }

  // Player 1 swings and meets a ball with this score. Returns after the next tick.
  void SwingAtBall(int32_t ballScore, StrokeType type = StrokeType::Forehand, float swipeSpeed = 1) {
    GameEntity& ball = AddBall(2, {0, 1, -11}, {0, 0, -9});
    ball.AddBallScore(ballScore, ballScore, 0, 0, 0, 0);
    for (GameEntity* entity : {&ball, &player}) entity->AddStrokeContact(1, 1, {}, type, {}, false);
    Swing(player, type);
    player.stroking().SwipeNormalizedSpeed = swipeSpeed;
    Step(3);
    ++player.rallyPlayerStrokeCounter().count;
    player.RemoveStroking();
    player.isStroked(false);
    ball.Destroy();
  }

  // The next point's serve begins, or is over.
  void Serve(bool isServing) {
    player.rallyPlayerStrokeCounter().count = 0;
    if (player.hasReceiver()) player.RemoveReceiver();
    if (isServing)
      gameState.ReplaceServe(1, 0);
    else if (gameState.hasServe())
      gameState.RemoveServe();
    Step();
  }

  float Stacks() const {
    return player.hasSignatureMoveTrigger() ? player.signatureMoveTrigger().TriggerCount : 0;
  }
  // True if the move has asked for its visual and sound effects since the last call.
  bool TakeRequest() {
    const bool isAsked = player.hasSignatureMoveVfx() && player.hasSignatureMoveAudioTrigger();
    if (isAsked) player.RemoveSignatureMoveVfx();
    return isAsked;
  }
  int32_t Counted() const { return player.signatureMoveMatchStats().Stats->TotalTriggers; }
  const GameplayAttributes& Attributes() const { return *player.gameplayAttributes().CharacterAttributes; }

  GameEntity& player;
  GameEntity& opponent = AddPlayer(2, {0, 0, 11});
};

}  // namespace match::testing
