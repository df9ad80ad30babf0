#include "ui/screens/match_log/match_log.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/social/metagame_friends_cache.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/screens/mainhub/hub_test.h"

namespace ui {
namespace {

struct MatchLogTest : HubTest {
  json::Value Member(const std::string& id, const std::string& name) const {
    json::Value items = json::Array();
    for (const auto& [type, card] : services->Caches->PlayerInventoryCache->ActiveDeck().Items)
      items.Add(json::Object({{"id", card->ItemId}, {"level", card->Level}}));
    items.Add(json::Object({{"id", "of a later version"}, {"level", 3}}));
    return json::Object({{"publicId", id},
                         {"name", name},
                         {"tourId", "Tour2"},
                         {"vipTier", 0},
                         {"trophies", 412},
                         {"isStarChampion", id == "other"},
                         {"items", items},
                         {"boosters", json::Array()},
                         {"reward", json::Object({{"softCurrency", 1500}, {"trophies", 24}})}});
  }
  // Fills the cache as if the back end had just answered.
  void Remember(bool isBossMode = false) {
    const std::string own = services->Caches->PlayerCache->PublicId();
    services->Caches->BattleLogCache->UpdateCache(
        json::Object({{"matchHistory",
                       json::Array({json::Object({{"matchId", "m"},
                                                  {"createdAt", "2026-01-01T12:00:00.000Z"},
                                                  {"replayUrl", "http://replays/m"},
                                                  {"winnerPoints", 7},
                                                  {"loserPoints", 5},
                                                  {"forfeiters", json::Array()},
                                                  {"isBossMode", isBossMode},
                                                  {"winnerTeam", json::Array({Member("other", "Ann")})},
                                                  {"loserTeam", json::Array({Member(own, "Robin")})}})})}}));
  }
};

TEST_F(MatchLogTest, ShowsAMatchComparesItsPlayersAndReplaysIt) {
  Remember();
  services->ExternalRequestHandler->ReplayRequestHandler = std::make_shared<metagame::ReplayRequestHandler>();
  Show();
  t.Click("History/content/History");
  t.Until([&] { return t.Shown("MatchLogViewCell"); });
  t.Step(1);
  EXPECT_TRUE(t.Shown("MatchLogViewCell/Opponent/CHARACTER/star"));
  EXPECT_FALSE(t.Shown("MatchLogViewCell/Player/CHARACTER/star"));
  const ItemAttributes stats =
      GetDeckAttributes(services->Caches->PlayerInventoryCache->ActiveDeck(),
                        services->Configs->AttributesConfig, metagame::AttributeSelect::Regular);
  const float strongest = std::ranges::max(stats, {}, &ItemAttributeData::StartValue).StartValue();
  EXPECT_EQ(t.Read("MatchLogViewCell/Player/strongest"), std::to_string(int32_t(strongest)));
  t.Click("MatchLogView/Compare");
  t.Until([&] { return t.Shown("ComparePlayerView"); });
  t.Click("ComparePlayerView/Close");
  t.Until([&] { return !t.Shown("ComparePlayerView"); });

  t.Click("MatchLogViewCell/Opponent/CHARACTER");
  t.Until([&] { return t.Shown("CardInfoView") || t.Shown("UpgradeCardView"); });
  t.Click("Close");
  t.Step(1);
  t.Click("MatchLogViewCell/Opponent/RACKET");
  t.Until([&] { return t.Shown("CardInfoView") || t.Shown("UpgradeCardView"); });
  t.Click("Close");
  t.Step(1);
  t.Click("MatchLogViewCell/Player/STRING");
  t.Until([&] { return t.Shown("ConsumableInfoView"); });
  EXPECT_TRUE(t.Shown("ConsumableInfoView/Equipped"));
  EXPECT_FALSE(t.Shown("ConsumableInfoView/Equip")) << "there is no lineup to put it into";
  t.Click("ConsumableInfoView/Close");
  t.Step(1);

  t.Click("MatchLogViewCell/Opponent/Booster");
  t.Until([&] { return t.Shown("EnergyDrinkInfoPopupView"); });
  t.Click("EnergyDrinkInfoPopupView/Close");
  t.Step(1);

  t.Click("MatchLogViewCell/Opponent/Name");
  t.Step(1);
  t.Click("Tooltip/match_history_add_friend");
  EXPECT_TRUE(services->Caches->FriendsCache->HasSendRequest("other"));
  t.Step(1);

  t.Click("MatchLogView/Replay");
  t.Step(1);
  EXPECT_FALSE(t.Shown("MatchLogView"));
  EXPECT_TRUE(services->ExternalRequestHandler->ReplayRequestHandler->HasPendingReplay());
}

TEST_F(MatchLogTest, AGiantHasCardsButNoProfile) {
  Remember(/*isBossMode=*/true);
  Show();
  t.Click("History/content/History");
  t.Until([&] { return t.Shown("MatchLogViewCell"); });
  t.Step(1);
  EXPECT_FALSE(t.Shown("MatchLogViewCell/Foot/coin"));
  EXPECT_FALSE(t.Get<Button>("MatchLogViewCell/Opponent/Name").IsInteractable());
  t.Click("MatchLogViewCell/Opponent/RACKET");
  t.Until([&] { return t.Shown("CardInfoView") || t.Shown("UpgradeCardView"); });
}

}  // namespace
}  // namespace ui
