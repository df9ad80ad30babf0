#include "ui/kit/localization/localization_support.h"

namespace ui {

std::string LocalizationSupport::ApplyLanguageSupport(std::string_view text, LanguageEnum, bool) {
  return std::string(text);
}

std::string LocalizationSupport::RemoveUnnecessaryHtmlQuotes(std::string text) {
  constexpr std::string_view Quoted = "<color=\"#";
  for (size_t tag = text.find(Quoted); tag != text.npos; tag = text.find(Quoted, tag + 1)) {
    const size_t end = text.find('>', tag);
    if (end == text.npos) break;
    text.erase(std::remove(text.begin() + tag, text.begin() + end, '"'), text.begin() + end);
  }
  return text;
}

}  // namespace ui
