#pragma once

#include "engine/core/json.h"

namespace match {

// What an offer after a match says about itself, an object in JSON. One that can't be read says nothing: it
// must not cost anybody the match's result.
json::Value ReadOfferMetadata(const std::string& packId, const std::string& metadata);

}  // namespace match
