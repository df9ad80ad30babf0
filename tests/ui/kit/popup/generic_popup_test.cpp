#include "ui/kit/popup/generic_popup.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"

namespace ui {
namespace {

using Make = GenericPopupFactory;

struct GenericPopupTest : core::EngineTest {
  std::function<void()> Say(std::string what) {
    return [this, what] { log += what; };
  }
  // Returns what happens when the player uses a popup prepared by `setup`.
  std::string Use(const std::function<void(GenericPopupViewController&)>& setup,
                  const std::function<void(ViewController&)>& use) {
    const auto popup = core::Make<GenericPopupViewController>();
    setup(*popup);
    popup->PresentImplementation();
    core::Frame::Step(0.01, 40);
    use(*popup);
    core::Frame::Step(0.01, 20);
    if (t.Shown("GenericPopupView")) log += "stays";
    popup->Destroy();
    core::Frame::Step(0.01);
    return std::exchange(log, {});
  }

  std::string log;
  Driver t;
  const GenericPopupStyle style{LocalizedString("Title"), LocalizedString("Text")};
};

TEST_F(GenericPopupTest, EachButtonRunsItsOwnAction) {
  const auto setup = [&](GenericPopupViewController& popup) {
    popup.SetupTwoButtons(style, Make::CreateCancelButton(LocalizedString("No")),
                          Make::CreateConfirmButton(LocalizedString("Yes"), Say("yes")),
                          Make::CreateCloseButton(Say("close")));
    popup.SetupLabelLinks({Make::CreateLabelButton(LocalizedString("Terms"), Say("terms "))});
  };
  const auto click = [&](const char* name) {
    return [this, name](ViewController&) { t.Click("GenericPopupView/" + std::string(name)); };
  };
  EXPECT_EQ(Use(setup, click("Button1")), "");
  EXPECT_EQ(Use(setup, click("Button2")), "yes");
  EXPECT_EQ(Use(setup, click("Link1")), "terms stays");
  EXPECT_EQ(Use(setup, click("Close")), "close");
  EXPECT_EQ(Use(setup, [](ViewController& popup) { popup.OnApplicationBackKeyPressed(); }), "close");
}

TEST_F(GenericPopupTest, CannotBeClosedWithoutACloseButton) {
  const auto setup = [&](GenericPopupViewController& popup) {
    const auto button = Make::CreateConfirmButton(LocalizedString("Go"), Say("go"));
    popup.SetupMultipleButtons(style, Make::CreateNullButton(), {button, button, button, button});
  };
  EXPECT_EQ(Use(setup,
                [this](ViewController& popup) {
                  popup.OnApplicationBackKeyPressed();
                  EXPECT_FALSE(t.Shown("GenericPopupView/Close"));
                  EXPECT_TRUE(t.Shown("GenericPopupView/Button4"));
                }),
            "stays");
}

}  // namespace
}  // namespace ui
