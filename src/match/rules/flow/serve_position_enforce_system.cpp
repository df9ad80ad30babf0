/*
 * Prepares the court whenever a rally starts or a serve is retried. Positions come from the rules
 * and depend on the score and on who holds the Server component, so both must be up to date before
 * this runs. Players and the ball are then stripped of what the last rally left on them.
 */
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/rules/skills/character_buff_reset_systems.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/players/receive_skills.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using M = GameMatcher;

// Teleports one player and clears the rally's leftovers. The catch check comes first, while the
// player's skills and buffs are still as the rally left them.
void ResetPlayer(GameEntity& player, core::Vector3 position) {
  // If a catch skill has overridden the ball score, the override ends here. Any other override is part of the
  // match's setup and stays.
  if (ReceiveSkills::HasCatch(player)) ecs::RemoveIfPresent(player, {M::BallScoreOverride});
  player.ReplacePosition(position);
  player.ReplaceInterpolation(1);
  // A player carries only some of these at a time, hence the removal by presence. A new component
  // that should not outlive a rally has to be added here, or it carries over into the next serve.
  ecs::RemoveIfPresent(
      player,
      {M::Movement, M::RecoverMovement, M::BallReception, M::LetReception, M::ResponseTime, M::Serving,
       M::LockedMovement, M::Jogging, M::PendingAutomaticWalk, M::Stroking, M::Stroked, M::MissedStroke,
       M::GiveUp, M::FlyBy, M::StrokeContact, M::ScoreBuff, M::QuickCatch, M::PowerBuff, M::LongCatchBoost});
  RemoveCharacterBuffs(player);
}

// Leaves the Ball component and the position alone: the ball stays in its group but has no flight,
// owner or expected receiver.
void ResetBall(GameEntity& ball) {
  ecs::RemoveIfPresent(ball, {M::FlightState, M::Owner, M::InGame, M::ValidTrajectory, M::LandInbounds,
                              M::CloseToLine, M::Let, M::Service, M::EstimatedStroke, M::StrokeContact,
                              M::ExpectedReceiver, M::EstimatedStrokeContact, M::Serving, M::Throw});
}

// Before each serve, puts the players where the rules want them and takes the ball out of play.
class ServePositionEnforceSystem : public ecs::IExecuteSystem {
 public:
  explicit ServePositionEnforceSystem(Contexts& contexts)
      : _goToService(contexts.gameState.GetGroup(
            GameStateMatcher::AllOf(GameStateMatcher::Score, GameStateMatcher::Rules)
                .AndAnyOf(GameStateMatcher::StartRally, GameStateMatcher::RetryServe))),
        _servers(contexts.game.GetGroup(M::AllOf(M::Team, M::Server))),
        _receivers(contexts.game.GetGroup(M::Team.NoneOf(M::Server))),
        _balls(contexts.game.GetGroup(M::Ball)) {}

  void Execute() override {
    for (GameStateEntity& state : _goToService) {
      const Rules& rules = *state.rules().Rules;
      // Scores are passed as A then B, not server first. At 3:2 the server and the receiver both
      // get a = 3 and b = 2, and the team argument tells the sides apart.
      const int32_t a = state.score().ScoreTeamA, b = state.score().ScoreTeamB;
      // Team and Server are not in ResetPlayer's list, so that removal moves nobody between the
      // two groups and each player is placed by one loop.
      for (GameEntity& server : _servers)
        ResetPlayer(server, rules.GetServerPosition(a, b, server.team().Team));
      for (GameEntity& receiver : _receivers)
        ResetPlayer(receiver, rules.GetServeReceiverPosition(a, b, receiver.team().Team));
      // Single counts on exactly one ball in the match.
      ResetBall(_balls.Single());
    }
  }

 private:
  const ecs::Group<GameStateEntity> _goToService;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _receivers;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace

void RegisterServePositionEnforceSystem(SystemRegistry& registry) {
  AddSystem<ServePositionEnforceSystem>(registry);
}

}  // namespace match
