#include "ui/kit/localization/smart_text.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localization_manager.h"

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
    SmartTextInitializer::OnLanguageUpdated();
  }
  static SmartText& Create() { return RectTransform::Create("Text", nullptr).GetObject().Add<SmartText>(); }
};

TEST_F(SmartTextTest, IsSmallerInLanguagesWithDenseLetters) {
  Select("en");
  const SmartText& english = Create();
  EXPECT_EQ(english.Style().size, 44);
  EXPECT_TRUE(LocalizationManager::IsSelectedLanguageLeftToRight());
  Select("ar");
  EXPECT_FLOAT_EQ(SmartTextInitializer::GetFontScale(), 0.85f);
  const SmartText& arabic = Create();
  EXPECT_EQ(arabic.Style().size, 37);
  EXPECT_NE(arabic.Style().font, nullptr);
  EXPECT_EQ(core::Instantiate(arabic).Style().size, 37);
  EXPECT_FALSE(LocalizationManager::IsSelectedLanguageLeftToRight());
  EXPECT_EQ(english.Style().font, nullptr);
  Select("en");
  EXPECT_EQ(SmartTextInitializer::GetFontScale(), 1);
}

TEST_F(SmartTextTest, OlderScreensReadTheSameTexts) {
  EXPECT_TRUE(LocalizationManager::GetCurrentLanguageStrings().empty());
  Select("en");
  EXPECT_EQ(LocalizationManager::GetCurrentLanguageStrings().at("days_text"), "{0} days");
  EXPECT_EQ(LocalizationManager::GetLocalizedString("days_text", {2}), "2 days");
}

}  // namespace
}  // namespace ui
