/*
 * Writes a replay with nearly every section filled to bytes and reads it back, whole, altered or
 * cut short. The tests share one sample replay, which each of them changes before serializing.
 * They pin three things: what survives the round trip, how the file begins, and which files the
 * parser turns down. A refusal comes in two forms, an empty result for a replay of another version
 * or hash and a PacketError for broken data.
 */
#include "match/netcode/replay/replay_serializer.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "match/netcode/messages/packet_error.h"
#include "match/simulation/match_world.h"

namespace match {
namespace {

// Only player 1 is on team A. Values differ from one another where a mix-up of neighbouring fields
// should show, such as the item levels 4 and 7.
PlayerGameplayProfile Player(int16_t id) {
  PlayerGameplayProfile player;
  player.Id = id;
  player.PlayerId = "player " + std::to_string(id);
  player.Team = id == 1 ? Team::A : Team::B;
  player.Trophies = 1200;
  player.EquippedItems = {{"shoes", 4}, {"racket", 7}};
  player.Boosters = {{"cola", 3, 1}};
  player.SignatureMove = {"twister", 2};
  player.SwipeAssist.MaxIterations = 4;
  player.NumberOfMatches = 77;
  // The assignment yields the player's own member, so the edits below change the player and not a
  // copy.
  AttributesWrapper& attributes = player.AttributesWrapper = testing::AveragePlayer();
  attributes.StringSkills->Counters.emplace_back(StrokeType::Forehand, 0.5f, 0.25f, true, false, true);
  attributes.StringSkills->QuickCatch.SetUnableToSwing({0.5f, 0.75f});
  attributes.StringSkills->CriticalBuff = {0.1f, 1.5f};
  CharacterSkillsAttributes& skills = *attributes.CharacterSkills;
  skills.RandomBuff.stats = {{{.servePower = 1.5f}, 3}};
  // The curve falls in a line from 1 at 0 to 0.5 at 1, so the round trip test can expect 0.75 at
  // 0.5.
  skills.SpeedHandicapCurve = {0.5f, core::Curve::Linear({{0, 1}, {1, 0.5f}})};
  skills.Spin.SpinChance = 0.3f;
  skills.Catch.QuickCatch = true;
  return player;
}

Replay FullReplay() {
  Replay replay;
  replay.Hash = "hash";
  MatchData& match = replay.MatchData;
  match.Seed = -5;
  match.TimeScale = 1.25f;
  match.MatchId = "match";
  match.TourId = "Tour3";
  match.PointsToWinGame = 7;
  match.ServeType.Server = "player 2";
  match.P1 = Player(1);
  match.P1.Club = {"Aces", "badge", "gold"};
  // Player 2 gets no club, unlike player 1, so that both states of the optional field are written.
  match.P2 = Player(2);
  match.FootballGameplay = {3};
  replay.IsBotMatch = true;
  replay.GameplayRemoteConfig.MaxTTL = 3;

  const MoveInputComponent move(12, 1, {1, 0, -9});
  // The monostate is an entry without an input, a form that the file has to carry as well.
  replay.Inputs = {{10, move}, {11, std::monostate()}, {12, BoosterInputComponent(13, "cola", 2)}};
  replay.MessageHistory = {
      {9, std::make_shared<InputMessage>(std::vector<InputPayload>{RallyIdentifiedInputMessage(4, move),
                                                                   EmojiInputComponent(1, 2, "smile")})}};
  replay.Snapshots = {{5, 1, {1, 2, 3}}};
  replay.RecordedOutcome = {true, 7, 3, Team::A};
  replay.InputStates = {
      {100, InputMessageType::StrokeInput, 1, {{1, 99, 0.5f, -8}, {2, 98, 1, 8}}, 97, {1, 2, 3}, true}};
  replay.Resyncs = {{110, 2}};
  return replay;
}

TEST(ReplaySerializer, ReadsWhatItWrote) {
  const std::vector<uint8_t> file = ReplaySerializer::Serialize(FullReplay());
  const auto replay = ReplaySerializer::Parse(file, "hash");
  ASSERT_TRUE(replay);
  // Comparing bytes spares a field by field comparison, but it can't notice a field that is never
  // written. The checks below look at chosen values for that reason.
  EXPECT_EQ(ReplaySerializer::Serialize(*replay), file);  // nothing that is stored got lost

  const MatchData& match = replay->MatchData;
  EXPECT_EQ(match.Seed, -5);
  EXPECT_EQ(match.ServeType.Server, "player 2");
  EXPECT_EQ(match.P1.Club->Division, "gold");
  EXPECT_FALSE(match.P2.Club);
  EXPECT_EQ(match.P2.EquippedItems[1].Level, 7);
  EXPECT_EQ(match.P2.AttributesWrapper.Physics->Height, 1.8f);
  EXPECT_EQ(match.P2.AttributesWrapper.CharacterSkills->SpeedHandicapCurve.Curve.Evaluate(0.5f), 0.75f);
  EXPECT_TRUE(replay->IsBotMatch);  // stored with the match, as neither player looks like a bot
  EXPECT_EQ(replay->GameplayRemoteConfig.MaxTTL, 3);
  EXPECT_EQ(std::get<MoveInputComponent>(replay->Inputs.at(0).message).Position.z, -9);
  EXPECT_EQ(replay->MessageHistory.at(0).message->Inputs.size(), 2u);
  EXPECT_EQ(replay->RecordedOutcome.scoreTeamA, 7);
  EXPECT_EQ(replay->InputStates.at(0).players.at(1).tick, 98);
  EXPECT_EQ(replay->Resyncs.at(0).playerId, 2);
}

// Replay files must stay readable in later builds.
TEST(ReplaySerializer, BeginsWithTheseBytes) {
  const std::vector<uint8_t> file = ReplaySerializer::Serialize(FullReplay());
  // Numbers are little-endian: 0x8A, 2 is 0x028A = 650, and 0xFFFFFFFB is -5. A string starts with
  // its length plus one in two bytes, so "650" has 4 and "hash" has 5.
  const std::vector<uint8_t> expected = {1,                         // reliable UDP
                                         4,    0, '6',  '5',  '0',  // replay version
                                         0x8A, 2, 0,    0,          // gameplay version
                                         5,    0, 'h',  'a',  's', 'h', 0xFB, 0xFF, 0xFF, 0xFF,  // seed
                                         0,    0, 0xA0, 0x3F,                                    // time scale
                                         6,    0, 'm',  'a',  't', 'c', 'h'};
  EXPECT_EQ(std::vector<uint8_t>(file.begin(), file.begin() + expected.size()), expected);
}

TEST(ReplaySerializer, RefusesWhatWouldRunDifferently) {
  // Sums up one parse as text: whether a replay came back, followed by "aloud" if anything was
  // logged on the way.
  const auto parse = [](const char* version, int32_t gameplayVersion, std::optional<std::string_view> hash) {
    Replay replay = FullReplay();
    replay.ReplayVersion = version;
    replay.GameplayVersion = gameplayVersion;
    const logging::Capture log;
    const bool accepted = ReplaySerializer::Parse(ReplaySerializer::Serialize(replay), hash).has_value();
    return std::string(accepted ? "accepted" : "refused") + (log.Lines().empty() ? "" : " aloud");
  };
  // Passing no hash skips the comparison, while a hash that differs refuses the same file.
  EXPECT_EQ(parse("650", 650, std::nullopt), "accepted");
  EXPECT_EQ(parse("650", 650, "other"), "refused");
  EXPECT_EQ(parse("650", 650, ""), "refused");
  EXPECT_EQ(parse("651", 650, "hash"), "refused");
  // Of these refusals, only the one for the gameplay version leaves a line in the log.
  EXPECT_EQ(parse("650", 649, "hash"), "refused aloud");

  std::vector<uint8_t> legacy = ReplaySerializer::Serialize(FullReplay());
  // The API takes byte 0, the length of the version bytes 1 and 2, and its text bytes 3 to 5,
  // which puts the gameplay version at 6 to 9. Changing byte 4 then turns "650" into "6.0", a
  // version after which the parser expects the hash at once.
  legacy.erase(legacy.begin() + 6, legacy.begin() + 10);  // no gameplay version
  legacy[4] = '.';
  EXPECT_TRUE(ReplaySerializer::Parse(legacy, "hash"));
}

TEST(ReplaySerializer, ACutFileIsAnErrorOrAShorterReplay) {
  const std::vector<uint8_t> file = ReplaySerializer::Serialize(FullReplay());
  Replay bare = FullReplay();
  bare.Snapshots.clear();
  bare.RecordedOutcome = {};
  bare.InputStates.clear();
  bare.Resyncs.clear();
  // The emptied sections still take 4 + 13 + 4 + 4 = 25 bytes. Without them, what remains is the
  // part up to the end of the messages, which a replay can't do without.
  const size_t essential = ReplaySerializer::Serialize(bare).size() - 4 - 13 - 4 - 4;
  int playable = 0;
  // Tries each length short of the whole file. A cut has to give a replay or a PacketError;
  // another exception would escape the catch and fail the test.
  for (size_t size = 0; size < file.size(); ++size) {
    const std::span<const uint8_t> cut(file.data(), size);
    try {
      const auto replay = ReplaySerializer::Parse(cut, std::nullopt);
      ASSERT_TRUE(replay) << size;
      EXPECT_GE(size, essential);
      EXPECT_EQ(replay->Inputs.size(), 3u);
      // The resyncs come last in the file, so even a cut of a single byte loses them.
      EXPECT_TRUE(replay->Resyncs.empty());
      ++playable;
    } catch (const PacketError&) {
    }
  }
  // Some bytes can be cut without harm: after the messages, the snapshots and the outcome, and within the
  // input states.
  EXPECT_GT(playable, 40);
}

TEST(ReplaySerializer, RefusesTimingsThatWouldStopOrBreakTheMatch) {
  // NaN needs a case of its own, because it compares false with everything and slips through a
  // plain test for step <= 0.
  for (const float step : {0.f, -1.f, NAN, INFINITY}) {
    Replay replay = FullReplay();
    replay.GameplayRemoteConfig.FixedDeltaTime = step;
    EXPECT_THROW(ReplaySerializer::Parse(ReplaySerializer::Serialize(replay), std::nullopt), PacketError);
  }
}

}  // namespace
}  // namespace match
