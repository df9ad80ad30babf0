/*
 * Declares a popup list of localized options and the controller that opens it for a caller. The
 * view builds and fills the cells, while the controller takes the pick and hands it out through
 * CurrentSelected(). Each of the two holds its own index of the current option.
 */
#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/kit/popup/list_select_popup.h"

namespace ui {

struct SettingsOption {
  int32_t Index = 0;
  LocalizedString Name;
};

// Lets the player choose one of several options. The choice counts once the menu is closed, in whichever way.
class SettingsContextMenuView : public ListSelectPopupView<SettingsOption> {
 public:
  SettingsContextMenuView() { CellViewSize = {0, 120}; }
  static SettingsContextMenuView& Create(const LocalizedString& title);

  void SetCurrentSelected(int32_t index);

 protected:
  void BuildCell(ListSelectPopupViewCell& cell) override;
  void SetupCell(ListSelectPopupViewCell& cell, const SettingsOption& option) override;

 private:
  int32_t _currentSelected = 0;
};

class SettingsContextMenuViewController final : public PopupViewController<SettingsContextMenuView> {
 public:
  // The span doesn't own the strings, so whatever the menu needs after construction has to be
  // copied here.
  SettingsContextMenuViewController(const LocalizedString& title, std::span<const LocalizedString> options,
                                    int32_t selected);

  int32_t CurrentSelected() const { return _currentSelected; }

 private:
  void OnSelected(const SettingsOption& option);

  // Has no default, unlike the view's index, so the constructor must set it.
  int32_t _currentSelected;
};

std::shared_ptr<SettingsContextMenuViewController> CreateSettingsContextMenuViewController(
    const LocalizedString& title, std::span<const LocalizedString> options, int32_t selected);

}  // namespace ui
