#include "ui/screens/mainhub/hub_tabs.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "ui/screens/events/events.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/shop/locked_shop.h"
#include "ui/screens/social/social_hub.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

const HubTabRow& RowOf(MainHubTab tab) {
  using enum MainHubCameraView;
  static constexpr HubTabRow rows[] = {
      {"people", "tab_social_label", Inbox, true,
       [](const HubRef& hub) -> ITabBarViewController::Tab {
         return core::Make<SocialHubViewController>(hub);
       }},
      {"shop", "tab_shop_label", Shop, true, CreateShopTab},
      {"home", "tab_home_label", MainMenu, false,
       [](const HubRef& hub) -> ITabBarViewController::Tab {
         return core::Make<MainMenuViewController>(hub);
       }},
      {"cards", "tab_cards_label", Deck, false,
       [](const HubRef& hub) -> ITabBarViewController::Tab {
         return core::Make<ChampionsViewController>(hub);
       }},
      {"events", "tab_events_label", Events, true,
       [](const HubRef& hub) -> ITabBarViewController::Tab { return core::Make<EventsViewController>(hub); }},
  };
  static_assert(std::size(rows) == core::MemberCount<MainHubTab>());
  return rows[size_t(tab)];
}

ITabBarViewController::Tab CreateHubTab(MainHubTab tab, const HubRef& hub) { return RowOf(tab).Create(hub); }

MainHubTabBarItemView* FindTabItem(const HubRef& hub, MainHubTab tab) {
  return hub && hub->Hub && hub->Hub->View() ? &hub->Hub->TabItem(tab) : nullptr;
}

void PlayTabMusic(const HubContext& hub, MainHubTab tab) {
  using enum MusicState;
  static constexpr std::array music{Unchanged, Shop, MainMenu, DeckBuilding, Events};
  static_assert(std::size(music) == core::MemberCount<MainHubTab>());
  if (const MusicState own = music[size_t(tab)]; own != Unchanged)
    hub.Services->MetagameAudio->SetMusicStateIfNeeded(own);
}

static void ReportEvents(const HubContext& hub, std::string_view location) {
  const metagame::MetagameTournamentCache& tournaments =
      *hub.Services->Caches->EventsCache->TournamentCache();
  const auto& next = tournaments.NextTournament();
  const bool isOpen = next && next->State() == metagame::TournamentState::OpenForRegistration;
  hub.Services->Analytics->ClickedEvents(location, next != nullptr, tournaments.SignedTournament() != nullptr,
                                         isOpen ? next->TimeToCloseRegistration() : std::nullopt);
}

void ReportTab(const HubContext& hub, MainHubTab tab) {
  constexpr std::string_view location = "Menu";
  analytics::RudaraAnalytics& analytics = *hub.Services->Analytics;
  switch (tab) {
    case MainHubTab::Social: return analytics.ClickedSocial(location);
    case MainHubTab::Shop: return analytics.EnteredStore(location);
    case MainHubTab::MainMenu: return analytics.ClickedHome(location);
    case MainHubTab::Champions:  // reported as Events, too
    case MainHubTab::Events: return ReportEvents(hub, location);
  }
}

}  // namespace ui
