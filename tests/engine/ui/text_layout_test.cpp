/*
 * Lays out short strings and checks which letters come out where, in which shape and at what
 * scale. A TextLayout is built from a text, a style and a limit of width and height; the tests
 * then look at its letters and measures directly, or compare the lines that Seen rebuilds from the
 * pen positions. Widths such as 170 or 205 fit the font and the size used with them, so a change
 * of either can move the expected line breaks.
 */
#include "engine/ui/text_layout.h"

#include <gtest/gtest.h>

#include "engine/core/utf8.h"

namespace ui {
namespace {

// With this limit a layout has no reason to wrap, shrink or cut.
constexpr float NoLimit = std::numeric_limits<float>::infinity();

// Returns the characters of each line from left to right. Characters that share a shape show only once.
std::vector<std::string> Seen(const TextLayout& layout, std::string_view characters) {
  // A letter refers to its character by index, so the text is decoded into whole characters first.
  // A byte offset would miss in Arabic or Japanese.
  const std::u32string text = core::utf8::Characters(characters);
  std::vector<std::string> lines(layout.Lines().size());
  std::vector<const TextLayout::Letter*> letters;
  for (const auto& letter : layout.Letters()) letters.push_back(&letter);
  // Sorting by pen position gives what a reader sees, whatever order the layout stores. Letters of
  // all lines are sorted together, which does no harm because the next step deals them out by
  // line.
  std::ranges::stable_sort(letters, {}, [](auto* letter) { return letter->pen.x; });
  for (const auto* letter : letters) core::utf8::Append(lines[letter->line], text.at(letter->character));
  return lines;
}
std::vector<std::string> Seen(std::string text, const TextStyle& style, float width) {
  return Seen(TextLayout({text}, style, {width, NoLimit}), text);
}
using Lines = std::vector<std::string>;

TEST(TextLayout, PlainArabicIsOrderedAndPreparedTextIsNot) {
  const std::string arabic = "سعر 125";
  const auto seen = [&](const std::string& text, bool prepared, bool fromRight) {
    return Seen(TextLayout({text, true, prepared, fromRight}, {}, {NoLimit, NoLimit}), text)[0];
  };
  EXPECT_EQ(seen(arabic, false, false), "125 رعس");
  EXPECT_EQ(seen(arabic, false, true), "125 رعس");  // `fromRight` only matters for prepared text
  // Laid from the right, the last stored character, 1, comes out leftmost. The next case keeps its
  // stored order.
  EXPECT_EQ(seen("ﺮﻌﺳ 521", true, true), "125 ﺳﻌﺮ");
  EXPECT_EQ(seen("125 ﺮﻌﺳ", true, false), "125 ﺮﻌﺳ");
  EXPECT_EQ(seen("Join سعر!", true, false), "Join رعس!");  // a player's name in a ready sentence
}

TEST(TextLayout, ArabicLettersJoin) {
  const TextLayout word({"سعر"}, {}, {NoLimit, NoLimit});
  const TextLayout apart({"س ع ر"}, {}, {NoLimit, NoLimit});
  ASSERT_EQ(word.Letters().size(), 3u);
  // Index 2 of the spaced text is the same middle letter, because spaces are letters of the layout
  // too.
  EXPECT_NE(word.Letters()[1].glyph, apart.Letters()[2].glyph);
}

TEST(TextLayout, EveryScriptHasLetters) {
  for (const char* text : {"Ünïcødé", "Привіт", "名前", "이름", "简体繁體", "السلام", "★"}) {
    const TextLayout layout({text}, {}, {NoLimit, NoLimit});
    // Glyph 0 is what a font gives for a character it lacks.
    for (const auto& letter : layout.Letters()) EXPECT_NE(letter.glyph->index, 0u) << text;
  }
}

TEST(TextLayout, TagsStyleWhatTheyEnclose) {
  Sprites::Provide("test_gem", [] { return std::make_shared<Sprite>(core::Vector2{50, 50}, nullptr); });
  Sprites::Number(915, "test_gem");
  struct Case {
    const char* text;
    size_t characters;
    std::function<bool(const std::vector<TextLayout::Letter>&)> holds;
  };
  // Tags don't count as characters, but a sprite counts as one. A percentage is taken of the
  // style's size: 60% of 40 is 24. Unknown tags and unreadable values stay as text, so the last
  // case keeps all 19 characters of its source.
  const Case cases[] = {
      {"a<size=20>b</size>c", 3, [](auto& l) { return l[1].size == 20 && l[2].size == 40; }},
      {"a<size=60%>b</size>c", 3, [](auto& l) { return l[1].size == 24 && l[2].size == 40; }},
      {"a<color=#F00>b<color=\"#00FF00\">c</color>d</color>e", 5,
       [](auto& l) {
         // Closing the inner colour brings back the outer red. After the outer one closes, the
         // letter has no colour of its own.
         return l[1].color == core::Color{1, 0, 0} && l[2].color == core::Color{0, 1, 0} &&
                l[3].color == l[1].color && !l[4].color;
       }},
      {"a<b>a</b>a", 3, [](auto& l) { return l[1].glyph != l[0].glyph && l[2].glyph == l[0].glyph; }},
      {"ii<cspace=9>ii", 4,
       [](auto& l) { return std::abs(l[3].pen.x - l[2].pen.x - (l[1].pen.x - l[0].pen.x) - 9) < 0.1f; }},
      {"5<sprite=915>", 2, [](auto& l) { return l[1].sprite && l[1].pen.x > l[0].pen.x; }},
      {"5<sprite name=\"test_gem\">", 2, [](auto& l) { return l[1].sprite != nullptr; }},
      {"5>\"meg_tset\"=eman etirps<", 2, [](auto& l) { return l[1].sprite != nullptr; }},
      {"1<2 <none> <size=x>", 19, [](auto& l) { return l[1].size == 40; }},
  };
  for (const Case& c : cases) {
    const TextLayout layout({c.text}, {.size = 40}, {NoLimit, NoLimit});
    EXPECT_EQ(layout.CharacterCount(), c.characters) << c.text;
    EXPECT_TRUE(c.holds(layout.Letters())) << c.text;
  }
  // With false as the second field, tags are ordinary characters: 3 + 2 + 4 = 9.
  EXPECT_EQ(TextLayout({"<b>me</b>", false}, {}, {NoLimit, NoLimit}).CharacterCount(), 9u);
}

TEST(TextLayout, WrapsWhereWordsEnd) {
  const TextStyle style{.size = 40, .wrap = TextStyle::Wrap::Early};
  // The space at a break and the newlines are missing from the expected lines, because they leave
  // no letter there.
  EXPECT_EQ(Seen("one two three", style, 170), (Lines{"one two", "three"}));
  EXPECT_EQ(Seen("one\n\ntwo", style, 170), (Lines{"one", "", "two"}));
  EXPECT_EQ(Seen("with half-moon", style, 190), (Lines{"with half-", "moon"}));
  EXPECT_EQ(Seen("with 4-4", style, 135), (Lines{"with", "4-4"}));
  // Five characters of about 40 units would fit into 205, but then the full stop would start the
  // second line, so the character before it moves down as well.
  EXPECT_EQ(Seen("日本語です。名前", style, 205),
            (Lines{"日本語で", "す。名前"}));            // no line begins with a full stop
  EXPECT_EQ(Seen("ABCDEFGHIJ", style, 130).size(), 3u);  // a word too long for any line
  // The first words of a right-to-left text stand in the first line, at its right.
  EXPECT_EQ(Seen("سعر سعر 12", style, 200), (Lines{"رعس رعس", "12"}));
}

TEST(TextLayout, ShrinksThenWrapsThenEndsInDots) {
  TextStyle style{.size = 40};
  const std::string text = "Tournament of champions";
  const float width = TextLayout({text}, style, {NoLimit, NoLimit}).Size().x;
  // Captures `style` by reference, so the calls after the change to Wrap::Late use the new value.
  const auto lay = [&](float share, float height) {
    return TextLayout({text}, style, {width * share, height});
  };

  EXPECT_FLOAT_EQ(lay(1, 60).Scale(), 1);
  EXPECT_NEAR(lay(0.8f, 60).Scale(), 0.8f, 0.001f);
  EXPECT_FALSE(lay(0.71f, 60).IsCut());
  // Half the width would need a scale of 0.5, but shrinking ends at 0.7, so the text is cut
  // instead.
  const TextLayout cut = lay(0.5f, 60);
  EXPECT_TRUE(cut.IsCut());
  EXPECT_FLOAT_EQ(cut.Scale(), 0.7f);
  EXPECT_LE(cut.Size().x, width * 0.5f + 0.1f);

  // Late prefers shrinking: a share of 0.8 stays on one line. 0.6 is below the 0.7 limit, so the
  // text takes two lines at full size, and a height of 80 makes those shrink too.
  style.wrap = TextStyle::Wrap::Late;
  EXPECT_EQ(lay(0.8f, 200).Lines().size(), 1u);
  const TextLayout wrapped = lay(0.6f, 200);
  EXPECT_EQ(wrapped.Lines().size(), 2u);
  EXPECT_FLOAT_EQ(wrapped.Scale(), 1);
  EXPECT_LT(lay(0.6f, 80).Scale(), 1);
  EXPECT_TRUE(lay(0.3f, 60).IsCut());
}

}  // namespace
}  // namespace ui
