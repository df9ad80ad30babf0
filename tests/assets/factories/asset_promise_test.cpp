#include "assets/factories/asset_promise.h"

#include <gtest/gtest.h>

namespace assets {
namespace {

TEST(AssetPromiseTest, ServesEachSubscriberOnceAlsoOneFromItsOwnCompletion) {
  auto promise = std::make_shared<AssetPromise<const int>>("docks", "Depth");
  promise->SetDefault([] { return std::make_shared<const int>(1); });
  std::vector<int> shown;
  int late = 0;
  core::Connection inner;
  const core::Connection outer = promise->ApplyToCallback([&](const auto& depth) {
    shown.push_back(depth ? *depth : 0);
    if (depth && *depth == 1) return;
    inner = promise->OnComplete([&](const auto& value) {
      late += *value;
      promise = nullptr;
    });
  });
  promise->Complete(nullptr);  // the bundle has no such asset
  EXPECT_EQ(shown, (std::vector{1, 0}));
  EXPECT_EQ(late, 0);
  promise->Complete(std::make_shared<const int>(7));
  EXPECT_EQ(shown.size(), 2u);
  EXPECT_EQ(late, 7);
}

}  // namespace
}  // namespace assets
