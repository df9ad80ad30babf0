#include "liveops/tapjoy.h"

#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace liveops {
namespace {

struct OfferwallTest : core::EngineTest {
  static void Plan(const std::string& text) {
    core::ReplaceFile(core::Folders::Data() / "device-ads.json", text);
  }
};

TEST_F(OfferwallTest, HasTheNextContentReadyAfterEachVisit) {
  const auto wall = core::Make<OfferwallPlacement>("gems"), other = core::Make<OfferwallPlacement>("coins");
  int requests = 0;
  const core::Connection counting = wall->ContentRequested.Add([&] { ++requests; });
  wall->Init();
  core::Frame::Step(0.1, 3);
  EXPECT_FALSE(wall->IsReady()) << "nobody is connected";
  Tapjoy::Connect("maya");
  core::Frame::Step(0.1, 3);
  EXPECT_TRUE(wall->IsReady());
  EXPECT_FALSE(other->IsReady());

  wall->ShowContent();
  core::Frame::Step(0.1, 3);
  EXPECT_TRUE(core::Application::IsPaused());
  core::Frame::Step(0.1, 60);
  EXPECT_FALSE(core::Application::IsPaused());
  EXPECT_TRUE(wall->IsReady());
  EXPECT_EQ(requests, 2);
}

TEST_F(OfferwallTest, LogsWhyItHasNoContent) {
  const logging::Capture log;
  const auto controller = core::Make<TapjoyController>(nullptr);
  Plan(R"({"offerwallConnection": "failed"})");
  Tapjoy::Connect("maya");
  core::Frame::Step();
  EXPECT_FALSE(Tapjoy::IsConnected());
  EXPECT_TRUE(log.Contains("OnConnectFailed: failed (503)"));

  const auto wall = core::Make<OfferwallPlacement>("gems");
  wall->Init();
  int closed = 0;
  const core::Connection counting = wall->ContentUnavailable.Add([&] { ++closed; });
  for (const char* outcome : {"empty", "failed"}) {
    EXPECT_FALSE(log.Contains("gems"));
    Plan(R"({"offerwallConnection": "warned", "offerwall": ")" + std::string(outcome) + "\"}");
    Tapjoy::Connect("maya");
    core::Frame::Step(0.1, 3);
    EXPECT_FALSE(wall->IsReady());
  }
  EXPECT_EQ(closed, 2);
  EXPECT_TRUE(log.Contains("gems has no content: failed"));
}

}  // namespace
}  // namespace liveops
