#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/core/ordered_map.h"
#include "engine/device/address_opener.h"
#include "platform/pages/i_web_view_controller.h"
#include "platform/popups/popup_lists.h"
#include "platform/popups/popup_profile.h"
#include "platform/popups/tag_manager.h"

namespace platform {

// What a popup's button asks of the game: popuptool://features?target=inbox has the name "features".
struct PopupAction {
  std::string Scheme, Name;
  core::OrderedMap<std::string, std::string> Metadata;
};

struct ShowSuccessArgs {
  std::string PopupId;
  std::vector<OfferData> Offers;
};

// Shows popups that operators have made, one at a time, when the game allows it.
class IPopupTool : public core::Object {
 public:
  core::Event<const ShowSuccessArgs&> OnShowSuccess;
  core::Event<const std::string& /*popupId*/, const std::string& /*error*/> OnPopupShowError;
  core::Event<const std::string& /*popupId*/> OnPopupClicked;  // a tapped button asks something of the game
  core::Event<const std::string& /*popupId*/> OnPopupLoadStarted, OnPopupReadyToShow;

  // `impression` tells analytics who asked.
  virtual void ShowPopup(const std::string& popupId, const std::string& impression = {}) = 0;
  virtual void HidePopup() = 0;
  virtual void UpdatePopupList(const std::vector<std::string>& popupIds) = 0;  // downloads them
  virtual void RetryPopups() = 0;  // shows the next popup that waits
  virtual bool IsPopupDownloaded(const std::string& popupId) const = 0;
};

// The game's part. All functions are optional.
struct PTConfig {
  std::function<void(const PopupAction& action)> callToAction;
  std::function<bool()> mayShowPopups;
  std::function<std::string()> getCurrentLanguageId;
  std::function<void()> onReady;                          // a popup was downloaded, and no others are to come
  std::shared_ptr<IWebViewController> webViewController;  // null: pages show in the system's web view
  std::vector<std::string> popupIds;                      // to be downloaded from the start
  std::vector<std::string> gameSchemes;                   // links with these schemes are actions, too
  std::shared_ptr<device::IAddressOpener> addressOpener = device::MakeAddressOpener();
  float delayToClose = -1, delayToCloseAfterCTA = -1;  // in seconds; below 0: depends on the view
};

class Scheduler;
struct PopupContext;

class PopupTool final : public IPopupTool {
 public:
  PopupTool(PopupProfile profile, PTConfig config);
  ~PopupTool() override;

  void ShowPopup(const std::string& popupId, const std::string& impression = {}) override;
  // Like ShowPopup, but without the analytics event, and throws what listeners throw.
  void Request(const std::string& popupId, const std::string& impression);
  void ForceShowPopup(const std::string& popupId);  // before all popups that wait
  bool HasPendingPopups() const;
  bool PopupVisible() const;
  void HidePopup() override;
  void UpdatePopupList(const std::vector<std::string>& popupIds) override;
  void RetryPopups() override;
  bool IsPopupDownloaded(const std::string& popupId) const override;

  // Without a network, nothing is downloaded and popups wait.
  void SetNetworkEnabled(bool enabled);
  bool IsNetworkEnabled() const;  // always false on devices that show no popups

  // Each source has its own list of popups to download. Popups that leave a list stay on the device.
  void UpdatePopupsToDownload(const PopupListUpdate& update);
  void OverridePopupsToDownload(const PopupListUpdate& update);
  void RemovePopupsToDownload(const PopupListUpdate& update);
  std::vector<std::string> GetPopupListBySource(const std::string& source) const;
  void RegistryOnDownloadCallback(const std::string& source, DownloadCallbacks callbacks);

  // Downloads the popups to which operators have given this tag. Once all of them are here or have failed,
  // returns how many haven't been shown by their tag yet. Throws if none is here. The events below report the
  // outcome for any tag.
  core::Task<int32_t> DownloadPopupsWithTag(std::string tag);
  core::Event<const std::string& /*tag*/, int32_t /*queueCount*/> OnDownloadPopupTagSuccess;
  core::Event<const std::string& /*tag*/, const std::string& /*message*/> OnDownloadPopupTagError;
  // Shows the tag's popups that are here and haven't been shown, one after the other, before all that wait.
  void ShowPopupsWithTag(const std::string& tag, const ShowPopupByTagCallbacks& callbacks = {});
  int32_t GetPendingPopupsByTag(const std::string& tag) const { return _tags.GetPendingPopupsByTag(tag); }

  // Downloads all popups anew, as the service may have others for the player now.
  void ResetCachedPopups();

 private:
  void SetUp();
  void Download(const std::vector<std::string>& popupIds);
  void OnResourcesDownloaded(const OnResourceDownloadedEventArgs& args);
  void OnResourceErrorDownload(const OnResourceErrorDownloadEventArgs& args);
  void OnPopupWasShown(const ShowSuccessArgs& args);
  void OnPopupGivenUp(const std::string& popupId, const std::string& error);

  const std::shared_ptr<PopupContext> _context;
  PopupLists _lists;
  TagManager _tags;
  std::unique_ptr<Scheduler> _scheduler;  // null: devices that are too old show no popups
};

}  // namespace platform
