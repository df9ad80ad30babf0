#include "ui/screens/common/exclusive_popup.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"

namespace ui {
namespace {

struct ExclusivePopup : core::EngineTest {};

TEST_F(ExclusivePopup, OperatorsPopupsWaitUntilItHasClosed) {
  struct Tools : liveops::ILiveopsTools {
    void Initialize() override {}
    void Dispose() override {}
    void SetToolsActive(bool) override {}
    void OnApplicationPause(bool) override {}
    void BlockPopups() override { isBlocked = true; }
    void UnblockPopups() override { isBlocked = false; }
    bool isBlocked = false;
  };
  const auto tools = std::make_shared<Tools>();
  const auto popup =
      core::Make<ExclusivePopupViewController<PopupView>>(PopupView::Create<PopupView>("Popup", ""), tools);
  EXPECT_TRUE(tools->isBlocked);
  popup->PresentImplementation();
  popup->Destroy();
  EXPECT_FALSE(tools->isBlocked);

  tools->isBlocked = true;  // blocked by another part of the game
  core::Frame::Step();
  EXPECT_TRUE(tools->isBlocked);
}

}  // namespace
}  // namespace ui
