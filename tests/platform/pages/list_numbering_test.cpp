#include "platform/pages/list_numbering.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

TEST(ListNumbering, CountsAsEachStyleDoes) {
  const std::tuple<int, const char*, const char*> cases[] = {
      {0, "lower-alpha", ""},           {27, "lower-alpha", "aa"},     {703, "lower-latin", "aaa"},
      {28, "upper-latin", "AB"},        {24, "lower-greek", "ω"},      {25, "lower-greek", "αα"},
      {1994, "upper-roman", "MCMXCIV"}, {4000, "lower-roman", "m(v)"}, {10000, "upper-roman", "10000"},
      {1234, "hebrew", "רלד"},          {20, "georgian", "კ"},         {48, "katakana", "ン"},
      {97, "KATAKANA-iroha", "イア"},   {2, "hiragana", "い"}};
  for (const auto& [number, style, text] : cases)
    EXPECT_EQ(ConvertToAlphaNumber(number, style), text) << style;
}

}  // namespace
}  // namespace platform
