#include "ui/screens/mainhub/hub_navigation.h"

#include "analytics/rudara_analytics.h"
#include "ui/screens/events/events.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/home/match_bags.h"
#include "ui/screens/mainhub/home/navigation_buttons.h"
#include "ui/screens/mainhub/home/season_button.h"
#include "ui/screens/mainhub/home/tower_of_fortune_button.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

using configuration::MetagameEventType;

namespace {

struct Place {
  std::string_view Category, Target;
  std::optional<MainHubTab> Tab;                                 // none: opens from any tab
  void (*Open)(const HubContext& hub, bool wasShown) = nullptr;  // called once the tab is shown
};
using Section = ShopViewController::Section;
template <Section section>
void ShowSection(const HubContext& hub, bool wasShown) {
  if (const auto shop = hub.Hub->GetViewControllerByType<ShopViewController>())
    shop->ScrollTo(section, /*atOnce=*/!wasShown);
}
template <MetagameEventType Type>
void OpenEvent(const HubContext& hub, bool) {
  hub.Hub->GetViewControllerByType<EventsViewController>()->PresentEventByType(Type);
}
template <SocialTab Tab>
void ShowSocialTab(const HubContext& hub, bool) {
  hub.Hub->GetViewControllerByType<SocialHubViewController>()->GoTo(Tab);
}
template <class T, void (T::*Action)()>
void Open(const HubContext& hub, bool) {
  (hub.Home->Part<T>().*Action)();
}

constexpr Place kPlaces[] = {
    {"store", "propass", MainHubTab::Shop, ShowSection<Section::Season>},
    {"store", "gems", MainHubTab::Shop, ShowSection<Section::Gems>},
    {"store", "piggybank", MainHubTab::Shop, ShowSection<Section::PiggyBank>},
    {"store", "dailydeals", MainHubTab::Shop, ShowSection<Section::Deals>},
    {"store", "bags", MainHubTab::Shop, ShowSection<Section::Bags>},
    {"store", "specialoffer", MainHubTab::Shop, ShowSection<Section::SpecialOffers>},
    {"store", "rollingoffers", MainHubTab::Shop, ShowSection<Section::RollingOffers>},
    {"store", "strings", MainHubTab::Shop, ShowSection<Section::Consumables>},
    {"store", "outfits", MainHubTab::Shop, ShowSection<Section::Skins>},
    {"store", "coins", MainHubTab::Shop, ShowSection<Section::Coins>},
    {"features", "inbox", MainHubTab::MainMenu, Open<NavigationButtons, &NavigationButtons::OpenInbox>},
    {"features", "news", MainHubTab::MainMenu, Open<NavigationButtons, &NavigationButtons::OpenInboxNews>},
    {"features", "communityEvents", MainHubTab::MainMenu,
     Open<NavigationButtons, &NavigationButtons::OpenCommunityEvents>},
    {"features", "dailychallenges", MainHubTab::MainMenu, Open<SeasonButton, &SeasonButton::OpenDailyQuests>},
    {"features", "luckycanmachine", MainHubTab::MainMenu,
     Open<TowerOfFortuneButton, &TowerOfFortuneButton::TryOpenTowerOfFortunePopup>},
    {"features", "settings", MainHubTab::MainMenu,
     [](const HubContext& hub, bool) {
       hub.Hub->PresentViewController(
           CreateProfilePopupHubViewController(hub.Services, ProfileTab::Settings));
     }},
    {"features", "tournament", MainHubTab::Events, OpenEvent<MetagameEventType::Tournament>},
    {"features", "bullseye", MainHubTab::Events, OpenEvent<MetagameEventType::Bullseye>},
    {"features", "gacha", MainHubTab::Events, OpenEvent<MetagameEventType::Gacha>},
    {"features", "popabarrel", MainHubTab::Events, OpenEvent<MetagameEventType::PopABarrel>},
    {"features", "freekick", MainHubTab::Events, OpenEvent<MetagameEventType::FreeKick>},
    {"features", "clubslam", MainHubTab::Social, ShowSocialTab<SocialTab::ClubSlam>},
    {"features", "friends", MainHubTab::Social, ShowSocialTab<SocialTab::Friends>},
    {"features", "home", MainHubTab::MainMenu},
    {"features", "champions", MainHubTab::Champions},
    {"features", "lineup", {}, [](const HubContext& hub, bool) { ShowLineup(*hub.Hub); }},
    {"features", "chests", MainHubTab::MainMenu, Open<MatchBags, &MatchBags::PresentOpeningMatchBag>},
};

class HubNavigation final : public liveops::INavigationRequest {
 public:
  HubNavigation(const HubRef& hub, const Place& place) : _hub(hub), _place(place) {}

  void Navigate(const std::string&) override {
    if (!_hub) return;
    if (_place.Category == "store") _hub->Services->Analytics->EnteredStore("Wallet");
    const bool wasShown = _place.Tab && _hub->Hub->IsShown(*_place.Tab);
    const auto arrive = [hub = _hub, open = _place.Open, arrived = _callback, wasShown] {
      if (hub && open) open(*hub, wasShown);
      if (arrived) arrived();
    };
    _place.Tab ? _hub->Hub->Show(*_place.Tab, arrive) : arrive();
  }
  void SetCallback(std::function<void()> callback) override { _callback = std::move(callback); }
  metagame::NavigationData GetNavigationData() const override {
    return {std::string(_place.Category), std::string(_place.Target)};
  }

 private:
  const HubRef _hub;
  const Place& _place;
  std::function<void()> _callback;
};

}  // namespace

liveops::IAutomatedNavigation::Requests CreateHubNavigations(const HubRef& hub) {
  liveops::IAutomatedNavigation::Requests requests;
  for (const Place& place : kPlaces) requests.push_back(std::make_shared<HubNavigation>(hub, place));
  return requests;
}

}  // namespace ui
