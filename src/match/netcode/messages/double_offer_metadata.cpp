/*
 * Maps the JSON key "TourId" to the field of that name.
 */
#include "match/netcode/messages/double_offer_metadata.h"

#include "engine/core/fields.h"

FIELDS(match::DoubleOfferMetadata, {"TourId", &R::TourId})
