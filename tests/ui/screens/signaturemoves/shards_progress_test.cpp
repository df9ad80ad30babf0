#include "ui/screens/signaturemoves/shards_progress.h"

#include "metagame/inventory/signature_moves.h"
#include "ui/cards/wildcards.h"
#include "ui/screens/online_screens.h"

namespace ui {
namespace {

using metagame::PackReward;
using Seen = metagame::MetagamePlayerCache::Seen;

struct ShardsProgressTest : OnlineScreensTest {
  using OnlineScreensTest::OnlineScreensTest;

  const std::string carla = "53172691-7421-4652-81ea-b91be4bd8fe5", wild{WildShardBoosterId};
  const metagame::SignatureMoveConfig& move =
      *services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(carla);
  const metagame::MetagameSignatureMoveCache& owned = *services->Caches->SignatureMoveCache;

  // Loads the inventory as the player's next start would.
  void Restart() {
    Load();
    metagame::UpdateInventoryCache(
        *services->Caches,
        Wait(online->queue->RequestAsync("metagame.itemHandler.getInventory", json::Object()))["inventory"]);
  }
  void GiveShards(const std::string& shard, int32_t count) {
    PackReward reward;
    reward.Boosters[shard] = count;
    Give(reward);
    Restart();
  }
  void Open() {
    screen->PresentViewController(CreateSignatureMoveShardsProgressViewController(services, carla));
    t.Step();
  }
  void Celebrate() {
    ASSERT_TRUE(Until([&] { return t.Shown("SignatureMoveRewardView"); }));
    EXPECT_FALSE(t.Shown("SignatureMoveRewardView/LearnMore"));  // the player has just come from that screen
    t.Click("SignatureMoveRewardView/GotIt");
    ASSERT_TRUE(Until([&] { return !t.Shown("SignatureMoveRewardView"); }));
  }
  std::string Level() const { return t.Read("SignatureMoveShardsProgressView/Level"); }
};

TEST_F(ShardsProgressTest, TheChampionsOwnShardsBecomeLevelsByThemselves) {
  GiveShards(move.ShardId, 19);
  Open();
  t.Step(1);
  EXPECT_EQ(Level(), "Locked");
  EXPECT_EQ(owned.GetSignatureMoveLevel(move.Id), -1);
  screen->DismissPresentedViewController(/*forceDestroy=*/true);

  GiveShards(wild, 100);
  GiveShards(move.ShardId, 1);
  Open();
  t.Click("SignatureMoveShardsProgressView/Upgrade");  // still offers the level that is on its way
  Celebrate();
  ASSERT_TRUE(Until([&] { return t.Shown("SignatureMoveInfoPopupView"); }));  // shown only once
  t.Click("SignatureMoveInfoPopupView/Close");
  ASSERT_TRUE(Until([&] { return !t.Shown("SignatureMoveInfoPopupView"); }));
  EXPECT_EQ(Level(), "Level 1");
  Restart();
  EXPECT_EQ(owned.GetSignatureMoveLevel(move.Id), 0);
  EXPECT_EQ(Has()[move.ShardId], 0);
  EXPECT_EQ(Has()[wild], 100);
}

TEST_F(ShardsProgressTest, WildShardsLeadToTheHighestLevel) {
  services->Caches->PlayerCache->SetSeen(Seen::SignatureMoveTutorial);
  const int32_t price = std::accumulate(move.RequiredShards.begin(), move.RequiredShards.end(), 0);
  GiveShards(move.ShardId, 10);  // the move's own shards are spent first
  GiveShards(wild, price - 11);
  Open();
  for (int32_t level = 0; level <= move.GetMaxLevel(); ++level) {
    if (level == move.GetMaxLevel()) {
      t.Click("SignatureMoveShardsProgressView/Upgrade");
      t.Step(0.5);
      EXPECT_FALSE(screen->PresentedViewController()->Presenting());  // one shard is missing
      GiveShards(wild, 1);
    }
    t.Click("SignatureMoveShardsProgressView/Upgrade");
    t.Step(0.5);
    t.Click("BuyWithWildcardsPopup/Buy");
    Celebrate();
    EXPECT_EQ(Level(), "Level " + std::to_string(level + 1));
  }
  EXPECT_FALSE(t.Shown("SignatureMoveShardsProgressView/Upgrade"));
  Restart();
  EXPECT_EQ(owned.GetSignatureMoveLevel(move.Id), move.GetMaxLevel());
  EXPECT_EQ(Has()[move.ShardId] + Has()[wild], 0);
}

struct ChangedPriceTest : ShardsProgressTest {
  ChangedPriceTest() : ShardsProgressTest(/*hasOwnContent=*/true) {}

  // Operators change the price, and the session loads the documents again.
  void Charge(int32_t shards) {
    ChangeDocument("signature_moves", [&](json::Value& moves) {
      json::Value changed = moves[move.Id], metagame = changed["metagame"];
      json::Value upgrades = json::Array({json::Object({{"requiredShards", shards}})});
      for (size_t level = 1; level < move.RequiredShards.size(); ++level)
        upgrades.Add(metagame["upgrades"][level]);
      metagame.Set("upgrades", upgrades);
      changed.Set("metagame", metagame);
      moves.Set(move.Id, changed);
    });
    auto& newer = former.emplace_back(metagame::MetagameConfigCollection::Offline());
    newer.SignatureMovesConfig->UpdateConfig(
        json::Object({{"content", json::ParseFile(content / "signature_moves.json")}}));
    std::const_pointer_cast<metagame::MetagameConfigCollection>(services->Configs)->AdoptNewer(newer);
    Restart();
  }
  std::list<metagame::MetagameConfigCollection> former;
};

TEST_F(ChangedPriceTest, ShowsOnTheOpenPageAndIsPaid) {
  services->Caches->PlayerCache->SetSeen(Seen::SignatureMoveTutorial);
  GiveShards(wild, 60);
  Open();
  for (const int32_t price : {30, 25}) {
    Charge(price);
    EXPECT_EQ(t.Read("SignatureMoveShardsProgressView/Shards"), "0/" + std::to_string(price));
  }
  t.Click("SignatureMoveShardsProgressView/Upgrade");
  t.Step(0.5);
  t.Click("BuyWithWildcardsPopup/Buy");
  Celebrate();
  EXPECT_EQ(Has()[wild], 35);
  Restart();
  EXPECT_EQ(Has()[wild], 35);
  EXPECT_EQ(owned.GetSignatureMoveLevel(move.Id), 0);
}

}  // namespace
}  // namespace ui
