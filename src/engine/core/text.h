#pragma once

namespace core {

std::string_view Trim(std::string_view text);                     // white space off both ends
bool IsBlank(std::string_view text);                              // empty or white space only
bool EqualsIgnoringCase(std::string_view a, std::string_view b);  // ASCII letters
size_t FindIgnoringCase(std::string_view text, std::string_view part, size_t from = 0);  // npos: not there

std::vector<std::string_view> Split(std::string_view text, char separator);  // keeps empty parts
std::string Replace(std::string_view text, std::string_view part, std::string_view by);

template <class Range>
std::string Join(const Range& parts, std::string_view separator) {
  std::string text;
  bool first = true;
  for (const auto& part : parts) {
    if (!std::exchange(first, false)) text += separator;
    text += part;
  }
  return text;
}

// Reads the whole text as a number, with a point for decimals. Returns nullopt if it holds anything else, or
// if the number is out of range.
template <class T>
requires std::is_arithmetic_v<T> std::optional<T> ParseNumber(std::string_view text) {
  if (text.starts_with('+')) text.remove_prefix(text.starts_with("+-") ? 0 : 1);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace core
