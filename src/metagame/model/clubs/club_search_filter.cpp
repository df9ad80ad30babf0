/*
 * Answers questions about a club search's filters and resets them.
 */
#include "metagame/model/clubs/club_search_filter.h"

#include "engine/core/text.h"

namespace metagame {

std::optional<bool> ClubSearchFilter::AutoApprove() const {
  // ApplicationOpen gives true and ApplicationRequired gives false.
  return _type == ClubType::Any ? std::nullopt : std::optional(_type == ClubType::ApplicationOpen);
}

bool ClubSearchFilter::NoFiltersUsed() const {
  return core::IsBlank(Input) && LanguageId.empty() && _type == ClubType::Any && !OnlyFriendsClubs;
}

void ClubSearchFilter::ClearAdvancedSearchFilters() {
  // Assigning an empty filter would wipe the friends' ids too, so they are set aside and put back.
  auto friends = std::move(FriendsProviderIds);
  *this = {};
  FriendsProviderIds = std::move(friends);
}

std::string_view ClubSearchFilter::ClubTypeFilterText() const {
  static constexpr std::string_view texts[] = {"Any", "Open Application", "Request Only"};
  return texts[static_cast<size_t>(_type)];
}

}  // namespace metagame
