#pragma once

namespace foundation {

// As operators read them, whatever the player speaks.
std::string EnglishLanguageName(const std::string& code);   // "German" for "de"
std::string EnglishCountryName(const std::string& region);  // "Austria" for "AT"

}  // namespace foundation
