/*
 * Drives the connection error popup on a real canvas and presses its buttons as a player would.
 * Failures are reported through the fixture, which passes a retry callback that appends the
 * requester's name to a log, so the log shows who was retried and in what order. The retry backoff
 * is static state of the handler and outlives a fixture, which is why each test starts by clearing
 * it.
 */
#include "ui/support/connection_ui_handler.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/device/network.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/kit/localization/localization.h"

namespace support {
namespace {

struct Screens : ui::IBasicViewControllerFactory {
  ui::CanvasView& CreateWindow() override {
    return ui::Canvas::Create("Window").GetObject().Add<ui::CanvasView>();
  }
  std::shared_ptr<ui::ILoadingViewController> CreateLoadingViewController() override { return nullptr; }
  std::shared_ptr<ui::IShortLivedMessageViewController> CreateShortLivedMessage() override { return nullptr; }
  std::shared_ptr<ui::IShortLivedMessageViewController> CreateUIShortLivedMessage() override {
    return nullptr;
  }
};

struct ConnectionErrorsTest : core::EngineTest {
  ConnectionErrorsTest() {
    ui::Localization::Reset();
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    ConnectionUIHandler::GetAndResetRetryBackoff();
  }
  ~ConnectionErrorsTest() override { ui::Localization::Reset(); }

  void Fail(const std::string& requester) {
    errors->PresentConnectionError(requester, [this, requester] { log += requester + " "; });
  }
  void Click(std::string_view button) {
    t.Click("GenericPopupView/" + std::string(button));
    t.Until([&] { return !t.Shown("GenericPopupView"); });
  }
  std::string TakeLog() { return std::exchange(log, {}); }

  std::string log;
  // The order of these members matters: the handler is built from the wireframe, so the wireframe
  // has to be declared first.
  const std::shared_ptr<ui::SceneWireframe> wireframe = core::Make<ui::SceneWireframe>(
      std::make_shared<Screens>(), std::make_shared<foundation::TaskBarrierFactory>());
  std::shared_ptr<ConnectionUIHandler> errors = core::Make<ConnectionUIHandler>(wireframe);
  ui::Driver t;
};

TEST_F(ConnectionErrorsTest, OnePopupTriesAgainForAll) {
  const logging::Capture logged;
  Fail("shop");
  // This callback throws in the middle of the queue. "club" comes after it and must still be
  // retried, so one failing retry may not stop the others.
  errors->PresentServerError("login", [] { throw core::InvalidOperation("still no answer"); });
  Fail("match");
  Fail("club");
  wireframe->DismissLoading("match");  // this one has loaded after all
  core::Frame::Step(0.1, 3);
  EXPECT_EQ(t.Read("GenericPopupView/Title"), "No connection");
  EXPECT_FALSE(t.Shown("GenericPopupView/Close"));
  Click("Button1");
  EXPECT_EQ(TakeLog(), "shop club ");
  EXPECT_TRUE(ConnectionUIHandler::WasConnectionInterrupted());
}

TEST_F(ConnectionErrorsTest, EachRetryWaitsLonger) {
  // Each row holds the least and the most wait before a retry. For {1, 2}, 90 frames of 0.01 reach
  // 0.9, where the log must still be empty, and 115 more reach 2.05, where the retry must have
  // run. In the first row no frame is stepped before the check, as that retry is immediate.
  const std::pair<double, double> waits[] = {{0, 0}, {0.5, 1}, {1, 2}};  // seconds
  for (const auto& [least, most] : waits) {
    Fail("match");
    Click("Button1");
    core::Frame::Step(0.01, std::max(0, int(least * 100) - 10));
    EXPECT_EQ(log.empty(), most > 0);
    core::Frame::Step(0.01, int((most - least) * 100) + 15);
    EXPECT_EQ(TakeLog(), "match ");
  }
  const std::vector<int32_t> delays = ConnectionUIHandler::GetAndResetRetryBackoff();
  ASSERT_EQ(delays.size(), 3u);
  EXPECT_EQ(delays[0], 0);
  EXPECT_FALSE(ConnectionUIHandler::WasConnectionInterrupted());
}

TEST_F(ConnectionErrorsTest, TheFifthPopupOffersHelp) {
  // Without a network, support can't be reached.
  const bool hasNetwork = device::ConnectedNetwork() != device::Network::None;
  for (int popup = 1; popup <= 5; ++popup) {
    // Clearing the backoff keeps the wait from growing with each round. It must not clear the
    // count of popups, or the fifth would never offer the second button.
    ConnectionUIHandler::GetAndResetRetryBackoff();
    Fail("match");
    core::Frame::Step(0.1, 3);
    EXPECT_EQ(t.Shown("GenericPopupView/Button2"), popup == 5 && hasNetwork) << popup;
    Click("Button1");
  }
  Fail("match");
  errors = nullptr;  // ends the session
  core::Frame::Step(0.01, 2);
  EXPECT_FALSE(t.Shown("GenericPopupView"));
}

}  // namespace
}  // namespace support
