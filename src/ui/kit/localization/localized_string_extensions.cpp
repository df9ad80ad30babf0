#include "ui/kit/localization/localized_string_extensions.h"

#include <unicode/ucasemap.h>

#include "engine/core/utf8.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"

namespace ui {
namespace {

// The locale of a language that the game is offered in, otherwise none.
std::string GetCultureInfo(LanguageEnum language) {
  const LanguageInfo* info = LanguageInfo::FindLanguageInfo(Localization::GetSupportedLanguages(), language);
  return info ? info->CultureInfo : "";
}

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

LocalizedString ToUpper(const LocalizedString& text) {
  return {ChangeCase(text.Text, text.Language, ucasemap_utf8ToUpper), text.Language};
}

LocalizedString ToLower(const LocalizedString& text) {
  return {ChangeCase(text.Text, text.Language, ucasemap_utf8ToLower), text.Language};
}

LocalizedString ToFirstUpper(const LocalizedString& text) {
  const std::string lower = ToLower(text).Text;
  const std::string_view first = core::utf8::Prefix(lower, 1);
  return {ChangeCase(first, text.Language, ucasemap_utf8ToUpper) + lower.substr(first.size()), text.Language};
}

}  // namespace ui
