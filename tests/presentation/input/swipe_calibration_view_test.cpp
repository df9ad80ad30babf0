#include "presentation/input/swipe_calibration_view.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/ui/button.h"
#include "engine/ui/driver.h"
#include "engine/ui/slider.h"
#include "ui/kit/localization/localization.h"

namespace presentation {
namespace {

using core::Preferences;

struct SwipeCalibrationTest : core::EngineTest {
  SwipeCalibrationTest() {
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    services.Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    controller = CreateSwipeCalibrationViewController(&services);
    listeners[0] = controller->Closed.Add([this] { ++closed; });
    listeners[1] = controller->SensitivityUpdated.Add([this](float value) { reported = value; });
  }
  ~SwipeCalibrationTest() override { ui::Localization::Reset(); }
  void Open() {
    controller->PresentImplementation();
    t.Step();
  }
  bool IsOffered(const char* button) { return t.Get<ui::Button>(button).IsInteractable(); }

  ui::ClientServices services;
  std::shared_ptr<SwipeCalibrationViewController> controller;
  std::array<core::Connection, 2> listeners;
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
  EXPECT_EQ(t.Read("SettingsSaved"), "Settings saved");
  EXPECT_FALSE(IsOffered("_buttonApply"));

  t.Click("_buttonResetDefault");
  EXPECT_FALSE(Preferences::Has("SwipeSensitivityModifier"));
  EXPECT_FLOAT_EQ(reported, 0);
  EXPECT_FLOAT_EQ(slider.Value(), 0);
  EXPECT_FALSE(IsOffered("_buttonResetDefault"));
  t.Click("_buttonBack");
  t.Until([&] { return closed == 1; });
}

}  // namespace
}  // namespace presentation
