#pragma once

#include "engine/ui/text.h"
#include "ui/kit/localization/language_info.h"

namespace ui {

// In languages whose letters are missing from the game's own fonts, all localized texts are a little smaller,
// and each SmartText uses a font that is installed on this machine.
class SmartTextInitializer {
 public:
  static void Init();  // chooses the font for the selected language; existing smart texts keep theirs
  static float GetFontScale();  // 1 in languages that the game's own fonts cover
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
  bool _isReady = false;  // true in copies, whose font is set already
};

}  // namespace ui
