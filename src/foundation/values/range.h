#pragma once

#include "engine/core/format.h"

namespace foundation {

// All values from Minimum to Maximum, both included. Empty if Minimum is the larger one.
template <class T>
struct Range {
  T Minimum{}, Maximum{};

  bool IsValid() const { return Minimum <= Maximum; }
  bool ContainsValue(const T& value) const { return Minimum <= value && value <= Maximum; }
  bool ContainsRange(const Range& range) const {
    return IsValid() && range.IsValid() && ContainsValue(range.Minimum) && ContainsValue(range.Maximum);
  }
  bool IsInsideRange(const Range& range) const { return range.ContainsRange(*this); }
  std::string ToString() const { return core::FormatPositional("[{0}, {1}]", {Minimum, Maximum}); }
};

}  // namespace foundation
