/*
 * Feeds a player cache with hand-written server answers and checks what it reports about names,
 * currencies, trophies and match speed. The fixture gives each test a new cache built from the
 * real tour file, a fixed price for names and an observer that counts notifications. Tests push
 * JSON through Update, then read the cache or call its local operations, so no back end takes
 * part. Later steps of a test rely on the balance or name that earlier ones left.
 */
#include "metagame/player/metagame_player_cache.h"

#include "engine/core/engine_test.h"
#include "engine/core/error.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/player.h"
#include "metagame/player/remaining_ad_videos.h"

using namespace metagame;

namespace {

class PlayerCacheTest : public core::EngineTest {
 protected:
  PlayerCacheTest() {
    auto tours = std::make_shared<MetagameTourConfigs>();
    tours->UpdateConfig(
        json::Parse(*core::ReadFile(core::Folders::Content() / "metagame/tours.json"), "tours"));
    auto packs = std::make_shared<MetagamePacksConfig>();
    // The 100 is what a further name costs in gems: TheFirstNameIsFree goes from 150 to 50.
    packs->NameChange = {1, 100};
    cache = std::make_unique<MetagamePlayerCache>(
        std::make_shared<Player>("server", "token", "id"), std::make_shared<NullLifetimeEvents>(),
        MetagamePlayerCache::Configs{tours, packs, nullptr},
        std::make_shared<configuration::ReleaseRuntimeConfiguration>());
    observer = cache->AddCacheObserverCallback([this](const auto&) { ++notifications; }, true);
  }
  void Update(const char* text) { cache->UpdateCache(json::Parse(text, "player")); }

  std::unique_ptr<MetagamePlayerCache> cache;
  core::Connection observer;
  int notifications = 0;
};

}  // namespace

TEST_F(PlayerCacheTest, AnswersChangeWhatTheyNameAndNothingIfTheyCantBeRead) {
  Update(R"({"name":"player1234","softCurrency":100,"hardCurrency":50,"numberOfWins":3,"tags":[" VIP "],
             "accounts":{"googleplay":"g-1"},"createdAt":"2026-01-02T03:04:05Z",
             "reengagement":{"welcomeCharacter":{"characterId":"c","rewardContent":[{"id":"c","quantity":1}]}}})");
  EXPECT_EQ(cache->GetSyncProviderId(MetagameSyncProviderType::MetagameSyncProviderGooglePlay), "g-1");
  EXPECT_TRUE(cache->Profile().ActivePlayerTags.contains("vip"));
  EXPECT_EQ(cache->ReengagementData()->WelcomeBackCharacterData->Rewards.size(), 1);

  // The 7 is readable, but the text in trophies spoils the whole answer, so the old 100 stays.
  EXPECT_THROW(Update(R"({"softCurrency":7,"trophies":"many"})"), core::Error);
  EXPECT_EQ(cache->SoftCurrency(), 100);

  Update(R"({"softCurrency":7})");
  EXPECT_EQ(std::tuple(cache->SoftCurrency(), cache->HardCurrency(), cache->TotalMatches()),
            std::tuple(7, 50, 3));
  // Unlike currencies, a linked account is dropped when an answer leaves it out.
  EXPECT_EQ(cache->GetSyncProviderId(MetagameSyncProviderType::MetagameSyncProviderGooglePlay), "");
  EXPECT_EQ(notifications, 2);
  UpdateRemainingAdVideos(*cache, json::Parse(R"({"RemainingAdVideosByPlacement":{"bagSpeedUp":2}})"));
  EXPECT_EQ(RemainingAdVideos(*cache, "bagSpeedUp"), 2);
}

TEST_F(PlayerCacheTest, GemsAreReservedForOnePaymentAtATime) {
  Update(R"({"hardCurrency":50})");
  EXPECT_TRUE(cache->ReserveHardCurrency(30));
  // With 30 of 50 reserved, 20 are left, so 40 is refused and 15 fits. The 15 replaces the 30: the
  // balance is 50 - 15 = 35, not 5.
  EXPECT_FALSE(cache->ReserveHardCurrency(40));
  EXPECT_TRUE(cache->ReserveHardCurrency(15));
  EXPECT_EQ(cache->HardCurrency(), 35);
  // The reservation already came off the balance, so charging it takes nothing more, and clearing
  // afterwards gives nothing back.
  cache->ChargeReservedHardCurrency();
  EXPECT_EQ(cache->HardCurrency(), 35);
  cache->ClearReservedHardCurrency();
  EXPECT_EQ(cache->HardCurrency(), 35);
  cache->RemoveSoftCurrency(10);
  EXPECT_EQ(cache->SoftCurrency(), 0);
}

TEST_F(PlayerCacheTest, TrophiesOpenToursOnce) {
  Update(R"({"trophies":95,"maxTrophies":95})");
  const TourConfig* opened = cache->AddTrophiesAndGetNewTour(12);
  ASSERT_TRUE(opened);
  EXPECT_EQ(opened->TourId, "Tour2");
  // 107 - 200 stops at 0. Tour2 stays unlocked, but the tour for chests follows the present
  // trophies, and a return to 107 opens nothing new.
  EXPECT_FALSE(cache->AddTrophiesAndGetNewTour(-200));
  EXPECT_EQ(cache->Trophies(), 0);
  EXPECT_TRUE(cache->HasUnlockedTour("Tour2"));
  EXPECT_EQ(cache->GetChestSuitableTourID(), "Tour1");
  EXPECT_FALSE(cache->AddTrophiesAndGetNewTour(107));
}

TEST_F(PlayerCacheTest, MatchesGetFasterAlongTheCurve) {
  Update(R"({"slowdownFactorSlope":[
      {"minTrophies":0,"maxTrophies":100,"slowdownFactor":0.5,"slowdownFactorSlope":0.25},
      {"minTrophies":100,"maxTrophies":200,"slowdownFactor":1,"slowdownFactorSlope":0.5}]})");
  // Within a piece the factor is its start plus slope times distance: 150 gives 1 + 0.5 * 50 = 26.
  // Below the curve its first value holds, and beyond its end the factor is 1.
  for (const auto& [trophies, factor] : {std::pair(-5, 0.5f), {2, 1.f}, {150, 26.f}, {250, 1.f}})
    EXPECT_EQ(cache->GetSlowdownFactor(trophies), factor) << trophies;
  Update("{}");
  EXPECT_EQ(cache->SlowdownFactor(), 1);
}

TEST_F(PlayerCacheTest, TheFirstNameIsFree) {
  Update(R"({"hardCurrency":150})");
  // An automatic name ends in "player" and exactly four digits, whatever stands before it.
  for (const auto& [name, isAutomatic] : {std::pair("player1234", true),
                                          {"Xplayer1234", true},
                                          {"player12345", false},
                                          {"player123", false},
                                          {"1234", false}}) {
    Update((R"({"name":")" + std::string(name) + "\"}").c_str());
    EXPECT_EQ(cache->HasAutoNamed(), isAutomatic) << name;
  }
  // The new name looks automatic, yet it counts as set and uses up the free change, so "Ana" costs
  // 100.
  cache->ProcessPlayerNameChange("player0001");
  EXPECT_TRUE(cache->HasSetName());
  EXPECT_EQ(cache->HardCurrency(), 150);
  cache->ProcessPlayerNameChange("Ana");
  EXPECT_EQ(cache->HardCurrency(), 50);
}
