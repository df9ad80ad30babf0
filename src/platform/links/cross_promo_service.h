#pragma once

#include "engine/core/ref.h"
#include "foundation/network/url_opener.h"
#include "platform/api/analytics.h"
#include "platform/api/application_events.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/tracking_transparency.h"
#include "platform/device/platform_device_info.h"
#include "platform/links/deep_link_api.h"

namespace platform {

class DeepLinkService;

// A promotion that is due: a popup, and where a click on it leads.
struct CrossPromoTrigger {
  std::string ClickLinkId, PopupId, ActionId;
};

// Tells when promotions are due, and what players do with their popups.
class ICrossPromoEventSource : public core::Object {
 public:
  core::Event<const CrossPromoTrigger&> OnCrossPromoTriggered;
  core::Event<const std::string& /*popupId*/> OnPopupDelivered, OnPopupClicked;
};

// Shows popups, and confirms to whoever planned a promotion that it was shown.
class ICrossPromoActionDelegate : public core::Object {
 public:
  virtual core::Task<bool> ShowPopup(std::string popupId) = 0;
  virtual core::Task<bool> ConfirmAction(std::string actionId) = 0;
};

// Advertises the maker's other games, and knows which of them the player has installed because of that.
// Operators plan promotions as steps of journeys, which then show by themselves. A game may also advertise in
// its own way:
//
//   const auto link = co_await promotions->GenerateClickLink("harborline");
//   promotions->OnView(link.Value());    // the player sees it
//   promotions->OnClick(link.Value());   // leads the player there
//   _installs = promotions->OnCrossPromoInstall([](const std::vector<InstallEvent>& all) { ... });
class CrossPromoService final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<IPlatformLogger> Logger;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<const PlatformDeviceInfo> DeviceInfo;
    std::shared_ptr<ITrackingTransparency> TrackingTransparency;
    core::Ref<ApplicationEvents> Application;
    std::shared_ptr<DeepLinkService> DeepLink;  // may be null
    std::shared_ptr<IAnalytics> Analytics;      // may be null
    std::shared_ptr<foundation::IUrlOpener> UrlOpener;
  };

  // `folder` stores the known links and installs. `eventSource` and `actionDelegate` may be null.
  CrossPromoService(Services services, std::filesystem::path folder,
                    std::shared_ptr<ICrossPromoEventSource> eventSource,
                    std::shared_ptr<ICrossPromoActionDelegate> actionDelegate);
  void Dispose();

  // Calls `listener` with all installs of the other games that promotions have led to: at once if there are
  // any, and whenever they change.
  [[nodiscard]] core::Connection OnCrossPromoInstall(
      std::function<void(const std::vector<InstallEvent>&)> listener);
  // In the order in which they became known. Empty until the web service has answered.
  const std::vector<InstallEvent>& Installs() const { return _installs; }

  std::optional<CrossPromoClickLink> GetClickLink(const std::string& campaignId);  // nullopt if none is known
  // Returns the campaign's known link, or creates one. If `expiresInSeconds` is 0, the service decides how
  // long it lasts.
  core::Task<Result<CrossPromoClickLink>> GenerateClickLink(std::string campaignId,
                                                            std::map<std::string, std::string> metadata,
                                                            int64_t expiresInSeconds);
  core::Task<Result<CrossPromoClickLink>> GenerateClickLink(std::string campaignId) {
    return GenerateClickLink(std::move(campaignId), std::map<std::string, std::string>(), 0);
  }
  void OnView(const CrossPromoClickLink& link);
  void OnClick(const CrossPromoClickLink& link);
  bool IsTargetAppInstalled(const CrossPromoClickLink& link) const;

  core::Task<Result<std::vector<InstallEvent>>> FetchInstalls();
  // Acts as if the player had followed the link and installed that game.
  core::Task<Result<InstallEvent>> SimulateTargetInstallEvent(CrossPromoClickLink link);
  core::Task<Result<CrossPromoCampaign>> CreateCampaign(CreateCrossPromoCampaignRequest campaign);
  void ClearCache();

  void SetEventSource(std::shared_ptr<ICrossPromoEventSource> eventSource);
  void SetActionDelegate(std::shared_ptr<ICrossPromoActionDelegate> actionDelegate) {
    _actionDelegate = std::move(actionDelegate);
  }

 private:
  using ClickLinks = std::map<std::string, CrossPromoClickLink>;
  using InstallEvents = core::OrderedMap<std::string, InstallEvent>;  // by their ids, the oldest first

  template <class Map>
  Map Load(const char* name) const;
  template <class Map>
  void Save(const char* name, const Map& map) const;
  void RemoveExpired(ClickLinks& links, const char* name) const;
  platform::Device Device() const;

  void UpdateInstalls();
  void TakeInstalls(const std::vector<InstallEvent>& installs);
  void UpdateInstalledApps();

  void OnTriggered(const CrossPromoTrigger& trigger);
  core::Task<> Promote(CrossPromoTrigger trigger);
  core::Task<bool> UpdateClickLink(std::string clickLinkId, std::string popupId);
  void HandlePopupDelivered(const std::string& popupId);
  void HandlePopupClicked(const std::string& popupId);
  core::Task<> TrackImpression(CrossPromoClickLink link);
  void Report(const std::string& event, const AnalyticsParameters& parameters) const;

  const Services _services;
  const std::filesystem::path _folder;
  const DeepLinkApi _api;
  std::shared_ptr<ICrossPromoEventSource> _eventSource;
  std::shared_ptr<ICrossPromoActionDelegate> _actionDelegate;

  InstallEvents _installEvents;
  ClickLinks _linksByCampaign, _linksByPopup;
  std::vector<InstallEvent> _installs;
  core::Event<const std::vector<InstallEvent>&> _installed;
  std::vector<OrvaneApp> _installedApps;
  std::set<std::string> _beingPromoted, _promoted;  // ids of actions
};

}  // namespace platform
