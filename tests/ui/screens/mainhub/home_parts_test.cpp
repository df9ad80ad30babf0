#include "engine/audio/sound_engine.h"
#include "engine/core/until.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "ui/screens/mainhub/home/navigation_buttons.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/screen_reports.h"
#include "ui/screens/season/battle_pass_state.h"

namespace ui {
namespace {

struct FakeAds final : liveops::NullRudaraAds {
  bool CanGetFreeCoins() const override { return hasCoins; }
  bool CanGetFreeStrings() const override { return true; }
  core::Task<Coins> GetFreeCoins() override {
    video = core::CompletionSource<Coins>();
    return video.GetTask();
  }
  bool CanSpeedUpBags(int32_t, bool) override { return bags != nullptr; }
  int32_t SpeedUpMinutes() const override { return 30; }
  core::Task<SpeedUp> BagSpeedUp(int32_t place) override {
    std::exchange(bags, nullptr)->SpeedUpBag(place, 1800);  // one video a day can speed up a bag
    return core::Task<SpeedUp>::Completed({.Minutes = 30});
  }
  bool hasCoins = true;
  core::CompletionSource<Coins> video;
  std::shared_ptr<metagame::MetagameBagCache> bags;  // the bags that are sped up
};

TEST_F(HubTest, VideosGiveCoinsThenStrings) {
  const ScreenReports reports(*services);
  const auto ads = std::make_shared<FakeAds>();
  services->Ads = ads;
  Show();
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  hub->Show(MainHubTab::MainMenu);
  t.Step(1);
  EXPECT_NE(t.Read("FreeReward").find("COINS"), std::string::npos);
  t.Click("FreeReward");
  EXPECT_FALSE(t.Get<Button>("FreeReward").IsInteractable()) << "one video at a time";
  ads->video.Fail(std::make_exception_ptr(liveops::AdFailure("alert_no_video_available")));
  t.Until([&] { return t.Get<Button>("FreeReward").IsInteractable(); }, 5);

  t.Click("FreeReward");
  ads->hasCoins = false;
  ads->video.Complete({.Amount = 250});
  t.Until([&] { return t.Read("FreeReward").find("STRINGS") != std::string::npos; });
  EXPECT_FALSE(t.Get<Button>("FreeReward").IsInteractable()) << "the coins are still on their way";
  t.Until([&] { return t.Get<Button>("FreeReward").IsInteractable(); }, 5);
  EXPECT_EQ(reports.Of("AdButtonImpression", {"Context"}), "FreeCoins, FreeStrings, ");
}

TEST_F(HubTest, MusicReturnsOnceAVideoHasBroughtItsWildcards) {
  struct WildcardAds final : liveops::NullRudaraAds {
    bool CanGetWidgetFreeReward() const override { return true; }
    metagame::WidgetFreeRewardPrizeDesc WidgetFreeRewardPrize() const override {
      return {metagame::WidgetFreeRewardKind::Wildcards, "80bfff08-a660-4aca-9287-5eb0b7ad3f96", 3};
    }
    core::Task<Rewards> GetWidgetFreeReward() override { return video.GetTask(); }
    core::CompletionSource<Rewards> video;
  };
  const auto ads = std::make_shared<WildcardAds>();
  services->Ads = ads;
  Show();
  const auto isSilent = [] {
    return audio::SoundEngine::Get().GetParameter(audio::IdOf("MusicSilence")) == 1;
  };
  t.Until([&] { return t.Shown("FreeReward"); });
  t.Click("FreeReward");
  EXPECT_TRUE(isSilent());
  const metagame::WidgetFreeRewardPrizeDesc prize = ads->WidgetFreeRewardPrize();
  ads->video.Complete({.Given = {std::make_shared<metagame::RewardBase>(prize.Id, prize.Quantity)}});
  t.Step(1);
  EXPECT_FALSE(t.Get<Button>("FreeReward").IsInteractable()) << "the player still looks at the wildcards";
  EXPECT_FALSE(isSilent());
}

TEST_F(HubTest, HomeIsCompleteAfterTheFirstMatch) {
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  player.IncreaseWins(-player.Profile().Wins);
  player.IncreaseLosses(-player.Profile().Losses);
  Show();
  EXPECT_TRUE(t.Shown("content/Play"));
  EXPECT_FALSE(t.Shown("FreeBags"));
  player.IncreaseLosses(1);
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  hub->Show(MainHubTab::MainMenu);
  t.Until([&] { return t.Shown("FreeBags"); });
}

TEST_F(HubTest, BuildsMayLeaveOutNewsAndInvitations) {
  const auto configuration =
      std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration);
  // The usual settings come last, because they stay for the tests that follow in this process.
  for (const auto& [hasBoth, invites] : {std::pair(false, true), {true, false}, {true, true}}) {
    configuration->FeatureToggle.IsNewsInviteButtonVisible = hasBoth;
    configuration::RemoteConfiguration remote = configuration->RemoteConfiguration();
    remote.EnableMainMenuInviteFriends = invites;
    configuration->UpdateRemoteConfiguration(std::move(remote));
    Show();
    EXPECT_EQ(t.Shown("content/Inbox"), hasBoth);
    EXPECT_EQ(t.Shown("content/InviteFriend"), hasBoth && invites);
  }
}

TEST_F(HubTest, AnotherGameHasAButtonWhileItLeadsSomewhere) {
  Show();
  auto& buttons = hub->Context()->Home->Part<NavigationButtons>();
  int first = 0, second = 0;
  EXPECT_FALSE(t.Shown("content/CrossPromo"));
  buttons.SetupCrossPromoButton([&] { ++first; });
  buttons.SetupCrossPromoButton([&] { ++second; });
  t.Click("content/CrossPromo");
  EXPECT_EQ(std::pair(first, second), std::pair(0, 1));
  buttons.HideCrossPromoButton();
  EXPECT_FALSE(t.Shown("content/CrossPromo"));
}

TEST_F(HubTest, AGoldBagOpensAtOnceForGems) {
  Show();
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  ASSERT_EQ(caches.PlayerCache->HardCurrency(), 356);
  t.Click("Bag1/content/Cell");
  t.Step(1);
  EXPECT_NE(t.Read("BagContentView/OpenNow").find("30"), std::string::npos);
  t.Click("BagContentView/OpenNow");
  SeePrize();
  EXPECT_EQ(caches.PlayerCache->HardCurrency(), 326);
  EXPECT_TRUE(caches.BagCache->MatchBags().front().IsEmpty);
  t.Until([&] { return t.Read("WalletView/gem") == "326"; }, 10);
  EXPECT_TRUE(t.Shown("content/Play"));
}

TEST_F(HubTest, BagsOpenForNothingForGemsWhenAllPlacesAreTakenAndSoonerForVideos) {
  const ScreenReports reports(*services);
  const auto ads = std::make_shared<FakeAds>();
  services->Ads = ads;
  const auto bags = services->Caches->BagCache;
  Show();
  ASSERT_EQ(bags->AvailableFreeChests(), 1);
  t.Click("FreeBags");
  SeePrize();
  EXPECT_EQ(bags->AvailableFreeChests(), 0);

  bags->AddBagAtIndex(3, "silver", "Tour2");
  const int32_t gems = services->Caches->PlayerCache->HardCurrency();
  t.Click("content/Play");
  t.Step(1);
  t.Click("BagSlotsFullView/OpenNow");
  t.Step(1);
  t.Click("GenericPopupView/Button1");  // "No"
  t.Step(1);
  t.Click("BagSlotsFullView/OpenNow");
  t.Step(1);
  t.Click("GenericPopupView/Button2");
  SeePrize();
  EXPECT_EQ(services->Caches->PlayerCache->HardCurrency(), gems - 30);
  EXPECT_TRUE(bags->MatchBags().front().IsEmpty);

  ads->bags = bags;
  t.Click("Bag3/content/Cell");
  t.Step(1);
  t.Click("BagContentView/StartUnlocking");
  t.Until([&] { return bags->HasAnyBagOpening() && !t.Shown("BagContentView"); }, 10);
  EXPECT_EQ(reports.Of("ShowSpeedUpButton", {"Placement"}), "MainScreen, ");
  // Answers come in order. Once this one is here, the bag has the back end's time, not the game's estimate.
  core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens"));
  const int64_t end = bags->MatchBags()[2].UnlockAt;
  t.Click("Bag3/content/Cell");
  t.Step(1);
  t.Click("BagContentView/SpeedUp");
  t.Until([&] { return !t.Shown("BagContentView/SpeedUp"); });
  EXPECT_EQ(bags->MatchBags()[2].UnlockAt, end - 1800);
}

TEST_F(HubTest, TheAcademysTimeRunsOnWhileHomeIsHidden) {
  services->Ads = std::make_shared<liveops::NullRudaraAds>();  // free rewards would take the academy's place
  const auto academy = services->Caches->EventsCache->GachaCache();
  ASSERT_TRUE(core::testing::Until([&] { return academy->IsAvailable(); }, [&] { t.Step(); }));
  const auto endIn = [&](int64_t seconds) {
    const_cast<core::DateTime&>(academy->GachaInstance()->GachaInstanceInformation.EndDate) =
        core::DateTime::FromUnixSeconds(services->Clock->Now() + seconds);
  };
  // The back end's answers to the home screen may restore the academy's true end.
  const auto awaitTime = [&](int64_t hours, const char* text) {
    t.Until([&] {
      endIn(hours * 3600 + 1000);
      return t.Read("Academy/Time") == text;
    });
  };
  Show();
  awaitTime(3, "3h 16m");
  hub->ToggleVisibility(false);
  t.Step(0.1);
  hub->ToggleVisibility(true);
  awaitTime(2, "2h 16m");
  endIn(0);
  t.Until([&] { return !t.Shown("Academy"); });
}

TEST_F(HubTest, WithoutTheFeePlayersEnterAnEarlierTour) {
  Show();
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  player.RemoveSoftCurrency(player.SoftCurrency() - 399);
  t.Click("content/Play");
  t.Until([&] { return t.Shown("GenericPopupView"); }, 10);
  t.Click("GenericPopupView/Button1");
  t.Until([&] { return !matches->played.empty(); }, 10);
  EXPECT_EQ(matches->played, std::vector<std::string>{"Tour2"});
}

TEST_F(HubTest, PointsArriveAtTheSeasonBeforeItsRewardsAreClaimed) {
  services->Caches->QuestsCache->SetQuestSeen();
  Show();
  EXPECT_EQ(t.Read("BattlePassProgressBarView/icon"), "1");
  const metagame::MetagameSeasonCache& seasons = *services->Caches->SeasonCache;
  services->Caches->SeasonCache->IncrementScore(seasons.CurrentSeason()->RewardsTrack.TargetScore() + 5);
  EXPECT_EQ(t.Read("BattlePassProgressBarView/icon"), "1") << "nobody has seen them come";
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  hub->Show(MainHubTab::MainMenu);
  t.Until(
      [&] {
        return t.Shown("Season/BattlePassProgressBarView") && t.Read("BattlePassProgressBarView/icon") == "2";
      },
      5);
  t.Until([&] { return !t.Shown("Season/BattlePassProgressBarView"); }, 10);
  EXPECT_EQ(services->BattlePassStates->GetScoreDelta(*seasons.CurrentSeason()), 0);
}

}  // namespace
}  // namespace ui
