#include "backend/references.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

using ReferencesTest = core::EngineTest;

// With a negative fee, losing a match would earn coins.
TEST_F(ReferencesTest, InvalidPricesAndPrizesAreRefused) {
  const struct {
    const char *content, *error;
  } cases[] = {
      {R"({"tours": [{"id": "Tour1", "registrationFee": {"value": -4000}}]})",
       "x/tours/Tour1/registrationFee/value: -4000 is below zero"},
      {R"({"finalPrizes": [3, -1]})", "x/finalPrizes: -1 is below zero"},
      {R"({"matchReward": "80"})", "x/matchReward: \"80\" is a text, no number"},
      {R"({"requiredShards": -20})", "x/requiredShards: -20 is below zero"},
      {R"({"entryTokensPerLevel": {"0": -1}})", "x/entryTokensPerLevel/0: -1 is below zero"},
      {R"({"copies": -3})", "x/copies: -3 is below zero"},
      {R"({"earningRanges": [{"maxValue": -1}], "earningsPerTourRange": {"low": [20, -10]}})",
       "x/earningsPerTourRange/low: -10 is below zero"},
      {R"({"loser": {"trophy": -5}, "maxValue": -1, "feedback": -1, "reward": {"id": "common", "quantity": 0}})",
       ""},
      {R"({"prizes": [{"prizeCode": "coins", "prizeType": "SoftCurrency"}]})",
       "x/prizes/coins/amount: a prize needs a number above 0"},
      {R"({"milestones": [{"requiredScore": 5, "reward": [{"rewardKind": "gems", "amount": 0}]}]})",
       "x/milestones/5/reward/amount: a prize needs a number above 0"},
      {R"([{"prizeType": "Skin"}, {"prizeType": "SignatureMove"}, {"rewardKind": "gems", "amount": 1}])",
       ""}};
  for (const auto& [content, error] : cases) try {
      CheckAmounts("x", json::Parse(content));
      EXPECT_STREQ(error, "") << content;
    } catch (const core::Error& mistake) {
      EXPECT_STREQ(mistake.what(), error);
    }
}

// The last row that a player has reached counts, so a misplaced one would hold for all above it.
TEST_F(ReferencesTest, RowsMustRiseByTrophiesOrPoints) {
  const struct {
    const char *document, *content, *error;
  } cases[] = {
      {"x", R"({"botSkills": [{"fromTrophies": 0}, {"fromTrophies": 900}, {"fromTrophies": 500}]})",
       "x/botSkills/fromTrophies: 500 comes after 900. The numbers must rise from row to row"},
      {"x", R"([{"score": 60}, {"score": 60}])",
       "x/score: 60 comes after 60. The numbers must rise from row to row"},
      {"x", R"([{"requiredXP": 10}, {"reqiuredXP": 20}])", "x/requiredXP: the row after 10 needs a number"},
      {"x",
       R"({"a": [{"score": 1}], "b": [{"score": 0}, {"score": 1}], "tiers": [{"tier": 2}, {"tier": 1}]})",
       ""},
      {"seasoned_player", R"({"quests": [{"score": 5}, {"score": 0}]})", ""},
  };
  for (const auto& [document, content, error] : cases) {
    std::string thrown;
    try {
      CheckAmounts(document, json::Parse(content));
    } catch (const core::Error& found) {
      thrown = found.what();
    }
    EXPECT_EQ(thrown, error);
  }
}

TEST_F(ReferencesTest, DocumentsNameOnlyWhatExists) {
  const auto configs = metagame::MetagameConfigCollection::Offline();
  const struct {
    const char *content, *error;
  } cases[] = {
      {R"({"a": [{"minTour": "Tour2"}, {"minTour": ""}], "tour": "GrandTour", "tourId": "TourClubSlamClay"})",
       ""},
      {R"({"a": [{"minTour": "Tour2"}, {"minTour": "Tour7"}]})", "x/a/minTour: there is no tour Tour7"},
      {R"({"king": {"tours": {"Tour1": {}, "Tour8": {}}}})", "x/king/tours: there is no tour Tour8"},
      {R"({"reward": {"fixedItems": {"33cdfa58-11a7-472b-a409-c3ce53375b6b": 1, "i": 1}}})",
       "x/reward/fixedItems: there is no card i"},
      {R"({"tourPacks": {"Tuor2": {}}})", "x/tourPacks: there is no tour Tuor2"},
      {R"({"buyInfo": {"hardCurrency": 5}, "hardCurrency": {"Tour1": 10, "Tuor2": 15}})",
       "x/hardCurrency: there is no tour Tuor2"},
      {R"({"itemProbabilities": {"epic": 1, "uniqe": 0.1}})",
       "x/itemProbabilities: there is no rarity uniqe"},
      {R"({"claimValue": {"esay": 10, "hard": 40}})", "x/claimValue: there is no difficulty of quests esay"},
      {R"({"validUntil": "<2+d>"})",
       "x/validUntil: there is no <2+d>, only <character>, <owned>, <tour>, <now>, <next day> and times like "
       "<+7d>"},
      {R"({"validUntil": "<-1h>", "playerString": "<owned>", "name": "<b>Sale</b>", "line": "<3"})", ""},
      {R"({"difficultyRewardsMapping": {"easy": "easy", "hard": "hrad"}})",
       "x/difficultyRewardsMapping/hard: there is no difficulty of quests hrad"},
      {R"({"seasonal": [{"class": "seasonalPremum"}]})",
       "x/seasonal/class: there is no class of quests seasonalPremum"},
      {R"({"botSkillType": "esay"})", "x/botSkillType: there is no skill of bots esay"},
      {R"({"boosters": ["b"]})", "x/boosters: there is no booster b"},
      {R"({"chests": {"silver": 1, "match::gold::Tour1": 1, "matchChests": []}, "subType": "king"})", ""},
      {R"({"chests": {"match::gold::Tour9": 1}})", "x/chests: there is no bag match::gold::Tour9"},
      {R"({"tickets": {"free_kick": 1, "bullseyeTicket": 1, "free_kik": 1}})",
       "x/tickets: there is no ticket free_kik"},
      {R"({"skins": ["db97dec2-181f-52df-93d2-3db573268271"], "signatureMoves": {"signatureMoves": {}}})",
       ""},
      {R"({"skins": ["db97dec2-181f-52df-93d2-3db573268271 "]})",
       "x/skins: there is no outfit db97dec2-181f-52df-93d2-3db573268271 "},
      {R"({"titles": ["Rookie"]})", "x/titles: there is no title Rookie"},
      {R"({"signatureMoves": {"Smash": 1}})", "x/signatureMoves: there is no signature move Smash"},
      // Names that operators choose may look like ids.
      {R"({"packId": "53172691-7421-4652-81ea-b91be4bd8fex", "skin": "00000000-0000-0000-0000-000000000000",
           "compensations": {"53172691-7421-4652-81ea-b91be4bd8fex": {}}})",
       ""},
      {R"({"buyInfo": {"productSku": "p"}})", "x/buyInfo/productSku: there is no product p"},
  };
  for (const auto& [content, error] : cases) {
    std::string thrown;
    try {
      CheckReferences("x", json::Parse(content), configs, json::Object());
    } catch (const core::Error& found) {
      thrown = found.what();
    }
    EXPECT_EQ(thrown, error);
  }
}

TEST_F(ReferencesTest, CardsHaveARowForEachLevel) {
  const auto check = [](const char* racquet) {
    CheckLevels("racquets", json::Object({{"r", json::Parse(racquet)}}));
  };
  check(R"({"physics": [{}, {}], "metagame": {"upgrades": [{}]}})");
  EXPECT_THROW(check(R"({"physics": [{}, {}], "metagame": {"upgrades": [{}, {}]}})"), core::Format);
  EXPECT_THROW(check(R"({"physics": [{}, {}], "metagame": {"baseLevel": 2, "upgrades": [{}]}})"),
               core::Format);
}

TEST_F(ReferencesTest, DocumentsMustKeepWhatPlayersMayHave) {
  const json::Value former = json::Parse(R"({
      "racquets": {"r": {"physics": [{}, {}, {}], "metagame": {"upgrades": [{}, {}]}}},
      "skins": {"s": {}}, "bags": {"match": {"subType": {"silver": {}}}}, "club_league": {"divisions": {"d": {}}},
      "leagues": {"types": {"first": {"type": "rookie"}}}, "tours": {"tours": [{"id": "Tour1"}]},
      "tokens": {"tickets": [{"kind": "k"}]}, "packs": {"p": {}}})");
  const struct {
    const char *changes, *error;
  } cases[] = {
      {R"({"packs": {}, "skins": {"s": {}, "new": {}}, "leagues": {"types": {"1": {"type": "rookie"}}}})",
       ""},
      {R"({"racquets": {"r": {"physics": [{}, {}, {}], "metagame": {"upgrades": []}}}})", ""},
      {R"({"racquets": {}, "shoes": {"r": {"physics": [{}, {}, {}, {}], "metagame": {"baseLevel": 2}}}})",
       ""},
      {R"({"racquets": {"r": {"physics": [{}, {}, {}], "metagame": {"baseLevel": 2}}}})",
       "racquets/r/physics: there is no row for level 4"},
      {R"({"racquets": {"R": {"physics": [{}, {}, {}]}}})", "racquets: there is no r"},
      {R"({"skins": {}})", "skins: there is no s"},
      {R"({"bags": {"match": {"subType": {"silvr": {}}}}})", "bags/match/subType: there is no silver"},
      {R"({"club_league": {"divisions": {}}})", "club_league/divisions: there is no d"},
      {R"({"leagues": {"types": {"first": {"type": "new"}}}})", "leagues/types: there is no rookie"},
      {R"({"tours": {"tours": [{"id": "Tour2"}]}})", "tours/tours: there is no Tour1"},
      {R"({"tokens": {}})", "tokens/tickets: there is no k"},
  };
  for (const auto& [changes, error] : cases) {
    json::Value latest = former;
    const json::Value changed = json::Parse(changes);
    for (const auto& [name, content] : changed.Members()) latest.Set(name, content);
    std::string thrown;
    try {
      CheckNothingIsGone(former, latest);
    } catch (const core::Error& found) {
      thrown = found.what();
    }
    EXPECT_EQ(thrown.substr(0, thrown.find(" any more")), error) << changes;
  }
}

}  // namespace
}  // namespace backend
