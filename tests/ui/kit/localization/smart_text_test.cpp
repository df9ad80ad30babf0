#include "ui/kit/localization/smart_text.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localization.h"

namespace ui {
namespace {

struct SmartTextTest : core::EngineTest {
  SmartTextTest() { Localization::Reset(); }
  ~SmartTextTest() override {
    Select("en");
    Localization::Reset();
  }
  static void Select(const char* language) {
    Localization::SetPreferredLanguageAsync(language).Forget();
    SmartTextInitializer::Init();
  }
  static SmartText& Create() { return RectTransform::Create("Text", nullptr).GetObject().Add<SmartText>(); }
};

TEST_F(SmartTextTest, IsSmallerInLanguagesWithDenseLetters) {
  Select("en");
  const SmartText& english = Create();
  EXPECT_EQ(english.Style().size, 44);
  Select("ar");
  EXPECT_FLOAT_EQ(SmartTextInitializer::GetFontScale(), 0.85f);
  const SmartText& arabic = Create();
  EXPECT_EQ(arabic.Style().size, 37);
  EXPECT_NE(arabic.Style().font, nullptr);
  EXPECT_EQ(core::Instantiate(arabic).Style().size, 37);
  EXPECT_EQ(english.Style().font, nullptr);
  Select("en");
  EXPECT_EQ(SmartTextInitializer::GetFontScale(), 1);
}

}  // namespace
}  // namespace ui
