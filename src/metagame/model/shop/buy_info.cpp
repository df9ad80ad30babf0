/*
 * Reads prices and hooks from JSON and decides which currency a price is in.
 */
#include "metagame/model/shop/buy_info.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

using enum json::Mark;

FIELDS(metagame::BuyInfo::CustomCurrency, {"id", &R::Id, Optional}, {"cost", &R::Cost, Optional})
FIELDS(metagame::BuyInfo, {"productSku", &R::Sku, Optional}, {"hardCurrency", &R::HardCurrency, Optional},
       {"softCurrency", &R::SoftCurrency, Optional}, {"tokenCurrency", &R::TokenCurrency, Optional})

namespace metagame {

bool BuyInfo::CustomCurrency::IsEmpty() const { return core::IsBlank(Id); }

// The first match wins: HardCurrency 10 together with a Sku counts as Hard. Tokens are recognized
// by their id alone, so a Cost of 0 still gives Token.
BuyInfo::CurrencyType BuyInfo::Currency() const {
  if (HardCurrency > 0) return CurrencyType::Hard;
  if (SoftCurrency > 0) return CurrencyType::Soft;
  if (!Sku.empty()) return CurrencyType::Iap;
  return TokenCurrency.IsEmpty() ? CurrencyType::None : CurrencyType::Token;
}

Hook Hook::Read(const json::Value& data) {
  const std::string name = json::ToText(data["type"]);
  // An unrecognized name becomes None instead of failing the read.
  return {core::Parse<HookType>(name).value_or(HookType::None)};
}

}  // namespace metagame
