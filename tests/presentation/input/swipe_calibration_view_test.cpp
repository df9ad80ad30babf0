#include "presentation/input/swipe_calibration_view.h"

#include "engine/core/engine_test.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/slider.h"
#include "match/simulation/config/runtime_configuration.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"

namespace presentation {
namespace {

using core::Preferences;

struct Messages final : ui::IBasicViewControllerFactory {
  struct Message final : ui::IShortLivedMessageViewController {
    explicit Message(std::string& shown) : last(shown) {}
    void Setup(const std::string& message, std::function<void()>) override { last = message; }
    std::string& last;
  };
  ui::CanvasView& CreateWindow() override {
    return ui::Canvas::Create("Window").GetObject().Add<ui::CanvasView>();
  }
  std::shared_ptr<ui::ILoadingViewController> CreateLoadingViewController() override { return nullptr; }
  std::shared_ptr<ui::IShortLivedMessageViewController> CreateShortLivedMessage() override {
    return std::make_shared<Message>(last);
  }
  std::shared_ptr<ui::IShortLivedMessageViewController> CreateUIShortLivedMessage() override {
    return CreateShortLivedMessage();
  }
  std::string last;
};

struct SwipeCalibrationTest : core::EngineTest {
  SwipeCalibrationTest() {
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    messages = std::make_shared<Messages>();
    controller = core::Make<SwipeCalibrationViewController>(
        configuration, std::make_shared<ui::SceneWireframe>(messages, nullptr));
    controller->SetupCloseCallback([this] { ++closed; });
    controller->SetupSensitivityUpdateCallback([this](float value) { reported = value; });
  }
  ~SwipeCalibrationTest() override { ui::Localization::Reset(); }
  void Open() {
    controller->PresentImplementation();
    t.Step();
  }
  bool IsOffered(const char* button) { return t.Get<ui::Button>(button).IsInteractable(); }

  match::SwipeCalibrationConfiguration configuration;
  std::shared_ptr<Messages> messages;
  std::shared_ptr<SwipeCalibrationViewController> controller;
  ui::Driver t;
  float reported = -9;
  int closed = 0;
};

TEST_F(SwipeCalibrationTest, KeepsWhatThePlayerAppliesAndNothingElse) {
  Preferences::SetFloat("SwipeSensitivityModifier", 0.8f);
  Open();
  auto& slider = t.Get<ui::Slider>("_slider");
  EXPECT_FLOAT_EQ(slider.Value(), 0.5f) << "the range ends there";
  EXPECT_FALSE(IsOffered("_buttonApply"));
  EXPECT_TRUE(IsOffered("_buttonResetDefault"));

  slider.SetValue(-0.154f);
  t.Step();
  EXPECT_TRUE(controller->TView().GetObject().IsActive());
  EXPECT_FLOAT_EQ(Preferences::GetFloat("SwipeSensitivityModifier"), 0.8f);
  t.Click("_buttonApply");
  EXPECT_FLOAT_EQ(Preferences::GetFloat("SwipeSensitivityModifier"), -0.154f);
  EXPECT_FLOAT_EQ(reported, -0.154f);
  EXPECT_EQ(messages->last, "Settings saved");
  EXPECT_FALSE(IsOffered("_buttonApply"));

  t.Click("_buttonResetDefault");
  EXPECT_FALSE(Preferences::Has("SwipeSensitivityModifier"));
  EXPECT_FLOAT_EQ(reported, 0);
  EXPECT_FLOAT_EQ(slider.Value(), 0);
  EXPECT_FALSE(IsOffered("_buttonResetDefault"));
  t.Click("_buttonBack");
  EXPECT_EQ(closed, 1);
}

}  // namespace
}  // namespace presentation
