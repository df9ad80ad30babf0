/*
 * Checks that Facebook's SDK is started once however often Init is called, and that callers hear
 * when the start has ended, even if it failed. The callbacks write into one string, whose order
 * shows who was told and when.
 */
#include "platform/identity/facebook.h"

#include <gtest/gtest.h>

#include "platform/api/recording_logger.h"
#include "platform/identity/quiet_facebook_sdk.h"

namespace platform {
namespace {

// Finishes its start without being initialized.
struct FailingSdk final : QuietFacebookSdk {
  // Kept until the test calls it, so the test decides when the start ends.
  std::function<void()> ended;
  void Init(std::function<void()> onInitComplete, std::function<void(bool)>) override {
    ended = std::move(onInitComplete);
  }
};

TEST(FacebookTest, StartsOnceForAllWhoAsk) {
  const auto sdk = MakeFacebookSdk();
  const auto logger = std::make_shared<RecordingLogger>();
  Facebook facebook(logger, sdk);
  std::string told;
  // The second call comes while the first one's start is still running.
  facebook.Init([&] {
    // Callbacks may run again on a later Init. The condition stops this one from calling Init
    // anew.
    if (told.empty()) {
      told += "first ";
      facebook.Init([&] { told += "second "; });
    }
  });
  EXPECT_EQ(told, "first second ");
  // A call without a callback is allowed, and runs a kept one again: "second " appears twice.
  facebook.Init(nullptr);
  EXPECT_EQ(told, "first second second ");
  EXPECT_EQ(logger->Lines->size(), 2u);
  EXPECT_TRUE(logger->Lines->front().starts_with("WARN [UA.Facebook] Facebook is already initialized."));
}

TEST(FacebookTest, NobodyWaitsForAStartThatFailed) {
  const auto sdk = std::make_shared<FailingSdk>();
  Facebook facebook(std::make_shared<RecordingLogger>(), sdk);
  std::string told;
  facebook.Init([&] { told += "first "; });
  EXPECT_EQ(told, "");
  sdk->ended();
  // The failed start has ended, so a later caller is told at once.
  facebook.Init([&] { told += "second "; });
  EXPECT_EQ(told, "first second ");
}

}  // namespace
}  // namespace platform
