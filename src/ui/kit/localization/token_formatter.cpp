/*
 * Fills placeholders by position and throws if the tokens don't fit, which Localizer answers with
 * the missing text.
 */
#include "ui/kit/localization/token_formatter.h"

#include "engine/core/error.h"

namespace ui {

std::string DefaultTokenFormatter::FormatTokens(std::string_view key, std::string_view, std::string_view,
                                                std::string_view text, Tokens args) const {
  // A text without braces accepts tokens it doesn't use, so they cause no exception.
  if (text.find_first_of("{}") == text.npos) return std::string(text);
  bool fits = true;
  std::string filled = core::FormatPositional(text, args, &fits);
  if (!fits)
    throw core::Format("the text of " + std::string(key) + " doesn't suit its " +
                       std::to_string(args.size()) + " tokens");
  return filled;
}

}  // namespace ui
