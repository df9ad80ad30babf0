#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"

namespace platform {

// Something that the offers' service has for a player. Offers with the same id are equal.
struct Offer {
  struct Price {
    std::string SKU;  // of the device's store
    core::OrderedMap<std::string, int64_t> Currencies;
  };

  // What the player gets.
  struct Item {
    std::string ItemInfoId, Type;
    int32_t Quantity = 0;
    core::OrderedMap<std::string, std::string> CustomFields;
  };
  struct Content {
    core::OrderedMap<std::string, int64_t> Currencies;
    std::vector<Item> Items;
  };

  struct Product {
    std::string Id;
    std::vector<std::string> Sections;
    std::string Type, RawMetadata;
    int32_t Supply = 0, InitialSupply = 0;  // what is left, and how many a player may buy (0: no limit)
    std::optional<Offer::Price> Price, OriginalPrice;
    Offer::Content Content;
    std::string Source;
    core::OrderedMap<std::string, std::string> Metadata;
  };

  // How a game shows an offer.
  struct AssetBundle {
    std::string Type, Address;
    std::map<std::string, std::string> AssetMap;
    bool operator==(const AssetBundle&) const = default;
  };
  struct Delivery {
    std::string Type;
    std::vector<std::string> Sections, ProductIds;
    Offer::AssetBundle AssetBundle;
    std::map<std::string, std::string> Attributes;
    bool operator==(const Delivery&) const = default;
  };

  std::string Id;
  std::vector<Product> Products;
  std::vector<Delivery> Deliveries;
  bool Enabled = false;
  core::DateTime StartDate, EndDate;
  std::string RawMetadata, Source, CurrentOccurrenceId;

  bool operator==(const Offer& other) const { return Id == other.Id; }
};

}  // namespace platform
