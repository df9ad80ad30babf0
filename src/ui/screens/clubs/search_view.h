/*
 * Lets the player look for clubs by typed name or by filters, and shows the outcome in a recycling
 * list. Requests leave the view as events, and a listener answers them through ShowLoading and
 * ShowClubs. ShowClubs takes the entries by value, and the list, with this view as its
 * ListDelegate, draws its number of rows from the stored vector.
 */
#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/clubs/club.h"
#include "metagame/model/clubs/club_search_filter.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/clubs/club_banner.h"

namespace ui {

class AnimatedButton;
class InputField;
class InputFieldMinLengthValidator;
class LoadingNotice;
class OptionRow;
class Toggle;

// Searches for clubs by name, and with filters. Below are the clubs found, or recommended ones.
class ClubSearchTabView : public RegularView, public ListDelegate {
 public:
  static ClubSearchTabView& Create();

  core::Event<> SearchClicked, SearchCleared, LanguageClicked, FiltersClosed;
  core::Event<metagame::ClubType> TypeChanged;
  core::Event<bool> OnlyFriendsChanged;
  // The result is passed by reference, so a listener that needs it after the call has to copy it.
  core::Event<const metagame::ClubSearchResult&> ClubClicked;

  void Setup(const Services& services, int32_t inputMinLength, bool advancedSearchEnabled);
  void CloseFilters();  // and forgets what was chosen in them
  std::string Input() const;
  bool ValidInput() const;  // also true without a name if the filters are open
  void SetSelectedLanguageText(const LocalizedString& text);

  struct Entry {
    metagame::ClubSearchResult Club;
    std::string DivisionNameKey;
    bool HasHelpfulMembers = false;  // they have cheered others on lately
  };
  enum class Heading : uint8_t { Recommended, Found, NotFound };
  void ShowLoading(Heading heading, bool invitesIntoClub);
  void ShowClubs(std::vector<Entry> clubs, Heading heading, int32_t memberCapacity);

  // An empty vector gives a list without rows, and three entries give three cells.
  int GetNumberOfCells(RecyclingList&) override { return int(_clubs.size()); }
  float GetCellViewSize(RecyclingList&, int) override;
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  void BuildSearch(RectTransform& column);
  void BuildFilters(RectTransform& column);
  void ShowHeading(Heading heading, size_t found);
  void OnInput(const std::string& text);
  // The submitted text is dropped here, so a listener reads it back through Input().
  void OnSubmitted(const std::string&) { SearchClicked(); }
  void OnErase();
  void ToggleFilters();
  // The option's index is cast to ClubType without a check, so the options in _type must stand in
  // the order of the enum's values: option 0 becomes the type with value 0.
  void OnType(int32_t option) { TypeChanged(metagame::ClubType(option)); }
  void OnClub(int index);

  std::vector<Entry> _clubs;
  int32_t _memberCapacity = 0;
  core::Ref<ClubCreateBanner> _createOrJoinClubBanner;
  core::Ref<InputField> _searchInputField;
  core::Ref<InputFieldMinLengthValidator> _validator;
  core::Ref<AnimatedButton> _eraseButton, _filtersButton;
  core::Ref<Text> _usage, _language, _heading, _notFound;
  core::Ref<RectTransform> _filters, _hints;
  core::Ref<OptionRow> _type;
  core::Ref<Toggle> _onlyFriends;
  core::Ref<LoadingNotice> _notice;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _clubCell;  // copied for each row
};

}  // namespace ui
