#include "liveops/deviceads/orvane_ads_manager.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "liveops/ads/rudara_ads_mediation.h"
#include "liveops/deviceads/local_ads.h"
#include "liveops/deviceads/orv_log.h"

namespace liveops {
namespace {

std::string TextOf(const AdError& error) { return std::to_string(error.Code) + " " + error.Message + ", "; }

struct HearingGame final : IAdsDelegate {
  void OnAdCached(const OrvAdInfo&) override { ++cached; }
  void OnAdClicked(const AdOpportunityData&) override { ++clicks; }
  void OnAdDisplayed(const AdOpportunityData& data) override {
    story += "displayed, ";
    EXPECT_EQ(data.DisplayedAdInfos.size(), 1u);
  }
  void OnAdDisplayFailed(const AdError& error, const AdOpportunityData&) override { story += TextOf(error); }
  void OnAdRewarded(const AdOpportunityData&) override { story += "rewarded, "; }
  void OnAdClosed(const AdOpportunityData&) override { story += "closed, "; }
  void OnAdImpression(const OrvAdInfo&, const std::string& placementId) override { counted = placementId; }
  void OnBannerAdLoaded(const OrvAdInfo&, const std::string& placementId, const BannerAdSize& size) override {
    story += placementId + " loaded " + std::to_string(size.Displayed.HeightPx) + ", ";
  }
  void OnBannerAdFailedToLoad(const AdError& error, const std::string& placementId) override {
    story += placementId + " " + TextOf(error);
  }
  void OnBannerAdShown(const OrvAdInfo&, const std::string& placementId, const BannerAdSize& size) override {
    story += placementId + " shown " + std::to_string(size.Displayed.HeightPx) + ", ";
  }
  void OnBannerAdResized(const OrvAdInfo&, const std::string& placementId,
                         const BannerAdSize& size) override {
    story += placementId + " resized " + std::to_string(size.Displayed.HeightPx) + ", ";
  }
  std::optional<DenialReason> EvaluateDisplayAttempt(AdType, const std::string&) override { return denial; }

  std::string story, counted;
  int cached = 0, clicks = 0;
  std::optional<DenialReason> denial;
};

// Records what the ads report.
struct AdWatcher {
  AdCallbacks Callbacks() {
    return {.Rewarded = [this](const auto&) { story += "rewarded, "; },
            .Closed = [this](const auto&) { story += "closed, "; },
            .Displayed = [this](const auto&,
                                const auto& error) { story += error ? TextOf(*error) : "displayed, "; },
            .Completed = [this](const auto&, const auto&) { ++ends; }};
  }
  std::string story;
  int ends = 0;
};

struct RecordingLibrary final : LocalAds {
  void Initialize(const AdsInitOptions& options, std::shared_ptr<IAdsListener> told,
                  std::function<void()> onComplete) override {
    listener = told;
    LocalAds::Initialize(options, told, std::move(onComplete));
  }
  void ReportRewardedButtonAnalytics(const std::string& placementId) override { buttons += placementId; }
  std::string GetLogLevel() const override {
    return isSilent ? throw core::Error("none") : LocalAds::GetLogLevel();
  }
  std::shared_ptr<IAdsListener> listener;
  std::string buttons;
  bool isSilent = false;
};

struct OrvaneAdsManagerTest : core::EngineTest {
  static bool Until(const std::function<bool()>& holds) {
    return core::testing::Until(holds, [] { core::Frame::Step(0.1); });
  }
  static void Plan(const std::string& text) {
    core::ReplaceFile(core::Folders::Data() / "device-ads.json", text);
  }
  void Start() {
    ads.Initialize(start, game);
    EXPECT_TRUE(Until([&] { return game->cached == 2; }));
  }

  const AdsInitOptions start{.ProjectId = "courtfall", .Environment = "local", .PlayerId = "maya"};
  const std::shared_ptr<RecordingLibrary> library = std::make_shared<RecordingLibrary>();
  OrvaneAdsManager ads{library};
  const std::shared_ptr<HearingGame> game = std::make_shared<HearingGame>();
};

TEST_F(OrvaneAdsManagerTest, TheGameAndTheScreenHearTheSameOfAnAdAndItsEndOnce) {
  const struct {
    AdType type;
    std::string outcome, story;
  } cases[] = {{AdType::Rewarded, "watched", "displayed, rewarded, closed, "},
               {AdType::Rewarded, "clicked", "displayed, rewarded, closed, "},
               {AdType::Rewarded, "closed", "displayed, closed, "},
               {AdType::Rewarded, "failed", "500 failed, "},
               {AdType::Rewarded, "nofill", "204 nofill, "},
               {AdType::Rewarded, "silent", "408 silent, "},
               {AdType::Interstitial, "shown", "displayed, closed, "},
               {AdType::Interstitial, "closed", "closed, "},
               {AdType::Interstitial, "failed", "500 failed, "}};
  Start();
  for (const auto& [type, outcome, story] : cases) {
    Plan(R"({"seconds": 1, "rewarded": ")" + outcome + R"(", "interstitial": ")" + outcome + "\"}");
    AdWatcher screen;
    game->story.clear();
    ads.Show({.Type = type, .PlacementId = "bag", .MaxWait = std::chrono::seconds(1)}, screen.Callbacks());
    EXPECT_TRUE(Until([&] { return screen.ends > 0; })) << outcome;
    core::Frame::Step(0.1, 20);
    EXPECT_EQ(screen.story, story) << outcome;
    EXPECT_EQ(game->story, story) << outcome;
    EXPECT_EQ(screen.ends, 1) << outcome;
  }
  EXPECT_EQ(game->clicks, 1);
  EXPECT_EQ(game->counted, "bag");
}

TEST_F(OrvaneAdsManagerTest, TheGameHearsOfBannersOnItsOwnThread) {
  Start();
  std::thread([&] {
    library->listener->OnBannerFailedToLoad({204, "nofill"}, "home");
    library->listener->OnBannerLoaded({}, "home", {.Displayed = {.HeightPx = 50}});
    library->listener->OnBannerShown({}, "home", {.Displayed = {.HeightPx = 60}});
    library->listener->OnBannerResized({}, "home", {.Displayed = {.HeightPx = 70}});
  }).join();
  EXPECT_EQ(game->story, "");
  core::Frame::Step();
  EXPECT_EQ(game->story, "home 204 nofill, home loaded 50, home shown 60, home resized 70, ");
}

TEST_F(OrvaneAdsManagerTest, TheLatestGameMayRefuseAnAd) {
  Start();
  const auto restarted = std::make_shared<HearingGame>();
  ads.Initialize(start, restarted);
  for (const char* reason : {"a match begins", ""}) {
    restarted->denial = {reason};
    AdWatcher screen;
    ads.Show({.PlacementId = "bag"}, screen.Callbacks());
    EXPECT_TRUE(Until([&] { return screen.ends > 0; }));
    EXPECT_EQ(screen.story, "403 " + restarted->denial->Message() + ", ");
  }
  EXPECT_FALSE(restarted->story.empty());
  EXPECT_EQ(game->story, "");
}

TEST_F(OrvaneAdsManagerTest, WhatCanNotStartIsToldAtOnceAndMayBeTriedAgain) {
  const logging::Capture log;
  int answers = 0;
  const auto answered = [&] { ++answers; };
  AdWatcher early, nowhere, waiting;
  ads.Show({.PlacementId = "bag"}, early.Callbacks());
  EXPECT_EQ(early.story, "-1 SDK not initialized, ");
  EXPECT_EQ(early.ends, 1);
  for (const auto field :
       {&AdsInitOptions::ProjectId, &AdsInitOptions::Environment, &AdsInitOptions::PlayerId}) {
    AdsInitOptions lacking = start;
    (lacking.*field).clear();
    ads.Initialize(lacking, game, answered);
    EXPECT_FALSE(ads.HasInitializeBeenCalled());
  }
  EXPECT_EQ(answers, 3);

  ads.Initialize(start, game, answered);
  EXPECT_EQ(answers, 3);
  ads.Initialize(start, game, answered);
  EXPECT_EQ(answers, 4);
  EXPECT_FALSE(ads.IsInitialized());
  ads.Show({.PlacementId = "bag"}, waiting.Callbacks());
  ads.Show({}, nowhere.Callbacks());
  EXPECT_EQ(nowhere.story, "-1 Invalid placementId, ");
  EXPECT_EQ(game->story, nowhere.story);
  EXPECT_TRUE(Until([&] { return waiting.ends > 0; }));
  EXPECT_EQ(waiting.story, "displayed, rewarded, closed, ");
  EXPECT_EQ(answers, 5);
}

TEST_F(OrvaneAdsManagerTest, ButtonsThatShowWhileTheLibraryStartsAreReported) {
  const auto session = [&] {
    const auto mediation = core::Make<OrvAdsMediation>(
        ads, OrvAdsMediation::Dependencies{.PlayerId = "maya", .Environment = "local"});
    mediation->InitializeSDK();
    return mediation;
  };
  session();
  const auto restarted = session();
  restarted->ReportRewardedButtonAnalytics("bag");
  EXPECT_EQ(library->buttons, "");
  EXPECT_TRUE(Until([&] { return library->buttons == "bag"; }));
}

TEST_F(OrvaneAdsManagerTest, TheLibraryNamesTheLevelOfItsLines) {
  const logging::Capture log;
  Plan(R"({"logLevel": " info "})");
  Start();
  EXPECT_TRUE(log.Contains("initialization complete"));
  OrvLog::ApplyNativeLevel("loud");
  OrvLog::Debug("a detail");
  EXPECT_FALSE(log.Contains("a detail"));
  OrvLog::ApplyNativeLevel("WARNING");
}

TEST_F(OrvaneAdsManagerTest, ALibraryWithoutALevelStartsAllTheSame) {
  const logging::Capture log;
  library->isSilent = true;
  bool isComplete = false;
  ads.Initialize(start, game, [&] { isComplete = true; });
  EXPECT_TRUE(Until([&] { return isComplete; }));
  EXPECT_TRUE(log.Contains("could not read the served log level"));
}

TEST(AdDataTest, ReadsTheLibrarysLists) {
  const auto ads = ParseAdInfoList(
      "0|1.5|net|16|0.02|exact|unit|0\n\n0|1|too|2|few|fields|here\n3|x|net|33|much||unit|1|-1|film|more\n"
      "3|1|net|33|1||unit|1|0");
  ASSERT_EQ(ads.size(), 3u);
  EXPECT_EQ(ads[0].AdNetwork, AdNetwork::IronSource);
  EXPECT_EQ(ads[0].BidFloor, 1.5);
  EXPECT_FALSE(ads[0].ServedAdType);
  EXPECT_EQ(ads[1].Revenue, 0);
  EXPECT_EQ(ads[1].CreativeId, "film");
  EXPECT_FALSE(ads[1].ServedAdType);
  EXPECT_EQ(ads[2].ServedAdType, AdType::Rewarded);
  EXPECT_EQ(ParseStrategy("SWAP_AD"), AdStrategy::SwapAd);
  EXPECT_EQ(ParseStrategy("swap_ad"), AdStrategy::Default);
}

TEST(AdDataTest, WritesWhatTheLibraryReadsOfAPlayer) {
  const OrvAdsMetadata player{.PlayerCreationDate = core::DateTime::FromUnixSeconds(0),
                              .PlayerSegment = {{"", "nobody"}, {"a|b", "c\\d\ne"}, {"new", ""}},
                              .CustomValues = {{"left", true}, {"wins", int64_t(7)}, {"name", "Maya|1"}}};
  EXPECT_EQ(player.CreationDateText(), "1970-01-01T00:00:00Z");
  EXPECT_EQ(player.PlayerSegmentText(), "a\\|b|c\\\\d\\ne\nnew|");
  EXPECT_EQ(player.CustomValuesText(), "b|left|true\ni|wins|7\ns|name|Maya\\|1");
}

}  // namespace
}  // namespace liveops
