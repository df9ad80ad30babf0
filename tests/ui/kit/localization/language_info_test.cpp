/*
 * Checks how language ids are mapped to languages and how version numbers of texts are ordered.
 */
#include "ui/kit/localization/language_info.h"

#include <gtest/gtest.h>

#include "ui/kit/localization/file_provider.h"

namespace ui {
namespace {

TEST(LanguageInfoTest, KnowsWhichLanguageAnIdMeans) {
  const auto languageOf = [](std::string_view id) { return core::Name(LanguageInfo::FromId(id).Language); };
  EXPECT_EQ(languageOf("EN-us"), "English");
  EXPECT_EQ(languageOf("pt-BR"), "Portuguese");
  EXPECT_EQ(languageOf("zh-Hans"), "ChineseSimplified");
  EXPECT_EQ(languageOf("zh-Hans-CN"), "ChineseSimplified");
  // The region outweighs the script here: Hans alone means simplified, but with HK the result is
  // traditional.
  EXPECT_EQ(languageOf("zh-Hans-HK"), "ChineseTraditional");
  EXPECT_EQ(languageOf("zh-TW"), "ChineseTraditional");
  EXPECT_EQ(languageOf("zh-CN"), "Unknown");
  // The display name keeps the full id, while the culture is cut to the language.
  const LanguageInfo dutch = LanguageInfo::FromId("nl-BE");
  EXPECT_EQ(dutch.DisplayName + " " + dutch.CultureInfo, "nl-BE nl");
}

TEST(LanguageInfoTest, ComparesVersionsOfTexts) {
  // A missing part ranks below a zero. Parts are compared as numbers, so 9 comes before 10.
  EXPECT_TRUE(CompareTextVersions("1.2", "1.2.0") < 0);
  EXPECT_TRUE(CompareTextVersions("1.9", "1.10") < 0);
  EXPECT_TRUE(CompareTextVersions("3.0", "3.0") == 0);
  for (const char* broken : {"", "1", "1.2.3.4.5", "1.x", "1.-2"})
    EXPECT_THROW(CompareTextVersions(broken, "1.0"), core::Format) << broken;
}

}  // namespace
}  // namespace ui
