/*
 * Turns a key into a text and puts that text on a widget. Localize finds the raw text for the
 * selected language and lets the current token formatter fill it. Format then adds the language's
 * special treatment and marks the result with the kind of widget it suits, and ApplyLocalization
 * checks that mark before it changes the widget. The overloads for a LocalizedString do both steps
 * in a row, and those for a SceneObject look up the widget on it.
 */
#include "ui/kit/localization/localizer.h"

#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/render/text.h"
#include "engine/ui/text.h"
#include "ui/kit/localization/data_loader.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localization_data.h"
#include "ui/kit/localization/localization_support.h"
#include "ui/kit/localization/selected_language_cache.h"
#include "ui/kit/localization/smart_text.h"
#include "ui/kit/localization/token_formatter.h"

namespace ui {
namespace {

std::string OrEmpty(std::string_view text) { return core::IsBlank(text) ? std::string() : std::string(text); }

std::optional<LanguagesContainer::RawValue> Find(std::string_view key) {
  return DataHolder::LanguagesContainer.TryGetRawValue(SelectedLanguageCache::GetSelectedLanguageId(), key);
}

FormattedLocalizedString Prepare(const LocalizedString& localized, EFormattedFor widget) {
  FormattedLocalizedString prepared{localized.Text, localized.Language, widget};
  if (LocalizationData::Get().languageSpecificSupportEnabled) {
    // Only rich text is prepared for display from the right, because ApplyLocalization can hand it
    // to SetShapedText. Mesh text has no such call and gets false even in a right-to-left
    // language.
    const bool forRTL =
        widget == EFormattedFor::RichText && LocalizationSupport::IsRightToLeft(localized.Language);
    prepared.Text = LocalizationSupport::ApplyLanguageSupport(localized.Text, localized.Language, forRTL);
  }
  return prepared;
}

// Logs one reason at most, with null checked first. On false, the callers leave the widget as it
// is.
bool Suits(const void* widget, const FormattedLocalizedString& formatted, EFormattedFor kind) {
  if (!widget)
    logging::Error("[Orvane.Localization.Localizer] The supplied component is null.");
  else if (formatted.FormattedFor != kind)
    logging::Error("[Orvane.Localization.Localizer] The text was formatted for another type of component.");
  return widget && formatted.FormattedFor == kind;
}

}  // namespace

// Takes the language selected at this moment; the string keeps it when another one is selected
// later.
LocalizedString::LocalizedString() : Language(Localization::GetSelectedLanguageEnum()) {}
LocalizedString::LocalizedString(std::string_view text)
    : LocalizedString(text, Localization::GetSelectedLanguageEnum()) {}
LocalizedString::LocalizedString(std::string_view text, LanguageEnum language)
    : Text(OrEmpty(text)), Language(language) {}

std::string LocalizationArguments::ToString() const { return Localizer::Localize(*this).Text; }

LocalizedString Localizer::Localize(std::string_view key, Tokens tokens) {
  const ITokenFormatter& formatter = Localization::TokenFormatter();
  const std::string& selected = SelectedLanguageCache::GetSelectedLanguageId();
  // A blank key isn't looked up. The formatter gets "" in its place, so a key of spaces doesn't
  // appear on screen with the DefaultTokenFormatter.
  if (core::IsBlank(key)) return LocalizedString(formatter.FormatMissingText("", selected, tokens));
  if (const auto found = Find(key)) {
    try {
      return LocalizedString(LocalizationSupport::RemoveUnnecessaryHtmlQuotes(
          formatter.FormatTokens(key, selected, found->languageId, found->text, tokens)));
    } catch (const core::Format& error) {
      // Goes on to the missing text below, so tokens that don't suit the text lead to the same
      // result as an unknown key.
      logging::Error("[Orvane.Localization.Localizer] Format exception: {0}", {error.what()});
    }
  }
  return LocalizedString(formatter.FormatMissingText(key, selected, tokens));
}

LocalizedString Localizer::LocalizeRaw(std::string_view key) {
  const auto found = Find(key);
  return LocalizedString(found ? found->text : key);
}

FormattedLocalizedString Localizer::Format(const Text*, const LocalizedString& localized) {
  // Only the type of the widget matters here, so it may be null. ApplyLocalization reports that
  // later.
  return Prepare(localized, EFormattedFor::RichText);
}

FormattedLocalizedString Localizer::Format(const render::TextRenderer*, const LocalizedString& localized) {
  return Prepare(localized, EFormattedFor::MeshText);
}

// Looks for a Text first, so an object that has both widgets gets rich text. Without a widget, the
// text is returned unprepared and marked None, which ApplyLocalization for objects refuses with a
// second log entry.
FormattedLocalizedString Localizer::Format(const core::SceneObject* host, const LocalizedString& localized) {
  if (!host) {
    logging::Error("[Orvane.Localization.Localizer] No text can be prepared for a null object.");
  } else if (host->Get<Text>()) {
    return Prepare(localized, EFormattedFor::RichText);
  } else if (host->Get<render::TextRenderer>()) {
    return Prepare(localized, EFormattedFor::MeshText);
  } else {
    logging::Error("[Orvane.Localization.Localizer] {0} has no widget for texts.", {host->name});
  }
  return {localized.Text, localized.Language, EFormattedFor::None};
}

void Localizer::ApplyLocalization(Text* widget, const FormattedLocalizedString& formatted) {
  if (!Suits(widget, formatted, EFormattedFor::RichText)) return;
  // Set on each call, so that a widget goes back to full size when the new language needs no
  // fallback font.
  widget->SetScale(SmartTextInitializer::GetFontScale());
  const LocalizationData& settings = LocalizationData::Get();
  // Must agree with the condition in Prepare: a text prepared for display from the right has to be
  // shown with SetShapedText, and others with SetText.
  if (settings.languageSpecificSupportEnabled && LocalizationSupport::IsRightToLeft(formatted.Language))
    widget->SetShapedText(formatted.Text, true);
  else
    widget->SetText(formatted.Text);
}

void Localizer::ApplyLocalization(render::TextRenderer* widget, const FormattedLocalizedString& formatted) {
  if (Suits(widget, formatted, EFormattedFor::MeshText)) widget->text = formatted.Text;
}

// The mark in `formatted` chooses the widget, not what the object has. If that widget is missing,
// Get yields null and Suits logs it.
void Localizer::ApplyLocalization(core::SceneObject* host, const FormattedLocalizedString& formatted) {
  if (!host)
    logging::Error("[Orvane.Localization.Localizer] No text can be applied to a null object.");
  else if (formatted.FormattedFor == EFormattedFor::RichText)
    ApplyLocalization(host->Get<Text>(), formatted);
  else if (formatted.FormattedFor == EFormattedFor::MeshText)
    ApplyLocalization(host->Get<render::TextRenderer>(), formatted);
  else
    logging::Error("[Orvane.Localization.Localizer] The Localizer does not know how to Apply the text.");
}

void Localizer::ApplyLocalization(Text* widget, const LocalizedString& localized) {
  ApplyLocalization(widget, Format(widget, localized));
}
void Localizer::ApplyLocalization(render::TextRenderer* widget, const LocalizedString& localized) {
  ApplyLocalization(widget, Format(widget, localized));
}
void Localizer::ApplyLocalization(core::SceneObject* host, const LocalizedString& localized) {
  ApplyLocalization(host, Format(host, localized));
}

}  // namespace ui
