#pragma once

#include "ui/kit/localization/localizer.h"

namespace ui {

// The Localizer for those who are handed theirs.
class ILocalizer {
 public:
  virtual ~ILocalizer() = default;
  virtual LocalizedString Localize(std::string_view nameKey, std::span<const core::Token> tokens = {}) = 0;
};

class LocalizerService final : public ILocalizer {
 public:
  LocalizedString Localize(std::string_view nameKey, std::span<const core::Token> tokens = {}) override {
    return Localizer::Localize(nameKey, tokens);
  }
};

}  // namespace ui
