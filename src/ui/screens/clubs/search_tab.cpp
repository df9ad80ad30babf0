/*
 * Runs the tab in which players look for a club: it loads recommendations, searches with the
 * filters the player chose, and opens the club that is clicked. The view raises events, the
 * controller changes _searchFilter or starts a request, and Show() hands the result back to the
 * view. Requests are coroutines that can overlap, so each load takes a number from _loads and
 * gives up if a newer one has started by the time its answer arrives. _clubsList and _heading
 * remember what was shown last, for returning to it after a failure.
 */
#include "ui/screens/clubs/search_tab.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/model/clubs/club_competition_configs.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_client.h"
#include "net/metagame/failure.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubs/club_form.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/clubs/region_popup.h"

namespace ui {

ClubSearchTabViewController::ClubSearchTabViewController(const HubRef& hub)
    : SocialHubTab(ClubSearchTabView::Create()),
      _hub(hub),
      _clubInfo(core::Make<ClubInfoPopupBuilder>(hub->Services)) {
  using Self = ClubSearchTabViewController;
  ClubSearchTabView& view = TView();
  view.SearchClicked.Add<&Self::OnSearch>(this);
  view.SearchCleared.Add<&Self::OnErased>(this);
  view.LanguageClicked.Add<&Self::OnLanguage>(this);
  view.TypeChanged.Add<&Self::OnType>(this);
  view.OnlyFriendsChanged.Add<&Self::OnOnlyFriends>(this);
  view.FiltersClosed.Add<&Self::ClearAdvancedSearchFilters>(this);
  view.ClubClicked.Add<&Self::OnClub>(this);
}

std::shared_ptr<ClubSearchTabViewController> CreateSearchClubTabViewController(const HubRef& hub) {
  return core::Make<ClubSearchTabViewController>(hub);
}

LocalizedString ClubSearchTabViewController::GetName() const { return Localizer::Localize("club_clubs"); }

void ClubSearchTabViewController::Present() {
  const Services& services = _hub->Services;
  // Setup also closes the filters, which raises FiltersClosed and so resets _searchFilter each
  // time the tab is presented.
  TView().Setup(services, services->Configs->ClubsConfig->NameMinLength,
                services->Configuration->RemoteConfiguration().ClubsAdvancedSearch.Enabled);
  // Only the first visit loads by itself; later ones keep the list from before.
  if (_loads == 0) LoadRecommended(Heading::Recommended).Forget();
}

// Closing the filters clears them in the controller as well, through FiltersClosed.
void ClubSearchTabViewController::Dismiss() { TView().CloseFilters(); }

core::Task<> ClubSearchTabViewController::LoadRecommended(Heading heading) {
  const Services services = _hub->Services;
  // If a search runs as load 1 and the player erases the text, this becomes load 2. The search
  // then finds 1 != 2 and ends without touching the view.
  const int32_t load = ++_loads;
  const std::string region = PlayersLanguage().Id;
  // The invitation to create or join a club appears just for players without a club, and not above
  // the recommendations that follow an empty search.
  TView().ShowLoading(heading, heading == Heading::Recommended && !services->Caches->ClubCache->IsInAClub());
  // If updating the friends fails, the list known before is used.
  co_await services->Clients->Friends->UpdateFriendListIfNecessary().Ended();
  const auto loading = services->Clients->Club->GetRecommendedClubs(region);
  co_await loading.Ended();
  // Comes before the check for failure, so that an outdated request doesn't report its error
  // either.
  if (load != _loads) co_return;
  // After a failure _clubsList is unchanged, so the clubs from before come back in place of the
  // loading notice.
  if (!loading.HasSucceeded())
    PresentErrorMessage(net::CodeOf(loading), "club_recommendation_error_message");
  else
    _clubsList = loading.Get();
  Show(_clubsList, heading);
}

// With the advanced search on, a search without any filter is refused with a toast. Otherwise
// ValidInput() decides, and a text that is too short is marked in the field itself.
void ClubSearchTabViewController::OnSearch() {
  _searchFilter.Input = TView().Input();
  const bool isAdvanced = _hub->Services->Configuration->RemoteConfiguration().ClubsAdvancedSearch.Enabled;
  if (isAdvanced && _searchFilter.NoFiltersUsed())
    ShowToast(_hub->Services, "club_advanced_search_use_one_filter");
  else if (TView().ValidInput())
    Search().Forget();
}

core::Task<> ClubSearchTabViewController::Search() {
  const Services services = _hub->Services;
  const int32_t load = ++_loads;
  TView().ShowLoading(Heading::Found, /*invitesIntoClub=*/false);
  co_await services->Clients->Friends->UpdateFriendListIfNecessary().Ended();
  // Read after the update of the friends, so that the search uses the newest ids; if the update
  // failed, the cached ones serve.
  _searchFilter.FriendsProviderIds = services->Caches->FriendsCache->FriendsProviderIds();
  // A copy, because the player can change the filters while the request runs. The analytics event
  // below then still reports what was really searched for.
  const metagame::ClubSearchFilter filter = _searchFilter;
  const auto searching = services->Clients->Club->SearchClubs(filter);
  co_await searching.Ended();
  if (load != _loads) co_return;
  if (!searching.HasSucceeded()) {
    PresentErrorMessage(net::CodeOf(searching), "club_search_error_message");
    // ShowLoading has already put up the heading of a search, so the previous heading is restored
    // along with the previous list.
    co_return Show(_clubsList, _heading);
  }
  const Clubs& found = searching.Get();
  // Sent for searches that succeeded and are still current, including those with a count of 0.
  services->Analytics->ClubSearchRequest({.Input = filter.Input,
                                          .Language = filter.LanguageFilterText(),
                                          .ClubType = filter.ClubTypeFilterText(),
                                          .OnlyFriendsClubs = filter.OnlyFriendsClubs,
                                          .ResultCount = int32_t(found.size())});
  // Recommendations take the place of an empty result, under a heading that says nothing was
  // found. This counts as a new load.
  if (found.empty())
    LoadRecommended(Heading::NotFound).Forget();
  else
    Show(found, Heading::Found);
}

// Takes the clubs by value, which lets callers pass _clubsList itself: the assignment below moves
// from the copy and not from the member.
void ClubSearchTabViewController::Show(Clubs clubs, Heading heading) {
  const Services& services = _hub->Services;
  const metagame::MetagameConfigCollection& configs = *services->Configs;
  const auto now = core::DateTime::FromUnixSeconds(services->Clock->Now());
  _clubsList = std::move(clubs);
  _heading = heading;
  std::vector<ClubSearchTabView::Entry> entries;
  // A club is marked as helpful if its last cheer-up is younger than the storage time. With a
  // storage time of 8 hours and the clock at 20:00, an update at 13:00 counts, while one at
  // exactly 12:00 doesn't.
  for (const metagame::ClubSearchResult& club : _clubsList)
    entries.push_back(
        {.Club = club,
         .DivisionNameKey = configs.ClubSlamConfig->GetDivisionInfo(club.Division).localizationKey,
         .HasHelpfulMembers = now - configs.CheerUpBagConfig->CheerUpStorageTime < club.CheerUpLastUpdate});
  TView().ShowClubs(std::move(entries), heading, configs.ClubsConfig->Capacity);
}

// Turns the code into a localized reason and inserts it into the message of `errorMessageKey`.
void ClubSearchTabViewController::PresentErrorMessage(std::string_view code,
                                                      std::string_view errorMessageKey) const {
  const LocalizedString reason = Localizer::Localize(
      metagame::ClubsErrorCodeParser::CodeToLocalizationKey(code, {.InvalidText = "club_info_invalid_text",
                                                                   .NameTaken = "club_name_taken",
                                                                   .ClubNotFound = "club_not_found",
                                                                   .Conflict = "generic_request_error",
                                                                   .Default = "generic_request_error"}));
  ShowToast(_hub->Services, errorMessageKey, {reason});
}

// Filters

void ClubSearchTabViewController::OnLanguage() {
  const auto popup = CreateClubRegionPopupViewController(/*allowsAny=*/true);
  popup->ElementSelected.Add<&ClubSearchTabViewController::SelectLanguage>(this);
  RootViewController->PresentViewController(popup);
}

// The entry for any language has an empty id, so its display name must not reach the filter as if
// it were a language. The label shows that name all the same.
void ClubSearchTabViewController::SelectLanguage(const LanguageInfo& language) {
  _searchFilter.LanguageId = language.Id;
  _searchFilter.LanguageName = language.Id.empty() ? "" : language.DisplayName;
  TView().SetSelectedLanguageText(LocalizedString(language.DisplayName));
}

void ClubSearchTabViewController::OnType(metagame::ClubType type) {
  while (_searchFilter.Type() != type) _searchFilter.SelectNextClubType();
}

// Runs when the view closes its filter panel. The view resets the type and the friends switch
// itself; the language label is reset here.
void ClubSearchTabViewController::ClearAdvancedSearchFilters() {
  _searchFilter.ClearAdvancedSearchFilters();
  TView().SetSelectedLanguageText(Localizer::Localize("club_Language_any"));
}

// If the club no longer exists, removes it from the list.
core::Task<> ClubSearchTabViewController::OpenClub(std::string clubId) {
  // `clubId` is the coroutine's own copy, so it remains valid across the wait and while the club
  // it came from is erased.
  const auto opening = _clubInfo->OpenPopup(RootViewController, {clubId, "Search"});
  if (co_await opening != foundation::TarrowCodes::NotFound) co_return;
  std::erase_if(_clubsList, [&](const auto& club) { return club.Id == clubId; });
  Show(_clubsList, Heading::Recommended);
}

}  // namespace ui
