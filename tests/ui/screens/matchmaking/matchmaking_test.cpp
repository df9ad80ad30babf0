#include "ui/screens/matchmaking/matchmaking.h"

#include "../mainhub/hub_test.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/session_clients.h"
#include "ui/cards/build_deck.h"
#include "ui/screens/bossmode/boss_match.h"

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

// His cards grow with the player's champion, but he plays by his skill.
TEST_F(HubTest, AGiantShowsHowStrongHeReallyIs) {
  const metagame::MetagameBossModeCache& bosses = *services->Caches->EventsCache->BossModeCache();
  t.Until([&] { return bosses.IsAvailable(); }, 60);
  match::MatchData match = DescribeBossMatch(services.get(), bosses.Stages().back());
  const auto powerOf = [&](const match::PlayerGameplayProfile& player) {
    float power = 0;
    for (const ItemAttributeData& attribute :
         GetMatchAttributes(player, *services->Configs, services->Configuration))
      power += attribute.StartValue();
    return power;
  };
  for (match::PlayerGameplayProfile* beginner : {&match.P1, &match.P2})
    for (match::PlayerItem& card : beginner->EquippedItems) card.Level = 0;
  EXPECT_GT(powerOf(match.P2), 1.5f * powerOf(match.P1));
}

}  // namespace ui
