#include "engine/core/functions.h"

#include <gtest/gtest.h>

using namespace core;

TEST(Functions, AgreeWithTheLibrary) {
  const auto expect = [](const char* name, double x, double ours, double theirs) {
    EXPECT_NEAR(ours, theirs, 4e-15 * std::max(1e-300, std::abs(theirs)) + 1e-300) << name << " of " << x;
  };
  for (double x = 1e-12; x < 300; x *= 1.0731) {
    for (const double v : {x, -x}) {
      expect("Exp", v, Exp(v), std::exp(v));
      expect("Expm1", v, Expm1(v), std::expm1(v));
      expect("Atan", v, Atan(v), std::atan(v));
      EXPECT_NEAR(Sin(v), std::sin(v), 1e-15);
      EXPECT_NEAR(Cos(v), std::cos(v), 1e-15);
      if (std::abs(v) <= 1) {
        EXPECT_NEAR(Asin(v), std::asin(v), 1e-15);
        EXPECT_NEAR(Acos(v), std::acos(v), 1e-15);
      }
      if (v > -1) expect("Log1p", v, Log1p(v), std::log1p(v));
      for (const double w : {0.5, -2.0, 1e9}) expect("Atan2", v, Atan2(v, w), std::atan2(v, w));
    }
    expect("Log", x, Log(x), std::log(x));
    EXPECT_NEAR(Pow(x, 1.7) / std::pow(x, 1.7), 1, 1e-13);
  }
}

TEST(Functions, Extremes) {
  const double infinity = std::numeric_limits<double>::infinity();
  EXPECT_EQ(Exp(-infinity), 0);
  EXPECT_EQ(Exp(infinity), infinity);
  EXPECT_EQ(Log(0.0), -infinity);
  EXPECT_EQ(Log1p(-1.0), -infinity);
  EXPECT_TRUE(std::isnan(Log(-1.0)));
  EXPECT_TRUE(std::isnan(Acos(1.0001)));
  EXPECT_TRUE(std::isnan(Sin(infinity)));
  EXPECT_EQ(Pow(-2.0, 3.0), -Pow(2.0, 3.0));
  EXPECT_EQ(Atan2(0.0, -1.0), std::numbers::pi);
  EXPECT_EQ(Atan2(-0.0, -1.0), -std::numbers::pi);
  EXPECT_EQ(Atan2(0.0, 0.0), 0);
}

// Client and server must agree to the last bit, whatever the compiler made of the code.
TEST(Functions, SameBitsInEveryBuild) {
  uint64_t digest = 14695981039346656037ull;
  const auto add = [&](double value) {
    digest = (digest ^ std::bit_cast<uint64_t>(value)) * 1099511628211ull;
  };
  for (int i = 1; i < 5000; ++i) {
    const double x = i / 37.0;
    for (const double value : {Exp(-x), Expm1(x / 100), Log(x), Log1p(x / 100), Pow(x, 0.3), Sin(x), Cos(x),
                               Tan(x), Asin(i / 5000.0), Acos(i / 5000.0), Atan2(x, 3.0)}) {
      add(value);
    }
  }
  EXPECT_EQ(digest, 15598069598896368222u);
}
