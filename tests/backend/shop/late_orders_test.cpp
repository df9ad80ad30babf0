#include "backend/handlers/handlers.h"
#include "backend/shop/store.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/text.h"
#include "metagame/model/shop/metagame_piggy_bank_config.h"

namespace backend {

// Players have paid, but the payment is confirmed only days later.
class LateOrdersTest : public ::testing::Test {
 protected:
  LateOrdersTest() {
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder);
    std::filesystem::copy(core::Folders::Content() / "metagame", _folder / "metagame");
    services = std::make_unique<Services>(_folder / "data", _folder / "metagame", "test");
    AddStoreHandler(routes, *services);
    id = services->Change([&] { return services->players.Create().player.id; });
  }
  Player& Find() const { return *services->players.Find(id); }
  void SetBank(const char* tour, int64_t level) const {
    Find().data.Set("piggyBank", json::Object({{"points", 40},
                                               {"level", level},
                                               {"resets", 0},
                                               {"tourID", tour},
                                               {"startedAt", Clock::ToText(services->clock.Now())},
                                               {"expiresAt", Clock::ToText(0)}}));
  }
  json::Value Ask(const std::string& route, const json::Value& wish) {
    return services->Change([&] {
      return (*routes.Find("metagame." + route))({session, &Find(), Parameters(wish)});
    });
  }
  // Returns the reward.
  json::Value Claim(const std::string& sku, const std::string& pack, std::string_view type = {}) {
    return Ask("gemStoreHandler.claimOrder", json::Object({{"transactionId", std::to_string(++orders)},
                                                           {"sku", "com.orvaneworks.courtfall." + sku},
                                                           {"packId", pack},
                                                           {"packType", type},
                                                           {"documents", documents}}))["reward"];
  }
  json::Value ClaimBank(const char* sku) {
    return Claim(sku, "", metagame::MetagamePiggyBankConfig::BagType)["softCurrency"];
  }
  void Save(const char* document, const std::function<void(json::Value&)>& change) const {
    const auto file = _folder / "metagame" / (std::string(document) + ".json");
    json::Value content = json::ParseFile(file);
    change(content);
    core::ReplaceFile(file, json::Write(content));
    services->ReloadDocuments();
  }

  const std::filesystem::path _folder = core::Folders::Data() / "late_orders_test";
  std::unique_ptr<Services> services;
  Routes routes;
  Session session;
  std::string id;
  std::string documents;  // their version when the player paid
  int orders = 0;
};

TEST_F(LateOrdersTest, PlayersInANewTourGetWhatTheyPaidForBeforeItExisted) {
  // When the player paid, there was no second tour, and the first tour's piggy bank held seven coins.
  services->database.Run(R"(UPDATE goods SET content = json_set(json_remove(content,
      '$.piggy_bank.piggyBanks.Tour2', '$.champion_badge.championBadges.default.Tour2'),
      '$.piggy_bank.piggyBanks.Tour1[0].rewards.currencies[0].max', 7))");
  documents = services->documents.NewestVersion();
  // Since then, badges have other prices for the players of a new group, to which everybody belongs.
  Save("champion_badge", [](json::Value& badges) {
    json::Value groups = badges["championBadges"];
    groups.Set("new", json::Parse(core::Replace(json::Write(groups["default"]), "badge2", "badge5")));
    badges.Set("championBadges", groups);
  });
  Save("remote_config", [](json::Value& settings) {
    settings.Set("ChampionBadge", json::Object({{"Enabled", true}, {"Group", "new"}}));
  });
  Wallet(Find()).AddTrophies(100, *services);
  Find().data.Set("championBadge", json::Parse(R"({"hardCurrency": 150, "level": 2, "tourID": "Tour1",
      "refuseCount": 0, "usedLastChance": false, "expiresAt": "1970-01-01T00:00:00.000Z"})"));

  EXPECT_EQ(Claim("badge2", "badge2")["hardCurrency"], 150);
  EXPECT_EQ(Find().data["championBadge"]["tourID"], "Tour2");
  SetBank("Tour2", 1);
  EXPECT_EQ(ClaimBank("piggybank1"), 1500);
  SetBank("Tour1", 1);
  EXPECT_EQ(ClaimBank("piggybank1"), 7);
}

TEST_F(LateOrdersTest, APiggyBankStaysAsItIsIfAnotherOneWasPaidFor) {
  const struct {
    int level;
    const char* paid;
    int levelAfter, pointsAfter;
  } cases[] = {{1, "piggybank3", 1, 40}, {2, "piggybank1", 2, 40}, {2, "piggybank2", 3, 0}};
  for (const auto& [level, paid, levelAfter, pointsAfter] : cases) {
    SCOPED_TRACE(paid);
    SetBank("Tour1", level);
    EXPECT_GE(ClaimBank(paid).Int(), 1500);
    EXPECT_EQ(Find().data["piggyBank"]["level"], levelAfter);
    EXPECT_EQ(Find().data["piggyBank"]["points"], pointsAfter);
  }
}

TEST_F(LateOrdersTest, EachOfferBringsItsOwnGoodsAfterItsEnd) {
  Save("store", [](json::Value& store) {
    store.Set("characterUnlockedPacks", json::Parse(R"({"any": {"validUntil": "<+2d>", "packInfo": {
        "packId": "unlocked", "buyInfo": {"productSku": "com.orvaneworks.courtfall.gems80"},
        "reward": {"items": {"<character>": 2}}}}})"));
    store.Set("contextualOffers", json::Parse(R"({"comeback": {"validUntil": "<+2d>", "packInfo": {
        "packId": "comeback", "buyInfo": {"productSku": "com.orvaneworks.courtfall.gems500"},
        "reward": {"hardCurrency": 600}}}})"));
  });
  const auto offer = [&](const std::string& character) {
    const json::Value earned = json::Array({json::Object({{"id", character}, {"quantity", 1}})});
    services->Change([&] { return Wallet(Find()).Grant(*services, earned); });
    return Ask("gemStoreHandler.getNewCharacterUnlockedOffer",
               json::Object({{"characterId", character}}))["characterUnlockedPack"];
  };
  const auto comeBack = [&](const char* name) {
    const json::Value wish = json::Object({{"type", "dynamic"}, {"modelName", "comeback"}, {"id", name}});
    return Ask("contextualOffersHandler.createContextualOffer", wish)["id"];
  };
  const char* const characters[] = {"bbe7f54d-7aea-5a35-be4f-59fdf0511f5d",
                                    "d81a8bea-02a0-544f-92c6-3b7ef0b049d8"};
  std::string packs[2];
  for (int i = 0; i < 2; ++i) packs[i] = offer(characters[i])["packInfo"]["packId"].Text();
  EXPECT_EQ(comeBack("first"), "first");
  EXPECT_EQ(comeBack("second"), "first") << "it still runs";

  services->clock.Move(3 * 86400);
  EXPECT_EQ(comeBack("second"), "second");
  const json::Value shown = Ask("gemStoreHandler.getPlayerStore", json::Object())["segmentedPacks"];
  for (const json::Value& one : shown.Items())
    EXPECT_GT(one["validUntil"].Text(), Clock::ToText(services->clock.Now()));
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(Claim("gems80", packs[i])["items"], json::Object({{characters[i], 2}}));
  Claim("gems500", "comeback");
  EXPECT_EQ(TimesBought(Find(), "second"), 1) << "it can't be bought again";
}

// Games can't start without the shop.
TEST_F(LateOrdersTest, AnOfferWithADateThatGamesCantReadKeepsNobodyOut) {
  Save("store", [](json::Value& store) {
    store.Set("contextualOffers", json::Parse(R"({"comeback": {"validUntil": "2100-01-05", "packInfo": {
        "packId": "comeback", "buyInfo": {"hardCurrency": 1}, "reward": {"softCurrency": 1}}}})"));
  });
  Ask("contextualOffersHandler.createContextualOffer",
      json::Object({{"type", "dynamic"}, {"modelName", "comeback"}, {"id", "first"}}));
  const json::Value shown = Ask("gemStoreHandler.getPlayerStore", json::Object())["segmentedPacks"];
  for (const json::Value& offer : shown.Items()) EXPECT_NE(offer["id"], "first");
}

}  // namespace backend
