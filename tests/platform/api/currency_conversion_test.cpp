#include "platform/api/currency_conversion.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

TEST(CurrencyConversion, PricesAreRoundedUpAtBothEndsOfTheWay) {
  const auto chart =
      CurrencyConversionChart::WithInverses({{"gems", "coins", 100},
                                             {"pearls", "coins", 0.1f},
                                             {"gems", "stars", 3},
                                             // The opposite direction has its own rate already.
                                             {"stars", "gems", 0.25f},
                                             {"gems", "gems", 2},
                                             {"dust", "coins", 0}});
  struct Case {
    const char *from, *to;
    int64_t amount, price;
  };
  // Computed opposite rates are single-precision reciprocals, so a price can be one higher.
  for (const auto& [from, to, amount, price] :
       {Case{"gems", "coins", 250, 3}, Case{"gems", "coins", -250, -2}, Case{"coins", "gems", 2, 201},
        Case{"pearls", "coins", 7, 70}, Case{"gems", "stars", 10, 4}, Case{"stars", "gems", 4, 12}})
    EXPECT_EQ(PriceFor(chart, from, to, amount), price) << from << " " << to;
  EXPECT_EQ(GetConversionResult(chart, "gems", "coins", 1), 101);
  EXPECT_EQ(GetConversionResult(chart, "pearls", "coins", 5), 1);
  EXPECT_EQ(GetConversionResult(chart, "gems", "stars", 4), 12);

  for (const auto& [from, to] : {std::pair("gems", "gems"), std::pair("dust", "coins"),
                                 std::pair("coins", "stars"), std::pair("nothing", "coins")}) {
    EXPECT_FALSE(CanConvertCurrency(chart, from, to));
    EXPECT_THROW(PriceFor(chart, from, to, 1), core::Argument);
    try {
      GetConversionResult(chart, from, to, 1);
      ADD_FAILURE() << from;
    } catch (const core::Argument& error) {
      EXPECT_EQ(error.what(),
                "Cannot convert from currency '" + std::string(from) + "' to currency '" + to + "'");
    }
  }
  const auto oneWay =
      CurrencyConversionChart::OneWay({{"gems", "coins", 1e-30f}, {"gems", "stars", std::nanf("")}});
  EXPECT_FALSE(CanConvertCurrency(oneWay, "coins", "gems"));
  EXPECT_THROW(PriceFor(oneWay, "gems", "coins", 1), core::Overflow);
  EXPECT_THROW(PriceFor(oneWay, "gems", "stars", 1), core::Overflow);
}

}  // namespace
}  // namespace platform
