#pragma once

namespace ui {

// The localisation's settings.
struct LocalizationData {
  std::string englishLangId;                   // used where no other language fits
  bool languageSpecificSupportEnabled = true;  // prepares Arabic for the widgets

  static LocalizationData& Get();
};

}  // namespace ui
