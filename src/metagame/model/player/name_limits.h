#pragma once

#include "engine/core/utf8.h"

namespace metagame {

// Limits for texts that players write, in UTF-16 units. Screens and the back end both count like this.
struct NameLimits {
  int32_t Min = 0, Max = 0;

  bool Allow(std::string_view text) const {
    const auto length = static_cast<int64_t>(core::utf8::Utf16Length(text));
    return length >= Min && length <= Max;
  }
};

inline constexpr NameLimits kPlayerNames{3, 10}, kDeckNames{1, 13};

}  // namespace metagame
