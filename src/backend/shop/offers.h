#pragma once

#include "backend/services.h"

namespace backend {

const std::string& ShopTour(const Services& services, Player& player);  // whose packs the player is sold
double CoinsPerGem(const Services& services, std::string_view tour);    // more in higher tours

// Documents name the coins that players of the first tour get. Returns the pack with the coins for players of
// `tour`.
json::Value WithCoinsOfTour(const Services& services, std::string_view tour, json::Value packInfo);

// Returns an offer, or a list of offers, as this player gets it. If it ends some time from now ("<+2d>"),
// that time begins when the player first gets it, and its contents stay those of the player's tour at that
// moment. `end` is the member that says when it ends.
json::Value OffersFor(Services& services, Player& player, json::Value offers,
                      std::string_view end = "validUntil");

// Finds the entry that sells this pack, anywhere in a document. Returns null if there is none.
const json::Value* FindPackEntry(const json::Value& document, std::string_view packId);

}  // namespace backend
