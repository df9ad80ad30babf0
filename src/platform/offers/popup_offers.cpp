#include "platform/offers/popup_offers.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "foundation/modules/module_data.h"
#include "foundation/security/unique_id.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/pages/native_view_controller.h"
#include "platform/popups/resource_manager.h"
#include "platform/rules/remote_actions.h"
#include "platform/service_url.h"

namespace platform {

PopupOffers::PopupOffers(const LiveOpsOptions& liveOps, const PopupOffersOptions& options, Services services,
                         const std::filesystem::path& folder)
    : _services(std::move(services)),
      _requestParams(std::make_shared<std::map<std::string, std::string>>(options.RequestParams)),
      _supplies(folder),
      _language(Language()()) {
  const int64_t start = core::DateTime::Now().UnixMilliseconds();
  _services.Logger->WithPrefix("[PopupOffers]");
  SendEvent("popupoffers:ra:sdk-initialization-start");

  const PlatformServiceHosts hosts;
  const PlatformRequests requests{_services.NetworkClient, _services.Identification, liveOps.GameId,
                                  _requestParams};
  const json::Value config = foundation::LoadModuleData("PopupOffersConfig");
  _popupApi = std::make_shared<PopupAPI>(ServiceUrl(hosts.PopupsHost), requests);
  _offersApi =
      core::Make<OffersAPI>(ServiceUrl(hosts.OffersHost), json::ToText(config["OffersApiToken"]), requests);
  _offersApi->OnOffers.Add<&PopupOffers::TakeSupplies>(this);
  if (_services.Store && options.PopupGameHandler) {
    _purchases = core::Make<platform::Purchases>(_services.Store, _offersApi, options.PopupGameHandler,
                                                 _services.Logger->Extend());
    _purchases->OnPurchaseError.Add<&PopupOffers::TellPurchaseError>(this);
    _purchases->OnDelivered.Add<&PopupOffers::ReloadOffers>(this);
  }
  CreatePopupTool(options, folder);
  const auto priceOf = [purchases = Purchases()](const std::string& sku) {
    return purchases ? purchases->GetLocalizedPriceFromSku(sku) : "";
  };
  _offersModule = OffersModule::Build({_offersApi, options.PopupGameHandler, Language(), priceOf, _supplies,
                                       OffersAnalytics(_services.Analytics), _services.Logger->Extend()});
  CreateRules(folder);

  const int64_t finish = core::DateTime::Now().UnixMilliseconds();
  SendEvent("popupoffers:ra:sdk-initialization-finish",
            {{"initFlowId", foundation::UniqueId::Generate().ToString()},
             {"initStartTime", std::to_string(start)},
             {"initFinishTime", std::to_string(finish)},
             {"totalElapsedTime", std::to_string(finish - start)},
             {"errorMessage", ""}});
  RetryPopupRendering();
}

PopupOffers::~PopupOffers() = default;

void PopupOffers::Dispose() {
  if (const auto rules = std::exchange(_rules, nullptr)) rules->Dispose();
  _tool = nullptr;
  _resources = nullptr;
  _purchases = nullptr;
}

void PopupOffers::CreatePopupTool(const PopupOffersOptions& options, const std::filesystem::path& folder) {
  const auto events = std::make_shared<PopupEvents>("popupoffers:popups:", "2.1.4", _services.Analytics);
  _resources = core::Make<ResourceManager>(events, _popupApi, folder, Language());
  PageLooks looks = options.PopupLooks;
  looks.SortingOrder = 32767;  // over everything
  looks.ShrinkLabels = looks.HurriesTimers = false;
  PTConfig config{.getCurrentLanguageId = Language(),
                  .onReady =
                      [self = core::Ref<PopupOffers>(this)] {
                        if (self) self->TellDownloaded();
                      },
                  .webViewController = core::Make<NativeViewController>(std::move(looks))};
  if (const auto game = options.PopupGameHandler) {
    config.callToAction = [game](const PopupAction& action) { game->ExecutePopupClickAction(action); };
    config.mayShowPopups = [game] { return game->MayGameShowPopups(); };
  }
  _tool = core::Make<PopupTool>(
      PopupProfile{.events = events,
                   .folder = folder,
                   .service = _popupApi,
                   .resources = _resources,
                   .seller = _purchases,
                   .waitsForRetry = true,
                   .linksReachGame = true,
                   .knowsAllPopups = true,
                   .unknownPopup = "unknown-popup-id",
                   .refusedLoad = "load-popup-disabled-by-game",
                   .noSeller = options.PopupGameHandler ? "null-offer-executor" : "null-popup-game-handler"},
      std::move(config));
  _tool->OnShowSuccess.Add<&PopupOffers::TellDelivered>(this);
  _tool->OnPopupClicked.Add<&PopupOffers::TellClicked>(this);
}

void PopupOffers::CreateRules(const std::filesystem::path& folder) {
  const core::Ref<PopupOffers> self = this;
  RulesProfile profile =
      PlatformRulesProfile(_services.NetworkClient, ServiceUrl(PlatformServiceHosts().LiveopsHost),
                           _services.Identification, _services.Analytics, folder,
                           [parameters = _requestParams] { return AppendRequestParams(*parameters); });
  profile.fields = std::make_shared<CriteriaFieldFetcherDelegator>(_services.Analytics);
  profile.onPoll = [self] {
    if (self) self->ReloadOffers();
  };
  profile.onRules = [self] {
    if (self) self->_rulesPolled();
  };
  _rules = core::Make<RemoteActions>(std::move(profile), _tool);
  _rules->EnableApiRequests();
}

std::function<std::string()> PopupOffers::Language() const {
  return [device = _services.DeviceInfo] {
    const std::string& language = device->Region.LanguageCode;
    return language.empty() ? "en" : language;
  };
}

void PopupOffers::SendEvent(const std::string& name, const AnalyticsParameters& parameters) const {
  _services.Analytics->SendEvent(name, parameters);
}

AnalyticsParameters PopupOffers::AboutPlayer() const {
  return {{"player_public_id", _services.Identification->Player.AccountId}};
}

// ---- Popups ----

static Result<> Refused(int32_t code, const std::string& message) {
  return Result<>::Error(PopupOffersError(code, message));
}

Result<std::map<std::string, PopupData>> PopupOffers::GetCachedPopups() const {
  using Popups = std::map<std::string, PopupData>;
  if (!_resources) return Result<Popups>::Error(PopupOffersError(503, "Popups service not initialized."));
  Popups popups;
  for (const auto& [id, popup] : _resources->Popups()) popups[id] = *popup;
  return popups;
}

Result<> PopupOffers::TryShowingPopup(const PopupData& popup) {
  if (!_tool) return Refused(503, "Popups service not initialized.");
  const std::string id = popup.Id, impression = _services.Identification->FirstInstall.Player.AccountId;
  AnalyticsParameters about{{"popup_id", id}, {"popup_category", popup.Category}, {"impression", impression}};
  SendEvent("popupoffers:popups:impression-requested", about);
  try {
    const std::string language = Language()();
    if (std::exchange(_language, language) == language) {
      SendEvent("popupoffers:popups:show-popup-request-accepted", about);
    } else {
      about["language"] = language;
      SendEvent("popupoffers:popups:show-popup-language-changed", about);
      _tool->ResetCachedPopups();  // the popup waits for its page in the new language
    }
    _tool->Request(id, impression);
    return Result<>::Success();
  } catch (const std::exception& error) {
    SendEvent("popupoffers:popups:show-popups-failed",
              {{"reason", "exception-thrown"}, {"popup_id", id}, {"exception", error.what()}});
    _services.Logger->LogError(error, "Unexpected error trying to show popup " + id);
    return Refused(500, error.what());
  }
}

Result<> PopupOffers::TryShowingPopupById(const std::string& popupId) {
  if (popupId.empty()) return Refused(404, "Popup ID cannot be null or empty");
  const auto popups = GetCachedPopups();
  if (!popups.IsSuccessful()) return Result<>::Error(popups.Exception());
  const auto popup = popups.Value().find(popupId);
  if (popup == popups.Value().end())
    return Refused(404, "Popup with ID '" + popupId + "' not found in cache");
  return TryShowingPopup(popup->second);
}

// Gives popups that had to wait another chance every three seconds.
void PopupOffers::RetryPopupRendering() {
  if (!_tool) return;
  _tool->RetryPopups();
  core::Delay(3).Then(this, [this](const core::Task<>& pause) {
    if (!pause.IsCancelled()) RetryPopupRendering();
  });
}

void PopupOffers::TellDownloaded() {
  if (const auto popups = GetCachedPopups(); popups.IsSuccessful()) OnPopupsDownloaded(popups.Value());
}
void PopupOffers::TellDelivered(const ShowSuccessArgs& shown) { OnPopupDelivered(shown.PopupId); }
void PopupOffers::TellClicked(const std::string& popupId) { OnPopupClicked(popupId); }
void PopupOffers::TellPurchaseError(const PopupOffersError& error) { OnPurchaseError(error); }

// ---- Offers ----

Result<std::map<std::string, Offer>> PopupOffers::GetCachedOffers() const {
  using OffersById = std::map<std::string, Offer>;
  if (!_tool) return Result<OffersById>::Error(PopupOffersError(503, "Offers service not initialized."));
  if (!_offersApi->GetCachedOffers())
    return Result<OffersById>::Error(
        PopupOffersError(503, "Offers service: offer fetching not run in the initialization."));
  OffersById offers;
  for (const Offer& offer : *_offersApi->GetCachedOffers()) offers[offer.Id] = offer;
  return offers;
}

void PopupOffers::ReloadOffers() {
  _offersApi->InvalidateCachedOffers();
  _offersApi->GetOffers(Language()()).Then(this, [this](const auto& answer) {
    if (answer.IsCancelled()) return;
    const auto& offers = answer.Get();
    if (!offers.IsSuccessful())
      _services.Logger->LogError("Offers could not be fetched: {0}", {offers.Exception()->what()});
    SendEvent(
        std::string("popupoffers:ra:polling-fetch-offers-") + (offers.IsSuccessful() ? "success" : "failure"),
        AboutPlayer());
  });
}

void PopupOffers::TakeSupplies(const std::vector<Offer>& offers) const {
  for (const Offer& offer : offers)
    for (const Offer::Product& product : offer.Products)
      _supplies.UpdateFrom({product.Id, product.Price ? product.Price->SKU : "undefined",
                            product.InitialSupply, product.Supply});
}

// ---- What the services are told about the player ----

core::Task<> PopupOffers::UpdateRequestParams(std::map<std::string, json::Value> requestParams) {
  if (!_tool) {
    _services.Logger->LogError("Cannot update request params: PopupOffers is not initialized.");
    co_return;
  }
  _requestParams->clear();
  for (const auto& [name, value] : requestParams) (*_requestParams)[name] = json::ToText(value);
  _offersApi->InvalidateCachedOffers();

  const core::CompletionSource<> rules;
  const core::Connection polled = _rulesPolled.Add([rules] { rules.Complete(); });
  _rules->Poll();
  const auto popups = _popupApi->GetPopupIdsWithTags(Language()());
  const auto offers = _offersApi->GetOffers(Language()());
  core::CompletionSource<> source;
  const core::Task<> answered = source.GetTask();
  core::WhenAll({rules.GetTask(), popups.WithoutValue(), offers.WithoutValue()})
      .Then([source](const core::Task<>& all) {
        all.HasFailed() ? source.Fail(all.Error()) : source.Complete();
      });
  core::Delay(5).Then(
      [source = std::move(source)] { source.Fail(core::Error("there was no answer in time")); });
  std::string error;
  try {
    co_await answered;
    if (!offers.Get().IsSuccessful()) error = offers.Get().Exception()->what();
  } catch (const std::exception& failure) {
    error = failure.what();
  }
  if (!error.empty()) {
    _services.Logger->LogError("UpdateRequestParams: keeping existing caches; Error: {0}", {error});
    co_return;
  }
  if (!_tool) co_return;
  _tool->ResetCachedPopups();
  _rules->Poll();
}

}  // namespace platform
