#pragma once

#include "backend/services.h"

namespace backend {

// An offer, or a list of offers, as this player gets it. Where the document gives it a while from now ("<+2d>"),
// that while begins when he first gets it. `end` is the member that says so.
json::Value OffersFor(Services& services, Player& player, json::Value offers,
                      std::string_view end = "validUntil");

// How many times its price a pack is worth; 0 for a gift. All in gems, at the shop's own prices.
double ValueOf(const Services& services, const json::Value& packInfo);

// The entry of a document that sells this pack, wherever it stands; null: none.
const json::Value* FindPackEntry(const json::Value& document, std::string_view packId);

}  // namespace backend
