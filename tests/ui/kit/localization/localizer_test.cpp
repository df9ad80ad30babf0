/*
 * Follows a text from its key to the widget: a language is selected, its texts are loaded into
 * shared containers, a key is looked up and filled with values, and the result is fitted to the
 * component that shows it. Later tests cover changes of case and labels that update themselves.
 * Language and texts are static state, so the fixture resets them around each test.
 */
#include "ui/kit/localization/localizer.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "ui/kit/localization/data_loader.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localized_text.h"

namespace ui {
namespace {

struct LocalizerTest : core::EngineTest {
  LocalizerTest() { Localization::Reset(); }
  ~LocalizerTest() override { Localization::Reset(); }

  static void Speak(const std::string& language) {
    Localization::SetPreferredLanguageAsync(language).Forget();
  }
  // Adds a text to the language selected at that moment, so Speak has to come first.
  static void Add(const std::string& key, const std::string& text) {
    DataHolder::LanguagesContainer.AddLanguage(Localization::GetSelectedLanguageId(), {{key, text}});
  }
};

TEST_F(LocalizerTest, SpeaksThePlayersLanguage) {
  // No language is selected yet, so the key itself is returned.
  EXPECT_EQ(Localizer::Localize("deuce_text").Text, "deuce_text");
  Speak("en");
  EXPECT_EQ(Localizer::Localize("deuce_text"), LocalizedString("Deuce", LanguageEnum::English));
  int loaded = 0;
  const auto loading = Localization::StringsLoaded.Add([&] { ++loaded; });
  Speak("es");
  // Selecting the current language again loads nothing, so the counter below stays at 1.
  Speak("es");
  EXPECT_EQ(Localizer::Localize("deuce_text"), LocalizedString("Iguales", LanguageEnum::Spanish));
  EXPECT_EQ(loaded, 1);

  Localization::Reset();  // as at the next start
  // Called without a language, it takes the remembered choice, which Reset leaves in place.
  Localization::SetPreferredLanguageAsync().Forget();
  EXPECT_EQ(Localization::GetSelectedLanguageId(), "es");
}

TEST_F(LocalizerTest, FillsTexts) {
  Speak("en");
  Add("result", "{0} to {1}");
  // Doubled braces stand for single ones, and are turned into them even when no values are given.
  Add("zero", "{{0}}");
  // Quotes inside the tag are removed when the text is localized, while those around the
  // placeholder stay. LocalizeRaw returns the text untouched.
  Add("red", "<color=\"#FF0000\">\"{0}\"</color>");
  Add("blank", "  ");
  EXPECT_EQ(Localizer::Localize("result", {3, 0.5}).Text, "3 to 0.5");
  EXPECT_EQ(Localizer::Localize("result", {Localizer::Localize("deuce_text"), "x"}).Text, "Deuce to x");
  EXPECT_EQ(Localizer::Localize("zero").Text, "{0}");
  EXPECT_EQ(Localizer::Localize("red", {"hot"}).Text, "<color=#FF0000>\"hot\"</color>");
  EXPECT_EQ(Localizer::LocalizeRaw("red").Text, "<color=\"#FF0000\">\"{0}\"</color>");
  EXPECT_EQ(Localizer::LocalizeRaw("nowhere").Text, "nowhere");
  EXPECT_EQ(Localizer::Localize("blank").Text, "");
  EXPECT_EQ(Localizer::Localize("  ").Text, "");

  logging::Capture log;
  // The text needs two values and gets one. The player sees the key, and the failure goes to the
  // log.
  EXPECT_EQ(Localizer::Localize("result", {3}).Text, "result");
  EXPECT_TRUE(log.Contains("Format exception"));
}

TEST_F(LocalizerTest, WritesIntoWidgets) {
  Speak("en");
  core::Transform& parent = Canvas::Create("View").GetTransform();
  Text& label = RectTransform::Create("label", &parent).GetObject().Add<Text>();
  Localizer::ApplyLocalization(&label, "tutorial_progress_short_match_label_multi", {3});
  EXPECT_EQ(label.GetText(), "Points won: 3");

  core::SceneObject& wall = core::SceneObject::Create("wall");
  auto& sign = wall.Add<render::TextRenderer>();
  // Given a scene object instead of a component, it finds the text renderer on it.
  Localizer::ApplyLocalization(&wall, Localizer::Localize("referee_message_out"));
  EXPECT_EQ(sign.text, "OUT");

  logging::Capture log;
  // The string is formatted for a TextRenderer but applied to a Text, so it is refused and the
  // label keeps its words. A null component is likewise only logged.
  Localizer::ApplyLocalization(&label, Localizer::Format(&sign, LocalizedString("for the wall")));
  Localizer::ApplyLocalization(static_cast<Text*>(nullptr), "deuce_text");
  EXPECT_EQ(label.GetText(), "Points won: 3");
  EXPECT_TRUE(log.Contains("formatted for another type"));
  EXPECT_TRUE(log.Contains("component is null"));
}

TEST_F(LocalizerTest, PreparesArabicForTheWidget) {
  Speak("ar");
  RectTransform& room = RectTransform::Create("label", nullptr);
  // Wide enough for one line. The letters are compared by their x alone, which would mix up
  // several lines.
  room.SetSize({900, 100});
  Text& label = room.GetObject().Add<Text>();
  Localizer::ApplyLocalization(&label, "tutorial_progress_short_match_label_multi", {12});
  // The text runs from right to left and begins with its first word.
  std::vector<TextLayout::Letter> letters = label.Layout().Letters();
  // An empty layout would count as sorted and pass.
  ASSERT_GT(letters.size(), 8u);
  // Goes from the rightmost letter to the leftmost. In that order, the characters must follow each
  // other as in the text.
  std::ranges::sort(letters, std::greater(), [](const auto& letter) { return letter.pen.x; });
  EXPECT_TRUE(std::ranges::is_sorted(letters, {}, &TextLayout::Letter::character));
  // The 12 is stored reversed, because the widget lays the text out from right to left.
  EXPECT_NE(label.GetText().find("21"), std::string::npos);
}

TEST_F(LocalizerTest, ChangesCaseByTheRulesOfTheLanguage) {
  Speak("en");
  const LocalizedString text("mAtch pOINT iß", LanguageEnum::English);
  using enum TextProcessingMode;
  // Upper case can lengthen a text: ß becomes SS.
  for (const auto& [mode, changed] : {std::pair(None, "mAtch pOINT iß"),
                                      {AllUpperCase, "MATCH POINT ISS"},
                                      {AllLowerCase, "match point iß"},
                                      {FirstUpperCase, "Match point iß"},
                                      {TitleCase, "Match Point Iß"}})
    EXPECT_EQ(ToProcessingMode(text, mode).Text, changed);
  EXPECT_EQ(ToFirstUpper(LocalizedString("")).Text, "");
  // Tags keep their case, and the letter after an apostrophe doesn't begin a new word.
  EXPECT_EQ(ToTitleCase(LocalizedString("<b>dON'T</b> stop")).Text, "<b>Don't</b> Stop");
  // Turkish is made known before its rules are used. It has two pairs of letters, i with İ and ı
  // with I, which the usual rules would mix up.
  DataHolder::MetaDataLanguageInfos.push_back(LanguageInfo::FromId("tr"));
  EXPECT_EQ(ToUpper(LocalizedString("i", LanguageEnum::Turkish)).Text, "İ");
  EXPECT_EQ(ToTitleCase(LocalizedString("iki ışık", LanguageEnum::Turkish)).Text, "İki Işık");
}

TEST_F(LocalizerTest, ALocalizedTextFollowsNewerTextsAndOtherLanguages) {
  Speak("en");
  Text& label = RectTransform::Create("label", nullptr).GetObject().Add<Text>();
  LocalizedText& words = LocalizedText::Of(label);
  // Of returns the component that the label already has instead of adding another.
  EXPECT_EQ(&LocalizedText::Of(label), &words);
  words.Show("deuce_text", TextProcessingMode::AllUpperCase);
  EXPECT_EQ(label.GetText(), "DEUCE");
  Speak("es");
  EXPECT_EQ(label.GetText(), "IGUALES");

  Add("games", "{0} juegos");
  words.Show("games", TextProcessingMode::None, {3});
  // While disabled, the component ignores StringsLoaded and the label keeps its old words.
  // Enabling it again brings the label up to date, with the value 3 from the last Show.
  words.SetEnabled(false);
  Add("games", "{0} partidas");
  // Add only changes the container, so the event is raised by hand.
  Localization::StringsLoaded();
  EXPECT_EQ(label.GetText(), "3 juegos");
  words.SetEnabled(true);
  EXPECT_EQ(label.GetText(), "3 partidas");
}

}  // namespace
}  // namespace ui
