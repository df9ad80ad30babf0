/*
 * Completes promises by hand, without a library, to pin down who is called and how often. A single
 * promise answers a subscriber once, after showing it the default if there is one. A composite
 * calls back once when all its promises have been answered, and a null answer counts too.
 */
#include "assets/factories/asset_promise_composite.h"
#include "engine/core/engine_test.h"
#include "engine/core/frame.h"

namespace assets {
namespace {

TEST(AssetPromiseTest, AnswersEachSubscriberOnceEvenIfAddedDuringCompletion) {
  auto promise = std::make_shared<AssetPromise<const int>>("docks", "Depth");
  promise->SetDefault([] { return std::make_shared<const int>(1); });
  std::vector<int> shown;
  int late = 0;
  core::Connection inner;
  const core::Connection outer = promise->ApplyToCallback([&](const auto& depth) {
    shown.push_back(depth ? *depth : 0);
    // The default, 1, arrives at once. Returning here delays the inner subscription until the
    // promise is completing.
    if (depth && *depth == 1) return;
    inner = promise->OnComplete([&](const auto& value) {
      late += *value;
      // Drops the test's own reference while Complete is still running, so Complete must cope with
      // losing it.
      promise = nullptr;
    });
  });
  promise->Complete(nullptr);  // the bundle has no such asset
  EXPECT_EQ(shown, (std::vector{1, 0}));
  EXPECT_EQ(late, 0);
  // The null answer used up the outer subscriber, so 7 reaches only the one added during that
  // completion.
  promise->Complete(std::make_shared<const int>(7));
  EXPECT_EQ(shown.size(), 2u);
  EXPECT_EQ(late, 7);
}

struct AssetPromiseCompositeTest : core::EngineTest {
  const std::shared_ptr<AssetPromise<const int>> depth =
      std::make_shared<AssetPromise<const int>>("docks", "Depth");
  const std::shared_ptr<AssetPromise<const std::string>> name =
      std::make_shared<AssetPromise<const std::string>>("docks", "Name");
  // Must stay below the two promises, since members are initialised in the order of declaration.
  const std::shared_ptr<AssetPromiseComposite> both = core::Make<AssetPromiseComposite>(depth, name);
  int calls = 0;
};

TEST_F(AssetPromiseCompositeTest, CallsOnceWhenAllHaveCome) {
  both->OnAllCompleted([&] { ++calls; });
  name->Complete(std::make_shared<const std::string>("Pier"));
  EXPECT_EQ(calls, 0);
  depth->Complete(nullptr);  // the bundle has no such asset
  EXPECT_EQ(calls, 1);
  depth->Complete(std::make_shared<const int>(7));
  EXPECT_EQ(calls, 1);
  core::Make<AssetPromiseComposite>(depth, name)->OnAllCompleted([&] { ++calls; });
  EXPECT_EQ(calls, 2) << "they are there";
}

TEST_F(AssetPromiseCompositeTest, IsSilentAfterTenSeconds) {
  both->OnAllCompleted([&] { ++calls; });
  name->Complete(std::make_shared<const std::string>("Pier"));
  // 101 steps of 0.1 make 10.1 seconds, just past the limit, so the last answer comes too late.
  core::Frame::Step(0.1, 101);
  depth->Complete(std::make_shared<const int>(7));
  EXPECT_EQ(calls, 0);
}

}  // namespace
}  // namespace assets
