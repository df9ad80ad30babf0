/*
 * Builds and updates the search tab: a banner, the search row, a filter panel that folds away, a
 * heading and a recycling list of clubs. Create() assembles the widgets once, and Setup() adapts
 * them to the configuration. After that the view alternates between ShowLoading(), which hides the
 * list behind a notice, and ShowClubs(), which stores the entries and reloads the list. The list
 * asks the view for cells as they are needed, so a cell is filled again and again with different
 * clubs. Player actions leave through events, and the view sends no requests itself.
 */
#include "ui/screens/clubs/search_view.h"

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/ui/layout.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/form_validation.h"
#include "ui/kit/list_area.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/option_row.h"
#include "ui/screens/clubs/club_form.h"

namespace ui {

using metagame::ClubType;
using theme::Tone;

// A club in the list of results.
class ClubSearchClubCellView : public core::Behaviour {
 public:
  // The same constant answers GetCellViewSize, so the offsets in Create() can count on this
  // height.
  static constexpr float CellSize = 148;

  core::Event<> Clicked;

  static ClubSearchClubCellView& Create(theme::Parent parent) {
    Image& ground = theme::CreatePanel(parent, {}, theme::Row);
    ground.GetRect().Fill();
    auto& cell = ground.GetObject().Add<ClubSearchClubCellView>();
    // Chains the button's event to the cell's own one, to which the list's owner subscribes.
    ground.GetObject().Add<AnimatedButton>().Clicked.Add<&ClubSearchClubCellView::Clicked>(&cell);
    cell._badge = &theme::Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {78, 0}, {122, 122});
    cell._name = &theme::CreateText(ground, "", theme::Strong(theme::Ink, 44).At(Align::Left));
    cell._name->GetObject().name = "Name";
    // A club's name is free text, so tags in it are not to be interpreted.
    cell._name->SetTags(false);
    // The insets are left, bottom, right and top. In a cell 148 high the name takes the band from
    // 66 to 132 and the league the one from 18 to 66, so they meet without overlapping. The 440 on
    // the right keeps both clear of the marks and numbers there.
    cell._name->GetRect().Fill(156, 66, 440, 16);
    cell._league = &theme::CreateText(ground, "", theme::Plain(theme::SoftInk, 34).At(Align::Left));
    cell._league->GetRect().Fill(156, 18, 440, 82);
    cell._state = &theme::Pin(theme::CreatePill(ground, ""), {1, 0.5f}, {-332, 32}, {204, 52});
    const auto mark = [&](const char* icon, float x) {
      Image& disc = theme::CreatePanel(ground, {}, Surface(theme::Night.WithAlpha(0.16f), 100));
      // Lets a touch on the disc reach the button of the whole row.
      disc.takesTouches = false;
      theme::CreateIcon(disc, icon, 34);
      return &theme::Pin(disc, {1, 0.5f}, {x, -32}, {50, 50});
    };
    // The centres are 60 apart and the discs 50 wide, which leaves a gap of 10.
    cell._friends = mark("people", -362);
    cell._helpful = mark("heart", -302);
    const auto fact = [&](const char* icon, float y, core::Color color) {
      Image& label = theme::CreateLabel(ground, icon, "", Surface(core::Color::Clear));
      theme::Dress(theme::CaptionOf(label), theme::Strong(theme::Ink, 38));
      theme::IconOf(label).color = color;
      theme::Pin(label, {1, 0.5f}, {-118, y}, {210, 60});
      return &theme::CaptionOf(label);
    };
    cell._trophies = fact("trophy", 32, core::Color::White);
    cell._members = fact("person", -32, theme::SoftInk);
    return cell;
  }

  // Sets every changing part, including marks that are off, because a recycled cell still shows
  // its previous club.
  void Setup(const ClubSearchTabView::Entry& entry, int32_t memberCapacity) {
    const metagame::ClubSearchResult& club = entry.Club;
    _badge->sprite = ClubBadgeAndNameView::FindSprite(club.Badge);
    _name->SetText(club.Name);
    Localizer::ApplyLocalization(_league.Get(), entry.DivisionNameKey);
    _trophies->SetText(core::FormatNumber(club.Trophies, "n0"));
    _members->SetText(std::to_string(club.MemberCount) + "/" + std::to_string(memberCapacity));
    const ClubType type = ClubTypeView::ApplicationType(club);
    // Being closed takes precedence over being full. With a capacity of 30, an open club with 30
    // members reads as full, while a closed one with 30 keeps the label of its type. Both are
    // grey.
    const bool isClosed = type == ClubType::ApplicationClosed, isFull = club.MemberCount >= memberCapacity;
    Localizer::ApplyLocalization(
        &theme::CaptionOf(*_state),
        !isClosed && isFull ? "club_full_short" : ClubTypeView::GetShortLocalizationKey(type));
    theme::DressPill(*_state, isClosed || isFull                      ? Tone::Grey
                              : type == ClubType::ApplicationRequired ? Tone::Orange
                                                                      : Tone::Green);
    Light(*_friends, club.HasFriends, Tone::Blue);
    Light(*_helpful, entry.HasHelpfulMembers, Tone::Red);
  }

 private:
  // A mark that is off is dimmed and not hidden, so the marks keep their places from row to row.
  static void Light(Image& mark, bool isOn, const Tone& tone) {
    mark.surface.fill = isOn ? tone.Fill() : Fill(theme::Night.WithAlpha(0.12f));
    theme::IconOf(mark).color = core::Color::White.WithAlpha(isOn ? 1 : 0.6f);
  }

  core::Ref<Image> _badge, _state, _friends, _helpful;
  core::Ref<Text> _name, _league, _trophies, _members;
};

// The column stacks its children in the order of creation, so the order of the steps below is the
// order on the screen from top to bottom.
ClubSearchTabView& ClubSearchTabView::Create() {
  RectTransform& whole = RectTransform::Create("ClubSearchTabView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ClubSearchTabView>();
  RectTransform& column = RectTransform::Create("Column", &whole);
  column.Fill(theme::Margin, 0, theme::Margin, 0);
  column.GetObject().Add<Column>(StackStyle{.spacing = 18, .align = 1, .stretch = true});
  view._createOrJoinClubBanner = &ClubCreateBanner::Create(column, "club_join_banner");
  view.BuildSearch(column);
  view.BuildFilters(column);

  Image& heading = theme::CreateHeading(column, "");
  heading.GetObject().name = "Heading";
  heading.GetRect().SetHints({.least = {-1, 84}, .preferred = {-1, 84}});
  view._heading = &theme::CaptionOf(heading);
  theme::Dress(*view._heading, theme::Title(46));
  view._hints = &RectTransform::Create("Hints", &heading.GetTransform());
  view._hints->SetAnchors({1, 0}, {1, 1});
  view._hints->SetOffsets({-500, 0}, {-16, 0});
  view._hints->GetObject().Add<Row>(StackStyle{.spacing = 10, .align = 1});
  for (const auto& [icon, key] :
       {std::pair("people", "club_hint_friends"), std::pair("heart", "club_hint_helpful")}) {
    theme::CreateIcon(*view._hints, icon, 38).color = theme::Pale;
    CreateLocalizedText(*view._hints, key, theme::Plain(theme::Pale, 28))
        .GetRect()
        .SetHints({.shrinksFirst = true});
  }
  view._notFound =
      &CreateLocalizedText(column, "club_search_none", theme::Strong(theme::PaleGold, 38).Wrapped());
  view._notFound->GetObject().name = "NotFound";

  RectTransform& room = RectTransform::Create("Clubs", &column);
  // The list takes the height that the other parts leave over, but at least 300. The open filter
  // panel therefore shrinks the list and doesn't push it out.
  room.SetHints({.least = {-1, 300}, .preferred = {-1, 300}, .flexible = {-1, 1}});
  view._list = &CreateList(room, 14);
  view._list->SetDelegate(&view);
  // Serves as the template from which GetCellView takes its cells.
  view._clubCell = &CreateListCell(*view._list, "Club");
  // Shares its room with the list; ShowLoading() and ShowClubs() see to it that one of the two is
  // visible.
  view._notice = &LoadingNotice::Create(room);
  return view;
}

void ClubSearchTabView::BuildSearch(RectTransform& column) {
  constexpr float height = 110, button = 130;
  RectTransform& row = RectTransform::Create("Search", &column);
  // The extra 44 below the field hold the line about the minimum length.
  row.SetHints({.least = {-1, height + 44}, .preferred = {-1, height + 44}});
  // Places a button by the distance of its right edge from the row's. For the search button that
  // is 130 + 16 = 146, so its centre lies 146 + 65 = 211 from the edge and it covers 146 to 276,
  // with a gap of 16 to the filter button.
  const auto place = [&](core::Behaviour& widget, float fromRight) {
    theme::Pin(widget, {1, 1}, {-fromRight - button / 2, -height / 2 + 5}, {button, height - 10});
  };
  _filtersButton = &theme::CreateIconButton<AnimatedButton>(row, "settings");
  _filtersButton->GetObject().name = "Filters";
  _filtersButton->Clicked.Add<&ClubSearchTabView::ToggleFilters>(this);
  place(*_filtersButton, 0);
  auto& search = theme::CreateIconButton<AnimatedButton>(row, "search", theme::ButtonStyle::Green);
  search.GetObject().name = "Find";
  search.Clicked.Add<&ClubSearchTabView::SearchClicked>(this);
  place(search, button + 16);

  _searchInputField = &CreateTextField(row, "Input", "club_search_placeholder");
  // Leaves 2 * 146 = 292 on the right, room for both buttons and a gap before each.
  theme::RectOf(*_searchInputField).Fill(0, 44, 2 * (button + 16), 0);
  // The 110 on the right keep the text away from the erase button, which covers 20 to 92 from the
  // field's right edge.
  _searchInputField->text->GetRect().Fill(36, 0, 110, 0);
  _searchInputField->Changed.Add<&ClubSearchTabView::OnInput>(this);
  _searchInputField->Submitted.Add<&ClubSearchTabView::OnSubmitted>(this);
  _eraseButton =
      &theme::CreateIconButton<AnimatedButton>(*_searchInputField, "cross", theme::ButtonStyle::Grey);
  _eraseButton->GetObject().name = "Erase";
  theme::Pin(*_eraseButton, {1, 0.5f}, {-56, 0}, {72, 66});
  _eraseButton->GetObject().Get<Image>()->touchMargin = 14;
  _eraseButton->Clicked.Add<&ClubSearchTabView::OnErase>(this);
  // The field starts out empty, so there is nothing to erase until OnInput sees some text.
  _eraseButton->GetObject().SetActive(false);
  _usage = &theme::CreateText(row, "", theme::Plain(theme::Pale, 30).At(Align::Left));
  _usage->GetRect().SetAnchors({0, 0}, {1, 0});
  _usage->GetRect().SetOffsets({20, 0}, {0, 38});
  _validator = &_searchInputField->GetObject().Add<InputFieldMinLengthValidator>();
  _validator->Revalidation = InputFieldValidator::RevalidationMode::ClearOnEdit;
  _validator->ErrorColor = Tone::Red.light;
}

// Creates the panel's controls without contents or state; CloseFilters() supplies the types,
// switches the friends filter off and hides the panel. Setup() calls it before the first use.
void ClubSearchTabView::BuildFilters(RectTransform& column) {
  _filters = &RectTransform::Create("FilterPanel", &column);
  _filters->GetObject().Add<Column>(StackStyle{.spacing = 12, .stretch = true});
  Image& language = theme::CreatePanel(*_filters, {873, OptionRow::Height}, theme::Row);
  language.GetObject().name = "Language";
  language.GetObject().Add<AnimatedButton>().Clicked.Add<&ClubSearchTabView::LanguageClicked>(this);
  CreateLocalizedText(language, "club_language_label", theme::Strong(theme::Ink, 40).At(Align::Left))
      .GetRect()
      .Fill(28, 0, 520, 0);
  _language = &theme::Pin(theme::CreateText(language, "", theme::Strong(theme::Ink, 40)), {1, 0.5f},
                          {-260, 0}, {300, 90});
  _type = &OptionRow::Create(*_filters, "Type", "club_type_label");
  _type->wrapsAround = true;
  _type->Changed.Add<&ClubSearchTabView::OnType>(this);
  Image& friends = theme::CreatePanel(*_filters, {873, OptionRow::Height}, theme::Row);
  // The row itself is no button; just the switch on it reacts.
  friends.takesTouches = false;
  CreateLocalizedText(friends, "club_only_friends", theme::Strong(theme::Ink, 40).At(Align::Left))
      .GetRect()
      .Fill(28, 0, 360, 0);
  _onlyFriends = &theme::Pin(theme::CreateSwitch(friends), {1, 0.5f}, {-260, 0}, {164, 76});
  _onlyFriends->GetObject().name = "OnlyFriends";
  _onlyFriends->Changed.Add<&ClubSearchTabView::OnlyFriendsChanged>(this);
}

void ClubSearchTabView::Setup(const Services& services, int32_t inputMinLength, bool advancedSearchEnabled) {
  _createOrJoinClubBanner->Setup(services);
  _validator->MinLength = size_t(inputMinLength);
  Localizer::ApplyLocalization(_usage.Get(), "club_search_search_bar_usage", {inputMinLength});
  _filtersButton->SetInteractable(advancedSearchEnabled);
  _filtersButton->GetObject().SetActive(advancedSearchEnabled);
  // Comes at the end, so the tab opens with the panel closed and the filters reset, whatever the
  // player left behind.
  CloseFilters();
}

// Closing means resetting: the choices go back to their defaults, and FiltersClosed tells the
// controller to clear its filter. Hidden filters thus can't go on narrowing a search.
void ClubSearchTabView::CloseFilters() {
  std::vector<LocalizedString> types;
  // The order fixes the row's indexes, and the index 0 passed below selects ClubType::Any.
  for (const ClubType type : {ClubType::Any, ClubType::ApplicationOpen, ClubType::ApplicationRequired})
    types.push_back(Localizer::Localize(ClubTypeView::GetLocalizationKey(type)));
  _type->Setup(std::move(types), 0);
  _onlyFriends->SetOn(false);
  _filters->GetObject().SetActive(false);
  // Raised last, after the controls have been reset, so that the listener's clearing has the final
  // word.
  FiltersClosed();
}

void ClubSearchTabView::ToggleFilters() {
  if (_filters->GetObject().IsActiveSelf())
    CloseFilters();
  else
    _filters->GetObject().SetActive(true);
}

std::string ClubSearchTabView::Input() const { return std::string(core::Trim(_searchInputField->Value())); }

// An empty text is accepted while the filter panel is open, as the filters can then search alone.
// With a minimum of 3, "ab" goes to the validator even if the panel is open. The validator also
// updates the field's error marks, and it is not asked in the case of filters alone.
bool ClubSearchTabView::ValidInput() const {
  const bool filtersOnly = Input().empty() && _filters->GetObject().IsActiveSelf();
  return filtersOnly || _validator->CheckValidAndUpdateIndicators();
}

void ClubSearchTabView::SetSelectedLanguageText(const LocalizedString& text) {
  _language->SetText(text.Text);
}

// Covers deleting by hand as well as the erase button: once the text is empty, SearchCleared
// brings the recommendations back.
void ClubSearchTabView::OnInput(const std::string& text) {
  _eraseButton->GetObject().SetActive(!text.empty());
  if (text.empty()) SearchCleared();
}

void ClubSearchTabView::OnErase() { _searchInputField->SetValue(""); }

// A search with a count of 0 gets a neutral title, which is the case while it loads. One club
// takes the singular text and 12 clubs the plural one, with the number inserted. The other
// headings share the title for recommendations, and NotFound adds its own line below.
void ClubSearchTabView::ShowHeading(Heading heading, size_t found) {
  const bool isSearch = heading == Heading::Found;
  if (!isSearch)
    Localizer::ApplyLocalization(_heading.Get(), "club_search_recommended");
  else if (found == 0)
    Localizer::ApplyLocalization(_heading.Get(), "club_clubs");
  else
    Localizer::ApplyLocalization(
        _heading.Get(),
        found > 1 ? "club_search_search_results_text" : "club_search_search_single_result_text", {found});
  _hints->GetObject().SetActive(!isSearch);
  _notFound->GetObject().SetActive(heading == Heading::NotFound);
}

// Also decides about the banner, which ShowClubs() then leaves as it is.
void ClubSearchTabView::ShowLoading(Heading heading, bool invitesIntoClub) {
  _createOrJoinClubBanner->GetObject().SetActive(invitesIntoClub);
  ShowHeading(heading, 0);
  _list->GetObject().SetActive(false);
  _notice->ShowLoading();
}

void ClubSearchTabView::ShowClubs(std::vector<Entry> clubs, Heading heading, int32_t memberCapacity) {
  // `clubs` is empty after the move, so the count for the heading comes from _clubs.
  _clubs = std::move(clubs);
  _memberCapacity = memberCapacity;
  ShowHeading(heading, _clubs.size());
  _notice->Hide();
  _list->GetObject().SetActive(true);
  // Reloading comes last, since GetCellView reads the entries and the capacity set above.
  _list->Reload();
}

float ClubSearchTabView::GetCellViewSize(RecyclingList&, int) { return ClubSearchClubCellView::CellSize; }

ListCell* ClubSearchTabView::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_clubCell);
  auto& club = WidgetOn<ClubSearchClubCellView>(cell);
  // A recycled cell already has its handler; a second one would report a click twice. The handler
  // asks the cell for its index at the time of the click, because the index known here is outdated
  // once the cell shows another club.
  if (!club.Clicked.HasHandlers()) club.Own(club.Clicked.Add([this, &cell] { OnClub(cell.DataIndex()); }));
  club.Setup(_clubs[size_t(index)], _memberCapacity);
  return &cell;
}

void ClubSearchTabView::OnClub(int index) {
  // A copy, because a handler may cause the list to be replaced while the event is still running.
  // at() throws if the index is out of range.
  const metagame::ClubSearchResult club = _clubs.at(size_t(index)).Club;
  ClubClicked(club);
}

}  // namespace ui
