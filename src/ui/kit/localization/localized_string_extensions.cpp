/*
 * Changes the letter case of localized texts with ICU and leaves the markup between < and >
 * untouched. ToUpper, ToLower and ToTitleCase pass ChangeCase the matching ICU function, and the
 * result keeps the language of its source. ToProcessingMode picks one of these functions by its
 * mode, and LocalizeWithPreprocessing applies it to the text of a key.
 */
#include "ui/kit/localization/localized_string_extensions.h"

#include <unicode/ucasemap.h>

#include "engine/core/utf8.h"
#include "ui/kit/localization/localization.h"

namespace ui {
namespace {

// Returns the language's locale, or an empty string if the game isn't offered in that language.
std::string GetCultureInfo(LanguageEnum language) {
  const LanguageInfo* info = LanguageInfo::FindLanguageInfo(Localization::GetSupportedLanguages(), language);
  return info ? info->CultureInfo : "";
}

std::string ChangeCase(std::string_view text, LanguageEnum language, auto change) {
  UErrorCode error = U_ZERO_ERROR;
  const std::unique_ptr<UCaseMap, decltype(&ucasemap_close)> rules(
      ucasemap_open(GetCultureInfo(language).c_str(), 0, &error), ucasemap_close);
  std::string all;
  while (!text.empty()) {  // tags stay as they are
    // Without a <, `open` is npos and the search for > from there fails too. Then the rest, like a
    // < that is never closed, counts as plain text.
    const size_t open = text.find('<'), close = text.find('>', open);
    const size_t tag = close == text.npos ? text.size() : open;
    std::string changed(tag * 3, '\0');  // the most that a change of case can need
    const int32_t length = change(rules.get(), changed.data(), static_cast<int32_t>(changed.size()),
                                  text.data(), static_cast<int32_t>(tag), &error);
    // Also catches a failed ucasemap_open, since ICU functions do nothing once `error` holds a
    // failure. The part already changed is kept, and the rest is returned as it was.
    if (U_FAILURE(error)) return all + std::string(text);
    all.append(changed, 0, size_t(length));
    if (tag == text.size()) break;
    // For "play <b>now", `tag` is 5: "PLAY " and "<b>" are appended, and "now" is left for the
    // next round.
    all += text.substr(tag, close + 1 - tag);
    text.remove_prefix(close + 1);
  }
  return all;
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
  // `first` points into `lower`, which must outlive it. Its size counts bytes, so a two-byte é is
  // split off whole.
  const std::string_view first = core::utf8::Prefix(lower, 1);
  return {ChangeCase(first, text.Language, ucasemap_utf8ToUpper) + lower.substr(first.size()), text.Language};
}

LocalizedString ToTitleCase(const LocalizedString& text) {
  return {ChangeCase(text.Text, text.Language, ucasemap_utf8ToTitle), text.Language};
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

LocalizedString LocalizeWithPreprocessing(std::string_view key, TextProcessingMode mode,
                                          Localizer::TokenList tokens) {
  return ToProcessingMode(Localizer::Localize(key, tokens), mode);
}

}  // namespace ui
