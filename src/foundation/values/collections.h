#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/text.h"

namespace foundation {

namespace detail {
template <core::NamedEnum E>
E Neighbour(E value, int step) {
  std::vector<uint64_t> values;
  for (const core::EnumMember& member : core::Members<E>())
    values.push_back(static_cast<uint64_t>(member.value));
  std::ranges::sort(values);
  const auto count = std::ssize(values);
  const auto found = std::ranges::find(values, static_cast<uint64_t>(value));
  // An undeclared value counts as before the first and behind the last.
  const auto at = found == values.end() ? (step > 0 ? -1 : count) : found - values.begin();
  return static_cast<E>(values[static_cast<size_t>((at + step + count) % count)]);
}
}  // namespace detail

// Returns the next or previous enumerator by value. After the last comes the first.
template <core::NamedEnum E>
E Next(E value) {
  return detail::Neighbour(value, 1);
}
template <core::NamedEnum E>
E Prev(E value) {
  return detail::Neighbour(value, -1);
}

// Removes the first match from a list and returns it. Returns nullopt if there is none.
template <class T, std::predicate<const T&> Matches>
std::optional<T> GetAndRemove(std::vector<T>& list, Matches matches) {
  const auto found = std::ranges::find_if(list, matches);
  if (found == list.end()) return std::nullopt;
  std::optional<T> taken = std::move(*found);
  list.erase(found);
  return taken;
}

inline void AddIfNotEmpty(std::vector<std::string>& list, std::string element) {
  if (!core::IsBlank(element)) list.push_back(std::move(element));
}

// Adds `value` to the count of `key`. Returns false if `counts` is null.
template <class Counts, class Key>
bool TryAddTo(Counts* counts, const Key& key, int32_t value) {
  if (counts) (*counts)[key] += value;
  return counts != nullptr;
}

// Returns the entries whose values are accepted, in the same order.
template <class Map, class Accept>
Map FilterValues(const Map& input, Accept accept) {
  Map accepted;
  for (const auto& [key, value] : input)
    if (accept(value)) accepted[key] = value;
  return accepted;
}

// Returns the first element with the smallest value, or null if the list is empty.
template <std::ranges::forward_range List, class ComparedValue>
auto* Min(List& list, ComparedValue comparedValue) {
  const auto least = std::ranges::min_element(list, {}, comparedValue);
  return least == std::ranges::end(list) ? nullptr : &*least;
}

// Turns a function that returns a negative number, 0 or a positive one into an order for algorithms and
// containers.
template <class Compare>
struct LambdaComparer {
  Compare lambda;
  template <class T>
  bool operator()(const T& first, const T& second) const {
    return lambda(first, second) < 0;
  }
};
template <std::ranges::random_access_range List, class Compare>
void Sort(List& list, Compare compareFunction) {
  std::ranges::sort(list, LambdaComparer<Compare>{std::move(compareFunction)});
}

// Masks count as equal if they have a flag in common.
template <class Mask>
struct MaskEqualityComparer {
  static bool Equals(Mask first, Mask second) {
    return (static_cast<int64_t>(first) & static_cast<int64_t>(second)) > 0;
  }
};

// Returns the customization that operators have set for this location, or null if there is none.
template <std::ranges::forward_range Overrides, class Location>
auto* GetOverrideCustomization(const Overrides& overrides, const Location& currentLocation) {
  const auto found =
      std::ranges::find(overrides, currentLocation, [](const auto& one) { return one.OverrideLocation; });
  return found == std::ranges::end(overrides) ? nullptr : &*found;
}

}  // namespace foundation
