/*
 * Tests how the back end's answer about an ended match becomes the message for its players. The
 * fixture builds a match that ann won 5 to 3 against bob; each test fills in the answer and passes
 * all three to ReadMatchEndedAnswer.
 */
#include "server/host/match_ended_answer.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "protos/match_ended.pb.h"

namespace server {
namespace {

class MatchEndedAnswerTest : public ::testing::Test {
 protected:
  MatchEndedAnswerTest() {
    match.P1.PlayerId = "ann";
    match.P2.PlayerId = "bob";
    match.P1.Id = 1;
    match.P2.Id = 2;
    result.Winner = match.P1;
    result.Loser = match.P2;
    result.WinnerPoints = 5;
    result.LoserPoints = 3;
  }

  match::MatchData match;
  match::MatchResult result;
  protos::MatchEndedResponse answer;
};

TEST_F(MatchEndedAnswerTest, TellsWhatThePlayersEarnAndAreOffered) {
  auto& players = *answer.mutable_payload()->mutable_players();
  players["ann"].set_softcurrencydelta(300);
  players["ann"].set_mu(1234.5);
  protos::PurchasePack& tour = *players["ann"].mutable_newtourpack();
  tour.set_metadata(R"({"tour": "Tour2", "offerValue": 7})");
  // Metadata that is not a JSON object must not cost bob the offer: it is still there below, only
  // with an empty TourID.
  players["bob"].mutable_doubledefeatpack()->set_metadata("no object");
  players["bob"].mutable_newtourpack()->set_packid("pack");
  logging::Capture log;
  const auto message = ReadMatchEndedAnswer(match, result, answer);
  const auto &ann = message.Result.at("ann"), &bob = message.Result.at("bob");
  EXPECT_EQ(ann.Score, 5);
  EXPECT_EQ(ann.SoftCurrencyDelta, 300);
  // The answer's 1234.5 comes out without its fraction.
  EXPECT_EQ(ann.Mu, 1234);
  EXPECT_EQ(ann.ArenaOffer.value().TourID, "Tour2");
  EXPECT_EQ(ann.ArenaOffer.value().OfferValue, 7);
  EXPECT_EQ(bob.Score, 3);
  EXPECT_EQ(bob.Offer.value().TourID, "");
  EXPECT_EQ(bob.ArenaOffer.value().Id, "pack");
  EXPECT_EQ(bob.ArenaOffer.value().OfferValue, 5);
}

TEST_F(MatchEndedAnswerTest, ARefusalOrAMissingPlayerIsAnError) {
  // This alone makes a payload exist, but one without players, so neither ann nor bob is found.
  answer.mutable_payload();
  EXPECT_THROW(ReadMatchEndedAnswer(match, result, answer), core::Error);
  answer.Clear();
  // After Clear() there is no payload either, only the code of the refusal.
  answer.set_code("DOZ-500");
  EXPECT_THROW(ReadMatchEndedAnswer(match, result, answer), core::Error);
}

}  // namespace
}  // namespace server
