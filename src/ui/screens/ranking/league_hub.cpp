/*
 * Builds the tabbed ranking screens: a league hub with up to three pages, and a hub with a single
 * page for the Grand Tour. The view raises events, and the controller turns them into a tab
 * switch, an info popup or a dismissal. The factory functions add the tabs after construction, in
 * the order of LeagueTab, because the initial tab is a plain index into them.
 */
#include "ui/screens/ranking/league_hub.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/preferences.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/ranking/league_points.h"
#include "ui/screens/ranking/league_ranking.h"
#include "ui/screens/ranking/ranking.h"

namespace ui {

LeagueHubView& LeagueHubView::Create(std::string_view titleKey) {
  auto& view = TabbedScreenView::Create<LeagueHubView>("LeagueHubView");
  view.SetTitle(Localizer::Localize(titleKey));
  return view;
}

LeagueHubViewController::LeagueHubViewController(const Services& services, std::string_view titleKey,
                                                 int32_t initialTab)
    : TabBarViewController(LeagueHubView::Create(titleKey)), _services(services), _initialTab(initialTab) {
  TView().BackClicked.Add<&LeagueHubViewController::Back>(this);
  TView().TabClicked.Add<&LeagueHubViewController::OnTab>(this);
  TView().InfoClicked.Add<&LeagueHubViewController::OnInfo>(this);
}

void LeagueHubViewController::ReportTab(const std::string& event) const {
  _services->Analytics->SendLeaguePopupTabClicked(event);
}

ViewController::Pointer LeagueHubViewController::CreateInfo() const {
  return CreateLeaguePointsInfoPopupViewController(_services, LeaguePointsType::IndividualLeague);
}

void LeagueHubViewController::OnTab(int32_t index) {
  // AddTab stores one event name for each tab, in the same order, so the tab's index finds its
  // name. A touch on the tab already shown is still reported, but does not show the page again.
  ReportTab(_events.at(size_t(index)));
  if (index != ShownIndex()) Show(index);
}

void LeagueHubViewController::OnApplicationBackKeyPressed() {
  // The screen on top gets the key first. The hub dismisses itself only when nothing is presented
  // over it.
  if (const Pointer above = PresentedViewController()) return above->OnApplicationBackKeyPressed();
  Back();
}

std::shared_ptr<LeagueHubViewController> CreateLeagueHubViewController(const Services& services,
                                                                       LeagueTab tab) {
  const auto& configuration = services->Configuration->RemoteConfiguration().LeaderboardConfiguration;
  CharacterRanking characters;
  // The global and region tabs are handed the same selection object. With characters switched off,
  // both get an empty CharacterRanking.
  if (configuration.CharacterEnabled) {
    const CharacterRankingRoster roster(services);
    characters = {roster.Build(), std::make_shared<CharacterRankingSelection>()};
    characters.Selection->EnsureCharacter(roster.EquippedCharacterId());
  }
  auto hub = core::Make<LeagueHubViewController>(services, "league_label", int32_t(tab));
  // The button raises InfoClicked, which the hub's constructor has bound to OnInfo.
  hub->TView().AddHeaderButton("Info", "info", hub->TView().InfoClicked);
  hub->AddTab(core::Make<LeagueRankingViewController>(services), "my league");
  hub->AddTab(core::Make<RankingViewController>(services, metagame::RankingType::GlobalTrophies, characters),
              "global");
  const std::string country = core::Preferences::GetText("playerCountryCode");
  // The region comes last, so leaving it out does not shift the indexes of the other tabs.
  if (configuration.RegionEnabled && !country.empty())
    hub->AddTab(core::Make<RegionRankingViewController>(services, country, characters), "region");
  return hub;
}

std::shared_ptr<LeagueHubViewController> CreateGrandTourRankingViewController(const Services& services) {
  auto hub = core::Make<LeagueHubViewController>(services, "grand_tour", 0);
  hub->AddTab(
      core::Make<RankingViewController>(services, metagame::RankingType::GlobalGrandTour, CharacterRanking()),
      "");
  hub->TView().SetTabBarActive(false);
  return hub;
}

}  // namespace ui
