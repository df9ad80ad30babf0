/*
 * Pins down layouts that other data depends on: how a fresh match's contexts are filled, the
 * numbers of components, the byte size of messages and the text of a stroke. Message bodies go
 * through a writer and back through a reader in one helper, which checks both the size and that
 * nothing is left unread. The remaining tests compare fixed values directly, so a changed order,
 * width or number format shows up here as a failure.
 */
#include "match/model/contexts.h"

#include <gtest/gtest.h>

#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/pre_emoji_input_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/history_context.h"
#include "match/model/input_context.h"
#include "match/model/remote_state_context.h"
#include "match/model/replay_context.h"
#include "match/model/team.h"
#include "match/model/timeout_context.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"

namespace match {
namespace {

TEST(Contexts, OfAMatchBeginWithTimeScaleAndSeed) {
  RudaraContexts contexts(0.5f, 42);
  EXPECT_EQ(contexts.game.Count(), 2u);
  EXPECT_EQ(contexts.game.timeScaleEntity()->CreationIndex(), 0);
  EXPECT_EQ(contexts.game.seedEntity()->CreationIndex(), 1);
  EXPECT_EQ(contexts.game.timeScale().Factor, 0.5f);
  EXPECT_EQ(contexts.game.seed().Seed, 42);
  EXPECT_FALSE(RudaraContexts(1).game.hasSeed());

  // Reset empties the context and also restarts its numbering, so the next entity created gets
  // index 0 again instead of 2.
  contexts.Reset();
  EXPECT_EQ(contexts.game.Count(), 0u);
  contexts.game.ReplaceTimeScale(2);
  EXPECT_EQ(contexts.game.timeScaleEntity()->CreationIndex(), 0);
}

// Snapshots and stored blueprints rely on these numbers and names. The first ones are sorted, later ones are
// appended.
TEST(ComponentNumbers, StayAsTheyAre) {
  const auto& game = GameComponentsLookup::componentNames;
  EXPECT_EQ(game[12], "Ball");
  // The sorted run ends at 358 and the appended names begin at 359, which is why a name with S
  // follows one with W. Putting a new component at its alphabetical place would shift the numbers
  // after it.
  EXPECT_EQ(game[358], "WarpedParametricTime");
  EXPECT_EQ(game[359], "SwipeAssistConfig");
  EXPECT_EQ(game[389], "TheRockstar");
  EXPECT_EQ(HistoryComponentsLookup::CharacterCounterBuff, 108);
  EXPECT_EQ(InputComponentsLookup::Wipeout, 36);
  EXPECT_EQ(RemoteStateComponentsLookup::TheRockstar, 119);
  EXPECT_EQ(ReplayComponentsLookup::ReplayInputState, 2);
  EXPECT_EQ(TimeoutComponentsLookup::ValidTrajectory, 30);
}

// Message must be default-constructible, since the received copy starts empty and is filled by
// Deserialize. The end-of-data check catches a Deserialize that reads fewer bytes than Serialize
// wrote.
template <class Message>
Message SentAndReceived(const Message& message, size_t size) {
  ByteWriter writer;
  message.Serialize(writer);
  EXPECT_EQ(writer.Bytes().size(), size);
  ByteReader reader(writer.Bytes());
  Message received;
  received.Deserialize(reader);
  EXPECT_TRUE(reader.EndOfData());
  return received;
}

TEST(MessageBodies, ArriveAsTheyWereSent) {
  // Twenty bytes are five values of four bytes: the tick, the owner and the three coordinates.
  const auto move = SentAndReceived(MoveInputComponent(-3, 7, {1, 2, 3}), 20);
  EXPECT_EQ(move.SimulationTick, -3);
  EXPECT_EQ(move.OwnerId, 7);
  EXPECT_EQ(move.Position, core::Vector3(1, 2, 3));

  const auto emoji = SentAndReceived(PreEmojiInputComponent(5, 1, "smile"), 15);
  EXPECT_EQ(emoji.EmojiId, "smile");

  GameStateRemoteStateComponent state;
  state.ServerId = -1;
  state.WinnerTeam = Team::B;
  state.ForfeitIds = {4, 9};
  state.IsFootballGoal = true;
  // The sum is 71 bytes. It holds for a list of two forfeit ids, so changing the length of that
  // list changes the expected size too.
  const auto received = SentAndReceived(state, 13 + 2 * 4 + 10 * 4 + 2 + 2 * 4);
  EXPECT_EQ(received.ServerId, -1);
  EXPECT_EQ(received.WinnerTeam, Team::B);
  EXPECT_EQ(received.ForfeitIds, state.ForfeitIds);
  EXPECT_TRUE(received.IsFootballGoal);
}

TEST(StrokeInfo, ReadsAsAText) {
  // Vectors print with two decimals, while plain floats print without trailing zeros: 2 stays "2"
  // and 0.25 keeps both digits.
  const StrokeInfoComponent info{{1, 0, 0}, 2, 0.5f, 0.25f, {0, 3, 0}, 1.5f, 1.25f, 1, {0, 0, 4}, {0, 0, 5}};
  EXPECT_EQ(info.ToString(),
            "AimDirection: (1.00, 0.00, 0.00), SwipeLength: 2, SwipeSpeed: 0.5, NormalizedSpeed: 0.25, "
            "StrokeVelocity: (0.00, 3.00, 0.00), TimeToLand: 1.5, TimeToLandWithoutPowerDump: 1.25, "
            "MinTimeToLand: 1, TargetPosition: (0.00, 0.00, 4.00), RandomPosition: (0.00, 0.00, 5.00)");
}

}  // namespace
}  // namespace match
