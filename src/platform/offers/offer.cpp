/*
 * Pairs each data member of Offer and its nested types with the name it has in serialized data.
 * The nested types come before the types that hold them, and Offer comes last.
 */
#include "platform/offers/offer.h"

#include "engine/core/fields.h"

// The quoted names belong to the data format: a member can be renamed freely if its name here
// stays, but changing the quoted name breaks the match with existing data. A new member needs its
// own pair.
FIELDS(platform::Offer::Price, {"sku", &R::SKU}, {"currencies", &R::Currencies})
FIELDS(platform::Offer::Item, {"itemInfoId", &R::ItemInfoId}, {"type", &R::Type}, {"quantity", &R::Quantity},
       {"customFields", &R::CustomFields})
FIELDS(platform::Offer::Content, {"currencies", &R::Currencies}, {"items", &R::Items})
FIELDS(platform::Offer::Product, {"id", &R::Id}, {"sections", &R::Sections}, {"type", &R::Type},
       {"rawMetadata", &R::RawMetadata}, {"supply", &R::Supply}, {"initialSupply", &R::InitialSupply},
       {"price", &R::Price}, {"originalPrice", &R::OriginalPrice}, {"content", &R::Content},
       {"source", &R::Source}, {"metadata", &R::Metadata})
FIELDS(platform::Offer::AssetBundle, {"type", &R::Type}, {"address", &R::Address}, {"assetMap", &R::AssetMap})
FIELDS(platform::Offer::Delivery, {"type", &R::Type}, {"sections", &R::Sections},
       {"productIds", &R::ProductIds}, {"assetBundle", &R::AssetBundle}, {"attributes", &R::Attributes})
FIELDS(platform::Offer, {"id", &R::Id}, {"products", &R::Products}, {"deliveries", &R::Deliveries},
       {"enabled", &R::Enabled}, {"startDate", &R::StartDate}, {"endDate", &R::EndDate},
       {"rawMetadata", &R::RawMetadata}, {"source", &R::Source},
       {"currentOccurrenceId", &R::CurrentOccurrenceId})
