#include "engine/core/numbers.h"

#include <gtest/gtest.h>

#include "engine/core/color.h"
#include "engine/core/curve.h"
#include "engine/core/gradient.h"
#include "engine/core/random.h"

using namespace core;

TEST(Numbers, WholeNumbers) {
  const double infinity = std::numeric_limits<double>::infinity();
  for (const double wild : {infinity, -infinity, std::nan(""), 2147483648.0, -2147483649.0, 1e300}) {
    EXPECT_EQ(TruncToInt32(wild), INT32_MIN) << wild;
    EXPECT_EQ(RoundToInt32(wild), INT32_MIN) << wild;
  }
  EXPECT_EQ(TruncToInt32(2147483647.9), INT32_MAX);
  EXPECT_EQ(TruncToInt32(-2147483648.9), INT32_MIN);
  EXPECT_EQ(TruncToInt32(-1.9), -1);
  EXPECT_EQ(SecondsToTicks(0.8f, 0.05f), 16);
  EXPECT_EQ(SecondsToTicks(0.125f, 0.05f), 2);  // halves round to even
  EXPECT_EQ(SecondsToTicks(0.375f, 0.25f), 2);
  EXPECT_EQ(SecondsToTicks(1, 0), INT32_MIN);
}

TEST(Numbers, AnglesTakeTheShortWay) {
  EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
  EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
  EXPECT_FLOAT_EQ(LerpAngle(350, 10, 0.5f), 360);
}

TEST(Numbers, SmoothDampSettlesWithoutOvershoot) {
  float value = 0, velocity = 0;
  for (int i = 0; i < 200; ++i) {
    const float before = value;
    value = SmoothDamp(value, 10, velocity, 0.3f, 0.02f);
    ASSERT_GE(value, before);
    ASSERT_LE(value, 10);
  }
  EXPECT_NEAR(value, 10, 1e-3);
}

TEST(SeededRandom, KnownSequences) {
  struct {
    int32_t seed;
    std::vector<double> draws;
  } const cases[] = {
      {0, {0.726243270, 0.817325360}}, {1, {0.2486686, 0.1107440, 0.4670107}}, {-1, {0.2486686, 0.1107440}}};
  for (const auto& [seed, draws] : cases) {
    SeededRandom random(seed);
    for (const double draw : draws) EXPECT_NEAR(random.NextDouble(), draw, 1e-7) << seed;
  }
}

TEST(SeededRandom, EverySeedStaysInRange) {
  for (const int32_t seed : {INT32_MIN, INT32_MAX, 161803398, 161803399, 2000000000, -7}) {
    SeededRandom random(seed);
    for (int i = 0; i < 10000; ++i) {
      const double draw = random.NextDouble();
      ASSERT_GE(draw, 0) << seed;
      ASSERT_LT(draw, 1) << seed;
    }
  }
}

TEST(Curve, LinesAreClampedAtBothEnds) {
  const Curve curve = Curve::Linear({{6, 28}, {0, 20}, {10, 22}});
  struct {
    float time, value;
  } const cases[] = {{-5, 20}, {0, 20}, {3, 24}, {6, 28}, {8, 25}, {10, 22}, {99, 22}};
  for (const auto& [time, value] : cases) EXPECT_FLOAT_EQ(curve.Evaluate(time), value) << time;
  EXPECT_EQ(curve.Evaluate(NAN), 20);
  EXPECT_EQ(Curve().Evaluate(1), 0);
}

TEST(Curve, TangentsBendAndInfiniteOnesJump) {
  const Curve eased = Curve::EaseInOut(0, 0, 2, 4);
  EXPECT_FLOAT_EQ(eased.Evaluate(1), 2);
  EXPECT_FLOAT_EQ(eased.Evaluate(0.5f), 4 * (3 / 16.f - 2 / 64.f));
  const Curve steps({{0, 1, 0, INFINITY}, {1, 5, INFINITY, 0}});
  EXPECT_EQ(steps.Evaluate(0.99f), 1);
  EXPECT_EQ(steps.Evaluate(1), 5);
}

TEST(Color, Hex) {
  EXPECT_EQ(Color::ParseHex("#FF8000"), Color::FromBytes(255, 128, 0));
  EXPECT_EQ(Color::ParseHex("f08C"), Color::FromBytes(255, 0, 136, 204));
  EXPECT_EQ(Color::ParseHex("01020304")->Hex(), "01020304");
  for (const char* wrong : {"", "#", "#12345", "12345G", "-1-1-1", "0x1234"})
    EXPECT_FALSE(Color::ParseHex(wrong)) << wrong;
}

TEST(Gradient, BlendsColoursAndAlphaApart) {
  const Gradient gradient({{0, Color::Black}, {1, Color::White}}, {{0.5f, 0}, {1, 1}});
  const Color at = gradient.Evaluate(0.75f);
  EXPECT_FLOAT_EQ(at.r, 0.75f);
  EXPECT_FLOAT_EQ(at.a, 0.5f);
  const Gradient fixed({{0.4f, Color::Black}, {1, Color::White}}, {}, Gradient::Mode::Fixed);
  EXPECT_EQ(fixed.Evaluate(0.3f), Color::Black);
  EXPECT_EQ(fixed.Evaluate(0.5f), Color::White);
}
