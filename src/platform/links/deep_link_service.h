#pragma once

#include "engine/core/ref.h"
#include "foundation/device/preferences_provider.h"
#include "platform/api/device_record.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/identification.h"
#include "platform/api/tracking_transparency.h"
#include "platform/links/deep_link_api.h"

namespace device {
class Links;
}

namespace platform {

class PlatformSingular;

// The domains of the game's own links, from the resource "DeepLinkConfig".
struct DeepLinkConfig {
  std::vector<std::string> Domains;

  static DeepLinkConfig Load();
  std::string DefaultDomain() const { return Domains.empty() ? "" : Domains.front(); }
  bool IsConfigValid() const { return !Domains.empty(); }
};

// By default, a link is on the default domain, and the service decides how long it lasts.
struct LinkOptions {
  std::optional<std::string> Domain;
  int32_t SecondsToExpire = 0;
};

// Short links that carry data into the game, on whatever device they are opened:
//
//   const auto asking = links->GenerateLink("invite", Invite{token});
//   const auto link = co_await asking;                                         // link.Value().ShortLink
//   _invites = links->Subscribe<Invite>("invite", [](const Invite& invite) { ... });
//   links->GetSessionParameter<Invite>("invite");                              // one that came earlier
//
// The service also reports, once, that the game was installed here, and what is known of where the player
// came from.
class DeepLinkService final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<IPlatformLogger> Logger;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<const DeviceRecord> DeviceInfo;
    std::shared_ptr<ITrackingTransparency> TrackingTransparency;
    std::shared_ptr<foundation::IPreferencesProvider> Preferences;
    std::shared_ptr<PlatformSingular> Singular;  // may be null
    core::Ref<device::Links> Links;              // reports links that the player opens; may be null
  };
  DeepLinkService(DeepLinkConfig config, Services services);

  core::Event<const DeepLink&> OnDeepLink;  // an opened link, once the web service has resolved it
  core::Event<const DeepLinkInstallAttribution&> OnInstallAttribution;
  core::Event<> OnInstallEventSent;
  core::Event<const platform::Attribution&> OnAttribution;  // for other code to raise; sets Attribution()

  const std::optional<DeepLinkInstallAttribution>& InstallAttribution() const { return _installAttribution; }
  const std::optional<platform::Attribution>& Attribution() const { return _attribution; }  // the latest

  // Calls `callback` for each link with this action, as long as the connection lives.
  template <class T>
  core::Connection Subscribe(std::string actionId, std::function<void(const T&)> callback) {
    return OnDeepLink.Add([logger = _services.Logger, actionId = std::move(actionId),
                           callback = std::move(callback)](const DeepLink& link) {
      if (link.ActionId != actionId) return;
      try {
        callback(link.Payload<T>());
      } catch (const std::exception& error) {
        logger->LogError(error, "Failed to deserialize deep link payload for action '" + actionId +
                                    "'; subscriber callback not invoked.");
      }
    });
  }

  // Returns the payload of the latest link with this action that was opened since the program's start.
  template <class T>
  std::optional<T> GetSessionParameter(const std::string& actionId) const {
    const auto link = _sessionLinks.find(actionId);
    if (link != _sessionLinks.end()) try {
        return link->second.Payload<T>();
      } catch (const std::exception& error) {
        _services.Logger->LogError(
            error, "Failed to deserialize session parameter for action '" + actionId + "'; returning null.");
      }
    return std::nullopt;
  }

  template <class T>
  core::Task<Result<DeepLink>> GenerateLink(std::string actionId, const T& payload,
                                            LinkOptions options = {}) {
    return Generate(std::move(actionId), json::Write(json::From(payload)), std::move(options));
  }

  void Dispose();  // stops listening for links, so that another service can

  core::Task<Result<>> SendInstallEvent(bool isForced = false);  // only once, unless forced
  core::Task<Result<>> DeleteInstalls();  // deletes what the service knows of this device's installs

 private:
  void OnDeeplink(const std::string& url);
  core::Task<> ProcessDeepLink(std::string shortId);
  core::Task<Result<DeepLink>> Generate(std::string actionId, std::string payload, LinkOptions options);

  void KeepAttribution(const platform::Attribution& attribution) { _attribution = attribution; }
  core::Task<> ReportInstall();
  void OnSingularAttributionChanged();
  core::Task<> TrySendInstallAttribution();
  void LoadPersistedInstallAttribution();
  void SaveInstallAttribution(const DeepLinkInstallAttribution& attribution);
  bool InstallEventAlreadySent() const;
  DeepLinkInstallAttribution SingularsAttribution() const;  // empty strings if nothing is known
  std::string Fiu() const;                                  // the id of the first installation on this device
  int64_t ElapsedSinceFirstOpenMs() const;

  const DeepLinkConfig _config;
  const Services _services;
  const DeepLinkApi _api;
  std::map<std::string, DeepLink> _sessionLinks;  // by action
  std::optional<DeepLinkInstallAttribution> _installAttribution;
  std::optional<platform::Attribution> _attribution;
  bool _isSendingAttribution = false;
};

}  // namespace platform
