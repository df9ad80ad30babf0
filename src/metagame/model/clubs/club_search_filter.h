#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

// Who may join a club. Any is for searches only.
ENUM(ClubType, int32_t, Any, ApplicationOpen, ApplicationRequired, ApplicationClosed)

// Which clubs a player looks for.
class ClubSearchFilter {
 public:
  std::string Input;
  std::string LanguageId, LanguageName;  // the name is the language's own; empty: any
  bool OnlyFriendsClubs = false;
  std::vector<std::string> FriendsProviderIds;

  // Players choose among all types but ApplicationClosed, since nobody can join those clubs.
  ClubType Type() const { return _type; }
  void SelectNextClubType() { _type = Neighbour(1); }
  void SelectPreviousClubType() { _type = Neighbour(2); }
  std::optional<bool> AutoApprove() const;  // nullopt for Any

  bool NoFiltersUsed() const;  // FriendsProviderIds don't count as a filter
  void ClearAdvancedSearchFilters();

  // For analytics.
  std::string LanguageFilterText() const { return LanguageName.empty() ? "Any" : LanguageName; }
  std::string_view ClubTypeFilterText() const;

 private:
  ClubType Neighbour(int32_t steps) const {
    return static_cast<ClubType>((static_cast<int32_t>(_type) + steps) % 3);
  }

  ClubType _type = ClubType::Any;
};

}  // namespace metagame
