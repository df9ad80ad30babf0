#pragma once

#include "backend/services.h"

namespace backend {

const std::string& ShopTour(const Services& services, Player& player);  // whose packs he is sold
double CoinsPerGem(const Services& services, std::string_view tour);    // matches cost more in higher ones

// Offers for gems name the first tour's coins: the pack as it is sold to players of this one.
json::Value WithCoinsOfTour(const Services& services, std::string_view tour, json::Value packInfo);

// An offer, or a list of offers, as this player gets it. Where the document gives it a while from now ("<+2d>"),
// that while begins when he first gets it, and his tour of then goes on to say what is in it. `end` is the member that
// says so.
json::Value OffersFor(Services& services, Player& player, json::Value offers,
                      std::string_view end = "validUntil");

// The entry of a document that sells this pack, wherever it stands; null: none.
const json::Value* FindPackEntry(const json::Value& document, std::string_view packId);

}  // namespace backend
