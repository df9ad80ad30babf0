/*
 * Holds the selected language for the whole program. The id is read from the preferences on first
 * use, with the device's language as the default, and its LanguageInfo is looked up when first
 * needed. SetSelectedLanguageId saves a new id and drops the old info, so the two can't disagree.
 */
#include "ui/kit/localization/selected_language_cache.h"

#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "foundation/device/region.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localization_data.h"

namespace ui {
namespace {

constexpr std::string_view kPreference = "Localization.SelectedLanguage";

std::string selected;
std::optional<LanguageInfo> selectedInfo;

}  // namespace

const std::string& SelectedLanguageCache::GetSelectedLanguageId() {
  // Empty means not read yet. If no default is found either, it stays empty and the next call
  // tries again.
  if (selected.empty()) selected = core::Preferences::GetText(kPreference, GetDefaultLanguageId());
  return selected;
}

const LanguageInfo* SelectedLanguageCache::GetSelectedLanguageInfo() {
  // A failed search isn't remembered, so a language that becomes supported later is still found.
  if (!selectedInfo)
    if (const auto* info =
            LanguageInfo::FindLanguageInfo(Localization::GetSupportedLanguages(), GetSelectedLanguageId()))
      selectedInfo = *info;
  // Points into the cache: the pointer is no longer valid after a change of language or a Reset.
  return selectedInfo ? &*selectedInfo : nullptr;
}

LanguageEnum SelectedLanguageCache::GetSelectedLanguageEnum() {
  const LanguageInfo* info = GetSelectedLanguageInfo();
  return info ? info->Language : LanguageEnum::Unknown;
}

void SelectedLanguageCache::SetSelectedLanguageId(const std::string& id) {
  if (id == selected) return;
  core::Preferences::SetText(kPreference, id);
  selected = id;
  selectedInfo.reset();
}

const LanguageInfo* SelectedLanguageCache::GetDefaultLanguageInfo() {
  const auto supported = Localization::GetSupportedLanguages();
  const std::string language = foundation::Region::Locale();
  // Goes from the exact to the general: for "pt" in the region "BR" it tries "pt-BR", then "pt",
  // then the aliases, and at last English.
  if (const auto* info = LanguageInfo::FindLanguageInfo(supported, language + "-" + foundation::Region::Id()))
    return info;
  if (const auto* info = LanguageInfo::FindLanguageInfo(supported, language)) return info;
  constexpr std::pair<std::string_view, LanguageEnum> Aliases[] = {{"en", LanguageEnum::English},
                                                                   {"zh", LanguageEnum::ChineseSimplified}};
  // Finds the language by its enum value, so "zh" matches Simplified Chinese whatever id that has
  // in the supported list.
  for (const auto& [code, meant] : Aliases)
    if (core::EqualsIgnoringCase(code, language))
      if (const auto* info = LanguageInfo::FindLanguageInfo(supported, meant)) return info;
  return LanguageInfo::FindLanguageInfo(supported, LocalizationData::Get().englishLangId);
}

std::string SelectedLanguageCache::GetDefaultLanguageId() {
  const LanguageInfo* info = GetDefaultLanguageInfo();
  return info ? info->Id : "";
}

void SelectedLanguageCache::Reset() {
  selected.clear();
  selectedInfo.reset();
}

}  // namespace ui
