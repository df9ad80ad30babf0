#pragma once

#include "engine/core/text.h"

namespace foundation {

// Adds to the count under a key, from 0 when there is none.
template <class Map>
void AddTo(Map& counts, const typename Map::key_type& key, int32_t value) {
  counts[key] += value;
}

// Takes the first match out of a list.
template <class T, class Predicate>
std::optional<T> GetAndRemove(std::vector<T>& list, Predicate matches) {
  const auto found = std::ranges::find_if(list, matches);
  if (found == list.end()) return std::nullopt;
  std::optional<T> taken(std::move(*found));
  list.erase(found);
  return taken;
}

inline void AddIfNotEmpty(std::vector<std::string>& list, std::string_view element) {
  if (!core::IsBlank(element)) list.emplace_back(element);
}

// The first element with the smallest compared value; null for an empty range.
template <class Range, class Compared>
auto Min(Range& range, Compared comparedValue) -> decltype(&*std::begin(range)) {
  const auto smallest = std::ranges::min_element(range, {}, comparedValue);
  return smallest == std::end(range) ? nullptr : &*smallest;
}

// The first override made for a location, or null.
template <class Range, class Location>
auto GetOverrideCustomization(Range& overrides, const Location& currentLocation)
    -> decltype(&*std::begin(overrides)) {
  for (auto& candidate : overrides) {
    if (candidate.OverrideLocation() == currentLocation) return &candidate;
  }
  return nullptr;
}

// Masks count as equal when they have a bit in common.
template <class T>
struct MaskEqualityComparer {
  constexpr bool operator()(T a, T b) const {
    return (static_cast<int64_t>(a) & static_cast<int64_t>(b)) > 0;
  }
};

}  // namespace foundation
