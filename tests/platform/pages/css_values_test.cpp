/*
 * Checks how single CSS values are read: lengths into numbers, colours into RGBA, and lengths
 * picked out of longer texts. Each test runs a table of inputs or a few direct calls, and
 * malformed input must give 0 or no colour instead of an error.
 */
#include "platform/pages/css_values.h"

namespace platform {
namespace {

TEST(CssValuesTest, LengthsAreInPixels) {
  // One vw or vh is a whole number of pixels: 1080 / 100 is cut to 10, so 50vw is 500 and not 540,
  // and 1920 / 100 is cut to 19, so 5vh is 95.
  const CssValueParser values({1080, 1920});
  const std::pair<const char*, double> cases[] = {
      {"50vw", 500}, {"5vh", 95},  {"2em", 32},  {"2ex", 16},  {"12px", 12}, {"1in", 96},       {"12pt", 16},
      {"2pc", 32},   {"50%", 100}, {"", 0},      {"0", 0},     {"12", 0},    {"1,000px", 1000}, {"-3px", -3},
      {"auto", 0},   {"12pxx", 0}, {"nanpx", 0}, {"infem", 0}, {"%", 0},     {"1e999px", 0}};
  // Percentages are of 200 and an em is 16, so 50% is 100 and 2ex, at half an em each, is 16.
  // Missing or unknown units and numbers that aren't finite give 0.
  for (const auto& [text, pixels] : cases)
    EXPECT_NEAR(values.ParseLength(text, {.hundredPercent = 200, .emFactor = 16}), pixels, 0.001) << text;
  // The default unit applies to a bare number: 1.5 em of 16 is 24.
  EXPECT_EQ(values.ParseLength("1.5", {.emFactor = 16, .defaultUnit = "em"}), 24);
  // Font sizes come out in points, so 16px is 16 * 0.75 = 12, while 16pt stays as it is.
  EXPECT_EQ(values.ParseLength("16px", {.isFontSize = true}), 12);
  EXPECT_EQ(values.ParseLength("16pt", {.isFontSize = true}), 16);
}

TEST(CssValuesTest, ColoursAreNumbersOrNames) {
  const std::pair<const char*, const char*> cases[] = {{"#abc", "AABBCCFF"},
                                                       {"#ABCDEF", "ABCDEFFF"},
                                                       {"rgb(255, 0, 0)", "FF0000FF"},
                                                       {"rgb(0,0,0)", "000000FF"},
                                                       {"RGBA(1,2,3,4)", "01020304"},
                                                       {"#abcd", ""},
                                                       {"rgb(256,0,0)", ""},
                                                       {"rgb(10 ,20,30)", ""},
                                                       {"rgb(1,2)", ""},
                                                       {"rgb(", ""},
                                                       {"aliceblue", "F0F8FFFF"},
                                                       {"green", "008000FF"},
                                                       {"yellowgreen", "9ACD32FF"},
                                                       {"reddish", ""},
                                                       {"zebra", ""},
                                                       {"", ""}};
  // An empty hex stands for "no colour". Names must match as a whole, so "reddish" isn't red, and
  // a blank is allowed after a comma but not before it. The fourth number of rgba is a byte like
  // the others: 4 becomes 04.
  for (const auto& [text, hex] : cases) {
    const auto color = CssValueParser::TryGetColor(text);
    EXPECT_EQ(color ? color->Hex() : "", hex) << text;
  }
}

TEST(CssValuesTest, FindsLengthsInTexts) {
  using Lengths = std::vector<std::string_view>;
  EXPECT_EQ(CssLength::FindAll("bold 14px"), Lengths{"14px"});
  // The bare 7, the percentage and the unknown unit in 3ab are passed over.
  EXPECT_EQ(CssLength::FindAll("1.5em .5em 2px/10% 7 3ab"), (Lengths{"1.5em", ".5em", "2px"}));
}

}  // namespace
}  // namespace platform
