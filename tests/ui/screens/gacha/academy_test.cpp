#include "ui/screens/gacha/academy.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/until.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/driver.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/gacha/academy_progress.h"
#include "ui/screens/gacha/buy_tickets.h"
#include "ui/screens/rewards/unlock_ceremony.h"
#include "ui/screens/sample_services.h"

namespace ui {

struct AcademyTest : metagame::OnlineTest {
  AcademyTest() { art::ProvideIcons(); }
  int32_t Tickets() const { return services->Caches->PlayerTokensCache->GetAmountOf("gacha_academy"); }
  int32_t Shards() const {
    return (*services->Caches->PlayerBoosterInventoryCache)["bd6b35f0-e318-4458-8ced-f1c1d8ab116f"].Quantity;
  }
  // Taps away everything that appears until the condition holds.
  void GoOnUntil(const std::function<bool()>& holds) {
    ASSERT_TRUE(core::testing::Until(holds, [&] {
      t.Step(0.1);
      if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
      if (t.Shown("UnlockCeremonyView")) t.Get<UnlockCeremonyView>("UnlockCeremonyView").Clicked();
    }));
  }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
};

TEST_F(AcademyTest, TenPullsBringShardsAndTheJackpot) {
  Wait(RefreshAcademy(services.get()));
  services->Caches->EventsCache->GachaCache()->SetSeenIntroVideo();
  services->Caches->EventsCache->GachaCache()->SetSeenGachaTutorial();
  const int32_t gems = services->Caches->PlayerCache->HardCurrency(), tickets = Tickets(), shards = Shards();
  services->Wireframe->PresentViewController(CreateGachaMainViewController(services.get()));
  EXPECT_TRUE(services->Caches->NavigationCache->DidPastTroughView("GachaMainView"));
  t.Step(0.2);
  EXPECT_TRUE(Pointers::IsBlocked()) << "a double tap on the way here would pull";
  t.Step(1);
  t.Click("GachaMainView/Tickets");
  t.Step(1);
  EXPECT_ANY_THROW(t.Click("GachaBuyTicketsPopupView/TicketPack[1]")) << "only its price sells";
  const auto& price = t.Get<Button>("GachaBuyTicketsPopupView/TicketPack[1]/Buy");
  t.Click("GachaBuyTicketsPopupView/TicketPack[1]/Buy");
  // The answer comes before the second tap of a double tap.
  ASSERT_TRUE(core::testing::Until([&] { return price.IsInteractable(); }, [] { core::Frame::Step(0); }));
  price.Clicked();
  EXPECT_EQ(Tickets(), tickets + 10);
  EXPECT_EQ(services->Caches->PlayerCache->HardCurrency(), gems - 270);
  t.Step(3);
  t.Click("GachaBuyTicketsPopupView/Close");
  t.Step(1);

  t.Click("GachaMainView/PullMany");
  GoOnUntil([&] { return Tickets() == tickets && t.Shown("GachaMainView/PullOne"); });
  EXPECT_EQ(Shards(), shards + 15);
  EXPECT_NE(t.Read("GachaMainView/Jackpot").find(">15<"), std::string::npos);
  EXPECT_NE(t.Read("GachaMainView/ShardProgress").find(">12<"), std::string::npos);

  // The back end must have the same.
  services->Caches->PlayerTokensCache->UpdateCache(
      Wait(services->ClientQueue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens")));
  EXPECT_EQ(Tickets(), tickets);
  const json::Value player = Wait(services->ClientQueue->RequestAsync("metagame.playerHandler.getPlayer"));
  EXPECT_EQ(player["player"]["hardCurrency"].Int(), services->Caches->PlayerCache->HardCurrency());
  services->Wireframe->Destroy();
}

// Operators can switch off that the login loads tickets and that purchases add them.
TEST_F(AcademyTest, TicketsShowAlsoWhenNothingElseCountsThem) {
  Wait(RefreshAcademy(services.get()));
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.TicketsRefactorConfiguration.TokensEnable = false;
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  services->Wireframe->PresentViewController(
      CreateGachaBuyTicketsPopupViewController(services.get(), AcademyTickets));
  t.Step(1);
  const int32_t before = Tickets();
  t.Click("GachaBuyTicketsPopupView/TicketPack[1]/Buy");
  ASSERT_TRUE(core::testing::Until([&] { return Tickets() == before + 10; }, [&] { t.Step(0.1); }));

  services->Caches->PlayerTokensCache->UpdateCache(json::Object({{"PlayerTokens", json::Array()}}));
  services->Wireframe->PresentViewController(CreateGachaMainViewController(services.get()));
  EXPECT_TRUE(core::testing::Until([&] { return Tickets() == before + 10; }, [&] { t.Step(0.1); }));
  services->Wireframe->Destroy();
}

TEST_F(AcademyTest, TicketsThatHaveLeftTheShopArentSold) {
  Wait(RefreshAcademy(services.get()));
  services->Wireframe->PresentViewController(
      CreateGachaBuyTicketsPopupViewController(services.get(), AcademyTickets));
  t.Step(1);
  const int32_t gems = services->Caches->PlayerCache->HardCurrency();
  const json::Value store = json::ParseFile(core::Folders::Content() / "metagame/store.json");
  services->Caches->PlayerShopCache->UpdateCache(
      json::Object({{"ticketPacks", json::Array({store["ticketPacks"].Items().front()})}}));
  t.Click("GachaBuyTicketsPopupView/TicketPack[1]/Buy");
  t.Step();
  EXPECT_EQ(services->Caches->PlayerCache->HardCurrency(), gems);
  EXPECT_TRUE(t.Shown("GachaBuyTicketsPopupView/TicketPack[0]"));
  EXPECT_FALSE(t.Shown("GachaBuyTicketsPopupView/TicketPack[1]"));
  services->Wireframe->Destroy();
}

TEST_F(AcademyTest, TheRowOfPrizesFillsAWindowThatHasBecomeWider) {
  Wait(RefreshAcademy(services.get()));
  services->Wireframe->PresentViewController(CreateGachaMainViewController(services.get()));
  for (const int width : {1125, 3000, 2000}) {
    render::Screen::SetResolution(width, 1700);
    t.Step(1);
    const RectTransform& strip = t.Find("GachaMainView/Prizes");
    float right = 0;
    for (const GachaPrizeCardView* card : strip.GetObject().GetAllInChildren<GachaPrizeCardView>())
      right = std::max(right, theme::RectOf(*card).WorldRect().XMax());
    EXPECT_GE(right, strip.WorldRect().XMax()) << width;
  }
  services->Wireframe->Destroy();
}

TEST_F(AcademyTest, OnlyColouredNumbersPop) {
  Text& text =
      theme::CreateText(RectTransform::Create("Place", nullptr), "in <color=#C8321E>12</color> pulls");
  theme::RectOf(text).SetSize({600, 80});
  TextHighlightPop::Play(text, 0.36f);
  t.Step(0.14);
  std::vector<Quad> letters(text.Layout().Letters().size(),
                            Quad{.corners = {{{0, 0}, {10, 0}, {0, 10}, {10, 10}}}});
  const auto widths = [&] {
    auto changed = letters;
    text.GetObject().Get<TextHighlightPop>()->ModifyMesh(changed);
    return std::pair(changed[0].corners[1].x - changed[0].corners[0].x,
                     changed[3].corners[1].x - changed[3].corners[0].x);
  };
  EXPECT_EQ(widths().first, 10);
  EXPECT_GT(widths().second, 12);
  t.Step(1);
  EXPECT_EQ(widths().second, 10);
}

TEST_F(AcademyTest, TheFirstPullIsTheCoachs) {
  Wait(RefreshAcademy(services.get()));
  const metagame::MetagameGachaCache& gacha = *services->Caches->EventsCache->GachaCache();
  services->Caches->PlayerTokensCache->AddTokenReward({{"gacha_academy", 5}});
  const int32_t tickets = Tickets();
  const auto screen = CreateGachaMainViewController(services.get());
  services->Wireframe->PresentViewController(screen);
  const auto isRead = [&] { return t.Shown("CoachOverlayView") && !t.Shown("TutorialOverlayView/Hand"); };
  const auto goOnUntil = [&](const std::function<bool()>& holds) {
    ASSERT_TRUE(core::testing::Until(holds, [&] { t.Step(); }));
  };
  goOnUntil([&] { return t.Shown("TutorialOverlayView/Hand"); });
  EXPECT_FALSE(t.Shown("GachaMainView/PullMany"));
  EXPECT_ANY_THROW(t.Click("GachaMainView/Close"));
  t.Click("GachaMainView/PullOne");
  for (const bool isLast : {false, true}) {
    goOnUntil([&] { return isRead() && t.Shown("CoachOverlayView/Background"); });
    EXPECT_EQ(gacha.HasSeenGachaTutorial(), false);
    goOnUntil([&] { return t.Find("CoachOverlayView/Prompt").GetObject().Get<Group>()->alpha == 1; });
    t.Click("CoachOverlayView/Background");
    goOnUntil([&] { return !t.Shown("CoachOverlayView"); });
    EXPECT_EQ(t.Shown("GachaRouletteView"), !isLast);
  }
  EXPECT_TRUE(gacha.HasSeenGachaTutorial());
  EXPECT_TRUE(t.Shown("GachaMainView/PullMany"));
  EXPECT_EQ(Tickets(), tickets);
  services->Wireframe->Destroy();
}

}  // namespace ui
