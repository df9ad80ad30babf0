#pragma once

#include "engine/core/event.h"
#include "platform/offers/offer.h"
#include "platform/popups/platform_requests.h"

namespace platform {

// Asks the offers' service what a player is offered, and tells it what they have paid for.
class OffersAPI final : public core::Object {
 public:
  // The token is the game's, not the player's.
  OffersAPI(std::string url, std::string apiToken, PlatformRequests requests)
      : _url(std::move(url)), _apiToken(std::move(apiToken)), _requests(std::move(requests)) {}

  core::Event<const std::vector<Offer>&> OnOffers;  // raised for each new answer

  const std::string& AccountId() const { return _requests.Player->Player.AccountId; }

  // Asks the service once in 10 minutes, and repeats its answer in between. An answer without offers isn't
  // repeated, nor is one for a former player.
  core::Task<Result<std::vector<Offer>>> GetOffers(std::string language);
  void InvalidateCachedOffers();  // makes the next GetOffers ask the service
  // The latest answer, or null if there was none yet for this player.
  const std::vector<Offer>* GetCachedOffers() const;
  const Offer* Find(const std::string& offerId) const;  // in the latest answer; may be null

  // Gives the player the product's content, once for each transaction. Repetitions succeed, too.
  core::Task<Result<>> ConfirmPurchase(std::string offerId, std::string productId, std::string transactionId);

 private:
  const std::string _url, _apiToken;
  const PlatformRequests _requests;
  std::optional<std::vector<Offer>> _offers;
  std::string _accountId;    // of the player whom `_offers` are for
  double _currentUntil = 0;  // on the clock of core::Time::Real
  uint32_t _changes = 0;
};

}  // namespace platform
