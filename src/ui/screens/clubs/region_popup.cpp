/*
 * Fills a selection popup with the supported languages, optionally headed by an entry for any
 * language, and writes the display name of a language into its cell.
 */
#include "ui/screens/clubs/region_popup.h"

#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

void ClubRegionPopupView::SetupCell(ListSelectPopupViewCell& cell, const LanguageInfo& language) {
  theme::CaptionOf(cell).SetText(language.DisplayName);
}

ClubRegionPopupViewController::ClubRegionPopupViewController(bool allowsAny)
    : ListSelectPopupViewController(
          ClubRegionPopupView::Create<ClubRegionPopupView>("ClubRegionPopupView", "club_language_label")),
      _allowRegionAny(allowsAny) {}

std::vector<LanguageInfo> ClubRegionPopupViewController::GetElements() {
  std::vector<LanguageInfo> languages;
  // Sets just the display name, so the id stays empty; ClubSearchTabViewController::SelectLanguage
  // tells this entry from a real language by that. Being pushed before the supported languages are
  // inserted keeps it on top.
  if (_allowRegionAny) languages.push_back({.DisplayName = Localizer::Localize("club_Language_any").Text});
  const auto supported = Localization::GetSupportedLanguages();
  languages.insert(languages.end(), supported.begin(), supported.end());
  return languages;
}

std::shared_ptr<ClubRegionPopupViewController> CreateClubRegionPopupViewController(bool allowsAny) {
  return core::Make<ClubRegionPopupViewController>(allowsAny);
}

}  // namespace ui
