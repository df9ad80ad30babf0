#pragma once

#include "engine/core/format.h"

namespace ui {

// Fills a text's placeholders with values.
class ITokenFormatter {
 public:
  using Tokens = std::span<const core::Token>;
  virtual ~ITokenFormatter() = default;
  // `requestedLanguageId` is the language that the player chose, `textLanguageId` the one that the text is
  // written in. Throws core::Format if the tokens don't suit the text.
  virtual std::string FormatTokens(std::string_view key, std::string_view requestedLanguageId,
                                   std::string_view textLanguageId, std::string_view text,
                                   Tokens args) const = 0;
  virtual std::string FormatMissingText(std::string_view key, std::string_view requestedLanguageId,
                                        Tokens args) const = 0;
};

class DefaultTokenFormatter : public ITokenFormatter {
 public:
  std::string FormatTokens(std::string_view key, std::string_view requestedLanguageId,
                           std::string_view textLanguageId, std::string_view text,
                           Tokens args) const override;
  std::string FormatMissingText(std::string_view key, std::string_view, Tokens) const override {
    return std::string(key);
  }
};

}  // namespace ui
