/*
 * Checks that a player's name put into a sentence can neither act as a tag nor upset the order of
 * words in either direction.
 */
#include "ui/kit/localization/name_in_sentence.h"

#include "engine/core/engine_test.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localization_support.h"

namespace ui {

struct NameInSentenceTest : core::EngineTest {
  ~NameInSentenceTest() override { Localization::Reset(); }
};

TEST_F(NameInSentenceTest, NamesKeepTheirOrderAndThatOfTheSentence) {
  Localization::SetPreferredLanguageAsync("en").Forget();
  EXPECT_EQ(NameInSentence("<b>[ABC] Aces!"), "b[ABC] Aces!");
  // In a sentence that runs from left to right, an Arabic name is enclosed in left-to-right marks.
  EXPECT_EQ(NameInSentence("\u0628"), "\u200E\u0628\u200E");

  Localization::SetPreferredLanguageAsync("ar").Forget();
  // The outer words change places, while the name between them keeps its order. Its square
  // brackets come out round.
  const std::string sentence = "\u0628 " + NameInSentence("[ABC] Aces!") + " \u062F";
  EXPECT_EQ(LocalizationSupport::ApplyLanguageSupport(sentence, LanguageEnum::Arabic, false),
            "\uFEA9 (ABC) Aces! \uFE8F");
}

}  // namespace ui
