#include "engine/core/text.h"

#include <gtest/gtest.h>

#include "engine/core/date_time.h"
#include "engine/core/format.h"
#include "engine/core/utf8.h"

using namespace core;

TEST(Format, Numbers) {
  struct {
    Token value;
    const char *format, *text;
  } const cases[] = {{1234567, "n0", "1,234,567"},
                     {1234567.6f, "n0", "1,234,568"},
                     {-0.4, "N0", "0"},
                     {999.5, "N0", "1,000"},
                     {1234.5, "N", "1,234.50"},
                     {0.125, "F2", "0.13"},
                     {2.5f, "F3", "2.500"},
                     {7, "D04", "0007"},
                     {-7, "D", "-7"},
                     {255, "X4", "00FF"},
                     {0.256, "P0", "26 %"},
                     {87.6f, "0", "88"},
                     {2.5f, "0.00", "2.50"},
                     {3.25f, "0.0", "3.3"},
                     {0.15f, "0.0", "0.2"},
                     {5, "00", "05"},
                     {12.0, "0.##", "12"},
                     {-1.256, "0.##", "-1.26"},
                     {0.5, "#.##", ".5"},
                     {12.7, "0.", "13"},
                     {7.04, "00.0", "07.0"},
                     {1234567, "#,##0", "1,234,567"},
                     {0.07, "+0%;-0%", "+7%"},
                     {-0.07, "+0%;-0%", "-7%"},
                     {0, "0;-0;none", "none"},
                     {42, "0 'points'", "42 points"},
                     {0.1f, "", "0.1"},
                     {0.1, "", "0.1"},
                     {12.0, "", "12"},
                     {1e20, "", "1E+20"},
                     {-1.5e-7, "", "-1.5E-07"},
                     {0.0001, "", "0.0001"},
                     {0.00001, "", "1E-05"},
                     {INT64_MIN, "", "-9223372036854775808"},
                     {UINT64_MAX, "n0", "18,446,744,073,709,551,615"},
                     {std::nan(""), "n0", "NaN"},
                     {true, "", "True"},
                     {99.99, "0.0", "100.0"},
                     {0.004, "0.00", "0.00"}};
  for (const auto& [value, format, text] : cases) EXPECT_EQ(value.Text(format), text) << format;
  EXPECT_EQ(Token(1.5).Text("D"), std::nullopt);
}

TEST(Format, TemplatesThatDontFitStayReadable) {
  struct {
    const char *text, *result;
    bool fits;
  } const cases[] = {{"{0} of {1}", "3 of é", true},
                     {"{{{0}}}", "{3}", true},
                     {"[{0,4}|{1,-3}]", "[   3|é  ]", true},
                     {"{0:0.0}{1}", "3.0é", true},
                     {"{2} {0}", "{2} 3", false},
                     {"{0", "{0", false},
                     {"a } b", "a } b", false},
                     {"{x} {0}", "{x} 3", false},
                     {"{0,99999999999}", "{0,99999999999}", false},
                     {"{-1}", "{-1}", false},
                     {"{", "{", false},
                     {"", "", true}};
  for (const auto& [text, result, fits] : cases) {
    bool fitted = !fits;
    EXPECT_EQ(FormatPositional(text, {3, "é"}, &fitted), result);
    EXPECT_EQ(fitted, fits) << text;
  }
}

TEST(DateTime, ReadsEveryCommonForm) {
  const int64_t noon = 1709294400;  // 2024-03-01 12:00:00 UTC
  struct {
    const char* text;
    int64_t seconds;
    DateTime::Kind kind;
  } const cases[] = {{"2024-03-01T12:00:00Z", noon, DateTime::Kind::Utc},
                     {"2024-03-01T14:30:00+02:30", noon, DateTime::Kind::Utc},
                     {"2024-03-01 04:00:00.123456789 -0800", noon, DateTime::Kind::Utc},
                     {"Fri, 01 Mar 2024 12:00:00 GMT", noon, DateTime::Kind::Utc},
                     {"2024-03-01T12:00:00", noon, DateTime::Kind::Unspecified},
                     {"2024/3/1 12:00", noon, DateTime::Kind::Unspecified},
                     {"03/01/2024 12:00:00 PM", noon, DateTime::Kind::Unspecified},
                     {"March 1, 2024 12:00", noon, DateTime::Kind::Unspecified},
                     {"1-Mar-2024 12:00", noon, DateTime::Kind::Unspecified},
                     {" 2024-03-01 ", noon - 43200, DateTime::Kind::Unspecified},
                     {"0001-01-01", -62135596800, DateTime::Kind::Unspecified}};
  for (const auto& [text, seconds, kind] : cases) {
    const auto time = DateTime::Parse(text);
    ASSERT_TRUE(time) << text;
    EXPECT_EQ(time->UnixSeconds(), seconds) << text;
    EXPECT_EQ(time->kind, kind) << text;
  }
  for (const char* wrong : {"", "soon", "2024", "2023-02-29", "2024-13-01", "2024-03-01T25:00:00",
                            "2024-03-01T12:00:00X", "2024-03-01T12:00:00Z later", "0001-01-01T00:00:00+01:00",
                            "99999-01-01", "2024-03/01", "Fri, Fri, Fri, "}) {
    EXPECT_FALSE(DateTime::Parse(wrong)) << wrong;
  }
}

TEST(DateTime, WritesWhatItReads) {
  const DateTime time =
      *DateTime::ParseExact("2024-02-29T17:05:09.123456Z", "yyyy'-'MM'-'dd'T'HH':'mm':'ss.ffffffK");
  EXPECT_EQ(time.Format(), "02/29/2024 17:05:09");
  EXPECT_EQ(time.Format("O"), "2024-02-29T17:05:09.1234560Z");
  EXPECT_EQ(time.Format("ddd d MMMM yy, hh:mm tt"), "Thu 29 February 24, 05:05 PM");
  EXPECT_EQ(DateTime::ParseExact(time.Format("O"), "O"), time);
  EXPECT_EQ(DateTime::Parse(time.Format("O")), time);
  EXPECT_EQ(DateTime::Max.Format("O"), "9999-12-31T23:59:59.9999999");
  EXPECT_EQ(DateTime::Min.Year(), 1);
  EXPECT_FALSE(DateTime::ParseExact("2024-02-29T17:05:09.123Z", "yyyy'-'MM'-'dd'T'HH':'mm':'ss.ffffffK"));
  EXPECT_FALSE(DateTime::ParseExact("2/29/2024 17:05:09", "MM/dd/yyyy HH:mm:ss"));
  EXPECT_EQ(DateTime::FromUnixSeconds(INT64_MAX).Year(), 9999);
}

TEST(DateTime, LocalTimesKeepTheirInstantAlsoWhenSummerTimeBegins) {
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  for (const char* text : {"2024-03-31T00:30:00Z", "2024-03-31T01:30:00Z", "2024-07-01T00:00:00Z"}) {
    const DateTime time = *DateTime::Parse(text);
    EXPECT_EQ(DateTime::Parse(time.ToLocal().Format("O")), time) << text;
  }
  unsetenv("TZ");
  tzset();
}

TEST(Utf8, BrokenBytesCostOneCharacterEach) {
  EXPECT_EQ(utf8::Sanitized("a\xC3(\xED\xA0\x80\xF0\x9F\x8E\xBE"), "a\uFFFD(\uFFFD\uFFFD\uFFFD\U0001F3BE");
  EXPECT_TRUE(utf8::IsValid("\uFFFD é"));
  EXPECT_FALSE(utf8::IsValid("\xC0\x80"));
  EXPECT_EQ(utf8::Length("é\U0001F3BE!"), 3u);
  EXPECT_EQ(utf8::Utf16Length("é\U0001F3BE!"), 4u);
  EXPECT_EQ(utf8::Prefix("é\U0001F3BE!", 2), "é\U0001F3BE");
}

TEST(Utf8, LetterCase) {
  EXPECT_EQ(utf8::ToUpper("straße, ÿ ça čeština ńż ёлка Άλφας"), "STRAßE, Ÿ ÇA ČEŠTINA ŃŻ ЁЛКА ΆΛΦΑΣ");
  EXPECT_EQ(utf8::ToLower("ÉCOLE ŽŁ ЖУК ΩΉ ×"), "école žł жук ωή ×");
}

TEST(Text, Pieces) {
  EXPECT_EQ(Split("a,,b,", ','), (std::vector<std::string_view>{"a", "", "b", ""}));
  EXPECT_EQ(Join(Split("a,,b", ','), "; "), "a; ; b");
  EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
  EXPECT_EQ(Trim("\t a b \n"), "a b");
  EXPECT_EQ(FindIgnoringCase("a </Style>", "</STYLE>"), 2u);
  EXPECT_EQ(FindIgnoringCase("abab", "B", 2), 3u);
  EXPECT_EQ(FindIgnoringCase("ab", "abc"), std::string_view::npos);
  EXPECT_EQ(ParseNumber<int>("+12"), 12);
  for (const char* wrong : {"", "+", "+-1", "1 ", "99999999999"})
    EXPECT_FALSE(ParseNumber<int>(wrong)) << wrong;
  EXPECT_EQ(ParseNumber<double>("1.5e3"), 1500);
}
