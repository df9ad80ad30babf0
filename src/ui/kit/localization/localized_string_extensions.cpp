#include "ui/kit/localization/localized_string_extensions.h"

#include <unicode/ucasemap.h>

#include "engine/core/utf8.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"

namespace ui {
namespace {

std::string ChangeCase(std::string_view text, LanguageEnum language, auto change) {
  UErrorCode error = U_ZERO_ERROR;
  const std::unique_ptr<UCaseMap, decltype(&ucasemap_close)> rules(
      ucasemap_open(GetCultureInfo(language).c_str(), 0, &error), ucasemap_close);
  std::string changed(text.size() * 3, '\0');  // no letter grows more
  const int32_t length = change(rules.get(), changed.data(), static_cast<int32_t>(changed.size()),
                                text.data(), static_cast<int32_t>(text.size()), &error);
  if (U_FAILURE(error)) return std::string(text);
  changed.resize(length);
  return changed;
}

}  // namespace

std::string GetCultureInfo(LanguageEnum language) {
  const LanguageInfo* info = LanguageInfo::FindLanguageInfo(Localization::GetSupportedLanguages(), language);
  return info ? info->CultureInfo : "";
}

LocalizedString ToUpper(const LocalizedString& text) {
  return {ChangeCase(text.Text, text.Language, ucasemap_utf8ToUpper), text.Language};
}

LocalizedString ToLower(const LocalizedString& text) {
  return {ChangeCase(text.Text, text.Language, ucasemap_utf8ToLower), text.Language};
}

LocalizedString ToTitleCase(const LocalizedString& text) {
  return {ChangeCase(text.Text, text.Language, ucasemap_utf8ToTitle), text.Language};
}

LocalizedString ToFirstUpper(const LocalizedString& text) {
  const std::string lower = ToLower(text).Text;
  const std::string_view first = core::utf8::Prefix(lower, 1);
  return {ChangeCase(first, text.Language, ucasemap_utf8ToUpper) + lower.substr(first.size()), text.Language};
}

LocalizedString ToProcessingMode(const LocalizedString& text, TextProcessingMode mode) {
  switch (mode) {
    case TextProcessingMode::AllUpperCase: return ToUpper(text);
    case TextProcessingMode::AllLowerCase: return ToLower(text);
    case TextProcessingMode::FirstUpperCase: return ToFirstUpper(text);
    case TextProcessingMode::TitleCase: return ToTitleCase(text);
    case TextProcessingMode::None: break;
  }
  return text;
}

LocalizedString ToLocalizedString(std::string_view key) { return Localizer::Localize(key); }
LocalizedString ToLocalizedStringWithArguments(std::string_view key, std::span<const core::Token> tokens) {
  return Localizer::Localize(key, tokens);
}

}  // namespace ui
