#pragma once

#include "engine/core/enumeration.h"

namespace foundation {

namespace detail {
template <core::NamedEnum E>
E Neighbour(E value, int step) {
  std::vector<uint64_t> values;
  for (const core::EnumMember& member : core::Members<E>()) values.push_back(static_cast<uint64_t>(member.value));
  std::ranges::sort(values);
  const auto count = std::ssize(values);
  const auto found = std::ranges::find(values, static_cast<uint64_t>(value));
  // One that isn't declared stands before the first and behind the last.
  const auto at = found == values.end() ? (step > 0 ? -1 : count) : found - values.begin();
  return static_cast<E>(values[static_cast<size_t>((at + step + count) % count)]);
}
}  // namespace detail

// Through an enumeration and round again, by its values.
template <core::NamedEnum E>
E Next(E value) {
  return detail::Neighbour(value, 1);
}
template <core::NamedEnum E>
E Prev(E value) {
  return detail::Neighbour(value, -1);
}

// The look that operators want at one place only; null: it looks there as elsewhere.
template <std::ranges::forward_range Overrides, class Location>
auto* GetOverrideCustomization(const Overrides& overrides, const Location& currentLocation) {
  const auto found = std::ranges::find(overrides, currentLocation, [](const auto& one) { return one.OverrideLocation; });
  return found == std::ranges::end(overrides) ? nullptr : &*found;
}

}  // namespace foundation
