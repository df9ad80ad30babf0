/*
 * Lets the player pick one of a tournament's leagues from a row of cells, and shows lines of text
 * that explain why a league is closed. SetLeagues builds the cells; a click on one goes through
 * Select, which restyles the whole row, and then out through the Selected event. The text panel is
 * independent of the row and gets its lines from its user.
 */
#include "ui/screens/tournament/league_selector.h"

#include "engine/ui/layout.h"
#include "metagame/model/leagues/league_utils.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

TournamentLeagueViewCell& TournamentLeagueViewCell::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("League", &parent.transform);
  // Each cell has the same flexible width, so the leagues share the row evenly.
  whole.SetHints({.flexible = {1, -1}});
  auto& cell = whole.GetObject().Add<TournamentLeagueViewCell>();
  cell._ground = &theme::CreatePanel(whole, {}, {});
  cell._leagueImage = &theme::CreateIcon(whole, "");
  cell._leagueName = &theme::CreateText(whole, "", theme::Strong(theme::Ink, 40).Capitals());
  cell._leagueName->GetRect().Fill(12, 12, 12, 190);
  cell._lock = &theme::Pin(theme::CreateIcon(whole, "gold_lock"), {0.5f, 0.5f}, {0, -44}, {76, 76});
  cell._ground->GetObject().Add<AnimatedButton>().Clicked.Add<&TournamentLeagueViewCell::Clicked>(&cell);
  // The ground was created without a surface, so this gives the cell its first look.
  cell.SetSelected(false);
  return cell;
}

void TournamentLeagueViewCell::Setup(const metagame::TournamentLeague& league, bool isLocked) {
  GetObject().name = league.Type;
  _leagueImage->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(league.Type).SpriteName);
  _leagueImage->color = isLocked ? theme::Rgb(0x8FA0C0) : core::Color::White;
  _lock->GetObject().SetActive(isLocked);
  Localizer::ApplyLocalization(_leagueName.Get(), league.NameKey);
  // A league can be locked for the player and still be clickable: the lock and grey tint follow
  // `isLocked`, while the button is disabled only if entry is blocked for the league itself.
  _ground->GetObject().Get<AnimatedButton>()->SetInteractable(!league.EntryBlocked);
}

void TournamentLeagueViewCell::SetSelected(bool selected) {
  _ground->surface = selected ? Surface({core::Color::White, theme::Rgb(0xDCE7FA)}, 30)
                                    .Border(8, theme::Rgb(0xFFC94A))
                                    .Shadow(10, 6)
                              : Surface(theme::Night.WithAlpha(0.45f), 28);
  // An unselected cell is inset by 24 at top and bottom. In a row 256 high its ground is 208 high,
  // while the selected one takes the full 256.
  const float edge = selected ? 0.f : 24.f;
  _ground->GetRect().Fill(0, edge, 0, edge);
  // The selected league's image is larger and sits 26 higher, which makes room for the name below
  // it.
  theme::Place(*_leagueImage, {0, selected ? 26.f : 0.f}, core::Vector2{1, 1} * (selected ? 168.f : 136.f));
  _leagueName->GetObject().SetActive(selected);
}

TournamentLeagueSelectorView& TournamentLeagueSelectorView::Create(theme::Parent parent) {
  RectTransform& row = RectTransform::Create("Leagues", &parent.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 16, .stretch = true});
  return row.GetObject().Add<TournamentLeagueSelectorView>();
}

// Replaces all cells. The new ones start unselected, so call Select afterwards to highlight one.
void TournamentLeagueSelectorView::SetLeagues(
    std::span<const metagame::TournamentLeague> leagues,
    const std::function<bool(const metagame::TournamentLeague&)>& isLocked) {
  for (const auto& [type, cell] : _cells) cell->GetObject().DestroyNow();
  _cells.clear();
  for (const metagame::TournamentLeague& league : leagues) {
    auto& cell = TournamentLeagueViewCell::Create(*this);
    // For a league with blocked entry, `isLocked` isn't called at all.
    cell.Setup(league, league.EntryBlocked || isLocked(league));
    // Captures the type by value, because the span of leagues needn't outlive this call. The row
    // is restyled before Selected is raised, so listeners find it up to date.
    cell.Own(cell.Clicked.Add([this, type = league.Type] {
      Select(type);
      Selected(type);
    }));
    _cells.emplace_back(league.Type, &cell);
  }
}

// Doesn't raise Selected, so it can be called from code without setting off a listener. A type
// that no cell has leaves every cell unselected.
void TournamentLeagueSelectorView::Select(std::string_view type) {
  for (const auto& [each, cell] : _cells) cell->SetSelected(each == type);
}

TournamentBlockerView& TournamentBlockerView::Create(theme::Parent parent) {
  Image& ground = theme::CreatePanel(parent, {}, Surface(theme::Rgb(0x8E1424, 0.96f), 26));
  ground.GetObject().name = "Blocked";
  ground.GetObject().Add<Column>(StackStyle{.spacing = 0, .padding = Padding::Sides(24, 8), .stretch = true});
  auto& view = ground.GetObject().Add<TournamentBlockerView>();
  theme::Lettering lettering = theme::Strong(core::Color::White, 34);
  lettering.style.leastScale = 0.5f;
  for (core::Ref<Text>& text : view._texts) text = &theme::CreateText(ground, "", lettering);
  // Hidden until SetText gets at least one line.
  ground.GetObject().SetActive(false);
  return view;
}

void TournamentBlockerView::SetText(std::span<const LocalizedString> lines) {
  GetObject().SetActive(!lines.empty());
  // Goes through all three texts, so those left over from a longer message are hidden. Lines
  // beyond the third aren't shown.
  for (size_t i = 0; i < _texts.size(); ++i) {
    _texts[i]->GetObject().SetActive(i < lines.size());
    if (i < lines.size()) Localizer::ApplyLocalization(_texts[i].Get(), lines[i]);
  }
}

}  // namespace ui
