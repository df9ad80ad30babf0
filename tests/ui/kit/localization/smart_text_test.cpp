/*
 * Checks that texts get a smaller size and another font in Arabic and return to normal in English.
 * The scale is shared state which Select refreshes after each change of language, and a SmartText
 * takes it when it is created.
 */
#include "ui/kit/localization/smart_text.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"

namespace ui {
namespace {

struct SmartTextTest : core::EngineTest {
  SmartTextTest() { Localization::Reset(); }
  ~SmartTextTest() override {
    // Returns the shared scale to that of English, so that it doesn't reach later tests.
    Select("en");
    Localization::Reset();
  }
  static void Select(const char* language) {
    Localization::SetPreferredLanguageAsync(language).Forget();
    SmartTextInitializer::Init();
  }
  template <class T>
  static T& Create() {
    T& text = RectTransform::Create("Text", nullptr).GetObject().Add<T>();
    text.SetText("44");
    return text;
  }
  static float HeightOf(const Text& text) { return text.Measure().y; }
};

TEST_F(SmartTextTest, IsSmallerInLanguagesWithDenseLetters) {
  Select("en");
  const SmartText& english = Create<SmartText>();
  const float height = HeightOf(english);
  Select("ar");
  EXPECT_FLOAT_EQ(SmartTextInitializer::GetFontScale(), 0.85f);
  const SmartText& arabic = Create<SmartText>();
  EXPECT_NE(arabic.Style().font, nullptr);
  // A copy of a text that is already scaled must not be scaled again.
  EXPECT_EQ(HeightOf(core::Instantiate(arabic)), HeightOf(arabic));
  // The text made under English keeps its font and size after the change.
  EXPECT_EQ(english.Style().font, nullptr);
  EXPECT_EQ(HeightOf(english), height);

  // Localized texts change with the language.
  Text& localized = Create<Text>();
  const LocalizedString words("44");
  Localizer::ApplyLocalization(&localized, words);
  // The ratio isn't exactly 0.85: 44 * 0.85 = 37.4, of which 37 is used.
  EXPECT_FLOAT_EQ(HeightOf(localized), height * 37 / 44);
  Select("en");
  EXPECT_EQ(SmartTextInitializer::GetFontScale(), 1);
  Localizer::ApplyLocalization(&localized, words);
  EXPECT_EQ(HeightOf(localized), height);
}

}  // namespace
}  // namespace ui
