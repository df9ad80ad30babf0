/*
 * Checks the preparation of Arabic for display: letters get their joined shapes, and the order
 * depends on whether the widget itself runs from right to left. Tags, placeholders and line breaks
 * must survive this.
 */
#include "ui/kit/localization/localization_support.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

std::string Arabic(std::string_view text, bool forRTL) {
  return LocalizationSupport::ApplyLanguageSupport(text, LanguageEnum::Arabic, forRTL);
}

TEST(LocalizationSupportTest, JoinsAndOrdersArabic) {
  // LAM and ALEF are joined into one letter, vowel marks are dropped, and the number keeps its direction.
  EXPECT_EQ(Arabic("\u0633\u064E\u0644\u0627\u0645 12", false), "12 \uFEE1\uFEFC\uFEB3");
  // For a widget that runs from right to left, letters stay in reading order and the digits are
  // turned round, so that 12 reads correctly once the widget reverses it.
  EXPECT_EQ(Arabic("\u0633\u064E\u0644\u0627\u0645 12", true), "\uFEB3\uFEFC\uFEE1 21");
  EXPECT_EQ(Arabic("(\u0628)", false), "(\uFE8F)");
  for (const char* number : {"-20 %", "+1,240", "4.5×", "+ 5%", "22/7", "78 / 270"})
    EXPECT_EQ(Arabic(number, false), number);
  // Other languages pass through unchanged, whatever the direction.
  EXPECT_EQ(LocalizationSupport::ApplyLanguageSupport("(\u0628)", LanguageEnum::English, true), "(\u0628)");
}

TEST(LocalizationSupportTest, KeepsTagsHolesAndLines) {
  // Takes the place of the Arabic shaping, so the capitals show which parts were handed over.
  const auto upper = [](std::string_view text) {
    std::string changed(text);
    for (char& c : changed) c = static_cast<char>(std::toupper(c));
    return changed;
  };
  struct Case {
    std::string_view text, forRTL, fromLeft;
  };
  // With forRTL, the pieces keep their places and each is reversed: "ab{0}cd" gives "BA{0}DC".
  // Without it, the pieces change places and stay readable: "CD{0}AB". An opening tag still comes
  // before its closing one, lines keep their order, and a lone < or [ is plain text.
  for (const auto& [text, forRTL, fromLeft] : std::vector<Case>{
           {"ab{0}cd", "BA{0}DC", "CD{0}AB"},
           {"ab<b>cd</b>ef", "BA<b>DC</b>FE", "EF<b>CD</b>AB"},
           {"<size=60%>ab<sprite name=\"gem\">", "<size=60%>BA<sprite name=\"gem\">",
            "<size=60%>AB<sprite name=\"gem\">"},
           {"ab\ncd|ef", "BA\nDC|FE", "AB\nCD|EF"},
           {"a < b [x", "X[ B < A", "A < B [X"},
           {"<color=#FF0000></color>", "<color=#FF0000></color>", "<color=#FF0000></color>"},
           {"", "", ""},
       }) {
    EXPECT_EQ(LocalizationSupport::ProcessWithSpecialCharacters(text, upper, true), forRTL);
    EXPECT_EQ(LocalizationSupport::ProcessWithSpecialCharacters(text, upper, false), fromLeft);
  }
}

TEST(LocalizationSupportTest, KnowsArabicNames) {
  EXPECT_TRUE(ArabicTextUtils::IsArabic("Ana \u0628"));
  EXPECT_FALSE(ArabicTextUtils::IsArabic("Ana"));
}

}  // namespace
}  // namespace ui
