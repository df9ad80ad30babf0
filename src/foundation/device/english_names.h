#pragma once

namespace foundation {

// English names for operators, whatever language the player uses.
std::string EnglishLanguageName(const std::string& code);   // "German" for "de"
std::string EnglishCountryName(const std::string& region);  // "Austria" for "AT"

}  // namespace foundation
