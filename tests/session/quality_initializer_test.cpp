/*
 * Checks which resolution, frame rate and blurs a start gives the player, with device tiers and
 * without them. Each call of InitializeQualitySettings stands for one start, and the player's
 * choices survive between calls in the preferences. The wrappers keep their state in statics, so
 * the fixture clears the preferences before and after a test and puts the statics back.
 */
#include "session/quality_initializer.h"

#include "app/client/client_test.h"
#include "engine/core/preferences.h"
#include "foundation/client/device_quality.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"

namespace session {
namespace {

using core::Preferences;
using foundation::BlurSettings;
using foundation::FrameRateWrapper;
using foundation::ResolutionWrapper;

struct QualityInitializer : app::ClientTest {
  QualityInitializer() {
    Preferences::DeleteAll();
    foundation::ResolutionWrapper::ReapplyForWindow(540, 1170);
    remote.AdvancedQualitySettings = true;
    // No table contains this machine, so it gets the settings for undefined devices.
    remote.DeviceTierSettings.UndefinedDeviceTierQualityConfiguration = {
        .Tier = "Undefined",
        .FramerateClampSettings = {30},
        .TargetResolution = "low",
        .BlurConfigurationSettings = {0, 1, 3}};
  }
  // Nothing here belongs to the fixture object, so without this the next test in the process would
  // begin with this one's resolution, blurs and frame rate.
  ~QualityInitializer() override {
    Preferences::DeleteAll();
    BlurSettings::SetBlurSettings(0, 0, 0);
    ResolutionWrapper::BaseResolution = {};
    ResolutionWrapper::DefaultResolution.clear();
    ResolutionWrapper::Level = FrameRateWrapper::DefaultFramerate = -1;
    FrameRateWrapper::SetTarget(0);
  }
  configuration::QualityConfiguration remote;
};

TEST_F(QualityInitializer, ATierGivesWhatThePlayerDidNotChoose) {
  InitializeQualitySettings(remote, {});
  EXPECT_EQ(ResolutionWrapper::Chosen(), "low");
  EXPECT_EQ(FrameRateWrapper::Chosen(), 30);
  EXPECT_TRUE(BlurSettings::IsTiltShiftEnabled());
  EXPECT_FALSE(BlurSettings::IsUiStaticBlurEnabled());

  // The player's choices win over the tier at the next start, even 60 over the tier's 30, while
  // DefaultResolution still tells what the tier would give.
  ResolutionWrapper::SetResolution("ultra");
  FrameRateWrapper::SetFrameRate(60);
  InitializeQualitySettings(remote, {});  // as at the next start
  EXPECT_EQ(ResolutionWrapper::Chosen(), "ultra");
  EXPECT_EQ(ResolutionWrapper::DefaultResolution, "low");
  EXPECT_EQ(FrameRateWrapper::Chosen(), 60);

  // Raising either version, the one for all tiers or the one of this tier, discards the player's
  // choice. The choice is made anew in each round, because the round before has reset it.
  for (int32_t* version :
       {&remote.DeviceTierSettings.ConfigurationVersion,
        &remote.DeviceTierSettings.UndefinedDeviceTierQualityConfiguration.ConfigurationVersion}) {
    ResolutionWrapper::SetResolution("ultra");
    ++*version;
    InitializeQualitySettings(remote, {});
    EXPECT_EQ(ResolutionWrapper::Chosen(), "low");
  }
}

TEST_F(QualityInitializer, WithoutTiersBlursBelongToTheHighestLevel) {
  remote.AdvancedQualitySettings = false;
  InitializeQualitySettings(remote, {});
  EXPECT_TRUE(BlurSettings::IsTiltShiftEnabled() && BlurSettings::IsUiStaticBlurEnabled());
  // Blurs follow the level downwards: level 1 loses tilt shift and dynamic blur but keeps depth of
  // field, and level 0 loses that too.
  foundation::QualityWrapper::SetQuality(1);
  EXPECT_FALSE(BlurSettings::IsTiltShiftEnabled() || BlurSettings::IsUiDynamicBlurEnabled());
  EXPECT_TRUE(BlurSettings::IsDepthOfFieldEnabled());
  foundation::QualityWrapper::SetQuality(0);
  EXPECT_FALSE(BlurSettings::IsDepthOfFieldEnabled());
  EXPECT_FALSE(Preferences::Has("DeviceTier"));

  FrameRateWrapper::SetFrameRate(60);
  // Puts this machine's own tier on the list, so that the clamp applies wherever the test runs.
  remote.ClampedTiers = {foundation::DeviceSpecs::Get().tier};
  remote.ClampedFramerate = 25;
  InitializeQualitySettings(remote, {});
  // The clamp lowers the target to 25 but leaves the stored choice at 60.
  EXPECT_EQ(FrameRateWrapper::Target, 25);
  EXPECT_EQ(FrameRateWrapper::Chosen(), 60);
}

}  // namespace
}  // namespace session
