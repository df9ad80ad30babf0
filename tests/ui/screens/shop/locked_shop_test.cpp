#include "ui/screens/shop/locked_shop.h"

#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/shop/shop.h"

namespace ui {
namespace {

struct WayOut final : NullHubMatches {
  core::Task<> Play(Elsewhere) override {
    isTaken = true;
    return core::Task<>::Completed();
  }
  bool isTaken = false;
};

TEST_F(HubTest, TheShopOpensAfterTheFirstMatch) {
  const auto wayOut = std::make_shared<WayOut>();
  services->Matches = wayOut;
  metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  player.IncreaseWins(-player.Profile().Wins);
  player.IncreaseLosses(-player.Profile().Losses);
  Show();
  ShowShop(*hub, ShopViewController::Section::Gems);
  t.Step(1);
  EXPECT_TRUE(t.Shown("LockedShopView"));
  EXPECT_FALSE(t.Shown("ShopView"));
  hub->Show(MainHubTab::MainMenu);
  t.Step(2);
  EXPECT_FALSE(wayOut->isTaken);
  player.IncreaseWins(1);  // the last match was booked late, and only a new hub shows the shop
  t.Until([&] { return wayOut->isTaken; });
}

struct Wall final : liveops::IOfferwallPlacement {
  void Init() override { ContentRequested(); }
  bool IsReady() const override { return isReady; }
  void ShowContent() override { ++shown; }
  bool isReady = false;
  int shown = 0;
};
struct Advertiser final : liveops::NullRudaraAds {
  std::shared_ptr<liveops::IOfferwallPlacement> CreateOfferwallPlacement(const std::string&) override {
    return wall;
  }
  bool HasForcedAdsEnabled() const override { return true; }
  const std::shared_ptr<Wall> wall = std::make_shared<Wall>();
};

TEST_F(HubTest, PartnersWallsOpenOnceTheyHaveContent) {
  const auto ads = std::make_shared<Advertiser>();
  services->Ads = ads;
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.OfferwallConfiguration = {.Enabled = true, .Offerwalls = {{"partner", {.Id = "wall"}}}};
  remote.InterstitialAds.ShowRemoveAdsBanner = true;
  const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  configuration->UpdateRemoteConfiguration(std::move(remote));
  services->Configuration = configuration;
  Show();
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  EXPECT_TRUE(t.Shown("ShopRemoveAdsBannerView"));
  ShowShop(*hub, ShopViewController::Section::Offerwall);
  t.Step(1);
  t.Click("ShopOfferwallCardViewCell");
  EXPECT_EQ(t.Read("ShopOfferwallCardViewCell/Buy"), "Loading…");
  ads->wall->isReady = true;
  ads->wall->ContentReady();
  t.Click("ShopOfferwallCardViewCell");
  EXPECT_EQ(ads->wall->shown, 1);
  ads->wall->isReady = false;  // the offer has expired meanwhile
  t.Click("ShopOfferwallCardViewCell");
  EXPECT_EQ(ads->wall->shown, 1);
}

}  // namespace
}  // namespace ui
