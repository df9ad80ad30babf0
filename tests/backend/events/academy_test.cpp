#include "backend/events/academy.h"

#include <gtest/gtest.h>

#include "backend/events/event_calendar.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

class AcademyTest : public ::testing::Test {
 protected:
  AcademyTest() {
    std::filesystem::remove_all(_folder);
    services = std::make_unique<Services>(_folder, core::Folders::Content() / "metagame", "test");
    services->random.Seed(7);
    player = &services->players.Create().player;
    Wallet(*player).Add("maxTrophies", 100);  // the academy opens in the second tour
  }
  int64_t Tickets() const { return Wallet::BalanceOf(*player, "gacha_academy"); }
  std::string Event() {
    return Academy(*services, *player).Instance()["gachaInstanceInformation"]["id"].Text();
  }

  const std::filesystem::path _folder = core::Folders::Data() / "academy_test";
  std::unique_ptr<Services> services;
  Player* player = nullptr;
};

TEST_F(AcademyTest, ShardsComeWithTheSeventhPullAndTheJackpotWithTheTenth) {
  const std::string event = Event();
  EXPECT_EQ(Tickets(), 3);
  Event();
  EXPECT_EQ(Tickets(), 3);  // free tickets are given once per event
  Wallet(*player).Add("gacha_academy", 9);

  Academy academy(*services, *player);
  const json::Value prizes = academy.Draw(event, 10);
  for (size_t i = 0; i < 10; ++i) {
    const std::string code = prizes[i]["prizeCode"].Text();
    EXPECT_EQ(code == "shards5", i == 6) << i;
    EXPECT_EQ(code == "jackpot1", i == 9) << i;
  }
  EXPECT_EQ(Tickets(), 2);
  EXPECT_EQ(Inventory(*player, *services).boosters.at("bd6b35f0-e318-4458-8ced-f1c1d8ab116f").Quantity, 15);
  const auto instance = metagame::GachaInstance::Read(Academy(*services, *player).Instance());
  EXPECT_EQ(instance.CurrentLevel().MaxDraws - instance.PlayerGachaInformation.Draws, 15);
  EXPECT_EQ(instance.PullsLeftForPity(*instance.CurrentPity()), 12);

  // Nothing is paid for a draw that isn't possible.
  EXPECT_THROW(academy.Draw(event, 3), Refusal);
  EXPECT_THROW(academy.Draw("gacha-0", 1), Refusal);
  EXPECT_THROW(academy.Draw(event, -1), Refusal);
  Wallet(*player).Add("maxTrophies", -1);
  EXPECT_THROW(academy.Draw(event, 1), Refusal);
  EXPECT_EQ(Tickets(), 2);
}

TEST_F(AcademyTest, AnOutfitThatThePlayerHasIsReplaced) {
  json::Value rules = services->documents.Content("academy"), prizes = json::Array();
  const std::string outfit = services->documents.Configs().SkinsConfig->GetConfigs().begin()->first;
  for (json::Value prize : rules["prizes"].Items()) {
    if (prize["prizeCode"] == "outfit1") prize.Set("prizeID", outfit);
    if (prize["prizeCode"] == "outfit1" || prize["prizeCode"] == "shards5") prizes.Add(prize);
  }
  rules.Set("prizes", prizes);
  const Documents::Reading changed(services->documents, json::Object({{"academy", rules}}));
  const json::Value drawn = Academy(*services, *player).Draw(Event(), 2);
  EXPECT_EQ(drawn[0]["prizeId"], outfit);
  EXPECT_EQ(drawn[0]["fallbackType"], "None");
  EXPECT_EQ(drawn[1]["fallbackType"], "Tier1Skin");
}

TEST_F(AcademyTest, OutfitsThatAreWithdrawnOrBelongToAPassOnlyComeIfTheAcademyNamesThem) {
  const std::filesystem::path content = _folder / "metagame";
  std::filesystem::copy(core::Folders::Content() / "metagame", content);
  json::Value outfits = json::ParseFile(content / "skins.json");
  std::vector<std::string> ids;
  for (const auto& [id, outfit] : services->documents.Configs().SkinsConfig->GetConfigs())
    if (outfit.SkinTier == 1) ids.push_back(id);
  const auto mark = [&](const std::string& id, const char* mark, const json::Value& value) {
    json::Value outfit = outfits[id];
    outfit.Set(mark, value);
    outfits.Set(id, outfit);
  };
  for (size_t i = 0; i < ids.size(); ++i)
    i % 2 ? mark(ids[i], "proPassId", "season-1000") : mark(ids[i], "purchaseTimeExpired", true);
  const auto use = [&] {
    core::ReplaceFile(content / "skins.json", json::Write(outfits));
    services = std::make_unique<Services>(_folder / "changed", content, "test");
    player = &services->players.Create().player;
    Wallet(*player).Add("maxTrophies", 100);
  };
  const auto fallbackFor = [&](const std::string& id) {
    json::Value rules = services->documents.Content("academy");
    rules.Set("pities", json::Array());
    rules.Set("prizes",
              json::Array({json::Object(
                  {{"prizeCode", "outfit"}, {"tier", 1}, {"prizeType", "Skin"}, {"prizeID", id}})}));
    const Documents::Reading changed(services->documents, json::Object({{"academy", rules}}));
    return Academy(*services, *player).Draw(Event(), 1)[0]["fallbackType"].Text();
  };
  const std::string any = "00000000-0000-0000-0000-000000000000";
  use();
  EXPECT_EQ(fallbackFor(any), "Tier1Skin");
  EXPECT_EQ(fallbackFor(ids[0]), "None");
  EXPECT_TRUE(Inventory(*player, *services).skins.contains(ids[0]));
  mark(ids[1], "proPassId", "");
  use();
  EXPECT_EQ(fallbackFor(any), "None");
  EXPECT_TRUE(Inventory(*player, *services).skins.contains(ids[1]));
}

// The answer doesn't name the replacement, as games work it out themselves. Without one, the tickets stay.
TEST_F(AcademyTest, TicketsOfAnEventThatIsntOpenAreReplaced) {
  json::Value rules = services->documents.Content("academy");
  rules.Set("prizes", json::Parse(R"([{"prizeCode": "tickets", "tier": 1, "prizeType": "Token",
                                       "tokenKind": "free_kick", "amount": 3}])"));
  rules.Set("pities", json::Array({}));
  json::Value calendar = services->documents.Content("event_calendar");
  services->clock.Move(FindEvent(*services, "free_kick", 1).start - services->clock.Now());
  const std::string event = Event();
  const char* const byCoins = R"({"Token": {"prizeType": "SoftCurrency", "amount": 70}})";
  const struct {
    const char *rule, *fallbacks;
    int64_t tickets, coins;
  } cases[] = {{R"({"days": 7, "openHour": 24})", byCoins, 0, 70},
               {R"({"days": 7, "isListed": false})", byCoins, 0, 70},
               {R"({"days": 7, "openHour": 24})", "{}", 3, 0},
               {R"({"days": 7})", byCoins, 3, 0}};
  for (const auto& [rule, fallbacks, tickets, coins] : cases) {
    SCOPED_TRACE(rule);
    rules.Set("fallbacks", json::Parse(fallbacks));
    calendar.Set("free_kick", json::Parse(rule));
    const Documents::Reading changed(services->documents,
                                     json::Object({{"academy", rules}, {"event_calendar", calendar}}));
    const auto balance = [&](const char* currency) { return Wallet::BalanceOf(*player, currency); };
    const int64_t ticketsBefore = balance("free_kick"), coinsBefore = balance("softCurrency");
    Wallet(*player).Add("gacha_academy", 1);
    EXPECT_EQ(Academy(*services, *player).Draw(event, 1)[0]["fallbackType"], "None");
    EXPECT_EQ(balance("free_kick"), ticketsBefore + tickets);
    EXPECT_EQ(balance("softCurrency"), coinsBefore + coins);
  }
}

// A game can't start if the academy names a tour for the player that it doesn't list.
TEST_F(AcademyTest, PlayersOfATourThatIsSwitchedOffPlayInTheirHighestOne) {
  Event();
  json::Value state = player->data["academy"];
  state.Set("tour", "PlatinumTour");
  player->data.Set("academy", state);
  const auto academy = metagame::GachaInstance::Read(Academy(*services, *player).Instance());
  EXPECT_EQ(academy.PlayerGachaInformation.Tour, "Tour2");
  EXPECT_NO_THROW(academy.CurrentTourConfig());
}

TEST_F(AcademyTest, TiersComeAsOftenAsTheirOddsSay) {
  const auto& cards = *services->documents.Configs().ItemsConfig;
  const std::string event = Event();
  Wallet(*player).Add("gacha_academy", 100'000);
  const metagame::GachaInstance instance =
      metagame::GachaInstance::Read(Academy(*services, *player).Instance());
  std::map<int32_t, int32_t> tiers;
  int32_t left = 10'000;
  while (left > 0) {
    Academy academy(*services, *player);
    const json::Value prizes = academy.Draw(event, 10);
    for (const json::Value& drawn : prizes.Items()) {
      const metagame::GachaPrize& prize = *instance.CurrentTourConfig().FindPrize(drawn["prizeCode"].Text());
      if (cards.HasItem(drawn["prizeId"].Text())) {
        EXPECT_LE(cards.GetItemConfig(drawn["prizeId"].Text()).MetagameInfo.UnlockTourNumber(), 2);
      }
      if (prize.PrizeCode.starts_with("jackpot") || prize.PrizeCode == "shards5" || left == 0) continue;
      ++tiers[prize.Tier];
      --left;
    }
  }
  EXPECT_NEAR(tiers[1], 7000, 150);
  EXPECT_NEAR(tiers[2], 2500, 150);
  EXPECT_NEAR(tiers[3], 500, 75);
}

}  // namespace backend
