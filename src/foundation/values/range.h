#pragma once

#include "engine/core/format.h"

namespace foundation {

// From Minimum to Maximum, both included. One that is the wrong way round is not valid and contains nothing.
template <std::totally_ordered T>
struct Range {
  T Minimum{}, Maximum{};

  bool IsValid() const { return !(Minimum > Maximum); }
  bool ContainsValue(const T& value) const { return Minimum <= value && value <= Maximum; }
  bool ContainsRange(const Range& range) const {
    return IsValid() && range.IsValid() && ContainsValue(range.Minimum) && ContainsValue(range.Maximum);
  }
  bool IsInsideRange(const Range& range) const { return range.ContainsRange(*this); }

  std::string ToString() const { return core::FormatPositional("[{0}, {1}]", {Minimum, Maximum}); }
  friend bool operator==(const Range&, const Range&) = default;
};

}  // namespace foundation
