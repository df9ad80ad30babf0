#include "foundation/device/english_names.h"

#include <unicode/uloc.h>

#include "engine/core/utf8.h"

namespace foundation {

static std::string EnglishName(const std::string& locale, decltype(&uloc_getDisplayCountry) get) {
  char16_t name[80];
  UErrorCode error = U_ZERO_ERROR;
  const int32_t length = get(locale.c_str(), "en", name, std::size(name), &error);
  std::string text;
  if (U_SUCCESS(error))
    for (const char16_t letter : std::u16string_view(name, static_cast<size_t>(length)))
      core::utf8::Append(text, letter);
  return text;
}

std::string EnglishLanguageName(const std::string& code) {
  return EnglishName(code, uloc_getDisplayLanguage);
}
std::string EnglishCountryName(const std::string& region) {
  return EnglishName("_" + region, uloc_getDisplayCountry);
}

}  // namespace foundation
