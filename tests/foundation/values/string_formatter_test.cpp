#include "foundation/values/string_formatter.h"

#include <gtest/gtest.h>

using foundation::StringFormatter;

TEST(StringFormatter, FindsThePlayersNameInTheDevices) {
  const std::pair<std::string, std::string> cases[] = {
      {"Ana’s iPhone", "Ana"},          {"Ana's IPHONE 6s Plus", "Ana"}, {"iPhone de Ana", "Ana"},
      {"iPad mini van Jan", "Jan"},     {"iPhone d'Anne", "Anne"},       {"iPod touch", ""},
      {"iPhone Sean", "Sean"},          {"iPad David", "David"},         {"John’s iPhone 14", "John"},
      {"abcdefghijklmn", "abcdefghij"}, {"éééééééééééé", "éééééééééé"},  {"  Galaxy  ", "Galaxy"}};
  for (const auto& [device, name] : cases)
    EXPECT_EQ(StringFormatter::SanitizeDeviceName(device), name) << device;
}

TEST(StringFormatter, RemovesEmojisButNotTextAroundThem) {
  const std::pair<std::string, std::string> cases[] = {
      {"Go 🎾!", "Go !"},
      {"👍🏽a👨‍👩‍👧‍👦b🏳️‍🌈c🇧🇷d", "abcd"},
      {"1️⃣ 2 #️⃣ #3*", " 2  #3*"},
      {"☀️☀★ © ® ™ →", "★    →"},
      {"Ünïcödé 日本 42", "Ünïcödé 日本 42"}};
  for (const auto& [text, plain] : cases) EXPECT_EQ(StringFormatter::WithoutEmojis(text), plain) << text;
}

TEST(StringFormatter, RemovesTagsAndLineBreaksFromTextsOfAnyLength) {
  EXPECT_EQ(StringFormatter::WithoutRichText("a <b>bold</b> 1 < 2"), "a bold 1 < 2");
  EXPECT_EQ(StringFormatter::WithoutNewLine("a\r\nb\n"), "ab");
  const std::string open(1'000'000, '<');
  EXPECT_EQ(StringFormatter::WithoutRichText(open), open);
  EXPECT_EQ(StringFormatter::SanitizeDeviceName(std::string(1'000'000, ' ')), "");
}
