#pragma once

#include "ui/kit/localization/localized_string.h"

namespace core {
class SceneObject;
}
namespace render {
class TextRenderer;
}

namespace ui {

class Text;

// The game's texts in the player's language, by key:
//
//   Localizer::ApplyLocalization(_title, "shop_title");
//   Localizer::ApplyLocalization(_price, "shop_price", {12});
//   const std::string name = Localizer::Localize("bot_name").Text;
//
// If a key has no text, the key itself is shown. Widgets keep their text when the language changes, unless
// they have a LocalizedText.
class Localizer {
 public:
  using Tokens = std::span<const core::Token>;
  using TokenList = std::initializer_list<core::Token>;

  static LocalizedString Localize(std::string_view key, Tokens tokens = {});
  static LocalizedString Localize(std::string_view key, TokenList tokens) {
    return Localize(key, Tokens(tokens.begin(), tokens.size()));
  }
  static LocalizedString Localize(const LocalizationArguments& arguments) {
    return Localize(arguments.Key, arguments.Tokens);
  }
  static LocalizedString LocalizeRaw(std::string_view key);  // as stored, with its placeholders

  // A null widget is logged.
  static void ApplyLocalization(Text* widget, const LocalizedString& localized);
  static void ApplyLocalization(render::TextRenderer* widget, const LocalizedString& localized);
  static void ApplyLocalization(core::SceneObject* host, const LocalizedString& localized);
  static void ApplyLocalization(Text* widget, std::string_view key, TokenList tokens = {}) {
    ApplyLocalization(widget, Localize(key, tokens));
  }
  static void ApplyLocalization(Text* widget, const LocalizationArguments& arguments) {
    ApplyLocalization(widget, Localize(arguments));
  }

  // For texts that are shown more than once: Format prepares the text, and ApplyLocalization shows the
  // result.
  static FormattedLocalizedString Format(const Text* widget, const LocalizedString& localized);
  static FormattedLocalizedString Format(const render::TextRenderer* widget,
                                         const LocalizedString& localized);
  static FormattedLocalizedString Format(const core::SceneObject* host, const LocalizedString& localized);
  static void ApplyLocalization(Text* widget, const FormattedLocalizedString& formatted);
  static void ApplyLocalization(render::TextRenderer* widget, const FormattedLocalizedString& formatted);
  static void ApplyLocalization(core::SceneObject* host, const FormattedLocalizedString& formatted);
};

}  // namespace ui
