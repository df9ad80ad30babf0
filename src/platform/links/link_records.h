#pragma once

#include "engine/core/date_time.h"
#include "engine/core/fields.h"

namespace platform {

class DeviceRecord;
class ITrackingTransparency;

// A short link into a game: what it is for, and something for the game that opens it.
struct DeepLink {
  std::string ActionId, ShortId, CreatorAccountId, Domain;
  std::string ShortLink;            // its whole address
  std::string PayloadString;        // JSON
  int32_t ExpirationTimestamp = 0;  // Unix seconds

  core::DateTime ExpirationDate() const { return core::DateTime::FromUnixSeconds(ExpirationTimestamp); }
  template <class T>
  T Payload() const {  // core::Error when it is none
    return json::Read<T>(json::Parse(PayloadString, "the link's payload"), json::Lenient, "payload");
  }
};

// How the links' service tells devices apart.
struct Device {
  std::string Platform;
  std::string Gaid;                // for advertisers; all zeros: he doesn't want to be known
  std::optional<std::string> Aid;  // the system's own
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

// Leads one device to another of the maker's games, for a while.
struct CrossPromoClickLink {
  std::string Id, CampaignId, TargetTenantId, SourceTenantId;
  std::map<std::string, std::string> Metadata;
  std::optional<Device> SourceDevice;
  std::string MMPClickUrl, MMPViewUrl;  // of those who count clicks and views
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
  std::optional<CrossPromoClickLink> SourceCrossPromoClickLink;  // whose click led to it

  bool operator==(const InstallEvent& other) const { return Id == other.Id; }
};

// What came with a player who followed a link here, as those say who count such clicks.
struct Attribution {
  std::string TrackerId, Payload;
  DeepLink OriginatingDeepLink;
};

// What the service is asked for.
struct CreateDeepLinkRequest {
  std::string Domain, ProjectId, Environment, AccountId, ActionId, Payload;
  int32_t SecondsToExpire = 0;  // 0: as the service likes
};
struct CreateInstallEventRequest {
  std::string TenantId, AccountId;
  platform::Device Device;
  PublicInstallInfo InstallInfo;
  std::string Fiu;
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
