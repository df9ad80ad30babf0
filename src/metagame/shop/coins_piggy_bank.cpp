/*
 * Keeps the state of a coin bank, combining what the back end reports with what this device counts
 * after each match. There is no state until UpdateCache has stored an answer, whether passed in or
 * fetched by Get, and until then the updates after a match or a purchase do nothing.
 */
#include "metagame/shop/coins_piggy_bank.h"

#include "engine/core/fields.h"
#include "net/metagame/request_options.h"

FIELDS(metagame::CoinsPiggyBankDTO, {"softCurrency", &R::SoftCurrency}, {"timesBought", &R::TimesBought})

namespace metagame {

static constexpr std::string_view kUnlocked = "CoinsPiggyBankUnlocked";

void CoinsPiggyBankCache::UpdateCache(const json::Value& data) {
  // The answer has no field for the last match's coins, so they are carried over from the old
  // value.
  const int32_t earned = _value ? _value->CoinsEarnedOnLastPlayedMatch : 0;
  _value = json::Read<CoinsPiggyBankDTO>(data, json::Complete, "coins piggy bank");
  _value->CoinsEarnedOnLastPlayedMatch = earned;
  NotifyObservers();
}

core::Task<std::optional<CoinsPiggyBankDTO>> CoinsPiggyBankCache::Get() {
  const bool isOnSale = _services.configuration->RemoteConfiguration().CoinsPiggyBank.Enabled;
  if (_value || !isOnSale || !_services.queue) co_return _value;
  // Calls made while a request is running share it. One that has ended without yielding a value is
  // replaced, so a failure is retried on the next call.
  if (!_request || _request.IsEnded())
    _request =
        _services.queue->RequestAsync("metagame.coinsPiggyBankHandler.get", json::Object(), net::kMayFail);
  // Keeps this call's own task, as another call may replace _request during the wait.
  const core::Task<json::Value> request = _request;
  co_await request.Ended();  // a failure is already logged
  // Several calls can wait for the same answer. Only the first to resume stores it, so later ones
  // don't overwrite newer changes or notify again.
  if (!_value && request.HasSucceeded()) UpdateCache(request.Get());
  co_return _value;
}

bool CoinsPiggyBankCache::IsAvailable() const {
  return _value && _services.configuration->RemoteConfiguration().CoinsPiggyBank.Enabled &&
         _services.player->Profile().Wins >= _services.config->WinsToEnable;
}

int32_t CoinsPiggyBankCache::GetMultiplier() const {
  const int32_t initial = _services.config->InitialCoins;
  // Whole multiples only: 250 coins with 100 initial ones give 2. Zero initial coins give 0
  // instead of a division by zero.
  return _value && initial ? _value->SoftCurrency / initial : 0;
}

void CoinsPiggyBankCache::UpdateAfterMatch(std::string_view tourId, int32_t playerScore) {
  if (!_value) return;
  // The number of wins stays the same through later defeats, so the stored flag keeps the bank
  // from being reset after each of them.
  const bool isFirstTime = _services.player->Profile().Wins == _services.config->WinsToEnable &&
                           _services.seen->GetStringData(kUnlocked) != "true";
  if (isFirstTime) {
    _services.seen->SetStringData(kUnlocked, "true");
    _value = {.SoftCurrency = _services.config->InitialCoins};
  } else {
    const int32_t earned = GetCoinsOfMatch(*_services.config, tourId, playerScore, _value->SoftCurrency);
    _value->SoftCurrency += earned;
    _value->CoinsEarnedOnLastPlayedMatch = earned;
  }
}

void CoinsPiggyBankCache::UpdateAfterClaim() {
  if (!_value) return;
  // The right side is built before the assignment, so it still reads the old TimesBought. The last
  // match's coins go back to 0.
  _value = {.SoftCurrency = _services.config->InitialCoins, .TimesBought = _value->TimesBought + 1};
  NotifyObservers();
}

}  // namespace metagame
