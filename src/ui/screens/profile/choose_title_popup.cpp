/*
 * Shows the titles a player owns and lets them wear one or take it off. Clicks travel from a cell
 * through the view's event to the controller, which asks the titles cache for the change. The
 * controller does not touch the view then: the cache's observer calls Setup with the new state, so
 * the popup follows the cache. Setup can run many times and reuses the cells it has made.
 */
#include "ui/screens/profile/choose_title_popup.h"

#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/player_title.h"

namespace ui {

ProfileChooseTitlePopupView& ProfileChooseTitlePopupView::Create() {
  auto& view =
      PopupView::Create<ProfileChooseTitlePopupView>("ProfileChooseTitlePopupView", "choose_title_title");
  Image& stage = theme::CreatePanel(view.Panel(), {873, 250}, theme::CardSurface(theme::Tone::Common));
  stage.takesTouches = false;
  stage.GetRect().SetHints({.least = {873, 230}, .preferred = {873, 230}});
  stage.GetObject().Add<Column>(StackStyle{.spacing = 20, .padding = Padding::Sides(30, 20)});
  view._selected = &PlayerTitleView::Create(stage);
  view._selectedDescription = &theme::CreateText(stage, "", theme::Strong(core::Color::White, 40).Wrapped());
  // Gets no layout yet, since the number of columns depends on how many titles Setup receives.
  view._titles = &RectTransform::Create("Titles", &view.Panel());
  view._unequipButton = &view.AddButton("Unequip", "choose_title_none", view.UnequipClicked);
  return view;
}

void ProfileChooseTitlePopupView::Setup(const Services& services, std::span<const match::PlayerTitle> titles,
                                        std::string_view selectedId) {
  // Up to 10 titles stand in one column, and 11 or more in two. The choice is made before the
  // first cell exists, and once there are cells it stays.
  constexpr size_t maxInSingleColumn = 10;
  if (_cells.empty())
    _titles->GetObject().Add<Grid>(GridStyle{.columns = titles.size() > maxInSingleColumn ? 2 : 1,
                                             .cell = PlayerTitleView::Size,
                                             .spacing = {24, 20}});
  // Adds just the cells that are lacking: with 3 cells and 5 titles it makes two. A cell is
  // connected once, on creation, and passes its click straight on to the view's own event.
  while (_cells.size() < titles.size()) {
    PlayerTitleView& cell = PlayerTitleView::Create(*_titles);
    cell.Selected.Add<&ProfileChooseTitlePopupView::TitleSelected>(this);
    _cells.emplace_back(&cell);
  }
  // Stays null if no title has the selected id, which gives the empty look below. It points into
  // `titles`, so it must not outlive this call.
  const match::PlayerTitle* worn = nullptr;
  for (size_t i = 0; i < titles.size(); ++i) {
    const bool isSelected = titles[i].Id == selectedId;
    if (isSelected) worn = &titles[i];
    _cells[i]->SetupSelectable(titles[i], isSelected);
    _cells[i]->LoadArt(services);
    _cells[i]->GetObject().name = titles[i].LocalizationKey;
  }
  if (worn) {
    _selected->Setup(*worn, /*enableTooltip=*/false);
    _selected->LoadArt(services);
  } else {
    _selected->SetupEmpty();
  }
  Localizer::ApplyLocalization(_selectedDescription.Get(), worn ? PlayerTitleView::Describe(*worn)
                                                                : Localizer::Localize("select_a_title"));
  // Taking a title off makes sense only while one is worn.
  _unequipButton->GetObject().SetActive(worn != nullptr);
}

ProfileChooseTitlePopupViewController::ProfileChooseTitlePopupViewController(const Services& services)
    : PopupViewController(ProfileChooseTitlePopupView::Create()), _services(services) {
  TView().TitleSelected.Add<&ProfileChooseTitlePopupViewController::OnTitleSelected>(this);
  TView().UnequipClicked.Add<&ProfileChooseTitlePopupViewController::OnUnequipTitle>(this);
  // Nothing else fills the view: the constructor makes no call to Setup itself. The callback uses
  // `this`, so the connection is kept as a member.
  _titlesChanged = _services->Caches->PlayerTitlesCache->AddCacheObserverCallback(
      [this](const metagame::MetagamePlayerTitlesCache& titles) {
        TView().Setup(_services, titles.OwnedTitles(), titles.EquippedTitleId());
      });
}

// Does not wait for the result. The new selection appears when the cache notifies its observer.
void ProfileChooseTitlePopupViewController::OnTitleSelected(const std::string& id) {
  _services->Caches->PlayerTitlesCache->EquipTitle(id).Forget();
}

void ProfileChooseTitlePopupViewController::OnUnequipTitle() {
  _services->Caches->PlayerTitlesCache->UnequipTitle().Forget();
}

// Lets callers open the popup with nothing but the services.
std::shared_ptr<ProfileChooseTitlePopupViewController> CreateProfileChooseTitlePopupViewController(
    const Services& services) {
  return core::Make<ProfileChooseTitlePopupViewController>(services);
}

}  // namespace ui
