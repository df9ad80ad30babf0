#pragma once

namespace core::utf8 {

inline constexpr char32_t kReplacement = 0xFFFD;

// Takes the first character off the text. A broken one reads as U+FFFD and costs one byte.
char32_t Take(std::string_view& text);
void Append(std::string& text, char32_t character);

bool IsValid(std::string_view text);
std::string Sanitized(std::string_view text);  // broken bytes replaced

std::u32string Characters(std::string_view text);
std::string Text(std::u32string_view characters);
size_t Length(std::string_view text);       // in characters
size_t Utf16Length(std::string_view text);  // in UTF-16 units, which the back end's limits count

// The first `count` characters.
std::string_view Prefix(std::string_view text, size_t count);

// Latin, Greek and Cyrillic letters; everything else stays.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);

}  // namespace core::utf8
