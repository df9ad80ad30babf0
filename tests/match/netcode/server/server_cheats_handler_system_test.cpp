/*
 * Tests the cheats with which a development server changes a running match. A test fills in the
 * shared cheats object, runs a step and checks the players, so the object is the only path from
 * the test to the system. Most requests take effect at the next step, whereas new stats wait for
 * the start of a match.
 */
#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/deck_power_component.h"
#include "match/model/components/signature_move_match_stats_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/netcode/server/netcode_match.h"

using namespace match;
using namespace match::testing;

namespace {

// The base class has no cheats when it is constructed, so the systems are built here, after the
// object exists. Built earlier, they would have been given a null pointer.
struct Development : NetcodeMatch {
  Development() {
    cheats = std::make_shared<ServerCheats>();
    cheats->CharacterConstants = {1.7f, 0.64f, 1.2f, 2.3f, 1.6f, 2.7f, 78};
    Use({"ServerCheatsHandlerSystem"});
  }
};

}  // namespace

TEST(ServerCheats, AMoveReplacesThoseOfTheDeck) {
  Development match;
  match.one.AddStrongArm(1, 1);
  match.one.AddTheMagician(1, 1, 1, 1, 1, false);
  match.one.AddSmash360(3, 3, 3, true, 3, 3);
  // Nobody in this match has the id 9; the entry checks that such a request does no harm to the
  // others.
  match.cheats->SignatureMovesToAdd = {{1, SignatureMoveType::CantKeepUp}, {9, SignatureMoveType::StrongArm}};
  match.Step();
  EXPECT_FALSE(match.one.hasStrongArm());
  // Not every move gives way: StrongArm is removed and TheMagician stays.
  EXPECT_TRUE(match.one.hasTheMagician());
  EXPECT_EQ(match.one.cantKeepUp().MaxStack, 10);
  EXPECT_EQ(match.one.signatureMoveMatchStats().MaxStack, 10);

  // Lowers the limit of the move that player 1 already has, from 10 to 3.
  match.cheats->SmallerMaxStacks = {1};
  match.Step();
  EXPECT_EQ(match.one.cantKeepUp().MaxStack, 3);

  // The old move is removed even though no new one takes its place.
  match.cheats->SignatureMovesToAdd = {{1, SignatureMoveType::Hotshot}};  // cheats can't give this move
  match.Step();
  EXPECT_FALSE(match.one.hasCantKeepUp());
  EXPECT_FALSE(match.one.hasHotshot());
}

TEST(ServerCheats, ASmashKeepsHowItCountsTheBallsScore) {
  Development match;
  match.one.AddSmash360(3, 3, 3, true, 3, 3);
  match.cheats->SignatureMovesToAdd = {{1, SignatureMoveType::Smash360}};
  match.Step();
  // The threshold comes from the cheat and replaces the 3, while the flag is carried over from the
  // deck's smash.
  EXPECT_EQ(match.one.smash360().MinBallScoreToActivate, 80);
  EXPECT_TRUE(match.one.smash360().MinBallScoreIgnoresScoreBuff);
}

TEST(ServerCheats, TheFirstDeckNamedIsTheStrongest) {
  Development match;
  // The order decides and not the id: player 2 comes first and gets 20, player 1 gets 10.
  match.cheats->StrongestDecks = {2, 1};
  match.Step();
  EXPECT_EQ(match.two.deckPower().DeckPower, 20);
  EXPECT_EQ(match.one.deckPower().DeckPower, 10);
  match.one.ReplaceDeckPower(1);
  match.Step();
  EXPECT_EQ(match.one.deckPower().DeckPower, 1);  // the cheat is applied only once
}

TEST(ServerCheats, NewStatsApplyFromTheStartOfAMatchOnly) {
  logging::Capture log;
  Development match;
  const float before = match.one.speed().Value;
  match.cheats->Stats = {{1, R"({"speed": 2.5, "forceSlowdownFactorToOne": true})"}, {2, "no JSON"}};
  // A factor of 2 halves the time scale. The 0 after it must be ignored, as the expected 0.5
  // shows.
  match.cheats->OnCustomSlowdownFactor.Raise(2);
  match.cheats->OnCustomSlowdownFactor.Raise(0);
  match.Step();
  EXPECT_EQ(match.one.speed().Value, before);
  EXPECT_EQ(match.contexts.game.timeScale().Factor, 0.5f);
  // The waiting stats are now applied. Their second setting also puts the time scale back to 1,
  // which undoes the slowdown from above.
  match.gameState.isStartGame(true);
  match.Step();
  EXPECT_EQ(match.one.speed().Value, 2.5f);
  EXPECT_EQ(match.contexts.game.timeScale().Factor, 1);
  // The unreadable stats of player 2 end in the log and don't keep player 1 from getting theirs.
  EXPECT_TRUE(log.Contains("Could not read the stats"));
}
