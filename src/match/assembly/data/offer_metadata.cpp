/*
 * Parses an offer's metadata and turns a core::Error from the parser into a log entry and a null
 * value; empty metadata gives null without an entry.
 */
#include "match/assembly/data/offer_metadata.h"

#include "engine/core/log.h"

namespace match {

json::Value ReadOfferMetadata(const std::string& packId, const std::string& metadata) {
  if (metadata.empty()) return {};
  try {
    return json::Parse(metadata, "offer " + packId);
  } catch (const core::Error& error) {
    logging::Error(error, "The offer {packId} can't be read in full", {packId});
    return {};
  }
}

}  // namespace match
