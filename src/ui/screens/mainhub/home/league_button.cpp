/*
 * Shows the player's current league on a home tile and opens the ranking when the tile is touched.
 * Present subscribes to the league cache, and its callback fills the tile, so the constructor
 * leaves the tile without contents. A touch gives the league change popup its turn first.
 */
#include "ui/screens/mainhub/home/league_button.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/home/home_tile.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/ranking/league_head.h"
#include "ui/screens/ranking/league_hub.h"

namespace ui {

LeagueButton::LeagueButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _tile(&HomeTile::Create(home.Place(HomePlace::League), "League")) {
  _tile->Clicked.Add<&LeagueButton::ClickedOnLeague>(this);
}

void LeagueButton::Present() {
  Observe(_hub->Services->Caches->LeagueCache->AddCacheObserverCallback(
      [this](const auto&) { SetupLeagueButton(); }));
}

void LeagueButton::SetupLeagueButton() {
  const metagame::PlayerLeagueInfo& league = _hub->Services->Caches->LeagueCache->GetCurrentLeague();
  // An empty name key hides the tile. The lines below still fill it, which can't be seen then.
  _tile->SetVisible(!league.NameKey.empty());
  _tile->Show(Sprites::Find(metagame::LeagueUtils::GetLeague(league.Type).SpriteName),
              ToUpper(Localizer::Localize(league.NameKey)));
  _tile->GetObject().Get<Image>()->surface.fill = LeagueTone(league.Type).Fill();
}

void LeagueButton::ClickedOnLeague() {
  // If a popup was presented, it takes the place of the ranking for this touch.
  if (!_hub->Popups->Present(MainHubTrigger::LeagueChange)) OpenRanking();
}

void LeagueButton::OpenRanking() {
  _hub->Services->Caches->LeagueCache->UpdatePreviousPosition();
  _hub->Hub->PresentViewController(CreateLeagueHubViewController(_hub->Services));
}

}  // namespace ui
