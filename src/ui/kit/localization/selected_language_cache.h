#pragma once

#include "ui/kit/localization/language_info.h"

namespace ui {

// The language that the player has chosen, or that the device suggests.
class SelectedLanguageCache {
 public:
  static const std::string& GetSelectedLanguageId();
  static const LanguageInfo* GetSelectedLanguageInfo();  // null when the game isn't offered in it
  static LanguageEnum GetSelectedLanguageEnum();
  static void SetSelectedLanguageId(const std::string& id);

  static const LanguageInfo* GetDefaultLanguageInfo();
  static std::string GetDefaultLanguageId();

  static void Reset();  // for tests
};

}  // namespace ui
