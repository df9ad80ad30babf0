/*
 * Checks when the haptic service lets a vibration through, and with what strength, sharpness and
 * length. Log-in JSON goes into the shared HapticConfig, the service turns a named effect into
 * driver calls, and a recording driver writes these as text into one list that the expectations
 * read. Service and list outlive a test, so the fixture resets both beforehand. The last test
 * leaves the service out and drives a gamepad's motors through the package driver.
 */
#include "configuration/haptics_settings.h"
#include "engine/core/engine_test.h"
#include "engine/core/fields.h"
#include "engine/input/gamepad.h"
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_driver.h"
#include "foundation/client/haptic_service.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"

using namespace foundation;

namespace {

std::vector<std::string> felt;

struct Recorder final : IHapticDriver {
  std::string_view Name() const override { return "Recorder"; }
  bool IsSupported() const override { return true; }
  bool SupportsControllableIntensity() const override { return true; }
  void Transient(float intensity, float sharpness) override {
    felt.push_back(Text(intensity) + "/" + Text(sharpness));
  }
  // Lets Transient write the entry and then extends it, so one continuous call stays one entry:
  // 0.8, 0.5 and 0.2 s give "80/50 for 20".
  void Continuous(float intensity, float sharpness, float duration) override {
    Transient(intensity, sharpness);
    felt.back() += " for " + Text(duration);
  }
  static std::string Text(float value) { return std::to_string(int(std::lround(value * 100))); }
};

struct Haptics : core::EngineTest {
  Haptics() {
    EngineMainThreadDispatcher::Initialize();
    HapticService::Reset();
    felt.clear();
  }
  ~Haptics() override { HapticService::Reset(); }
  static void LogIn(const char* remote) {
    HapticConfig::Current().ApplyFrom(json::Read<configuration::HapticsConfiguration>(json::Parse(remote)));
    HapticService::InvalidateDriver();
    HapticService::SetDriver(std::make_unique<Recorder>());
  }
  using Felt = std::vector<std::string>;
};

}  // namespace

TEST_F(Haptics, NothingVibratesUntilTheServicesAllowIt) {
  HapticService::PlayStroke(0);
  HapticService::PlayGiantGrow();
  EXPECT_FALSE(HapticService::CanPlay());
  EXPECT_FALSE(HapticService::NewFeatureEnabled());

  // The limit itself is still shut out: 33 is refused and 34 may play.
  LogIn(R"({"HapticsUsePackageHaptics": true, "HapticsMaxDisabledAndroidApi": 33})");
  HapticService::SetDeviceApiLevel(33);
  EXPECT_FALSE(HapticService::CanPlay());
  HapticService::SetDeviceApiLevel(34);
  EXPECT_TRUE(HapticService::CanPlay());
  HapticService::SetEnabled(false);
  EXPECT_FALSE(HapticService::CanPlay());
}

TEST_F(Haptics, StrokesFeelLikeTheirError) {
  LogIn(R"({"HapticsUsePackageHaptics": true})");
  // The sign doesn't matter, and the border lies between 0.65 and 0.66; -9 feels no stronger than
  // 0.66.
  for (const float error : {0.f, -0.65f, 0.66f, -9.f}) HapticService::PlayStroke(error);
  EXPECT_EQ(felt, (Felt{"55/10", "55/10", "42/45 for 12", "42/45 for 12"}));
  // A maximum of 0 leaves no range to place the error in, so even 5 gets the feel of no error.
  HapticConfig::Current().ErrorMax = 0;
  HapticService::PlayStroke(5);
  EXPECT_EQ(felt.back(), "55/10");
}

TEST_F(Haptics, PatternsComeFromTheServices) {
  LogIn(R"({"HapticsUsePackageHaptics": true, "HapticsGacha": {"Reveal": {"Version": 1, "Pattern": [
    {"Event": null},
    {"Event": {"EventType": "HapticContinuous", "Time": 0, "EventDuration": 0.2, "EventParameters": [
      {"ParameterID": "HapticIntensity", "ParameterValue": 0.8}]}},
    {"Event": {"EventType": "HapticTransient", "Time": 0.05, "EventParameters": []}}]},
    "RevealAndroidScale": 1.5, "Scroll": {"Pattern": [{"Event": null}]}}, "HapticsUi": {"Enabled": false}})");
  HapticService::PlayGachaReveal();
  // The null event is skipped. 0.8 times the scale 1.5 is 1.2, which is capped at 1, and the
  // absent sharpness counts as 0.5.
  EXPECT_EQ(felt, Felt{"100/50 for 20"});
  // Three frames reach 0.09 s, past the 0.05 s at which the transient is due.
  core::Frame::Step(0.03, 3);
  EXPECT_EQ(felt, (Felt{"100/50 for 20", "100/50"}));

  HapticService::PlayGachaScroll();  // the configured pattern is empty, so the built-in one is played
  EXPECT_EQ(felt.back(), "30/90");
  HapticService::PlayUiClick();
  EXPECT_EQ(felt.size(), 3u);

  HapticService::PlayGachaReveal();
  HapticService::SetEnabled(false);  // also stops what is still to come
  core::Frame::Step(0.03, 3);
  EXPECT_EQ(felt.size(), 4u);
}

TEST_F(Haptics, ProgressHumsAsLongAsItsBarMoves) {
  LogIn(R"({"HapticsUsePackageHaptics": true})");
  HapticService::PlayTrophyProgress(0);
  HapticService::PlayTrophyProgress(0.7f);
  EXPECT_EQ(felt, Felt{"40/50 for 70"});
}

TEST_F(Haptics, RepeatedHitsAreThinnedOutEachByItself) {
  LogIn(R"({"HapticsUsePackageHaptics": true})");
  HapticService::PlayPopABarrelBad();
  HapticService::PlayPopABarrelGood();
  core::Frame::Step(0.1);
  // 0.1 s after the first bad hit is too soon, 0.2 s is enough. The good hit went through at once,
  // as it has its own wait.
  HapticService::PlayPopABarrelBad();
  EXPECT_EQ(felt.size(), 2u);
  core::Frame::Step(0.1);
  HapticService::PlayPopABarrelBad();
  EXPECT_EQ(felt.size(), 3u);
}

TEST_F(Haptics, AGamepadsMotorsShareAVibration) {
  std::vector<std::array<float, 3>> rumbled;
  const core::Connection motors = input::Gamepad::Rumble.Add([&](float low, float high, float seconds) {
    rumbled.push_back({low, high, seconds});
  });
  PackageHapticDriver driver;
  driver.Transient(1, 0);  // no gamepad: only logged
  input::Gamepad::ReportConnected(true);
  // Sharpness splits the strength: 0.8 * (1 - 0.25) = 0.6 for the low motor and 0.8 * 0.25 = 0.2
  // for the high one. The 0.01 s are raised to 0.03 s.
  driver.Continuous(0.8f, 0.25f, 0.01f);
  input::Gamepad::ReportConnected(false);
  ASSERT_EQ(rumbled.size(), 1u);
  EXPECT_FLOAT_EQ(rumbled[0][0], 0.6f);
  EXPECT_FLOAT_EQ(rumbled[0][1], 0.2f);
  EXPECT_FLOAT_EQ(rumbled[0][2], 0.03f);
}
