#pragma once

#include "engine/core/date_time.h"
#include "engine/core/fields.h"

namespace platform {

class DeviceRecord;
class ITrackingTransparency;

// A short link into a game, with an action and data for the game that opens it.
struct DeepLink {
  std::string ActionId, ShortId, CreatorAccountId, Domain;
  std::string ShortLink;            // its whole address
  std::string PayloadString;        // JSON
  int32_t ExpirationTimestamp = 0;  // Unix seconds

  core::DateTime ExpirationDate() const { return core::DateTime::FromUnixSeconds(ExpirationTimestamp); }
  template <class T>
  T Payload() const {  // throws a core::Error if it isn't a T
    return json::Read<T>(json::Parse(PayloadString, "the link's payload"), json::Lenient, "payload");
  }
};

// How the links' service tells devices apart.
struct Device {
  std::string Platform;
  std::string Gaid;                // id for advertisers; all zeros: tracking refused
  std::optional<std::string> Aid;  // the system's own id of the device
  std::string Idfa;                // the same as Gaid
  std::optional<std::string> Idfv;

  static Device Describe(const DeviceRecord& device, const ITrackingTransparency& tracking);
};

struct PublicInstallInfo {
  std::string InstallId, BundleId, AppVersion, BuildNumber;
  int64_t Timestamp = 0;  // Unix milliseconds
  int64_t ElapsedSinceFirstOpenMs = 0;
};

// Where an install came from.
struct DeepLinkInstallAttribution {
  std::string Network, TrackerCampaignId, TrackerCampaignName;
  bool operator==(const DeepLinkInstallAttribution&) const = default;
};

// A link that leads one device to another of the maker's games. It expires.
struct CrossPromoClickLink {
  std::string Id, CampaignId, TargetTenantId, SourceTenantId;
  std::map<std::string, std::string> Metadata;
  std::optional<Device> SourceDevice;
  std::string MMPClickUrl, MMPViewUrl;  // at the service that counts clicks and views
  int64_t ExpiresAt = 0;                // Unix seconds
  std::string ShortUrl;                 // opened on a click

  bool IsExpired() const { return ExpiresAt < core::DateTime::Now().UnixSeconds(); }
  bool operator==(const CrossPromoClickLink& other) const { return Id == other.Id; }
};

struct CrossPromoCampaign {
  std::string Id, TargetTenantId, SourceTenantId, MMPClickUrlTemplate, MMPViewUrlTemplate;
  int64_t Timestamp = 0;
  std::map<std::string, std::string> Metadata;

  bool operator==(const CrossPromoCampaign& other) const { return Id == other.Id; }
};

// An install as the service has recorded it.
struct InstallEvent {
  std::string Id;
  std::optional<platform::Device> Device;
  std::optional<PublicInstallInfo> InstallInfo;
  std::string TenantId, AccountId;
  int64_t Timestamp = 0;
  std::optional<DeepLinkInstallAttribution> Attribution;
  std::optional<CrossPromoClickLink> SourceCrossPromoClickLink;  // the link that led to it

  bool operator==(const InstallEvent& other) const { return Id == other.Id; }
};

// What a service that counts clicks knows of a player who followed a link here.
struct Attribution {
  std::string TrackerId, Payload;
  DeepLink OriginatingDeepLink;
};

// Requests to the links' service.
struct CreateDeepLinkRequest {
  std::string Domain, ProjectId, Environment, AccountId, ActionId, Payload;
  int32_t SecondsToExpire = 0;  // 0: the service decides
};
struct CreateInstallEventRequest {
  std::string TenantId, AccountId;
  platform::Device Device;
  PublicInstallInfo InstallInfo;
  std::string Fiu;  // the id of the first installation on this device
};
struct TrackInstallAttributionRequest {
  std::string TrackerCampaignId, TrackerCampaignName, Network, UserId, TenantId, Fiu, BundleId;
  int64_t ElapsedSinceFirstOpenMs = 0;
};
struct CreateCrossPromoClickLinkRequest {
  std::string CampaignId;
  std::map<std::string, std::string> Metadata;
  int64_t ExpiresInSeconds = 0;
  Device SourceDevice;
};
struct CreateCrossPromoCampaignRequest {
  std::string TargetTenantId, SourceTenantId, MMPClickUrl, MMPViewUrl;
  std::map<std::string, std::string> Metadata;
};

}  // namespace platform
