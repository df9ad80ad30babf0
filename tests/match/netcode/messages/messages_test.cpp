/*
 * Checks that the messages between client and server keep their bytes and survive a round trip,
 * and that broken ones end in a PacketError. Two examples with filled lists serve both the tests
 * of single messages and the typed tests, which run for each message in a list of types. Messages
 * are compared through the bytes they are written to, so the types need no comparison of their
 * own.
 */
#include <gtest/gtest.h>

#include "match/netcode/messages/bullseye_messages.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/netcode/messages/equipped_messages.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/latency_level_message.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/packet.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/netcode/messages/replay_match_ended_message.h"

namespace match {
namespace {

using Bytes = std::vector<uint8_t>;

Bytes BytesOf(const IGameplayMessage& message) {
  ByteWriter writer;
  writer.Write(message);
  return writer.ToArray();
}

TEST(Messages, PacketsOfKnownBytes) {
  const auto bytes = [](GameplayMsg code, const IGameplayMessage& body) {
    const Packet packet(code, body);
    return Bytes(packet.Bytes().begin(), packet.Bytes().end());
  };
  // The code 6000, or 0x1770, is the whole packet when the body is empty. In the next case the
  // body follows the code without a length of its own.
  EXPECT_EQ(bytes(GameplayMsg::Healthcheck, NullMessage()), (Bytes{0x70, 0x17}));
  EXPECT_EQ(bytes(GameplayMsg::LatencyLevel, LatencyLevelMessage(LatencyLevel::HighLatency, 2)),
            (Bytes{0x7a, 0x17, 1, 0, 0, 0, 2, 0, 0, 0}));
  // An ended match without results is just a 16-bit count of zero.
  EXPECT_EQ(BytesOf(MatchEndedMessage()), (Bytes{0, 0}));
}

PrepareMatchMessage Preparation() {
  // The lists are filled so that a cut can fall inside an element, and the names are deliberately
  // not in alphabetical order.
  PrepareMatchMessage message;
  message.GameIds = {{"zoe", 1}, {"adam", 2}};
  message.ConsumableIds = {{1, "gut"}};
  message.StartDelay = 3;
  return message;
}

MatchEndedMessage Ending() {
  EndMatchPlayerResult winner;
  winner.PublicId = "zoe";
  winner.SoftCurrency = int64_t{1} << 40;
  winner.ConsumedItems = {{"gut", 2}};
  winner.HasWinStreak = true;
  winner.Score = 7;
  winner.Prize.BagType = "gold";
  // An offer counts by its id. This one has just a name, so it is written as no offer and is
  // missing after reading.
  winner.Offer.emplace().Name = "has no id, so it isn't one";
  winner.ArenaOffer.emplace().Id = "arena";
  winner.ArenaOffer->SoftCurrencyCost = 5;
  winner.ArenaOffer->OfferValue = 0.5f;
  winner.Boosters = {{"speed", 3, 1}};
  winner.SignatureMoveMatchStats = {4, {{9, 1}, {2, 1}}, {{9, 0.25f}}};
  winner.FootballGoals = {2, 20};
  EndMatchPlayerResult loser;
  loser.PublicId = "adam";
  // The loser leaves the rest at its defaults, so the message covers a full result and a nearly
  // empty one.
  loser.Forfeited = true;
  return MatchEndedMessage({winner, loser});
}

TEST(Messages, AnEndedMatchArrivesWhole) {
  const Bytes bytes = BytesOf(Ending());
  ByteReader reader(bytes);
  const auto read = reader.ReadMessage<MatchEndedMessage>();
  EXPECT_TRUE(reader.EndOfData());
  // Writing the message again must give the same bytes, which also covers the fields that aren't
  // checked one by one below.
  EXPECT_EQ(BytesOf(read), bytes);

  const auto& winner = read.Result.at("zoe");
  const auto& loser = read.Result.at("adam");
  EXPECT_EQ(winner.SoftCurrency, int64_t{1} << 40);
  EXPECT_TRUE(winner.HasWinStreak);
  EXPECT_FALSE(winner.Offer);
  EXPECT_EQ(winner.ArenaOffer->SoftCurrencyCost, 5);
  EXPECT_EQ(winner.ArenaOffer->OfferValue, 0.5f);
  EXPECT_EQ(winner.SignatureMoveMatchStats.RallyTrigger.at(9), 0.25f);
  // The loser was given no football goals, yet an object with zero goals arrives.
  EXPECT_EQ(loser.FootballGoals->Goals, 0);
  EXPECT_TRUE(winner.WonAgainst(loser));
  EXPECT_FALSE(loser.WonAgainst(winner));
  // The result of zoe comes first because it was added first. Sorted keys would start with adam.
  EXPECT_TRUE(read.ToString().starts_with("Message size: 2\nDict Key: zoe\n ")) << read.ToString();
  // There is no result for the opponent asked for here. The player's 20 points must be found all
  // the same.
  EXPECT_EQ(read.BuildFootballMatchFinishedParameters(true, "zoe", "nobody").PlayerGoalPoints, 20);
}

TEST(Messages, AReplaysScoresTravelInHalfTheBits) {
  ReplayMatchEndedMessage message;
  // Scores are sent as signed 16-bit numbers, so 40000 arrives as 40000 - 65536 = -25536, while 3
  // arrives unchanged.
  message.scores = {{Team(1), 40000}, {Team(2), 3}};
  message.forfeited = {{Team(2), true}};
  const Bytes bytes = BytesOf(message);
  const auto read = ByteReader(bytes).ReadMessage<ReplayMatchEndedMessage>();
  EXPECT_EQ(read.scores.at(Team(1)), -25536);
  // Team 1 had no entry and arrives as false, so after reading both teams with a score have one.
  EXPECT_EQ(read.forfeited, (core::OrderedMap<Team, bool>{{Team(1), false}, {Team(2), true}}));
}

// Anything that a peer sends ends in a message or in a PacketError, and takes no more memory than was sent.
template <class T>
class AnyMessage : public ::testing::Test {
 protected:
  // A default message is enough for most types. The two specialized below have lists whose
  // elements would otherwise not be reached by the cuts.
  static T Example() { return {}; }
};
template <>
PrepareMatchMessage AnyMessage<PrepareMatchMessage>::Example() {
  return Preparation();
}
template <>
MatchEndedMessage AnyMessage<MatchEndedMessage>::Example() {
  return Ending();
}
using Types = ::testing::Types<JoinMatchMessage, JoinSpectatorMessage, GameplayErrorMessage, LeftMatchMessage,
                               PrepareMatchMessage, StartGameMessage, EquippingMessage, EquippedMessage,
                               MatchRejoinCheckResponseMessage, LatencyLevelMessage,
                               GameplayFeaturesCheatMessage, BullseyeJoinedMessage, BullseyeGameStateMessage,
                               BullseyeEndMatchMessage, MatchEndedMessage, ReplayMatchEndedMessage>;
TYPED_TEST_SUITE(AnyMessage, Types);

TYPED_TEST(AnyMessage, CutAnywhereIsAnError) {
  const Bytes bytes = BytesOf(this->Example());
  // The whole message has to be readable first. Otherwise the errors below could come from
  // something other than the cut.
  EXPECT_EQ(BytesOf(ByteReader(bytes).ReadMessage<TypeParam>()), bytes);
  // Each shorter length must fail, down to no bytes at all, so the end of the data can't pass for
  // the end of a list or for a missing optional field.
  for (size_t length = 0; length < bytes.size(); ++length) {
    EXPECT_THROW(ByteReader(std::span(bytes).first(length)).template ReadMessage<TypeParam>(), PacketError)
        << length;
  }
}

TYPED_TEST(AnyMessage, OfRandomBytesDoesNoHarm) {
  // The fixed seed gives the same bytes in every run, so a failure can be repeated.
  uint32_t random = 1;
  for (int round = 0; round < 2000; ++round) {
    // Lengths run from 0 to 99, and each comes up in 20 of the 2000 rounds.
    Bytes bytes(round % 100);
    // The unsigned product may overflow, which simply wraps. The top byte is taken because the low
    // bits of such a generator repeat after a short period.
    for (auto& byte : bytes) byte = static_cast<uint8_t>((random = random * 1664525 + 1013904223) >> 24);
    // In every other round, all 32-bit numbers are positive: large counts are the interesting case.
    for (size_t i = 3; i < bytes.size() && round % 2; i += 4) bytes[i] &= 0x7f;
    // A PacketError is an accepted outcome, as is a message that happens to be readable. Another
    // exception isn't caught here and fails the test.
    try {
      ByteReader(bytes).ReadMessage<TypeParam>();
    } catch (const PacketError&) {
    }
  }
}

}  // namespace
}  // namespace match
