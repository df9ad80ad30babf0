#include "ui/screens/matchmaking/string_recommendation.h"

#include <gtest/gtest.h>

#include "metagame/model/metagame_config_collection.h"

namespace ui {
namespace {

using Type = AttributeIdentifierType;

const auto& Attributes() {
  static const auto configs = metagame::MetagameConfigCollection::Offline();
  return configs.AttributesConfig;
}

struct Lineup {
  float Speed = 100, Stamina = 100, Serve = 100, Volley = 100, Forehand = 100, Backhand = 100;
  operator ItemAttributes() const {
    ItemAttributes all;
    for (const auto& [type, value] : {std::pair{Type::SPEED, Speed},
                                      {Type::STAMINA, Stamina},
                                      {Type::SERVE, Serve},
                                      {Type::VOLLEY, Volley},
                                      {Type::FOREHAND, Forehand},
                                      {Type::BACKHAND, Backhand}})
      all.emplace_back(Attributes(), type, value, 0.f, true);
    return all;
  }
};

std::vector<StringCandidate> OneOfEachSkill() {
  std::vector<StringCandidate> strings;
  for (int32_t type = int32_t(Type::STAMINA_BUFF); type <= int32_t(Type::SCORE_BUFF_SERVE); ++type) {
    ItemAttributeData skill(Attributes(), Type(type), 0, 0, true);
    skill.AttributeTier = 1;
    strings.push_back({std::string(core::Name(Type(type))), {skill}});
  }
  return strings;
}

struct Case {
  const char* Why;
  Lineup Player, Opponent;
  const char *V1, *V2;
};

TEST(StringRecommendationTest, StringsAnswerWhatTheOpponentDoesBest) {
  const Case cases[] = {
      {"the opponent outlasts the player", {}, {.Stamina = 150}, "STAMINA_BUFF", "STAMINA_BUFF"},
      {"the opponent's forehand is the danger",
       {},
       {.Forehand = 140},
       "SCORE_BUFF_FOREHAND",
       "SCORE_BUFF_FOREHAND"},
      {"the opponent's serve is the danger", {}, {.Serve = 140}, "SCORE_BUFF_SERVE", "SCORE_BUFF_SERVE"},
      {"the opponent is weak, and the player volleys best",
       {.Volley = 180},
       {.Speed = 50, .Stamina = 50, .Serve = 50, .Volley = 50, .Forehand = 50, .Backhand = 50},
       "QUICK_CATCH",
       "QUICK_CATCH"},
  };
  const auto strings = OneOfEachSkill();
  for (const Case& one : cases) {
    SCOPED_TRACE(one.Why);
    EXPECT_EQ(RecommendStringV1(strings, one.Opponent, one.Player), one.V1);
    EXPECT_EQ(RecommendStringV2(strings, one.Opponent, one.Player, "", {}), one.V2);
  }
}

TEST(StringRecommendationTest, OnlyThisOpponentCounts) {
  const auto strings = OneOfEachSkill();
  const Lineup player, strong{.Stamina = 121}, asStrong{.Stamina = 120};
  EXPECT_EQ(RecommendStringV2(strings, strong, player, "", {}), "STAMINA_BUFF");
  EXPECT_NE(RecommendStringV2(strings, asStrong, player, "", {}), "STAMINA_BUFF");
  EXPECT_EQ(RecommendStringV2({}, strong, player, "", {}), "");
  EXPECT_THROW(RecommendStringV1(strings, ItemAttributes(), player), core::Error);
}

}  // namespace
}  // namespace ui
