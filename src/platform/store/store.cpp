#include "platform/store/store.h"

#include "platform/store/store_errors.h"
#include "platform/store/store_events.h"
#include "platform/wallet/service_calls.h"

namespace platform {

using store::Errors;

template <class T>
static Result<T> StoreRefusal(const Error& error) {
  return Result<T>::Error(ServiceException(error));
}

Store::Store(Services services, const StoreOptions& options)
    : _services(std::move(services)),
      _options(store::WithNullAdapters(options, _services.Logger)),
      _api(core::Make<store::StoreApi>(_services.NetworkClient, _services.Identification)),
      _attempts(core::Make<store::AttemptPurchaseProvider>(store::AttemptPurchaseProvider::Services{
          _options, _cache, _api, _services.Identification, _services.Analytics, _services.Logger})) {
  _services.Logger->WithPrefix("[Store]");
  _services.Accounts->OnAuthenticated.Add<&Store::Initialize>(this);
  _services.Identification->PlayerUpdated.Add<&Store::OnPlayerUpdated>(this);
  Initialize();
}

void Store::Initialize() {
  if (!_services.Accounts->IsAuthenticated()) return;
  const std::string& player = _services.Identification->Player.AccountId;
  if (_accountId == player)
    return _services.Logger->LogInfo(
        "Ignoring request to initialize Store because it was already requested before");
  _accountId = player;
  if (std::exchange(_isInitialized, false)) _cache->SetStoreContent({});  // drops another player's content
  Load().Forget();
}

core::Task<> Store::Load() {
  const std::string accountId = _accountId;
  const auto loading = Request(
      PlatformNetworkingOptions{.ExponentialBackoffMaxAttempts = INT32_MAX, .MaxRetryIntervalInSeconds = 64});
  const Result<Content> content = co_await loading;
  if (accountId != _accountId) co_return;  // the player has changed meanwhile
  if (content.IsSuccessful()) {
    _services.Logger->LogInfo("Store service was successfully initialized");
    _isInitialized = true;
    if (_options.StoreInitialized) _options.StoreInitialized(this, nullptr);
    co_return;
  }
  _accountId.clear();
  const Error& error = dynamic_cast<const ServiceException&>(*content.Exception()).Error;
  _services.Logger->LogError(
      "Failed to initialize the Store service because the Store content could not be fetched: {0}",
      {error.ToString()});
  if (_options.StoreInitialized) _options.StoreInitialized(nullptr, &error);
}

core::Task<Result<Store::Content>> Store::Request(std::optional<PlatformNetworkingOptions> options) {
  const std::string accountId = _accountId;
  const auto asking = _api->RequestStoreContent(options);
  const Result<store::StoreContent> content = co_await asking;
  if (!content.IsSuccessful()) co_return Result<Content>::Error(content.Exception());
  if (accountId != _accountId)
    co_return Result<Content>(std::make_shared<store::StoreContent>(content.Value()));
  _cache->SetStoreContent(content.Value());
  SendStoreContentUpdated(_services.Analytics.get(), content.Value());
  co_return Result<Content>(_cache->StoreContent());
}

bool Store::AssertInitialized() const {
  if (_isInitialized) return true;
  _services.Logger->LogError(
      _accountId.empty()
          ? "Store is not initialized yet; wait until initialization completes before accessing Store "
            "features."
          : "Store is initializing; this feature is unavailable until initialization completes.");
  return false;
}

Store::Content Store::GetStoreContent() const {
  return AssertInitialized() ? _cache->StoreContent() : nullptr;
}

core::Task<Result<Store::Content>> Store::RequestStoreContent() {
  if (!AssertInitialized()) co_return StoreRefusal<Content>(Errors::NotInitialized);
  const auto asking = Request(std::nullopt);
  co_return co_await asking;
}

core::Task<Result<store::Content>> Store::Buy(store::PurchaseParams purchase) {
  if (!AssertInitialized()) co_return StoreRefusal<store::Content>(Errors::NotInitialized);
  store::Product product;
  try {
    product = _cache->GetProduct(purchase.ProductId);
  } catch (const store::ProductNotFound&) {
    co_return StoreRefusal<store::Content>(Errors::ProductNotFound);
  }
  const auto buying = _attempts->BuyProduct(std::move(product), std::move(purchase));
  co_return co_await buying;
}

core::Task<Result<store::Content>> Store::Buy(store::Product product, store::PurchaseParams purchase) {
  constexpr std::string_view offersService = "VezoduvivezaZovod";
  if (!AssertInitialized()) co_return StoreRefusal<store::Content>(Errors::NotInitialized);
  if (product.Source != offersService) {
    _services.Logger->LogError(
        "The product source is unsupported. The Store only accepts offers from Vezoduviveza Zovod "
        "(VezoduvivezaZovod).");
    co_return StoreRefusal<store::Content>(Errors::UnrecognizedSource);
  }
  if (purchase.ProductId != product.Id)
    _services.Logger->LogWarning(
        "The offer product identifier does not match the product identifier from purchase parameters. The "
        "product identifier from purchase parameters will be ignored.");
  const auto buying = _attempts->BuyProduct(std::move(product), std::move(purchase));
  co_return co_await buying;
}

}  // namespace platform
