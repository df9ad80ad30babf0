/*
 * Declares the controller of the search tab. Event handlers that start a request call Forget() on
 * its task, so they return at once and the coroutine later updates the view by itself.
 */
#pragma once

#include "engine/core/task.h"
#include "ui/screens/clubs/search_view.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

class ClubInfoPopupBuilder;
struct LanguageInfo;

// Lets players find a club.
class ClubSearchTabViewController final : public SocialHubTab<ClubSearchTabView> {
 public:
  explicit ClubSearchTabViewController(const HubRef& hub);

  LocalizedString GetName() const override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  using Clubs = std::vector<metagame::ClubSearchResult>;
  using Heading = ClubSearchTabView::Heading;

  // Emptying the search field goes back to the recommendations, which also makes a search still
  // under way outdated.
  void OnErased() { LoadRecommended(Heading::Recommended).Forget(); }
  core::Task<> LoadRecommended(Heading heading);
  void OnSearch();
  core::Task<> Search();
  void Show(Clubs clubs, Heading heading);
  void PresentErrorMessage(std::string_view code, std::string_view errorMessageKey) const;

  void OnLanguage();
  void SelectLanguage(const LanguageInfo& language);
  void OnType(metagame::ClubType type);
  void OnOnlyFriends(bool selected) { _searchFilter.OnlyFriendsClubs = selected; }
  void ClearAdvancedSearchFilters();
  void OnClub(const metagame::ClubSearchResult& club) { OpenClub(club.Id).Forget(); }
  // By value, since the reference OnClub receives need not outlive the wait.
  core::Task<> OpenClub(std::string clubId);

  const HubRef _hub;
  const std::shared_ptr<ClubInfoPopupBuilder> _clubInfo;
  // Kept between searches; the text and the friends' ids are filled in anew before a request is
  // sent.
  metagame::ClubSearchFilter _searchFilter;
  // What Show() displayed last; a failed request falls back to it.
  Clubs _clubsList;
  Heading _heading = Heading::Recommended;
  int32_t _loads = 0;  // counts searches: only the last one's result is shown
};

std::shared_ptr<ClubSearchTabViewController> CreateSearchClubTabViewController(const HubRef& hub);

}  // namespace ui
