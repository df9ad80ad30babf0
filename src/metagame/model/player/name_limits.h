#pragma once

#include "engine/core/utf8.h"

namespace metagame {

// How long what players write may be, in 16-bit units: so both screens and the back end count.
struct NameLimits {
  int32_t Min = 0, Max = 0;

  bool Allow(std::string_view text) const {
    const auto length = static_cast<int64_t>(core::utf8::Utf16Length(text));
    return length >= Min && length <= Max;
  }
};

inline constexpr NameLimits kPlayerNames{3, 10}, kDeckNames{1, 13};

}  // namespace metagame
