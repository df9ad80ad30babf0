#pragma once

#include "engine/core/enumeration.h"

namespace json {
class Value;
}

namespace metagame {

// A price: money, gems, coins, tokens of an event, or nothing. Read with json::Read.
struct BuyInfo {
  enum class CurrencyType : int32_t { Soft, Hard, Iap, None, Token };
  struct CustomCurrency {
    std::string Id;
    int32_t Cost = 0;

    bool IsEmpty() const;
  };

  std::string Sku;  // the store's product
  int32_t HardCurrency = 0, SoftCurrency = 0;
  CustomCurrency TokenCurrency;

  CurrencyType Currency() const;
};

// Where an offer shows up by itself.
ENUM(HookType, int32_t, None, Home, Store, Automatic, Intrusive)

struct Hook {
  HookType Type = HookType::None;

  static Hook Read(const json::Value& data);  // None if this version doesn't know the type
};

ENUM(IAPProductType, int32_t, Consumable, Subscription)

// A product as the device's store sells it.
struct IAPProduct {
  std::string ProductId, LocalizedPrice;
  float Price = 0, RenewalPrice = 0;
  IAPProductType Type = IAPProductType::Consumable;

  bool FreeTrial() const { return Type == IAPProductType::Subscription && Price <= 0; }
};

}  // namespace metagame
