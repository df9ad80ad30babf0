#pragma once

#include "backend/wallet.h"
#include "engine/ui/button.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_caches.h"
#include "metagame/session_clients.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"

namespace ui {

// The hub of a new player with an account at a real back end.
struct OnlineHubTest : metagame::OnlineTest {
  OnlineHubTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    render::Screen::SetResolution(1125, 2436);
    StartBackend();
    me = std::make_unique<metagame::OnlinePlayer>(*backend);
    services->MetagameClient = me->client;
    services->ClientQueue = me->queue;
    const_cast<metagame::Player&>(services->Caches->PlayerCache->GetPlayer()).Save(me->accessToken, me->id);
    std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
        ->UpdateRemoteConfiguration(
            configuration::ShippedConfiguration(core::Folders::Content())->RemoteConfiguration());
  }
  ~OnlineHubTest() override {
    Until([&] { return me->lanes->GetQueueSize() == 0; });
    services->Wireframe->Destroy();
    Localization::Reset();
  }

  json::Value Load() {
    const json::Value player = Wait(me->queue->RequestAsync("metagame.playerHandler.getPlayer"))["player"];
    metagame::UpdatePlayerCache(*services->Caches, player);
    metagame::UpdateInventoryCache(*services->Caches, player["inventory"]);
    return player;
  }
  // Lets clubs, friends and others use this back end, too.
  void CreateClients() const {
    services->Clients = metagame::CreateSessionClients(
        {.Player = std::make_shared<metagame::Player>("", me->accessToken, me->id),
         .Caches = *services->Caches,
         .Documents = *services->Configs,
         .Client = me->client,
         .Queue = me->queue,
         .Configuration = services->Configuration,
         .Analytics = services->Analytics,
         .Clock = services->Clock,
         .Rewards = services->RewardClaimer});
  }
  void SetBalance(const char* balance, int64_t amount) const {
    backend::Wallet wallet(*me->account);
    wallet.Add(balance, amount - wallet.Balance(balance));
  }
  // Shows the home screen without any greetings.
  void ComeHome() {
    services->Matches = matches;
    hub = CreateMainHubViewController(
        services,
        core::Make<presentation::MatchArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
    MainHubPresentRequestPool& popups = *hub->Context()->Popups;
    const auto all = std::exchange(popups.Popups, {});
    services->Wireframe->PresentViewController(hub);
    t.Step(2);
    popups.Popups = all;
  }
  void ComeHomeTo(MainHubTrigger popup) {
    ComeHome();
    MainHubPresentRequestPool& popups = *hub->Context()->Popups;
    finished = 0;
    finishing = popups.PresentationFinished.Add([this](bool) { ++finished; });
    EXPECT_TRUE(popups.Present(popup));
  }
  void SeeRewardsUntil(const std::function<bool()>& holds) {
    ASSERT_TRUE(Until([&] {
      t.Step(0.1);
      for (const char* next : {"BagOpenView/CustomButton", "BagOpenView/Background"})
        if (t.Shown(next)) t.Get<Button>(next).Clicked();
      return holds();
    }));
  }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices("new_player");
  const std::shared_ptr<FakeMatches> matches = std::make_shared<FakeMatches>();
  std::unique_ptr<metagame::OnlinePlayer> me;
  std::shared_ptr<MainHubViewController> hub;
  core::Connection finishing;
  int finished = 0;
};

}  // namespace ui
