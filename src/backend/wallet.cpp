#include "backend/wallet.h"

#include "backend/refusal.h"

namespace backend {

json::Value Wallet::Section(std::string_view name) const {
  const json::Value* section = _player.data.Find(name);
  return section ? *section : json::Object();
}

int64_t Wallet::Balance(std::string_view currency) const {
  const json::Value balances = Section("balances");
  const json::Value* balance = balances.Find(currency);
  return balance ? balance->Int() : 0;
}

int64_t Wallet::Add(std::string_view currency, int64_t amount) {
  const int64_t before = Balance(currency);
  int64_t after = 0;
  if (__builtin_add_overflow(before, amount, &after)) after = INT64_MAX;
  after = std::max<int64_t>(after, 0);
  json::Value balances = Section("balances");
  balances.Set(currency, after);
  if (currency == "trophies") balances.Set("maxTrophies", std::max(after, Balance("maxTrophies")));
  _player.data.Set("balances", std::move(balances));
  return after - before;
}

void Wallet::Pay(std::string_view currency, int64_t price) {
  if (price < 0 || Balance(currency) < price)
    throw Refusal(foundation::TarrowCodes::UnprocessableEntity, "not enough " + std::string(currency));
  Add(currency, -price);
}

bool Wallet::HasClaimed(std::string_view what) const { return Section("claims").Contains(what); }

void Wallet::Claim(std::string_view what) {
  json::Value claims = Section("claims");
  if (claims.Contains(what))
    throw Refusal(foundation::TarrowCodes::AlreadyClaimed, std::string(what) + " has been claimed");
  claims.Set(what, true);
  _player.data.Set("claims", std::move(claims));
}

}  // namespace backend
