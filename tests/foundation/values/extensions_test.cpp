#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "foundation/time/date_extensions.h"
#include "foundation/values/collections.h"
#include "foundation/values/fixed_point.h"
#include "foundation/values/geometry.h"
#include "foundation/values/random_extensions.h"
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
  for (const auto& [from, to] :
       {std::pair(Stage::First, Stage::Second), {Stage::Second, Stage::Last}, {Stage::Last, Stage::First}}) {
    EXPECT_EQ(Next(from), to);
    EXPECT_EQ(Prev(to), from);
  }
  EXPECT_EQ(Next(Stage(3)), Stage::First);
  EXPECT_EQ(Prev(Stage(3)), Stage::Last);
}

TEST(Collections, ListsAndCountsAreChangedInOneStep) {
  std::vector<int32_t> list{1, 4, 6};
  const auto isEven = [](int32_t number) { return number % 2 == 0; };
  EXPECT_EQ(GetAndRemove(list, isEven), 4);
  EXPECT_EQ(list, (std::vector<int32_t>{1, 6}));
  list = {1};
  EXPECT_EQ(GetAndRemove(list, isEven), std::nullopt);

  std::vector<std::string> texts;
  for (const char* text : {"   ", "a", ""}) AddIfNotEmpty(texts, text);
  EXPECT_EQ(texts, std::vector<std::string>{"a"});

  std::map<std::string, int64_t> counts{{"k", 5}};
  EXPECT_TRUE(TryAddTo(&counts, "k", 3) && TryAddTo(&counts, "new", 2));
  EXPECT_FALSE(TryAddTo(static_cast<decltype(counts)*>(nullptr), "k", 1));
  EXPECT_EQ(counts, (std::map<std::string, int64_t>{{"k", 8}, {"new", 2}}));
  EXPECT_EQ(FilterValues(counts, [](int64_t count) { return count > 2; }).size(), 1u);
}

TEST(Collections, ComparersTellWhatComesFirst) {
  std::vector<std::pair<int32_t, char>> ticks{{7, 'a'}, {3, 'b'}, {3, 'c'}};
  const auto tickOf = [](const auto& entity) { return entity.first; };
  EXPECT_EQ(Min(ticks, tickOf)->second, 'b');
  Sort(ticks, [](const auto& first, const auto& second) { return second.first - first.first; });
  EXPECT_EQ(ticks.front().second, 'a');
  ticks.clear();
  EXPECT_EQ(Min(ticks, tickOf), nullptr);
  using Masks = MaskEqualityComparer<int32_t>;
  EXPECT_TRUE(Masks::Equals(6, 3));
  EXPECT_FALSE(Masks::Equals(4, 3) || Masks::Equals(0, 0));
}

TEST(FixedPoint, KeepsEightBitsOfTheFraction) {
  const logging::Capture log;
  const float infinite = std::numeric_limits<float>::infinity();
  for (const auto& [value, fixed] : {std::pair(1.f, int64_t{256}),
                                     {0.5f, 128},
                                     {1 / 512.f, 0},
                                     {3 / 512.f, 2},
                                     {-1.5f, -384},
                                     {infinite, 1},
                                     {2e16f, 1}})
    EXPECT_EQ(FixedPoint::ToFixed(value), fixed) << value;
  EXPECT_EQ(log.Lines().size(), 2u);
  EXPECT_EQ(FixedPoint::ToFloat(-1), -0.00390625f);
}

TEST(Geometry, TurnsAndMeasures) {
  const core::Vector2 turned = Rotate2D({1, 0}, core::kPi / 2);
  EXPECT_NEAR(turned.x, 0, 1e-6f);
  EXPECT_NEAR(turned.y, 1, 1e-6f);
  EXPECT_FLOAT_EQ(Distance({-1, -1, 2, 2}, {4, 5}), 5);
  EXPECT_FLOAT_EQ(Distance({-1, -1, 2, 2}, {3, 0}), std::sqrt(5.f));
}

TEST(RandomExtensions, DrawInTheirOrder) {
  core::SeededRandom random(7), same(7);
  const float angle = static_cast<float>(same.NextDouble()) * 2 * core::kPi;
  const auto distance = static_cast<float>(same.NextDouble());
  const core::Vector2 point = RandomExtension::InsideUnitCircle(random);
  EXPECT_NEAR(point.x, std::cos(angle) * distance, 1e-5f);
  EXPECT_NEAR(point.y, std::sin(angle) * distance, 1e-5f);
  const auto share = static_cast<float>(same.NextDouble());
  EXPECT_FLOAT_EQ(RandomExtension::Range(random, 2, 10), 10 - 8 * share);
}

TEST(Range, HoldsBothItsEndsUnlessItIsTheWrongWayRound) {
  const Range<double> wide{0, 5}, narrow{1, 2}, wrong{2, 1};
  EXPECT_TRUE(narrow.ContainsValue(2) && wide.ContainsRange(narrow) && narrow.IsInsideRange(wide));
  EXPECT_FALSE(narrow.ContainsRange(wide) || wrong.IsValid() || wrong.ContainsValue(1) ||
               wrong.IsInsideRange(wide));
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
  EXPECT_EQ(ToMilliseconds(0.25f), 250);
  EXPECT_EQ(ToMilliseconds(0.0011f), 2);
  const std::pair<std::string_view, int64_t> cases[] = {{"1h30m0s", 5'400'000}, {"500ms", 500},
                                                        {"2m30.5s", 150'500},   {"1.25s", 1250},
                                                        {"1.0567s", 1056},      {"", 0}};
  for (const auto& [text, milliseconds] : cases)
    EXPECT_EQ(ParseStringGoDuration(text), std::chrono::milliseconds(milliseconds)) << text;
  for (const char* broken : {"h", "xs", "1.5h", "1h m", "99999999999s", "30", "2d", "1h1h"})
    EXPECT_THROW(ParseStringGoDuration(broken), core::Format) << broken;
}
