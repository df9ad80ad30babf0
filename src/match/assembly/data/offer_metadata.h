#pragma once

#include "engine/core/json.h"

namespace match {

// Reads the metadata of an offer after a match, a JSON object. Returns null if it can't be read: a broken
// offer mustn't cost anybody the match's result.
json::Value ReadOfferMetadata(const std::string& packId, const std::string& metadata);

}  // namespace match
