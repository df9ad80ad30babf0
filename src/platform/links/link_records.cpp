/*
 * Ties the links' records to the JSON keys of the web service and builds the description of the
 * device that requests carry. Each FIELDS list pairs keys with the members of one record, which
 * lets json::From and json::Read convert it. Device::Describe is the only logic here and fills a
 * Device from the device's record and the tracking state.
 */
#include "platform/links/link_records.h"

#include "platform/api/device_record.h"
#include "platform/api/tracking_transparency.h"

// The keys are an agreement with the service, so a member can be renamed but its key can't. One
// member name may have different keys: AccountId is "player_account_id" in CreateDeepLinkRequest
// but "account_id" in CreateInstallEventRequest. DeepLinkInstallAttribution's keys are also in the
// players' preferences, where a changed key would no longer match stored attributions. A link's
// payload is a string that contains JSON, which Payload() parses in a second step.
FIELDS(platform::DeepLink, {"action_id", &R::ActionId}, {"short_id", &R::ShortId},
       {"creator_account_id", &R::CreatorAccountId}, {"domain", &R::Domain}, {"short_link", &R::ShortLink},
       {"payload", &R::PayloadString}, {"expiration_timestamp", &R::ExpirationTimestamp})
FIELDS(platform::Device, {"platform", &R::Platform}, {"gaid", &R::Gaid}, {"aid", &R::Aid}, {"idfa", &R::Idfa},
       {"idfv", &R::Idfv})
FIELDS(platform::PublicInstallInfo, {"install_id", &R::InstallId}, {"bundle_id", &R::BundleId},
       {"app_version", &R::AppVersion}, {"build_number", &R::BuildNumber}, {"timestamp", &R::Timestamp},
       {"elapsed_since_first_open_ms", &R::ElapsedSinceFirstOpenMs})
FIELDS(platform::DeepLinkInstallAttribution, {"network", &R::Network},
       {"tracker_campaign_id", &R::TrackerCampaignId}, {"tracker_campaign_name", &R::TrackerCampaignName})
FIELDS(platform::CrossPromoClickLink, {"id", &R::Id}, {"campaign_id", &R::CampaignId},
       {"target_tenant_id", &R::TargetTenantId}, {"source_tenant_id", &R::SourceTenantId},
       {"metadata", &R::Metadata}, {"source_device", &R::SourceDevice}, {"mmp_click_url", &R::MMPClickUrl},
       {"mmp_view_url", &R::MMPViewUrl}, {"expires_at", &R::ExpiresAt}, {"short_url", &R::ShortUrl})
FIELDS(platform::CrossPromoCampaign, {"id", &R::Id}, {"target_tenant_id", &R::TargetTenantId},
       {"source_tenant_id", &R::SourceTenantId}, {"mmp_click_url_template", &R::MMPClickUrlTemplate},
       {"mmp_view_url_template", &R::MMPViewUrlTemplate}, {"timestamp", &R::Timestamp},
       {"metadata", &R::Metadata})
FIELDS(platform::InstallEvent, {"Id", &R::Id}, {"device", &R::Device},
       {"client_install_info", &R::InstallInfo}, {"tenant_id", &R::TenantId}, {"account_id", &R::AccountId},
       {"timestamp", &R::Timestamp}, {"attribution", &R::Attribution},
       {"cross_promo_click_link", &R::SourceCrossPromoClickLink})
FIELDS(platform::CreateDeepLinkRequest, {"domain", &R::Domain}, {"platform_project_id", &R::ProjectId},
       {"platform_environment", &R::Environment}, {"player_account_id", &R::AccountId},
       {"action_id", &R::ActionId}, {"payload", &R::Payload}, {"seconds_to_expire", &R::SecondsToExpire})
FIELDS(platform::CreateInstallEventRequest, {"tenant_id", &R::TenantId}, {"account_id", &R::AccountId},
       {"device", &R::Device}, {"client_install_info", &R::InstallInfo}, {"fiu", &R::Fiu})
FIELDS(platform::TrackInstallAttributionRequest, {"tracker_campaign_id", &R::TrackerCampaignId},
       {"tracker_campaign_name", &R::TrackerCampaignName}, {"network", &R::Network}, {"user_id", &R::UserId},
       {"tenant_id", &R::TenantId}, {"fiu", &R::Fiu}, {"bundle_id", &R::BundleId},
       {"elapsed_since_first_open_ms", &R::ElapsedSinceFirstOpenMs})
FIELDS(platform::CreateCrossPromoClickLinkRequest, {"campaign_id", &R::CampaignId},
       {"metadata", &R::Metadata}, {"expires_in_seconds", &R::ExpiresInSeconds},
       {"source_device", &R::SourceDevice})
FIELDS(platform::CreateCrossPromoCampaignRequest, {"target_tenant_id", &R::TargetTenantId},
       {"source_tenant_id", &R::SourceTenantId}, {"mmp_click_url", &R::MMPClickUrl},
       {"mmp_view_url", &R::MMPViewUrl}, {"metadata", &R::Metadata})

namespace platform {

// Reads the tracking state at the time of the call, so a kept result doesn't follow later changes
// of that state.
Device Device::Describe(const DeviceRecord& device, const ITrackingTransparency& tracking) {
  // Every platform but Android is reported as "ios". Both id fields get the same advertising id,
  // and Idfv stays unset.
  Device described{.Platform = device.System.Platform == PlatformType::Android ? "android" : "ios",
                   .Gaid = tracking.AdvertisementId(),
                   .Idfa = tracking.AdvertisementId()};
  // Aid stays unset, not empty, where there is no Android part.
  if (device.System.Android) described.Aid = device.System.Android->AndroidId;
  return described;
}

}  // namespace platform
