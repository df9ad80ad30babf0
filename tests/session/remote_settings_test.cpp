/*
 * Feeds remote settings as JSON to ApplyRemoteSettings and checks the parts of the client that
 * they reach, from input and haptics to resolution and logging. Those parts keep their values in
 * statics, so a second call shows what replaces an earlier value and what leaves it alone. A local
 * override of the card effect is checked against the same path.
 */
#include "session/remote_settings.h"

#include "app/client/client_test.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/ui/pointers.h"
#include "foundation/client/gamepad_input.h"
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_service.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"
#include "platform/modules/logger.h"
#include "ui/cards/dual_character_effect.h"

namespace session {
namespace {

using RemoteSettings = app::ClientTest;

TEST_F(RemoteSettings, AreAppliedToThisDevice) {
  using namespace foundation;
  ResolutionWrapper::ReapplyForWindow(540, 1170);
  // The unknown key must not keep the others from being applied.
  ApplyRemoteSettings(json::Parse(R"({"EnableGamepad": false, "HapticsUsePackageHaptics": true, "Unknown": [],
      "HapticsUi": {"Enabled": false}, "QualitySettings": {"DisableArenaObjectsList": [7],
      "ResolutionSettings": {"HighResolution": {"ClampedResolution": 0.5}}},
      "UIDragConfiguration": {"MmDragThreshold": 1}, "GoogleSignInConfiguration": {"Enabled": true},
      "ApplicationLogLevel": 1})"));
  // The next start needs this before its login.
  EXPECT_TRUE(configuration::GoogleSignInConfiguration::LastKnownEnabled());
  EXPECT_FALSE(GamepadInput::Enabled);
  EXPECT_TRUE(HapticService::CanPlay());
  EXPECT_FALSE(HapticConfig::Current().UiEnabled);
  EXPECT_TRUE(QualityWrapper::ShouldDisableObject(7));
  // The clamp of 0.5 halves the window's width of 540 to 270.
  EXPECT_EQ(render::Screen::Width(), 540 / 2);
  // One inch is 25.4 mm, so 221 / 25.4 gives about 8.7 pixels, which becomes 9.
  EXPECT_EQ(ui::Pointers::DragThresholdInPixels, 9);  // 1 mm at 221 dpi
  EXPECT_TRUE(platform::Logger::ShouldLog(platform::LogLevel::Debug));

  const logging::Capture log;
  // A value of the wrong type leaves the setting as it was, here false from the first call. A
  // missing key is different: the empty object below brings back the default, true.
  ApplyRemoteSettings(json::Parse(R"({"EnableGamepad": "perhaps"})"));
  EXPECT_FALSE(GamepadInput::Enabled);
  ApplyRemoteSettings(json::Object());
  EXPECT_TRUE(GamepadInput::Enabled);
  EXPECT_FALSE(HapticService::CanPlay());
  EXPECT_FALSE(platform::Logger::ShouldLog(platform::LogLevel::Debug));
  EXPECT_EQ(render::Screen::Width(), 459);  // 85% of 540, by default
  // These statics would outlive the test and change the screen, haptics and dragging of later
  // ones.
  ResolutionWrapper::BaseResolution = {};
  HapticService::Reset();
  ui::Pointers::DragThresholdInPixels = 0;
}

TEST_F(RemoteSettings, ADeveloperSaysHowCardsOfTwoCharactersMove) {
  using Mode = configuration::DualCharacterEffectMode;
  for (const Mode mode : {Mode::Off, Mode::Automatic, Mode::Gyroscope}) {
    OverrideDualCharacterEffectMode(mode);
    EXPECT_EQ(ui::DualCharacterSettings::Mode, mode);
    // The remote mode must not replace the override. The rounds with Off and Gyroscope prove it,
    // since there the two differ.
    ApplyRemoteSettings(json::Parse(R"({"DualCharacterEffect": {"Mode": "automatic"}})"));
    EXPECT_EQ(ui::DualCharacterSettings::Mode, mode);
  }
}

}  // namespace
}  // namespace session
