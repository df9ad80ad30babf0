#pragma once

#include "engine/core/json.h"

namespace metagame {
struct MetagameConfigCollection;
}

namespace backend {

// Throws for the first tour, item, booster, product or skill of bots that a document names and none defines:
// "events/leagues/junior/minTour: there is no tour Tour9".
void CheckReferences(const std::string& document, const json::Value& content,
                     const metagame::MetagameConfigCollection& configs);

// Throws for the first price, fee or prize that is below zero, or written as text: "tours/Tour1/registrationFee/value: ...".
void CheckAmounts(const std::string& document, const json::Value& content);

// Throws for the first member that nobody reads: a misspelt one. "metadata" is free.
void CheckMembers(const std::vector<std::string>& passedOver);

}  // namespace backend
