#include "platform/api/result.h"

#include <gtest/gtest.h>

using platform::Result;

namespace shop {
struct Offer {
  int amount = 0;
};
}  // namespace shop

TEST(Result, CallsTheCallbackOfItsOutcomeOnly) {
  const auto offer = Result<shop::Offer>::Success({7});
  int seen = 0;
  offer.Match([&](const shop::Offer& value) { seen = value.amount; }, nullptr);
  offer.IfError(nullptr);
  EXPECT_EQ(seen, 7);
  EXPECT_THROW(offer.IfSuccess(nullptr), std::bad_function_call);

  const auto failure = Result<shop::Offer>::Error(core::Format("broken"));
  failure.IfSuccess([&](const shop::Offer&) { seen = 0; });
  failure.Match(nullptr, [&](const platform::ExceptionPtr& error) {
    EXPECT_NE(dynamic_cast<const core::Format*>(error.get()), nullptr);
    seen = 8;
  });
  EXPECT_EQ(seen, 8);
  EXPECT_EQ(failure.Value().amount, 0);

  const auto unexplained = Result<>::Error(nullptr);
  EXPECT_FALSE(unexplained.IsSuccessful());
  unexplained.IfError([&](const platform::ExceptionPtr& error) { EXPECT_EQ(error, nullptr); });
  EXPECT_TRUE(Result<shop::Offer>().IsSuccessful());
}

TEST(Result, ReadsWell) {
  EXPECT_EQ(Result<>::Success().ToString(), "Result: IsSuccessful=True Exception=null");
  EXPECT_EQ(Result<std::shared_ptr<shop::Offer>>::Error(core::Error("E")).ToString(),
            "Result: IsSuccessful=False, Exception={ E }, Value={ null }");
  EXPECT_EQ(Result<shop::Offer>().ToString(),
            "Result: IsSuccessful=True, Exception={ null }, Value={ shop.Offer }");
  // An error caught by its base keeps its message.
  try {
    throw core::Format("lost?");
  } catch (const std::exception& error) {
    EXPECT_STREQ(Result<int>::Error(error).Exception()->what(), "lost?");
  }
}
