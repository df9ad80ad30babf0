/*
 * Builds quests from one JSON template and checks what they derive from it: names, worth, expiry
 * and the text for their parameter. Read loads the quest settings from the content folder and
 * varies just the template id and the parameters, so both tests work on the same finished,
 * unclaimed quest. The clock and the lookup of character names are passed in, so results don't
 * hang on the real time.
 */
#include "metagame/model/seasons/quest.h"

#include <gtest/gtest.h>

#include "../clock_at.h"
#include "engine/core/json.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/skin_config.h"
#include "metagame/model/seasons/metagame_quests_config.h"

namespace metagame {
namespace {

Quest Read(const std::string& templateId, const json::Value& parameters) {
  MetagameQuestsConfig quests;
  quests.UpdateConfig(json::Object({{"content", json::ParseFile("content/metagame/quests.json")}}));
  // The expiry carries an offset: 23:13:20+01:00 is 22:13:20 UTC, which is 1'700'000'000 in Unix
  // seconds.
  json::Value data = json::Parse(R"({"id": "q", "class": "daily", "difficulty": "hard", "score": 3,
    "targetScore": 3, "claimed": false, "rerolled": false, "rewards": {"items": {"i": 2}, "tickets": {"t": 1}},
    "expiresAt": "2023-11-14T23:13:20+01:00"})");
  data.Set("templateId", templateId);
  data.Set("parameters", parameters);
  return Quest::Read(data, quests, MetagameRewardTrackConfig(), "Tour1");
}

TEST(QuestTest, KnowsWhatItIsWorthAndWhenItEnds) {
  const Quest quest = Read("SeasonalWinMatches", json::Object());
  EXPECT_EQ(quest.BaseTemplateId(), "WinMatches");
  EXPECT_EQ(quest.NameKey(), "quest_name_WinMatches");
  EXPECT_TRUE(quest.Claimable());
  EXPECT_EQ(quest.Rewards.GetPoints(false), 6);
  EXPECT_EQ(quest.Rewards.GetMainRewardType(), QuestRewardType::Items);
  EXPECT_EQ(quest.Rewards.GetMainRewardAmount(), 2);
  EXPECT_EQ(quest.RemainingTimeInSeconds(ClockAt(1'700'000'000 - 60)), 60);
  // The moment of expiry itself already counts as expired.
  EXPECT_TRUE(quest.Expired(ClockAt(1'700'000'000)));
  EXPECT_THROW(Quest::Read(json::Object({{"id", "q"}}), {}, {}, ""), core::Format);
}

TEST(QuestTest, ItsFirstParameterIsAText) {
  ItemConfigCollection items;
  items.UpdateConfig(json::Parse(R"({"content": {
    "hero": {"physics": [], "metagame": {"type": 0, "rarity": 2, "category": 1, "upgrades": []}}}})"));
  SkinConfigCollection skins;
  // A value with a known form gives a Key, and one without gives its raw Text: "TourAb" loses its
  // prefix and becomes "Ab", but "Tour" would leave nothing and stays as Text.
  const struct {
    const char *kind, *value;
    QuestParameter parameter;
  } cases[] = {
      {"playerCharacter", "hero", {.Key = "maya"}},
      {"playerStringSkill", "critical", {.Key = "attribute_critical_buff_label"}},
      {"playerStringSkill", "Quick Catch", {.Key = "attribute_quick_catch_label"}},
      {"playerString", "Nylon Gold", {.Key = "nylon_gold"}},
      {"playerItemType", "Racket", {.Key = "type_racket_string"}},
      {"playerSkin", "unknown", {.Key = "attribute_unknown_label"}},
      {"stroke", "volley", {.Key = "attribute_volley_label"}},
      {"minTour", "TourAb", {.Key = "Ab"}},
      {"minTour", "Tour", {.Text = "Tour"}},
      {"count", "seven", {.Text = "seven"}},
  };
  // The second parameter, "other", must not influence the result.
  for (const auto& [kind, value, parameter] : cases)
    EXPECT_EQ(Read("x", json::Object({{kind, value}, {"other", "serve"}}))
                  .GetParameter(items, skins, [](const std::string&) { return "Maya-name"; }),
              parameter)
        << kind << " " << value;
  EXPECT_EQ(Read("x", json::Object()).GetParameter(items, skins, {}), QuestParameter());
}

}  // namespace
}  // namespace metagame
