#include "platform/identity/facebook.h"

#include <gtest/gtest.h>

#include "platform/api/recording_logger.h"

namespace platform {
namespace {

TEST(FacebookTest, StartsOnceForAllWhoAsk) {
  const auto sdk = MakeAbsentFacebookSdk();
  const auto logger = std::make_shared<RecordingLogger>();
  Facebook facebook(logger, sdk);
  std::string told;
  // The second asks while the first start is under way.
  facebook.Init([&] {
    if (told.empty()) {
      told += "first ";
      facebook.Init([&] { told += "second "; });
    }
  });
  EXPECT_EQ(told, "first second ");
  facebook.Init(nullptr);
  EXPECT_EQ(told, "first second second ");
  EXPECT_EQ(logger->Lines->size(), 2u);
  EXPECT_TRUE(logger->Lines->front().starts_with("WARN [UA.Facebook] Facebook is already initialized."));
}

}  // namespace
}  // namespace platform
