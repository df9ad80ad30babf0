#include "engine/core/enumeration.h"

namespace core {

thread_local int64_t detail::Enumerator::next;
thread_local std::vector<int64_t>* detail::Enumerator::recorded;

namespace {
// "Coins, Gems = Pair(1, 2), Card" gives Coins, Gems, Card.
std::vector<std::string_view> NamesOf(std::string_view declaration) {
  std::vector<std::string_view> names;
  int depth = 0;
  size_t start = 0;
  for (size_t i = 0; i <= declaration.size(); ++i) {
    const char c = i < declaration.size() ? declaration[i] : ',';
    if (c == '(') ++depth;
    if (c == ')') --depth;
    if (c != ',' || depth > 0) continue;
    std::string_view part = declaration.substr(start, i - start);
    start = i + 1;
    const size_t first = part.find_first_not_of(" \n\t");
    if (first == std::string_view::npos) continue;  // a trailing comma
    part.remove_prefix(first);
    names.push_back(part.substr(0, part.find_first_of(" =\n\t")));
  }
  return names;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(
      a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}
}  // namespace

EnumTable::EnumTable(std::string_view declaration, std::span<const int64_t> values) {
  const auto names = NamesOf(declaration);
  for (size_t i = 0; i < names.size(); ++i) {
    _members.push_back({names[i], values[i]});
    _byValue.try_emplace(values[i], i);
    _byName.try_emplace(names[i], i);
  }
}

std::string_view EnumTable::Name(int64_t value) const {
  const auto found = _byValue.find(value);
  return found == _byValue.end() ? std::string_view() : _members[found->second].name;
}

std::optional<int64_t> EnumTable::Parse(std::string_view name) const {
  const auto found = _byName.find(name);
  return found == _byName.end() ? std::nullopt : std::optional(_members[found->second].value);
}

std::optional<int64_t> EnumTable::ParseIgnoringCase(std::string_view name) const {
  if (const auto exact = Parse(name)) return exact;
  for (const EnumMember& member : _members)
    if (EqualIgnoringCase(member.name, name)) return member.value;
  return std::nullopt;
}

}  // namespace core
