/*
 * Pins down how names are split into words when they are turned into Pascal case and snake case,
 * mostly at the borders between capitals, digits and separators.
 */
#include "metagame/model/case_converter.h"

#include <gtest/gtest.h>

namespace metagame {
namespace {

TEST(CaseConverterTest, WordsBeginWithCapitals) {
  // In a run of capitals, the last one begins a new word if a small letter follows: "HTMLParser"
  // gives "Html" and "Parser". A letter after a digit is a capital, too. Underscores and spaces
  // separate words, but a hyphen is just dropped.
  constexpr std::pair<const char*, const char*> cases[] = {{"bullseye_ticket", "BullseyeTicket"},
                                                           {"gold ticket", "GoldTicket"},
                                                           {"HTMLParser", "HtmlParser"},
                                                           {"ABC", "Abc"},
                                                           {"AB12", "Ab12"},
                                                           {"vip2x", "Vip2X"},
                                                           {"a1b2c", "A1B2C"},
                                                           {"AB1c", "Ab1C"},
                                                           {"ticket-kind", "Ticketkind"},
                                                           {"__x__", "X"},
                                                           {"", ""}};
  for (const auto& [text, pascal] : cases) EXPECT_EQ(CaseConverter::ToPascalCase(text), pascal) << text;
  // Snake case doesn't keep runs together, so the way back isn't exact.
  EXPECT_EQ(CaseConverter::ToSnakeCase("HTMLParser"), "h_t_m_l_parser");
  EXPECT_EQ(CaseConverter::ToSnakeCase("Ticket2X"), "ticket2_x");
}

}  // namespace
}  // namespace metagame
