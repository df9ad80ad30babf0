#pragma once

namespace ui {

// The localisation's settings.
struct LocalizationData {
  std::string englishLangId;                   // spoken where nothing else fits
  bool languageSpecificSupportEnabled = true;  // prepares Arabic for the widgets

  static LocalizationData& Get();
};

}  // namespace ui
