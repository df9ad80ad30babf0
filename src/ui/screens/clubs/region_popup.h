#pragma once

#include "ui/kit/localization/language_info.h"
#include "ui/kit/popup/list_select_popup.h"

namespace ui {

// The languages that clubs speak.
class ClubRegionPopupView : public ListSelectPopupView<LanguageInfo> {
 protected:
  using ListSelectPopupView::SetupCell;
  void SetupCell(ListSelectPopupViewCell& cell, const LanguageInfo& language) override;
};

class ClubRegionPopupViewController final
    : public ListSelectPopupViewController<ClubRegionPopupView, LanguageInfo> {
 public:
  explicit ClubRegionPopupViewController(bool allowsAny);

 protected:
  std::vector<LanguageInfo> GetElements() override;

 private:
  const bool _allowRegionAny;
};

// With `allowsAny`, the first entry has no id and stands for all languages.
std::shared_ptr<ClubRegionPopupViewController> CreateClubRegionPopupViewController(bool allowsAny);

}  // namespace ui
