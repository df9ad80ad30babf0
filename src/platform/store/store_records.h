#pragma once

#include "engine/core/date_time.h"
#include "engine/core/json.h"
#include "platform/api/currency_conversion.h"

// What the store's service sells.
namespace platform::store {

struct Price {
  CurrencyAmounts Currencies;  // none: it is free
};

struct Item {
  std::string ItemInfoId;    // as the game knows it
  json::Value CustomFields;  // an object that only the game reads, or null
};

struct ContentIdentification {
  std::string OrderIdentifier, TransactionIdentifier;
};

struct Content {
  std::optional<ContentIdentification> Identification;  // set in what a purchase delivers
  CurrencyAmounts Currencies;
  std::vector<Item> Items;
};

struct Product {
  std::string Id;
  std::string OfferId,
      Source;  // set by games that buy the product of an offer, else empty
  std::vector<std::string> SectionIds;
  std::string Type;
  json::Value Metadata;
  bool IsSupplyLimited = false, IsTimeLimited = false;
  int32_t InitialSupply = 0, Supply = 0;  // below zero when more were bought than this device knew of
  core::DateTime AvailabilityStart, AvailabilityEnd;
  store::Price Price;
  store::Content Content;

  std::string SectionId() const { return SectionIds.empty() ? "" : SectionIds.front(); }  // for old games
};

struct Section {
  std::string Id;
  json::Value Metadata;
};

struct StoreContent {
  std::vector<Section> Sections;
  std::vector<Product> Products;  // if two have the same id, the first one counts
};

// Where in the game a purchase begins: one of these, or any other text.
struct AnalyticsPlacement {
  static constexpr const char *StoreListing = "StoreListing", *PiggyBank = "PiggyBank",
                              *PopupPersonalOffer = "PopupPersonalOffer",
                              *PopupRollingOffer = "PopupRollingOffer",
                              *OptimisticPurchaseCharging = "OptimisticPurchaseCharging",
                              *AdapterCurrencyConversion = "AdapterCurrencyConversion";
};

struct PurchaseParams {
  std::string ProductId;
  std::string AnalyticsPlacement;                             // empty: unknown
  core::OrderedMap<std::string, std::string> CustomMetadata;  // for the service
};

}  // namespace platform::store
