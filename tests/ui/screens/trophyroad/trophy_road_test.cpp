#include "ui/screens/trophyroad/trophy_road.h"

#include <gtest/gtest.h>

#include "../mainhub/hub_test.h"
#include "assets/factories/trophy_road_assets.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"
#include "engine/render/screen.h"
#include "engine/ui/recycling_list.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/ranking_entry.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/shop/premium.h"
#include "metagame/social/metagame_friends_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/trophyroad/banner.h"
#include "ui/screens/trophyroad/tour_view.h"

namespace ui {
namespace {

using MarkerState = metagame::TrophyRoadMarkerState;

// The sample's player has 562 trophies, and had 606 at most.
struct TrophyRoadTest : HubTest {
  void Open() {
    if (!hub) Show();
    t.Click("TrophyRoad/TrophyRoad");
    t.Until([&] { return t.Shown("TrophyRoadMainView"); });
  }
  void AddTrophies(int32_t trophies) {
    core::RunUntilEnded(road->UpdateData());  // after this, the home screen doesn't load the road again
    AwaitFreshInventory();
    services->Caches->CharacterTrophyCache->AddTrophies(trophies);
  }
  bool IsOpening() const { return road->RegularToursProgress().PresentationDirty; }
  const metagame::TrophyRoadMarker& Marker(int32_t trophies) const {
    for (const auto& marker : road->GetTourMarkers("Tour3"))
      if (marker->TrophyCount == trophies) return *marker;
    throw core::Argument("no such marker");
  }
  // Waits in real time, which the back end needs.
  void Await(const std::function<bool()>& holds) {
    ASSERT_TRUE(core::testing::Until(holds, [&] { t.Step(); }));
  }
  float Position() const { return t.Get<RecyclingList>("RegularTours/Gate/Front").PositionAlong(); }

  const std::shared_ptr<metagame::TrophyRoadCache> road = services->Caches->TrophyRoadCache;
};

TEST_F(TrophyRoadTest, ClimbsToWhatTheLastMatchesBroughtAndOnlyOnce) {
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  t.Step(0.5);
  t.Click("Close");
  t.Until([&] { return !t.Shown("TrophyRoadMainView"); });

  AddTrophies(93);
  EXPECT_EQ(Marker(650).LastState, MarkerState::Locked);
  Open();
  const float lowest = Position();
  t.Step(1);
  EXPECT_TRUE(IsOpening());
  t.Until([&] { return !IsOpening(); }, 20);
  EXPECT_LT(Position(), lowest - 2000);
  EXPECT_EQ(Marker(650).LastState, MarkerState::Achieved);
  EXPECT_EQ(t.Read("TrophyBubble"), "655");

  t.Step(0.5);
  t.Click("Close");
  t.Until([&] { return !t.Shown("TrophyRoadMainView"); });
  Open();
  const float there = Position();
  t.Step(2);
  EXPECT_EQ(Position(), there) << "nothing is new";
}

TEST_F(TrophyRoadTest, ItsToursSlideInAsAWhole) {
  Open();
  const auto edge = [&] { return t.Find("RegularTours/Gate/Front").WorldRect().YMax(); };
  const auto depth = [&] { return edge() - t.Find("Tour1/Bar/Contents").WorldRect().YMax(); };
  t.Step(0.1);
  const float before = edge(), opening = depth();
  t.Step(0.5);
  EXPECT_GT(edge(), before + 100) << "it has slid";
  EXPECT_NEAR(depth(), opening, 1);
}

TEST_F(TrophyRoadTest, ToursLookAsTheyWouldWithOtherTrophies) {
  const auto screen = CreateTrophyRoadMainViewController(services.get());
  services->Wireframe->PresentViewController(screen);
  t.Step(1);
  const auto& view = *screen->TView().GetObject().GetInChildren<TrophyRoadTourView>();
  const TrophyRoadTour& tour =
      *std::ranges::find(screen->RegularTours(), view.GetObject().name, &TrophyRoadTour::TourId);
  const auto colorOf = [&view] {
    return view.GetTransform().Children()[0].GetObject().Get<Image>()->surface.fill.stops[0].color;
  };
  EXPECT_EQ(colorOf(), tour.Assets->Light);
  screen->SetUnlockedTrophies(tour.TrophiesStart - 1);
  EXPECT_NE(colorOf(), tour.Assets->Light);
  screen->SetUnlockedTrophies(tour.TrophiesStart);
  EXPECT_EQ(colorOf(), tour.Assets->Light);
  screen->Destroy();
}

TEST_F(TrophyRoadTest, GivesAPrizeOnceAndForGood) {
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  t.Step(0.1);
  core::RunUntilEnded(road->UpdateData());  // as after a lost connection
  const int32_t coins = services->Caches->PlayerCache->SoftCurrency();
  const auto colour = [&] { return t.Get<Image>("Marker440/Claim").surface.fill.At(0); };
  const core::Color open = colour();
  t.Click("Marker440/Claim");
  t.Step(0.3);
  EXPECT_EQ(Marker(440).State, MarkerState::Claimed);
  EXPECT_NE(colour(), open) << "it says so";
  EXPECT_FALSE(t.Shown("BagOpenView")) << "it ticks itself first";
  Await([&] { return t.Shown("BagOpenView"); });
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins + 1200);

  core::RunUntilEnded(road->UpdateData());
  EXPECT_EQ(Marker(440).State, MarkerState::Claimed);
}

TEST_F(TrophyRoadTest, SomePrizesAreForHoldersOfThePass) {
  for (const auto& marker : road->GetTourMarkers("Tour3"))
    if (marker->TrophyCount == 440) marker->IsClaimableToPremium = true;
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("Marker440/PassTag"));
  EXPECT_FALSE(t.Shown("Marker580/PassTag"));
  t.Click("Marker440/Claim");
  t.Step(0.3);
  EXPECT_EQ(Marker(440).State, MarkerState::Achieved);

  services->Caches->PremiumCache->End = int64_t{1} << 40;
  services->Caches->PremiumCache->NotifyObservers();
  t.Click("Marker440/Claim");
  t.Step(0.3);
  EXPECT_EQ(Marker(440).State, MarkerState::Claimed);
}

TEST_F(TrophyRoadTest, ANewToursBannerHasItsColoursThoughNobodySawItChange) {
  const auto screen = CreateTrophyRoadMainViewController(services);
  const TrophyRoadTour& tour = screen->RegularTours()[1];
  const auto create = [&](bool shouldUnlock) -> TrophyRoadBannerView& {
    return TrophyRoadBannerView::Create(screen->TView().GetTransform(), tour, {.ShouldUnlock = shouldUnlock});
  };
  const auto ground = [](const TrophyRoadBannerView& banner) {
    return banner.GetObject().Get<Image>()->surface.fill.At(0);
  };
  TrophyRoadBannerView &open = create(false), &changing = create(true);
  changing.SetProgressState({}, {});
  EXPECT_NE(ground(changing), ground(open));
  changing.SetProgressState({}, {.LastLifetimeProgressPresented = true});
  EXPECT_EQ(ground(changing), ground(open));
}

TEST_F(TrophyRoadTest, APrizeComesEvenIfTheRoadHasClosedMeanwhile) {
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  t.Step(0.1);
  const int32_t coins = services->Caches->PlayerCache->SoftCurrency();
  t.Click("Marker440/Claim");
  hub->DismissPresentedViewController(/*forceDestroy=*/true);
  Await([&] { return services->Caches->PlayerCache->SoftCurrency() == coins + 1200; });
}

// The prize has been claimed on another device, so the back end refuses it. The queue then restarts the game
// if it can.
TEST_F(TrophyRoadTest, APrizeThatIsRefusedStaysOpen) {
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  t.Step(0.1);
  core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.trophyRoadHandler.claimMarker",
                                                          json::Object({{"id", Marker(440).UniqueID}})));
  const int32_t coins = services->Caches->PlayerCache->SoftCurrency();
  t.Click("Marker440/Claim");
  EXPECT_EQ(Marker(440).State, MarkerState::Claimed);
  Await([&] { return Marker(440).State == MarkerState::Achieved; });
  t.Step(1);
  EXPECT_EQ(services->Caches->PlayerCache->SoftCurrency(), coins);
  t.Click("Close");
  t.Until([&] { return !t.Shown("TrophyRoadMainView"); });
}

TEST_F(TrophyRoadTest, ShowsANewToursArenaUntilThePlayerHasSeenEnough) {
  Show();
  const auto scene = hub->Context()->Scene;
  AddTrophies(440);  // enough for Tour4
  scene->SetupTourScene(false);
  const std::string own = scene->MainHubTourId();
  EXPECT_EQ(own, "Tour4");
  Open();
  t.Until([&] { return t.Shown("TrophyRoadTourUnlockView"); }, 20);
  t.Until([&] { return t.Shown("Preview/Skip"); }, 5);
  EXPECT_TRUE(scene->Camera().GetCameraActive());
  EXPECT_FALSE(t.Shown("ViewContainer"));
  t.Click("Preview/Skip");
  t.Step(0.1);
  EXPECT_FALSE(scene->Camera().GetCameraActive());
  t.Until([&] { return !IsOpening(); }, 20);

  // The preview can be repeated and then runs to its end. Another press during it has no effect.
  t.Step(1);
  t.Click("BannerTour4/Preview");
  t.Until([&] { return t.Shown("Preview/Skip"); }, 5);
  t.Step(9.5);
  EXPECT_TRUE(t.Shown("Preview/Skip"));
  t.Step(1);
  EXPECT_FALSE(t.Shown("Preview/Skip"));
  EXPECT_EQ(scene->MainHubTourId(), own);
  t.Click("Close");
  t.Until([&] { return !t.Shown("TrophyRoadMainView"); });
  EXPECT_TRUE(scene->Camera().GetCameraActive());
  EXPECT_TRUE(t.Shown("MainMenuView"));
}

TEST_F(TrophyRoadTest, WidensATourBesideItsMarkers) {
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  t.Step(0.1);
  const float before = Position();
  t.Drag("Tour3", {0, -300});
  EXPECT_NE(Position(), before) << "the page behind hands drags on";
  t.Step(1);
  t.Click("Tour3/Expand");
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("Contract"));
  const float held = Position();
  t.Drag("Tour3/ItemsAndFeatures", {0, -300});
  EXPECT_EQ(Position(), held);
  t.Click("Contract");
  t.Step(0.1);
  EXPECT_FALSE(t.Shown("Contract"));
}

TEST_F(TrophyRoadTest, PrizesStayWithinReachIfTheWindowNarrows) {
  render::Screen::SetResolution(1600, 900);
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  render::Screen::SetResolution(540, 1170);
  t.Step(0.5);
  EXPECT_NO_THROW(t.Reach(t.Find("Marker440/Claim")));
}

TEST_F(TrophyRoadTest, FriendsOnTheWayLeadToTheRankingOfAllOfThem) {
  const auto& self = *services->Caches->PlayerCache;
  services->Caches->FriendsCache->FriendListUpdate(
      {{.Trophies = 512, .Name = "Ines", .PublicId = "ines"}},
      {.PublicID = self.PublicId(), .Trophies = self.Trophies()});
  Open();
  t.Until([&] { return !IsOpening(); }, 10);
  t.Step(0.1);
  t.Click("Marker440/Friends/SocialBubble/Bubble");
  t.Until([&] { return t.Shown("TrophyRoadRankingView"); }, 4);
  Await([&] { return t.Shown("TrophyRoadRankingView/RankingViewCell"); });
  t.Click("TrophyRoadRankingView/Close");
  t.Until([&] { return !t.Shown("TrophyRoadRankingView"); });
}

TEST_F(TrophyRoadTest, TabsLeadFromOneRoadToTheOther) {
  const ListedScreen& listed =
      *std::ranges::find(TrophyRoadScreens.Screens, "TrophyRoadGrandTour", &ListedScreen::Name);
  services->Wireframe->PresentViewController(listed.Make(services));
  t.Until([&] { return !road->GrandTourProgress().PresentationDirty; }, 10);
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("BannerGrandTour"));
  EXPECT_FALSE(t.Shown("Marker440"));
  t.Click("FrontContent/RegularTours");
  t.Until([&] { return !IsOpening(); }, 10);
  EXPECT_TRUE(t.Shown("Marker440"));
  EXPECT_FALSE(t.Shown("BannerGrandTour"));
}

TEST_F(TrophyRoadTest, PrizesOfASeasonThatHasEndedMeanwhileCantBeClaimed) {
  const ListedScreen& listed =
      *std::ranges::find(TrophyRoadScreens.Screens, "TrophyRoadGrandTour", &ListedScreen::Name);
  services->Wireframe->PresentViewController(listed.Make(services));
  t.Until([&] { return !road->GrandTourProgress().PresentationDirty; }, 10);
  t.Step(0.1);
  const auto markers = road->GetTourMarkers("GrandTour");
  const auto prize = std::ranges::find(markers, MarkerState::Achieved, &metagame::TrophyRoadMarker::State);
  ASSERT_NE(prize, markers.end());
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"clock": 2419200})");  // 28 days
  Await([&] {
    core::RunUntilEnded(road->UpdateData());
    return std::ranges::count(road->GetTourMarkers("GrandTour"), *prize) == 0;
  });
  t.Click("Marker" + std::to_string((*prize)->TrophyCount) + "/Claim");
  t.Step(0.1);
  EXPECT_EQ(t.Read("ShortLivedMessage"), "The season is over");
  EXPECT_EQ((*prize)->State, MarkerState::Achieved);
}

}  // namespace
}  // namespace ui
