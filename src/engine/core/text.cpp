/*
 * Compares, searches and splits text by way of views: what Trim and Split return points into the
 * caller's characters and is valid only as long as they are. Replace builds a new string instead.
 */
#include "engine/core/text.h"

namespace core {
namespace {

constexpr std::string_view kWhiteSpace = " \t\r\n\v\f";
char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

}  // namespace

std::string_view Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(kWhiteSpace);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(kWhiteSpace) - first + 1);
}

bool IsBlank(std::string_view text) { return text.find_first_not_of(kWhiteSpace) == std::string_view::npos; }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, Lower, Lower);
}

size_t FindIgnoringCase(std::string_view text, std::string_view part, size_t from) {
  if (from > text.size()) return text.npos;
  const auto found = std::ranges::search(text.substr(from), part, {}, Lower, Lower);
  // An empty range means not found, except for an empty part, which matches right at `from`. The
  // position counts from the start of the whole text.
  return found.empty() && !part.empty() ? text.npos : found.begin() - text.begin();
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (;;) {
    const size_t end = text.find(separator);
    parts.push_back(text.substr(0, end));
    if (end == std::string_view::npos) return parts;
    // Skips the separator too: "a,,b" gives "a", "" and "b", and an empty text gives one empty
    // part.
    text.remove_prefix(end + 1);
  }
}

std::string Replace(std::string_view text, std::string_view part, std::string_view by) {
  // An empty part would match at 0 for ever without shortening the text.
  if (part.empty()) return std::string(text);
  std::string out;
  for (;;) {
    const size_t at = text.find(part);
    out += text.substr(0, at);
    if (at == std::string_view::npos) return out;
    out += by;
    text.remove_prefix(at + part.size());
  }
}

}  // namespace core
