/*
 * Fills a bank with points for opened chests, lets it expire some time after it is full, and opens
 * it through the back end. UpdateCache takes over the stored bank, and AddPoints raises its score
 * locally between answers. Either can start WaitForExpiry, which empties the bank unless its
 * expiry has changed meanwhile. State, percentage and popup checks are worked out on demand from
 * that bank, so they need no update of their own.
 */
#include "metagame/shop/piggy_bank.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/rewards/listed_prizes.h"
#include "net/metagame/failure.h"
#include "net/metagame/request_options.h"

namespace {

// Kept apart from Bank because the times arrive as text, which UpdateCache turns into seconds.
struct PiggyBankAnswer {
  int32_t points = 0, level = 0, resets = 0;
  std::string tourID, startedAt, expiresAt;
};

// Key of the stored expiry time of the last announced bank. Under another key, a bank that was
// already announced would count as unseen.
constexpr std::string_view LastSeen = "LastSeenPiggyBank";

}  // namespace

FIELDS(PiggyBankAnswer, {"points", &R::points}, {"level", &R::level}, {"resets", &R::resets},
       {"tourID", &R::tourID}, {"startedAt", &R::startedAt}, {"expiresAt", &R::expiresAt})

namespace metagame {

void MetagamePiggyBankCache::UpdateCache(const json::Value& data) {
  const json::Value bank = data["piggyBank"];
  _isInitialized = bank.IsObject();
  if (!_isInitialized) return;
  const PiggyBankAnswer answer = json::Read<PiggyBankAnswer>(bank, json::Complete, "piggy bank");
  _bank = {.Score = answer.points,
           .Level = answer.level,
           .Resets = answer.resets,
           .TourID = answer.tourID,
           .StartedAt = foundation::SecondsSinceStringDateWithMillis(answer.startedAt),
           .ExpiresAt = foundation::SecondsSinceStringDateWithMillis(answer.expiresAt)};
  // Without an addition since the answer, the state before and after is the same.
  _scoreBeforeAddPoints = _bank.Score;
  NotifyObservers();
  // The check comes first because WaitForExpiry may look up the level's configuration, and there
  // is none to use above the highest level.
  if (!HasOpenedAllPiggyBanks()) WaitForExpiry().Forget();
}

bool MetagamePiggyBankCache::AddPoints(const std::string& chestType) {
  const MetagamePiggyBankConfig& config = *_services.config;
  // The order matters: IsFull may look up the level, so it comes after the check for the highest
  // level.
  if (!_isInitialized || !config.IsValidChest(chestType) || !HasReachedMinTour() ||
      HasOpenedAllPiggyBanks() || IsFull())
    return false;
  const int32_t maximum = Level().MaxPoints;
  _scoreBeforeAddPoints = _bank.Score;
  // Points above the maximum are lost: with 95 of 100 points, a chest worth 10 gives 100, not 105,
  // and the bank is full.
  _bank.Score = std::min(maximum, _bank.Score + config.GetChestPoints(chestType));
  if (_bank.Score >= maximum) {
    _bank.ExpiresAt =
        _services.clock->Now() + std::chrono::floor<std::chrono::seconds>(config.TimeToExpire).count();
    WaitForExpiry().Forget();
  }
  NotifyObservers();
  return true;
}

core::Task<> MetagamePiggyBankCache::WaitForExpiry() {
  if (!IsFull()) co_return;
  // Remembers which expiry this wait belongs to, as an answer may replace the bank during the
  // delay.
  const int64_t scheduled = _bank.ExpiresAt;
  co_await core::RealDelay(static_cast<double>(GetRemainingTimeToExpire()));
  HandlePiggyBankExpired(scheduled);
}

void MetagamePiggyBankCache::HandlePiggyBankExpired(int64_t scheduledExpiresAt) {
  // Several waits may run for the same bank, since each update can start one. The first to end
  // sets ExpiresAt to 0, so the others no longer match, and the reset is counted once.
  if (_bank.ExpiresAt == scheduledExpiresAt) ForceExpire();
}

void MetagamePiggyBankCache::ForceExpire() {
  // The level stays, but the tour is chosen anew, so the maximum, price and rewards may differ
  // from those of the expired bank.
  _bank.Score = 0;
  _bank.ExpiresAt = 0;
  _bank.StartedAt = _services.clock->Now();
  ++_bank.Resets;
  _bank.TourID = _services.player->GetChestSuitableTourID();
  NotifyObservers();
}

bool MetagamePiggyBankCache::IsFull() const {
  // Needs both the points and time left: a bank that expires at 1000 is no longer full at 1000.
  return _services.clock->Now() < _bank.ExpiresAt && _bank.Score >= Level().MaxPoints;
}

PiggyBankState MetagamePiggyBankCache::GetState() const {
  if (!_isInitialized || HasOpenedAllPiggyBanks()) return PiggyBankState::Empty;
  return IsFull()        ? PiggyBankState::Full
         : CanBeBought() ? PiggyBankState::PartiallyFull
                         : PiggyBankState::Empty;
}

PiggyBankState MetagamePiggyBankCache::GetStateBeforeAdd() const {
  // Looks at the points alone, not at the expiry, so that callers can compare the bank before and
  // after the last addition.
  if (_scoreBeforeAddPoints >= Level().MaxPoints) return PiggyBankState::Full;
  return metagame::CanBeBought(*_services.config, Level(), _scoreBeforeAddPoints)
             ? PiggyBankState::PartiallyFull
             : PiggyBankState::Empty;
}

// Cut off, not rounded, so that a bank at 99.9 percent doesn't show 100 before it is full.
int32_t MetagamePiggyBankCache::GetPercentageFull() const { return core::TruncToInt32(GetFillRate() * 100); }

int32_t MetagamePiggyBankCache::GetPercentageFullBeforeAdd() const {
  return core::TruncToInt32(metagame::GetFillRate(Level(), _scoreBeforeAddPoints) * 100);
}

int64_t MetagamePiggyBankCache::GetRemainingTimeToExpire() const {
  return std::max<int64_t>(0, _bank.ExpiresAt - _services.clock->Now());
}

bool MetagamePiggyBankCache::HasReachedMinTour() const {
  return _services.player->HighestUnlockedTour() >= _services.tours->GetTourById(_services.config->MinTourID);
}

bool MetagamePiggyBankCache::HasReachedMaximumResets() const {
  // The limit depends on the level, so a bank of another level may have a different one.
  return _bank.Resets >= _services.configuration->RemoteConfiguration().PiggyBank.GetMaxResets(_bank.Level);
}

bool MetagamePiggyBankCache::ShouldDisplayPiggyBank() const {
  return _isInitialized && HasReachedMinTour() && !HasReachedMaximumResets() && !HasOpenedAllPiggyBanks();
}

bool MetagamePiggyBankCache::CanTriggerPiggyBankPopup() const {
  return _services.player->IsShopUnlocked() &&
         _services.player->TotalMatches() >=
             _services.configuration->RemoteConfiguration().MinimumMatchesToShowAutomaticPopupOffers;
}

bool MetagamePiggyBankCache::ShouldTriggerAutomaticPopup() const {
  return CanTriggerPiggyBankPopup() && ShouldDisplayPiggyBank() && IsFull() && !HasSeenOfferPopup();
}

// The back end may say that the same bank expires some seconds later than the game had worked out.
bool MetagamePiggyBankCache::HasSeenOfferPopup() const {
  constexpr int64_t minute = 60;
  // If the popup was seen for expiry 1000 and the back end then says 1045, 1060 >= 1045 still
  // counts as seen. A later bank that expires at 5000 is new.
  return _services.seen->GetLongData(LastSeen) + minute >= _bank.ExpiresAt;
}

// Stores the bank's expiry, not the present time, because that is what tells banks apart. Call it
// before the bank is emptied, which sets the expiry to 0.
void MetagamePiggyBankCache::SeenOfferPopup() { _services.seen->SetLongData(LastSeen, _bank.ExpiresAt); }

OpenPiggyBankResponse OpenPiggyBankResponse::Read(const json::Value& answer) {
  // The whole answer is kept because UpdateCache looks for the "piggyBank" member in it.
  return {MetagameBagPrize::Read(answer), answer};
}

core::Task<OpenPiggyBankResponse> MetagamePiggyBankClient::Open() {
  // Local copies keep both objects alive during the request, and nothing after the wait needs the
  // client itself.
  const auto bank = _bank;
  const auto rewards = _rewards;
  // If the back end fails, it is unknown whether the bank was opened. A new login finds out.
  const auto options = net::AnswerRecoveryOptions([](const net::MetagameClientErrorResponse& error) {
    return net::IsRefusal(error.Code) ? net::MetagameErrorHandlingStrategy::None
                                      : net::MetagameErrorHandlingStrategy::Abort;
  });
  const auto request = _queue->RequestAsync("metagame.piggyBankHandler.open", json::Object(), options);
  const OpenPiggyBankResponse response = co_await net::ReadAnswer(request, &OpenPiggyBankResponse::Read);
  // Reached only with a readable answer, so a failed request changes neither the bank nor the
  // player's goods.
  bank->UpdateCache(response.State);
  rewards->ClaimReward(PackOf(response.Prizes));
  co_return response;
}

}  // namespace metagame
