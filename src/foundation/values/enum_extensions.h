#pragma once

#include "engine/core/enumeration.h"

namespace foundation {
namespace detail {

// Steps through the declared values, smallest first and negative ones last, and around at the ends. A value
// that isn't declared stands before the first.
template <core::NamedEnum E>
E Step(E from, bool forward) {
  std::vector<uint64_t> values;
  for (const core::EnumMember& member : core::Members<E>())
    values.push_back(static_cast<uint64_t>(member.value));
  std::ranges::sort(values);
  const auto at = std::ranges::find(values, static_cast<uint64_t>(static_cast<int64_t>(from)));
  const bool found = at != values.end();
  const size_t index = static_cast<size_t>(at - values.begin()), count = values.size();
  const size_t next = !found ? (forward ? 0 : count - 1) : (index + (forward ? 1 : count - 1)) % count;
  return static_cast<E>(values[next]);
}

}  // namespace detail

template <core::NamedEnum E>
E Next(E value) {
  return detail::Step(value, true);
}

template <core::NamedEnum E>
E Prev(E value) {
  return detail::Step(value, false);
}

}  // namespace foundation
