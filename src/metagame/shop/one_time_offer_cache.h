/*
 * Holds one match-end offer together with its tour and the time it arrived. A new offer replaces
 * the former one and starts its time afresh.
 */
#pragma once

#include "foundation/time/clock.h"
#include "match/netcode/messages/match_end_offer_message.h"
#include "metagame/caches/metagame_cache.h"
#include "metagame/model/matches/after_match.h"

namespace metagame {

// The offer on the last match's result screen. It is valid for ten minutes.
class MetagameOneTimeOfferCache final : public MetagameCache<MetagameOneTimeOfferCache> {
 public:
  explicit MetagameOneTimeOfferCache(std::shared_ptr<const foundation::IClock> clock)
      : _clock(std::move(clock)) {}

  void AddOneTimeOffer(const std::string& playedTourId, const match::MatchEndOfferMessage& offer) {
    _offer = {GetOfferTourId(playedTourId, offer), offer, _clock->Now()};
  }
  // Expiry is judged on each call and removes nothing: the getters still return an expired offer
  // until UpdateCache or ResetOffer drops it. Callers should therefore ask this first.
  bool HasValidOffer() const { return _offer && _clock->Now() - _offer->ReceivedAt < kOneTimeOfferSeconds; }
  // These throw if there is no offer.
  const std::string& GetTourId() const { return _offer.value().TourId; }
  // The reference points into the held offer, so it must not be used after ResetOffer.
  const match::MatchEndOfferMessage& GetOffer() const { return _offer.value().Data; }
  void ResetOffer() { _offer.reset(); }
  void UpdateCache() {
    if (!HasValidOffer()) ResetOffer();
  }

  static const std::string& GetOfferTourId(const std::string& playedTourId,
                                           const match::MatchEndOfferMessage& offer) {
    // Returns a reference to one of the arguments, so neither may be a temporary if the result is
    // kept.
    return offer.TourID.empty() ? playedTourId : offer.TourID;
  }

 private:
  struct Held {
    std::string TourId;
    match::MatchEndOfferMessage Data;
    int64_t ReceivedAt = 0;
  };

  const std::shared_ptr<const foundation::IClock> _clock;
  std::optional<Held> _offer;
};

}  // namespace metagame
