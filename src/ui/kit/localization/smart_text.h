#pragma once

#include "engine/ui/text.h"
#include "ui/kit/localization/language_info.h"

namespace ui {

// In languages whose letters are denser or not in the game's own fonts, localized texts are a little smaller, and
// smart texts are set in the system's fonts, too.
class SmartTextInitializer {
 public:
  static void Init();  // the fonts for the selected language; smart texts keep those that they were made with
  static float GetFontScale();  // 1 in languages that need none of this
  static bool HasFallbackFont(LanguageEnum language);

  static void InitSmartText(Text& text);

 private:
  static inline Font* _font = nullptr;
};

class SmartText : public Text {
 public:
  CLONEABLE(SmartText)
  SmartText() = default;
  SmartText(const SmartText& other) : Text(other), _isReady(other._isReady) {}

 protected:
  void Awake() override {
    if (!std::exchange(_isReady, true)) SmartTextInitializer::InitSmartText(*this);
  }

 private:
  bool _isReady = false;  // a copy has its original's size
};

}  // namespace ui
