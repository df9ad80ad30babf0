/*
 * Checks what the step that opens a rally leaves behind: players in their places, a ball out of
 * play, court areas sized for the serve and remote states for the participants. Leftovers from an
 * earlier rally are planted first, so that the step has something to clear. Expected places and
 * areas come from the match's own rules object.
 */
#include "match/model/components/rect_component.h"
#include "match/model/remote_state_matcher.h"
#include "match/rules/rules_match.h"

namespace match::testing {
namespace {

TEST(ServeSetup, PutsPlayersAndBallInPlace) {
  RulesMatch match;
  GameStateEntity& inbounds = match.contexts.gameState.CreateEntity();
  inbounds.AddInboundsArea(2);
  inbounds.AddRect({});
  GameStateEntity& walk = match.contexts.gameState.CreateEntity();
  walk.AddWalkArea(1);
  walk.AddRect({});
  match.one.isGiveUp(true);
  match.one.AddResponseTime(1, 1);
  match.one.AddBallScoreOverride(1, 90);  // permanent, as for the coach, whose balls are always this good
  match.two.AddBallScoreOverride(2, 60);  // from a catch that the last stroke has used
  match.two.AddQuickCatch(1);

  match.Step();
  EXPECT_TRUE(match.two.hasServer());
  EXPECT_TRUE(match.one.isServiceReceiver());
  EXPECT_EQ(match.two.position().Position, match.rules->GetServerPosition(0, 0, Team::B));
  EXPECT_EQ(match.one.position().Position, match.rules->GetServeReceiverPosition(0, 0, Team::A));
  EXPECT_FALSE(match.one.isGiveUp() || match.one.hasResponseTime());
  EXPECT_TRUE(match.one.hasBallScoreOverride());
  // The override goes along with the quick catch it came from. Player 1 has an override without a
  // catch, and keeps it.
  EXPECT_FALSE(match.two.hasBallScoreOverride() || match.two.hasQuickCatch());
  EXPECT_FALSE(match.ball.isInGame() || match.ball.hasFlightState() || match.ball.hasOwner());
  EXPECT_EQ(inbounds.rect().Value, match.rules->GetServeInboundsRect(0, 0, Team::B));
  EXPECT_EQ(walk.rect().Value, match.rules->GetServiceReceiverWalkableArea(0, 0, Team::A));

  // With no server left, the next step changes both areas from their serve size to their rally
  // size.
  match.two.RemoveServer();  // the serve was good
  match.Step();
  EXPECT_EQ(inbounds.rect().Value, match.rules->GetRallyInboundsRect(Team::B));
  EXPECT_EQ(walk.rect().Value, match.rules->GetRallyWalkableArea(Team::A));
}

TEST(ServeSetup, SendsEveryoneTheWholeState) {
  RulesMatch match;
  match.contexts.game.CreateEntity().AddSpectator(3);
  match.Step();
  using R = RemoteStateMatcher;
  const auto count = [&](const auto& matcher) {
    return match.contexts.remoteState.GetGroup(matcher).Count();
  };
  // Two players and a spectator take part, and each gets the state of both players: 6 in all, 4
  // with Wipeout and 2 without.
  EXPECT_EQ(count(R::AllOf(R::ResyncPlayer, R::Wipeout)), 4u);
  EXPECT_EQ(count(R::ResyncPlayer.NoneOf(R::Wipeout)), 2u);
  EXPECT_EQ(count(R::AllOf(R::ResyncBall)), 3u);
  EXPECT_EQ(count(R::AllOf(R::ResyncGameState)), 3u);  // one for each participant, however much has changed
}

}  // namespace
}  // namespace match::testing
