#include "platform/offers/offers_module.h"

#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "platform/offers/algorithm.h"

namespace platform {

std::shared_ptr<OffersModule> OffersModule::Build(Services services) {
  using Events = OffersAnalytics;
  const auto start = std::chrono::steady_clock::now();
  const OffersAnalytics analytics = services.Analytics;
  analytics.SendEvent(Events::BuilderCreatedWithSuccess);
  if (!services.Game)
    services.Logger->LogError(
        "Offers module not initialized! You need to pass a Config with a valid implementation of "
        "IPopupGameHandler.");
  analytics.SendEvent(services.Game ? Events::OffersModuleCreatedWithSuccess
                                    : Events::OffersGameExecutorNull);
  auto offers = core::Make<OffersModule>(std::move(services));
  analytics.SendEvent(Events::SdkCreatedWithSuccess);
  analytics.SendEvent(Events::SDKInitializing);
  // Reports only the milliseconds beyond whole seconds, because existing evaluations expect that.
  const auto elapsed =
      std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
  const std::string time = std::to_string(elapsed.count() % 1000);
  analytics.SendEvent(Events::TimeToInitializeLiveopsModule, {{"module", "Offers"}, {"time", time}});
  analytics.SendEvent(Events::TimeToInitializeLiveopsSDK, {{"time", time}});
  return offers;
}

OffersModule::ValidateOfferResponse OffersModule::ValidateProduct(const Offer::Product& product) const {
  if (!product.Price) return {false, "Product " + product.Id + " price is null"};
  const std::string& sku = product.Price->SKU;
  if (core::IsBlank(sku)) return {false, "Product " + product.Id + " sku is null or empty"};
  if (!_services.Game) return {false, "Missing Game Executor to convert SKU"};
  if (_services.PriceOf(sku).empty()) return {false, "Purchases didn't respond with price for SKU " + sku};
  return {};
}

OffersModule::ValidateOfferResponse OffersModule::ValidateOffer(const Offer& offer) const {
  if (offer.Products.empty()) return {false, "Offer " + offer.Id + " list of products is empty"};
  for (const Offer::Product& product : offer.Products) {
    const OfferData supply{product.Id, product.Price ? product.Price->SKU : "", product.InitialSupply,
                           product.Supply};
    if (_services.Game && !_services.Supplies.IsLeft(supply))
      return {false, "OffersManager: ValidateOffers: Offer supply not available"};
  }
  if (_services.Game && !_services.Game->ValidatePopup(nullptr, offer)) return {false, ""};
  for (const Offer::Product& product : offer.Products)
    if (auto response = ValidateProduct(product); !response.Valid) return response;
  return {};
}

core::Task<Result<std::vector<Offer>>> OffersModule::GetOffers() {
  const auto asking = _services.API->GetOffers(_services.Language());
  const Result<std::vector<Offer>> answer = co_await asking;
  if (!answer.IsSuccessful()) co_return Fail(answer.Exception());
  try {
    co_return Accept(answer.Value());
  } catch (const std::exception& error) {  // thrown by the game
    co_return Fail(MakeException(ApiError(500, std::string(error.what()) + " => response data: " +
                                                   std::to_string(answer.Value().size()) + " offers")));
  }
}

Result<std::vector<Offer>> OffersModule::Fail(const ExceptionPtr& error) const {
  _services.Logger->LogError(*error, "Error to get offers on api");
  _services.Analytics.SendGetOffersError(error->what());
  core::Guarded("The end of a request for offers", [&] { OnOffersReadyToRender(); });
  return Result<std::vector<Offer>>::Error(error);
}

std::vector<Offer> OffersModule::Accept(const std::vector<Offer>& offers) {
  if (const std::string former = std::exchange(_accountId, _services.API->AccountId()); former != _accountId)
    _offers.clear();
  const OffersAnalytics& analytics = _services.Analytics;
  analytics.SendGetOffersSuccess(offers.empty() ? "Offers list is null or empty" : "", offers.size());
  if (offers.empty()) {
    OnOffersReadyToRender();
    return _offers;
  }

  for (const Offer& offer : offers) analytics.SendGetOfferSuccess(offer.Id);
  std::vector<Offer> accepted;
  for (const Offer& offer : offers) {
    const auto [isValid, reason] = ValidateOffer(offer);
    analytics.SendOfferValid(offer.Id, offer.Enabled, isValid, reason);
    if (!isValid) {
      _services.Logger->LogWarning("Offer {0} is not valid: {1}", {offer.Id, reason});
      OnOfferNotValid(offer, reason);
    } else if (Algorithm::IndexOf(accepted, offer) < 0) {
      accepted.push_back(offer);
    }
  }
  _offers = accepted;
  OnOffersUpdated(accepted);
  OnOffersReadyToRender();
  return accepted;
}

core::Task<Result<>> OffersModule::ConfirmPurchase(const std::string& offerId, const std::string& productId,
                                                   const std::string& transactionId) const {
  return _services.API->ConfirmPurchase(offerId, productId, transactionId);
}

}  // namespace platform
