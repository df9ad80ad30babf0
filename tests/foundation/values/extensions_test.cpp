#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "foundation/time/date_extensions.h"
#include "foundation/values/collection_extensions.h"
#include "foundation/values/enum_extensions.h"
#include "foundation/values/fixed_point_extension.h"
#include "foundation/values/float_extensions.h"
#include "foundation/values/random_extension.h"
#include "foundation/values/string_extensions.h"
#include "foundation/values/vector_extensions.h"

using namespace foundation;

namespace {
ENUM(Step, int32_t, Second = 2, First = 1, Last = -1)
}

TEST(EnumExtensions, StepAround) {
  EXPECT_EQ(Next(Step::First), Step::Second);
  EXPECT_EQ(Next(Step::Last), Step::First);
  EXPECT_EQ(Prev(Step::First), Step::Last);
  EXPECT_EQ(Next(Step(7)), Step::First);
  EXPECT_EQ(Prev(Step(7)), Step::Last);
}

TEST(FixedPointExtension, RoundsHalvesToEvenAndRefusesOverflow) {
  struct {
    float value;
    int64_t fixed;
  } const cases[] = {{1, 256}, {1 / 512.f, 0}, {3 / 512.f, 2}, {-1.5f, -384}};
  for (const auto& [value, fixed] : cases) {
    EXPECT_EQ(ToFixed(value), fixed);
    EXPECT_NEAR(ToFloat(fixed), value, 1 / 511.f);
  }
  const logging::Capture log;
  for (const float wild : {INFINITY, -INFINITY, NAN, 1.9e16f}) EXPECT_EQ(ToFixed(wild), 1) << wild;
  EXPECT_EQ(log.Lines().size(), 4u);
}

TEST(RandomExtension, DrawsInOrder) {
  core::SeededRandom random(1), same(1);
  const core::Vector2 point = InsideUnitCircle(random);  // draws 0.2486686 and 0.1107440
  EXPECT_NEAR(point.x, 0.1107440 * std::cos(0.2486686 * 2 * std::numbers::pi), 1e-6);
  EXPECT_NEAR(point.y, 0.1107440 * std::sin(0.2486686 * 2 * std::numbers::pi), 1e-6);
  EXPECT_NEAR(Range(same, 2, 10), 10 - 0.2486686 * 8, 1e-5);
}

TEST(StringExtensions, Texts) {
  EXPECT_EQ(Reversed("aé\U0001F3BE"), "\U0001F3BEéa");
  EXPECT_TRUE(IsMissingId(kEmptyUuid));
  EXPECT_EQ(ToUnixTimeSeconds("1970-01-02T00:00:00"), 86400);
  EXPECT_EQ(ToUnixTimeSeconds("1969-12-31T23:59:59.5Z"), -1);
  EXPECT_EQ(ToUnixTimeSeconds(""), -62135596800);
  EXPECT_THROW(ToUnixTimeSeconds("soon"), core::Format);
}

TEST(VectorExtensions, GroundAndRectangles) {
  const core::Vector2 up = Rotate2D({1, 0}, core::kPi / 2);
  EXPECT_LT(core::Distance(up, core::Vector2{0, 1}), 1e-6);
  EXPECT_FLOAT_EQ(Distance(core::Rect{-1, -1, 2, 2}, {3, 0}), std::sqrt(5.f));
  EXPECT_EQ(ToMilliseconds(0.0011f), 2);
}

TEST(CollectionExtensions, TakeAndFind) {
  std::vector<int> ticks = {7, 3, 3, 9};
  EXPECT_EQ(Min(ticks, std::identity()), &ticks[1]);
  EXPECT_EQ(GetAndRemove(ticks, [](int tick) { return tick < 5; }), 3);
  EXPECT_EQ(ticks, (std::vector{7, 3, 9}));
  EXPECT_EQ(GetAndRemove(ticks, [](int tick) { return tick > 50; }), std::nullopt);
  ticks.clear();
  EXPECT_EQ(Min(ticks, std::identity()), nullptr);
  EXPECT_TRUE(MaskEqualityComparer<int>()(6, 3));
  EXPECT_FALSE(MaskEqualityComparer<int>()(4, 3));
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
