#include "analytics/rudara_analytics.h"
#include "backend/bags.h"
#include "backend/events/tower.h"
#include "configuration/runtime_configuration.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/application.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "foundation/time/clock.h"
#include "liveops/ads/rudara_ads_handler.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/player/player.h"
#include "metagame/player/remaining_ad_videos.h"
#include "net/metagame/i_metagame_client.h"
#include "platform/api/recording_analytics.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/online_screens.h"
#include "ui/screens/tower/entry_popup.h"

namespace liveops {
namespace {

// A player who has lost a match, on a device that can play videos.
class VideosForRewardsTest : public ui::OnlineScreensTest {
 protected:
  VideosForRewardsTest() {
    online->account->data.Set("numberOfLosses", 1);
    backend::Wallet(*online->account).Add("softCurrency", -50);
    const_cast<metagame::Player&>(services->Caches->PlayerCache->GetPlayer())
        .Save(online->accessToken, online->id);
    Load();
    services->Ads = CreateRudaraAds(services);
    EXPECT_TRUE(Until([&] { return services->Ads->CanGetFreeCoins(); }));
  }

  static void Plan(const std::string& text) {
    core::ReplaceFile(core::Folders::Data() / "device-ads.json", text);
  }
  // Returns the text key of the failure, or an empty string.
  template <class T>
  static std::string Watch(const core::Task<T>& video) {
    EXPECT_TRUE(core::testing::Until([&] { return video.IsEnded(); }, [] { core::Frame::Step(0.2); }));
    try {
      video.Get();
      return "";
    } catch (const AdFailure& failure) {
      return failure.what();
    }
  }
  json::Value Impression(const std::string& placement, const std::string& id) const {
    return json::Object({{"adsPlacementType", placement}, {"adsImpressionId", id}});
  }
  std::string Report(const json::Value& impression) {
    const logging::Capture log;
    return CodeOf(online->queue->RequestOffQueueAsync("metagame.gameAdsHandler.videoWatched", impression));
  }
  int64_t Coins() const {
    const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
    EXPECT_EQ(coins, backend::Wallet(*online->account).Balance("softCurrency"));
    return coins;
  }
};

TEST_F(VideosForRewardsTest, ThePoorGetCoinsAFewTimesADay) {
  EXPECT_EQ(Coins(), 950);
  const auto events = std::make_shared<platform::RecordingAnalytics>();
  services->Analytics = std::make_shared<analytics::RudaraAnalytics>(analytics::AnalyticsServices{
      .Module = events, .Configuration = services->Configuration, .Clock = services->Clock});
  services->Ads = CreateRudaraAds(services);
  const auto video = services->Ads->GetFreeCoins();
  EXPECT_EQ(Watch(services->Ads->GetFreeStrings()), "waiting_for_video_response");
  EXPECT_TRUE(events->Events.empty()) << "there was nothing wrong";
  EXPECT_EQ(Watch(video), "");
  EXPECT_EQ(video.Get().RemainingVideos, 2);
  EXPECT_EQ(Coins(), 1000);
  EXPECT_FALSE(services->Ads->CanGetFreeCoins()) << "the player has enough";
  EXPECT_TRUE(services->Ads->CanGetWidgetFreeReward());

  for (int i = 0; i < 2; ++i) EXPECT_EQ(Watch(services->Ads->GetFreeCoins()), "");
  const auto left = [&] {
    return metagame::RemainingAdVideos(*services->Caches->PlayerCache, "freeCoinsVideoAds");
  };
  EXPECT_EQ(left(), 0);
  EXPECT_EQ(Report(Impression("freeCoinsVideoAds", "one more")), "DOZ-429");
  EXPECT_EQ(Coins(), 1100);
  backend->GetServices().clock.Move(86400);
  // An open game asks for the day's quests, and learns of new videos from the answer.
  metagame::UpdateRemainingAdVideos(*services->Caches->PlayerCache,
                                    Wait(online->queue->RequestAsync("metagame.questsHandler.getQuests")));
  EXPECT_EQ(left(), 3);
}

// The back end would refuse the next video's reward, and the game would restart.
TEST_F(VideosForRewardsTest, NoOtherVideoPlaysUntilTheLastOneIsRewarded) {
  online->lanes->PauseRequests();
  const core::Task<> pack = services->Ads->ClaimDailyPack();
  ASSERT_TRUE(Until([&] { return online->lanes->GetQueueSize() + online->lanes->GetIndependentSize() > 0; }));
  for (const core::Task<>& next :
       {services->Ads->ClaimDailyPack(), services->Ads->EndMatchFreeCoins(false).WithoutValue(),
        services->Ads->GetInterstitial(InterstitialExitMode::NormalMatch)})
    EXPECT_EQ(Watch(next), "waiting_for_video_response");
  online->lanes->ResumeRequests();
  EXPECT_EQ(Watch(pack), "");
  EXPECT_EQ(Watch(services->Ads->GetFreeCoins()), "");
}

TEST_F(VideosForRewardsTest, AnAdThatIsNotSeenBringsNothingAndTheNextOnePlays) {
  const logging::Capture log;
  const auto connection = services->MetagameClient->Handler();
  for (const char* plan :
       {R"({"rewarded": "closed"})", R"({"rewarded": "failed"})", R"({"rewarded": "nofill"})",
        R"({"rewarded": "silent"})", R"({"rewarded": "wat)"}) {
    Plan(plan);
    EXPECT_EQ(Watch(services->Ads->GetFreeCoins()), "failed_to_complete_video_ad") << plan;
    EXPECT_EQ(Coins(), 950) << plan;
    EXPECT_FALSE(core::Application::IsPaused());
    EXPECT_FALSE(configuration::VolatilePreferences::Current().PreventBackgroundDisconnect());
    EXPECT_EQ(services->Ads->CanGetFreeCoins(), std::string_view(plan).find("nofill") == std::string::npos);
  }
  Plan(R"({"seconds": 1})");
  EXPECT_EQ(Watch(services->Ads->GetFreeCoins()), "");
  EXPECT_EQ(Coins(), 1000);
}

// The player can't go on before the ad has ended.
TEST_F(VideosForRewardsTest, AnAdBetweenMatchesAlwaysEnds) {
  const logging::Capture log;
  const auto show = [&] { return Watch(services->Ads->GetInterstitial(InterstitialExitMode::NormalMatch)); };
  EXPECT_EQ(show(), "");
  for (const char* end : {"closed", "failed", "nofill", "silent"}) {
    Plan(R"({"interstitial": ")" + std::string(end) + "\"}");
    EXPECT_EQ(show(), "failed_to_complete_video_ad") << end;
  }
  Plan("{}");
  for (const char* mediator : {"null", "hosteditor"}) {
    auto& remote =
        const_cast<configuration::RemoteConfiguration&>(services->Configuration->RemoteConfiguration());
    remote.AdsConfiguration.EnabledMediator = mediator;
    services->Ads = CreateRudaraAds(services);
    EXPECT_EQ(show(), "failed_to_complete_video_ad") << mediator;
  }
}

TEST_F(VideosForRewardsTest, TwoVideosOpenABagAnHourSooner) {
  backend::BagPlaces places(*online->account, backend->GetServices().clock);
  places.PutWonBag(0, "silver", "Tour1");
  places.PutWonBag(1, "silver", "Tour1");
  places.Save();
  Wait(online->queue->RequestAsync("metagame.chestHandler.startUnlockingMatchChest",
                                   json::Object({{"position", 0}})));
  Load();
  const metagame::MetagameBagCache& bags = *services->Caches->BagCache;
  const auto hoursLeft = [&] {
    return std::lround(double(bags.MatchBags()[0].UnlockAt - services->Clock->Now()) / 360) / 10.0;
  };
  EXPECT_EQ(hoursLeft(), 3);
  for (const int32_t left : {1, 0}) {
    EXPECT_TRUE(services->Ads->CanSpeedUpBags(0, true));
    const auto video = services->Ads->BagSpeedUp(0);
    EXPECT_EQ(Watch(video), "");
    EXPECT_EQ(video.Get().RemainingForBag, left);
  }
  EXPECT_EQ(hoursLeft(), 2);
  EXPECT_FALSE(services->Ads->CanSpeedUpBags(0, true));
  Load();
  EXPECT_EQ(hoursLeft(), 2) << "on the back end, too";
  EXPECT_FALSE(services->Ads->CanSpeedUpBags(0, true));
}

TEST_F(VideosForRewardsTest, PrizesAreThoseOfTheBackEnd) {
  online->account->data.Set("matchHistory", json::Parse(R"([{"matchId": "m",
      "winnerTeam": [{"publicId": "other", "tourId": "Tour2"}],
      "loserTeam": [{"publicId": ")" + online->id + R"(", "tourId": "Tour2"}]}])"));
  // Operators have changed the prize, and the player leaves home before the game hears of it.
  services->Configs->AdsConfig->UpdatePrizeConfig(json::Object(), metagame::MetagameAdPlacement::EndMatch);
  const auto promised = [&] {
    return services->Ads->GetEndMatchAdsPrize(services->Configs->TourConfig->GetTourById("Tour2"), false);
  };
  EXPECT_EQ(promised(), 0);
  core::CancelSource leaving;
  const core::Task<> update = services->Ads->UpdateAdsPrizeConfigAsync(leaving.Token());
  leaving.Cancel();
  EXPECT_TRUE(Until([&] { return update.IsEnded(); }));
  EXPECT_TRUE(update.IsCancelled());
  EXPECT_EQ(promised(), 40);
  EXPECT_EQ(Watch(services->Ads->EndMatchFreeCoins(false)), "");
  EXPECT_EQ(Coins(), 950 + 40);
  EXPECT_EQ(Report(Impression("endMatchVideoAds", "again")), "DOZ-427") << "for the same match";
}

// The day's first run in the tower is free. The next one costs gems or a video.
TEST_F(VideosForRewardsTest, AVideoPaysForAnEntryToTheTowerOrItsFirstBomb) {
  const auto atBackend = [&] { return backend::Tower(backend->GetServices(), *online->account); };
  backend::Wallet(*online->account).Add("maxTrophies", 100);  // the tower opens in the second tour
  backend::Tower first = atBackend();
  first.Begin();
  first.run.SetStatusToFinished();
  first.Save();
  services->Providers = std::make_shared<const metagame::MetagameProvidersCollection>(
      online->queue, services->Configuration, nullptr, [] { ADD_FAILURE() << "the game restarts"; });
  metagame::TowerOfFortuneProvider& tower = *services->Providers->TowerOfFortune;
  Wait(tower.Update(false));
  const auto gems = [&] { return backend::Wallet(*online->account).Balance("hardCurrency"); };
  const int64_t before = gems();

  const auto popup = ui::CreateTowerOfFortunePopupViewController(
      services, std::make_shared<ui::NullWalletViewController>(), /*isUnlocked=*/false);
  screen->PresentViewController(popup);
  t.Step(1);
  t.Click("TowerOfFortunePopupView/EnterWithAds");
  EXPECT_TRUE(Until([&] {
    t.Step(0.2);
    return popup->HasEntered();
  }));
  EXPECT_TRUE(tower.IsOnPlayingState());
  EXPECT_FALSE(services->Ads->CanEnterTowerOfFortune()) << "twice a day";

  const auto findBomb = [&] {
    backend::Tower run = atBackend();
    run.run.Open({.Id = std::string(metagame::TowerOfFortuneReward::kBomb)});
    run.Save();
    Wait(tower.Update(true));
  };
  findBomb();
  EXPECT_TRUE(services->Ads->CanContinueTowerOfFortuneWithAds());
  EXPECT_EQ(Watch(services->Ads->ContinueTowerOfFortune()), "");
  Wait(tower.Update(true));
  EXPECT_TRUE(tower.IsOnPlayingState());
  findBomb();
  EXPECT_NE(Report(Impression("towerOfFortuneContinueVideoAds", "again")), "")
      << "the second bomb costs gems";
  EXPECT_EQ(gems(), before);
}

}  // namespace
}  // namespace liveops
