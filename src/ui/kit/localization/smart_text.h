#pragma once

#include "engine/ui/text.h"
#include "ui/kit/localization/language_info.h"

namespace ui {

// In languages whose letters are denser or not in the game's own fonts, texts are set in the system's fonts
// and a little smaller. Texts keep what they were made with when the language changes.
class SmartTextInitializer {
 public:
  static void Init();                                 // for the selected language
  static float GetFontScale() { return _fontScale; }  // 1 in languages that need none of this
  static bool HasFallbackFont(LanguageEnum language);

  static void InitSmartText(Text& text);

 private:
  static inline Font* _font = nullptr;
  static inline float _fontScale = 1;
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
