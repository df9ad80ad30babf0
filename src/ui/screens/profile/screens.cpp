/*
 * Registers the profile screens by name, each with a function that makes it ready to show. Two of
 * them go through the usual factories with only the services, while the other two need another
 * player's data and wait for it before they return.
 */
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_profile_client.h"
#include "metagame/social/ranking_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/profile/choose_title_popup.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/profile/team_stats_popup.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Loads the neighbour in the ranking before their profile is shown, since screenshots don't wait for answers.
std::pair<std::string, metagame::MetagamePlayerProfile> FindNeighbour(const Services& services) {
  // RunUntilEnded blocks until the answer is there. The ranking must list at least one player, as
  // the first one is taken.
  metagame::MetagameRankingClient ranking(services->ClientQueue, services->Caches->PlayerCache);
  const auto around =
      core::RunUntilEnded(ranking.GetGlobalRankingAroundPlayer(metagame::RankingType::GlobalTrophies, ""));
  const std::string id = around.Players.front().PublicId;
  // The temporary client lives until the end of this expression, so it outlasts the request.
  return {id, core::RunUntilEnded(CreateProfileClient(services).GetPlayerProfile(id))};
}

ViewController::Pointer MakeProfile(const Services& services) {
  return CreateProfilePopupHubViewController(services, ProfileTab::Profile);
}

// Puts the view into a hub without any controllers, so nothing loads or answers clicks. The hub
// stays inactive until the first callback shows it with the profile.
ViewController::Pointer MakeOpponent(const Services& services) {
  const core::Ref<ProfileHubView> hub = &ProfileHubView::Create();
  hub->Canvas().depth = 10;
  hub->GetObject().SetActive(false);
  hub->SetTabBarActive(false);
  const core::Ref<ProfileView> view = &ProfileView::Create();
  view->GetTransform().SetParent(&hub->GetTabObject().GetTransform(), false);
  const auto [id, profile] = FindNeighbour(services);
  // The callbacks run after this function has returned, so they hold copies of the services and
  // the answer.
  return ShownBy(
      [=, id = id, profile = profile] {
        hub->GetObject().SetActive(true);
        // The flags keep their defaults, which makes this somebody else's profile.
        view->Setup(services, profile, {.PlayerId = id});
      },
      [hub] { hub->GetObject().Destroy(); });
}

ViewController::Pointer MakeTitles(const Services& services) {
  return CreateProfileChooseTitlePopupViewController(services);
}

ViewController::Pointer MakeStats(const Services& services) {
  return CreateProfileTeamStatsViewController(services, FindNeighbour(services).second);
}

constexpr ListedScreen kScreens[] = {{"ProfileView", MakeProfile},
                                     {"OpponentProfileView", MakeOpponent},
                                     {"ProfileChooseTitlePopupView", MakeTitles},
                                     {"ProfileTeamStatsView", MakeStats}};

}  // namespace

// Initialized at compile time, so code that runs during static initialization can already read it.
constinit const ScreenFolder ProfileScreens{"profile", kScreens};

}  // namespace ui
