#pragma once

#include "engine/core/event.h"
#include "platform/offers/offer.h"
#include "platform/popups/platform_requests.h"

namespace platform {

// Asks the offers' service what a player is offered, and tells it what he has paid for.
class OffersAPI final : public core::Object {
 public:
  // The token is the game's, not the player's.
  OffersAPI(std::string url, std::string apiToken, PlatformRequests requests)
      : _url(std::move(url)), _apiToken(std::move(apiToken)), _requests(std::move(requests)) {}

  core::Event<const std::vector<Offer>&> OnOffers;  // whenever some have come

  // For 10 minutes the service isn't asked again, unless it had none.
  core::Task<Result<std::vector<Offer>>> GetOffers(std::string language);
  void InvalidateCachedOffers();  // they may have changed
  // The latest answer, until there is a newer one. None: there was none yet.
  const std::optional<std::vector<Offer>>& GetCachedOffers() const { return _offers; }
  const Offer* Find(const std::string& offerId) const;  // among them

  // The player gets the product's content, once for each transaction. Doing it again is a success, too.
  core::Task<Result<>> ConfirmPurchase(std::string offerId, std::string productId, std::string transactionId);

 private:
  const std::string _url, _apiToken;
  const PlatformRequests _requests;
  std::optional<std::vector<Offer>> _offers;
  double _currentUntil = 0;  // on the clock of core::Time::Real
  uint32_t _changes = 0;
};

}  // namespace platform
