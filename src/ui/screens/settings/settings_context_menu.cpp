/*
 * Shows a popup with a list of options, one of them ticked. The controller numbers the options and
 * hands them to the view; a selection comes back through the view's Selected event, is stored and
 * moves the tick. The caller reads the stored index once the popup has closed.
 */
#include "ui/screens/settings/settings_context_menu.h"

#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

SettingsContextMenuView& SettingsContextMenuView::Create(const LocalizedString& title) {
  auto& view = ListSelectPopupView::Create<SettingsContextMenuView>("SettingsContextMenu", "", 1900);
  view.SetTitle(title);
  view.CloseOnBackgroundTouch();
  return view;
}

// Creates the parts of a cell that don't depend on the option; SetupCell fills them in and may run
// again for the same cell.
void SettingsContextMenuView::BuildCell(ListSelectPopupViewCell& cell) {
  theme::CreateText(cell, "", theme::Strong(theme::Ink, 46).At(Align::Left)).GetRect().Fill(40, 0, 120, 0);
  Image& tick = theme::Pin(theme::CreateIcon(cell, "check"), {1, 0.5f}, {-66, 0}, {72, 72});
  tick.GetObject().name = "Tick";
  tick.color = theme::Tone::Blue.dark;
}

// Sets both looks in full, so a cell that was chosen before loses its border, colour and tick.
void SettingsContextMenuView::SetupCell(ListSelectPopupViewCell& cell, const SettingsOption& option) {
  const bool isChosen = option.Index == _currentSelected;
  cell.GetObject().name = "Option" + std::to_string(option.Index);
  cell.GetObject().Get<Image>()->surface =
      isChosen ? Surface(ui::Fill(core::Color::White), 24).Border(6, theme::Tone::Blue.dark) : theme::Row;
  Text& name = theme::CaptionOf(cell);
  name.look.fill = isChosen ? theme::Tone::Blue.dark : theme::Ink;
  Localizer::ApplyLocalization(&name, option.Name);
  // Finds the tick by the name BuildCell gave it, so the two must match.
  cell.GetTransform().Find("Tick")->GetObject().SetActive(isChosen);
}

// The cells compare themselves with the index, so it must be set before they are refreshed.
void SettingsContextMenuView::SetCurrentSelected(int32_t index) {
  _currentSelected = index;
  RefreshCells();
}

// Starts with the caller's selection, which therefore remains the result if the player picks
// nothing.
SettingsContextMenuViewController::SettingsContextMenuViewController(const LocalizedString& title,
                                                                     std::span<const LocalizedString> options,
                                                                     int32_t selected)
    : PopupViewController(SettingsContextMenuView::Create(title)), _currentSelected(selected) {
  std::vector<SettingsOption> elements;
  // The size before the insertion is the option's index: 0 for the first, 1 for the second.
  for (const LocalizedString& option : options) elements.push_back({int32_t(elements.size()), option});
  TView().SetupElements(std::move(elements));
  TView().SetCurrentSelected(selected);
  TView().Selected.Add<&SettingsContextMenuViewController::OnSelected>(this);
}

// Keeps the controller's result and the view's highlight the same. It doesn't close the popup
// itself.
void SettingsContextMenuViewController::OnSelected(const SettingsOption& option) {
  _currentSelected = option.Index;
  TView().SetCurrentSelected(option.Index);
}

std::shared_ptr<SettingsContextMenuViewController> CreateSettingsContextMenuViewController(
    const LocalizedString& title, std::span<const LocalizedString> options, int32_t selected) {
  return core::Make<SettingsContextMenuViewController>(title, options, selected);
}

}  // namespace ui
