#include "liveops/courtads/in_game_ads_initializer.h"

#include "analytics/reported_events.h"
#include "assets/bundles/shipped_bundles.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "foundation/modules/gdpr_helper.h"
#include "presentation/boards/gadsme_sdk.h"

namespace liveops {
namespace {

using foundation::GDPRHelper;
using presentation::GadsmeSDK;

struct InGameAdsInitializerTest : analytics::ReportedEvents {
  // Otherwise the library would go on running from one test into the next.
  InGameAdsInitializerTest() { GadsmeSDK::Terminate(); }
  ~InGameAdsInitializerTest() override {
    GadsmeSDK::Terminate();
    GDPRHelper::SetLibrary(nullptr);
  }

  // Returns true if the library runs afterwards.
  bool Start(const std::string& sdk, int32_t memory) {
    configuration::RemoteConfiguration remote;
    remote.InGameAdsConfiguration.ActiveInGameAdsSDK = sdk;
    configuration->UpdateRemoteConfiguration(std::move(remote));
    ads->InitializeInGameAds(*configuration, memory);
    core::Frame::Step();
    return GadsmeSDK::IsInitialized();
  }
  const std::shared_ptr<InGameAdsInitializer> ads =
      core::Make<InGameAdsInitializer>(assets::LoadShippedBundles(), analytics);
};

TEST_F(InGameAdsInitializerTest, WeakDevicesAndUnknownLibrariesHaveNone) {
  EXPECT_FALSE(Start("gadsme", 1900));
  EXPECT_FALSE(configuration->RemoteConfiguration().InGameAdsConfiguration.InGameAdsSDKEnabled())
      << "or matches would ask for boards";
  const logging::Capture log;
  EXPECT_FALSE(Start("other", 8000));
  EXPECT_TRUE(log.Contains("not implemented"));
}

TEST_F(InGameAdsInitializerTest, TheLibraryHearsOfConsentAndAnalyticsOfAds) {
  GDPRHelper::SetLibrary(foundation::MakeConsentLibrary("PT"));
  GDPRHelper::Initialize();
  ASSERT_TRUE(Start("gadsme", 1901));
  EXPECT_FALSE(GadsmeSDK::GdprConsent());
  GDPRHelper::GrantConsent();
  EXPECT_EQ(GadsmeSDK::GdprConsent(), true);

  core::SceneObject& court = core::SceneObject::Create("Court");
  const auto& board = presentation::GadsmePlacement::Create(court.GetTransform(),
                                                            presentation::GadsmeAdChannels::Channel3, false);
  GadsmeSDK::ImpressionEvent(board);
  EXPECT_EQ(ParametersOf("ads:impression").At("provider_placement_id").Text(), "Channel3");
  GadsmeSDK::PlacementNoAdEvent(board);
  EXPECT_EQ(ParametersOf("ads:empty").At("provider").Text(), "gadsme");
}

}  // namespace
}  // namespace liveops
