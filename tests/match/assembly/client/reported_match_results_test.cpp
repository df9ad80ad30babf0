/*
 * Checks how a finished match is reported to the back end and how the answer becomes a
 * MatchEndedMessage. The fixture holds a 2:1 win of "ann" over a bot; Report passes a fake remote
 * call that stores the sent parameters and answers at once with the given JSON, or with null. The
 * tests then look at both sides: what was sent, and what came back or failed to.
 */
#include "match/assembly/client/reported_match_results.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {
namespace {

struct ReportedMatchResultsTest : ::testing::Test {
  ReportedMatchResultsTest() {
    match.MatchId = result.MatchId = "m1";
    match.P1 = {.Id = 1, .PlayerId = "ann", .Team = Team::A};
    match.P1.EquippedItems = {{"53172691-7421-4652-81ea-b91be4bd8fe5", 1, ItemType::CHARACTER}};
    match.P2 = {.Id = 2, .PlayerId = std::string(PlayerGameplayProfile::BotId), .Team = Team::B};
    match.P2.BotSkill = "easy";
    result.Winner = match.P1;
    result.Loser = match.P2;
    result.WinnerPoints = 2;
    result.LoserPoints = 1;
    // Ann plays for team A, the winner, so A, B, A is sent as [true,false,true] in
    // winnerRallyPoints.
    result.End.Report.ScoreHistory = {Team::A, Team::B, Team::A};
  }

  std::optional<MatchEndedMessage> Report(const char* answer) {
    const auto configs =
        std::make_shared<metagame::MetagameConfigCollection>(metagame::MetagameConfigCollection::Offline());
    const auto report = ReportedMatchResults(
        [&](const std::string& route, const json::Value& parameters, const auto& answered) {
          EXPECT_EQ(route, "metagame.localMatchesHandler.matchEnded");
          sent = parameters;
          const json::Value payload = answer ? json::Parse(answer) : json::Value();
          answered(answer ? &payload : nullptr);
        },
        configs);
    std::optional<MatchEndedMessage> message;
    // The fake answers inside this call, so the callback may capture the local `message` by
    // reference, and it is set before the return. It stays empty when no message is delivered.
    report(match, result, [&](const auto& received) { message = received; });
    return message;
  }

  MatchData match;
  MatchResult result;
  json::Value sent;
};

TEST_F(ReportedMatchResultsTest, TellTheBackEndAndBringItsRewards) {
  const logging::Capture log;  // keeps quiet about an offer that can't be read
  const auto message =
      Report(R"({"Players": {"ann": {"trophiesDelta": 7, "softCurrency": 900, "tourId": "Tour1",
      "matchChest": {"Position": 2, "SubType": "wood", "TourId": "Tour1"},
      "doubleDefeatPack": {"PackID": "p2", "Metadata": "no object"},
      "newTourPack": {"PackID": "p1", "BuyInfo": {"HardCurrency": 40}, "Metadata": "{\"tour\": \"Tour2\"}"},
      "newTourPackValidUntil": "tomorrow"}}})");
  EXPECT_EQ(json::Write(sent["winnerRallyPoints"]), "[true,false,true]");
  EXPECT_EQ(sent["winnerTeam"][0]["publicId"].Text(), "ann");
  EXPECT_GT(sent["winnerTeam"][0]["power"]["forehand"].Int(), 0);

  const EndMatchPlayerResult& ann = message.value().Result.at("ann");
  EXPECT_EQ(ann.Score, 2);
  EXPECT_EQ(ann.TrophiesDelta, 7);
  EXPECT_EQ(ann.Prize.BagType, "wood");
  EXPECT_EQ(ann.ArenaOffer->TourID, "Tour2");
  EXPECT_EQ(ann.ArenaOffer->HardCurrencyCost, 40);
  EXPECT_EQ(ann.ArenaOffer->OfferValue, 5);
  EXPECT_EQ(ann.Offer->TourID, "");
  // The bot has no entry in the answer, so its score can only come from the match result's
  // LoserPoints.
  EXPECT_EQ(message->Result.at(match.P2.PlayerId).Score, 1);
}

TEST_F(ReportedMatchResultsTest, AreMissingWithoutAReadableAnswer) {
  const logging::Capture log;
  EXPECT_FALSE(Report(nullptr));
  EXPECT_FALSE(Report("{}"));
  // Unlike an offer's unreadable metadata, which leaves the rest of the message usable, this entry
  // voids the whole answer.
  EXPECT_FALSE(Report(R"({"Players": {"ann": {"trophies": "many"}}})"));
}

}  // namespace
}  // namespace match
