#pragma once

#include "platform/api/device_record.h"
#include "platform/api/service_options.h"
#include "platform/offers/offers_module.h"
#include "platform/offers/purchases.h"
#include "platform/pages/native_popup_renderer.h"
#include "platform/popups/popup_api.h"

namespace platform {

class RemoteActions;
class ResourceManager;

struct PopupOffersOptions {
  std::shared_ptr<IPopupGameHandler> PopupGameHandler;  // null: popups show at any time, and sell nothing
  PageLooks PopupLooks;                                 // their fonts, buttons and custom elements
  std::map<std::string, std::string> RequestParams;     // what the services learn with every request
};

// The platform's popups. Operators write them, and rules decide when they show. A game only switches them on:
//
//   builder.WithLiveOps({.GameId = 4}).WithPopupOffers({.PopupGameHandler = game}, store);
//
// Popups wait for one another, and for the game to allow them. What they offer is sold for money. The player
// gets it with the game's next login.
class PopupOffers final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<IAnalytics> Analytics;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<const DeviceRecord> DeviceInfo;
    std::shared_ptr<IPlatformLogger> Logger;
    std::shared_ptr<foundation::IStore> Store;  // null: nothing is for sale
  };

  // `folder` has the popups' files, and what the rules have counted.
  PopupOffers(const LiveOpsOptions& liveOps, const PopupOffersOptions& options, Services services,
              const std::filesystem::path& folder);
  ~PopupOffers() override;
  void Dispose();  // stops showing popups and asking the services

  // Raised with all popups whenever there are new ones.
  core::Event<const std::map<std::string, PopupData>&> OnPopupsDownloaded;
  core::Event<const std::string& /*popupId*/> OnPopupDelivered;  // the popup shows
  core::Event<const std::string& /*popupId*/> OnPopupClicked;
  core::Event<const PopupOffersError&> OnPurchaseError;

  // Return what is on this device, by id, or a PopupOffersError if nothing is here yet.
  Result<std::map<std::string, PopupData>> GetCachedPopups() const;
  Result<std::map<std::string, Offer>> GetCachedOffers() const;

  // These succeed if the popup was accepted. It shows as soon as it can.
  Result<> TryShowingPopup(const PopupData& popup);
  Result<> TryShowingPopupById(const std::string& popupId);

  // Sets what later requests contain. Popups and offers may depend on it, so they are requested again. Until
  // that succeeds, the former ones stay.
  core::Task<> UpdateRequestParams(std::map<std::string, json::Value> requestParams);

  // For other code that shows popups, and for code that wants to know what was bought. Null after Dispose.
  core::Ref<PopupTool> Tool() const { return _tool.get(); }
  core::Ref<platform::Purchases> Purchases() const { return _purchases.get(); }  // set even without a store
  const std::shared_ptr<OffersModule>& Offers() const { return _offersModule; }

 private:
  void CreatePopupTool(const PopupOffersOptions& options, const std::filesystem::path& folder);
  void CreateRules(const std::filesystem::path& folder);
  std::function<std::string()> Language() const;  // the device's

  void ReloadOffers();
  void TakeSupplies(const std::vector<Offer>& offers) const;
  void RetryPopupRendering();
  void TellDownloaded();
  void TellDelivered(const ShowSuccessArgs& shown);
  void TellClicked(const std::string& popupId);
  void TellPurchaseError(const PopupOffersError& error);
  void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const;
  AnalyticsParameters AboutPlayer() const;

  const Services _services;
  const std::shared_ptr<std::map<std::string, std::string>> _requestParams;
  const OffersDataSynchronizer _supplies;
  std::shared_ptr<PopupAPI> _popupApi;
  std::shared_ptr<OffersAPI> _offersApi;
  std::shared_ptr<platform::Purchases> _purchases;
  std::shared_ptr<ResourceManager> _resources;
  std::shared_ptr<PopupTool> _tool;
  std::shared_ptr<OffersModule> _offersModule;
  std::shared_ptr<RemoteActions> _rules;
  core::Event<> _rulesPolled;
  std::string _language;  // of the downloaded popups
};

}  // namespace platform
