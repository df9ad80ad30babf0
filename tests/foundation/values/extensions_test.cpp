#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "foundation/time/date_extensions.h"
#include "foundation/values/collections.h"
#include "foundation/values/range.h"
#include "foundation/values/string_extensions.h"

using namespace foundation;

TEST(StringExtensions, Texts) {
  EXPECT_EQ(Reversed("aé\U0001F3BE"), "\U0001F3BEéa");
  EXPECT_TRUE(IsMissingId(kEmptyUuid));
  EXPECT_EQ(ToUnixTimeSeconds("1970-01-02T00:00:00"), 86400);
  EXPECT_EQ(ToUnixTimeSeconds("1969-12-31T23:59:59.5Z"), -1);
  EXPECT_EQ(ToUnixTimeSeconds(""), -62135596800);
  EXPECT_THROW(ToUnixTimeSeconds("soon"), core::Format);
}

ENUM(Stage, int32_t, Last = 9, First = 2, Second = 4)

TEST(Collections, EnumerationsGoRoundByTheirValues) {
  for (const auto& [from, to] : {std::pair(Stage::First, Stage::Second),
                                 {Stage::Second, Stage::Last},
                                 {Stage::Last, Stage::First}}) {
    EXPECT_EQ(Next(from), to);
    EXPECT_EQ(Prev(to), from);
  }
  EXPECT_EQ(Next(Stage(3)), Stage::First);
  EXPECT_EQ(Prev(Stage(3)), Stage::Last);
}

TEST(Range, HoldsBothItsEndsUnlessItIsTheWrongWayRound) {
  const Range<double> wide{0, 5}, narrow{1, 2}, wrong{2, 1};
  EXPECT_TRUE(narrow.ContainsValue(2) && wide.ContainsRange(narrow) && narrow.IsInsideRange(wide));
  EXPECT_FALSE(narrow.ContainsRange(wide) || wrong.IsValid() || wrong.ContainsValue(1) || wrong.IsInsideRange(wide));
  EXPECT_EQ(wide.ToString(), "[0, 5]");
}

TEST(DateExtensions, ReadWhatTheBackEndWrites) {
  const core::DateTime ten = *core::DateTime::FromDate(2024, 3, 5, 10);
  EXPECT_EQ(ParseStringDate("2024-03-05T10:00:00Z"), ten);
  EXPECT_EQ(ParseStringDate("2024-03-05T10:00:00"), ten);
  EXPECT_EQ(ParseStringDate("2024-03-05T12:00:00.500000+02:00"), ten + std::chrono::milliseconds(500));
  EXPECT_THROW(ParseStringDate("2024-03-05T10:00:00.123Z"), core::Format);
  EXPECT_EQ(ParseStringDateWithDefault("", ten), ten);
  EXPECT_EQ(SecondsSinceStringDate("1970-01-02T00:00:00Z"), 86400);
  EXPECT_EQ(SecondsSinceStringDateWithMillis("1970-01-02T02:00:00.123+02:00"), 86400);
  EXPECT_THROW(ParseStringDateWithMillis("soon"), core::Format);
  const logging::Capture log;
  EXPECT_EQ(SecondsSinceStringDate(" "), 0);
  EXPECT_EQ(log.Lines().size(), 1u);
}

TEST(DateExtensions, ReadDurations) {
  const std::pair<std::string_view, int64_t> cases[] = {{"1h30m0s", 5'400'000}, {"500ms", 500},
                                                        {"2m30.5s", 150'500},   {"1.25s", 1250},
                                                        {"1.0567s", 1056},      {"", 0}};
  for (const auto& [text, milliseconds] : cases)
    EXPECT_EQ(ParseStringGoDuration(text), std::chrono::milliseconds(milliseconds)) << text;
  for (const char* broken : {"h", "xs", "1.5h", "1h m", "99999999999s", "30", "2d", "1h1h"})
    EXPECT_THROW(ParseStringGoDuration(broken), core::Format) << broken;
}
