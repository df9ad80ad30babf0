#include "ui/screens/matchmaking/matchmaking.h"

#include "../mainhub/hub_test.h"
#include "metagame/session_clients.h"

namespace ui {

TEST_F(HubTest, OperatorsChooseHowASearchLooksButNotAGiants) {
  const auto back = std::make_shared<metagame::MatchmakingClient>(metagame::MatchmakingMode::Default,
                                                                  services->Clients->Matchmaking);
  const struct {
    bool isSecond;
    std::shared_ptr<metagame::IMatchmakingClient> host;
    bool isOpponentLeft;
  } cases[] = {{false, nullptr, true}, {true, nullptr, false}, {true, back, true}};
  for (const auto& [isSecond, host, isOpponentLeft] : cases) {
    configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
    remote.MatchmakingScreenConfiguration.Enabled = isSecond;
    std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
        ->UpdateRemoteConfiguration(std::move(remote));
    const auto screen =
        core::Make<MatchmakingViewController>(services.get(), MatchSearch{.TourId = "Tour1", .Client = host});
    const auto* const opponent =
        screen->TView().GetObject().GetInChildren<MatchmakingPlayerView>(core::Including::Inactive);
    EXPECT_EQ(theme::RectOf(*opponent).WorldRect().Center().x < 0, isOpponentLeft);
    screen->Destroy();
  }
}

}  // namespace ui
