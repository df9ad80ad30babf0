/*
 * Runs the tower of fortune for its screens: it checks whether a step is allowed, takes the
 * payment, sends the request and keeps the cached state current. Requests go through
 * TowerOfFortuneClient, which chains them so that each starts after the previous one has ended,
 * whatever its outcome. Starting a run reloads the state from the back end, whereas cards,
 * continues and the end of a run are applied locally. Observers are notified after these changes.
 * The methods that throw without an instance rely on Instance(), so callers check
 * HasActiveInstance or the WhyNot methods first.
 */
#include "metagame/tower/tower_of_fortune_provider.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/shared_random.h"

namespace metagame {

using enum TowerOfFortuneGameState;

// The request itself is wrong: sending it again won't help.
static bool IsPermanentError(std::string_view code) {
  constexpr std::string_view codes[] = {"DOZ-400", "DOZ-403", "DOZ-404", "DOZ-422", "DOZ-426"};
  return std::ranges::find(codes, code) != std::end(codes);
}

core::Task<json::Value> TowerOfFortuneClient::Send(std::string_view method, const json::Value& parameters,
                                                   bool shouldRetry) {
  // The task's end becomes the new tail of the chain before Run starts, so that a later call waits
  // for this one. Ended() also completes after a failure, so a failed request doesn't block those
  // behind it.
  Answer answer;
  const core::Task<json::Value> task = answer.GetTask();
  const core::Task<> previous = std::exchange(_latest, task.Ended());
  // -1 means that the first error goes straight to the caller. That differs from 0, with which
  // there is no repetition either, but the game restarts.
  Run(std::move(answer), previous, "metagame.towerOfFortuneHandler." + std::string(method), parameters,
      shouldRetry ? _game.MaximumNumberOfRetries() : -1)
      .Forget();
  return task;
}

core::Task<> TowerOfFortuneClient::Run(Answer answer, core::Task<> previous, std::string route,
                                       json::Value parameters, int32_t retries) {
  if (previous) co_await previous;
  for (int32_t retry = 0;; ++retry) {
    // The error is carried out of the handler because C++ doesn't allow co_await inside a catch
    // block.
    std::optional<TowerOfFortuneRequestError> error;
    try {
      const json::Value payload = co_await _game.Request(route, parameters);
      answer.Complete(payload);
      co_return;
    } catch (const TowerOfFortuneRequestError& failure) {
      error = failure;
    }
    if (retries < 0) {
      answer.Fail(*error);
      co_return;
    }
    // With a maximum of 3, a request is sent up to four times, for `retry` from 0 to 3.
    if (retry >= retries || IsPermanentError(error->Code)) {
      // Copied first, because failing the answer can resume waiting code before the restart. That
      // order lets the waiting code handle the error before the game restarts.
      const auto restart = _game.RestartGame;
      _game.LuckyCanMachineRetryLimitExceeded(route, error->Code, error->what());
      answer.Fail(*error);
      restart();
      co_return;
    }
    // The pauses double: 1, 2, then 4 seconds, each with up to half a second of random extra, so
    // that clients don't all repeat at the same moment.
    co_await core::RealDelay(std::ldexp(1., retry) + core::SharedRandom::Range(0.f, 0.5f));
  }
}

core::Task<> TowerOfFortuneProvider::Update(bool shouldRetry) {
  // If this throws, the cache stays as it was and no observer is called.
  const json::Value state = co_await _client->UpdatePlayerTowerOfFortune(shouldRetry);
  _cache.UpdateCache(state);
  _cacheChanged(*this);
}

std::optional<TowerOfFortuneCurrency> TowerOfFortuneProvider::GetEntryCost(int64_t now) {
  if (!_cache.Instance) return {};
  // GetEntryCount can reset the stored count when the interval is over, which is why the price
  // methods aren't const.
  return _cache.Instance->GetEntryPrice(GetEntryCount(now), GetPlayerRemainingTickets());
}

std::optional<TowerOfFortuneCurrency> TowerOfFortuneProvider::GetPreviousEntryCost(int64_t now) {
  if (!_cache.Instance) return {};
  // This is the listed cost, without regard to tickets. Before the first entry, the count of -1 is
  // clamped to the first cost.
  return _cache.Instance->GetEntryCost(GetEntryCount(now) - 1);
}

int32_t TowerOfFortuneProvider::GetRemainingFreeEntries(int64_t now) {
  return _cache.Instance ? _cache.Instance->GetRemainingFreeEntries(GetEntryCount(now)) : -1;
}

bool TowerOfFortuneProvider::IsFreeEntry(int64_t now) {
  // This check also makes it valid to dereference the cost below, which is empty without an
  // instance.
  if (!HasActiveInstance(now)) return false;
  const TowerOfFortuneCurrency cost = *GetEntryCost(now);
  return cost.IsFree() || cost.Type == TowerOfFortuneCurrency::kTicket;
}

// A missing limit or one below a second means no limit, as does a run without a start time. With a
// limit of 600'000'000'000 and a start at 1000, the time is exceeded from 1601 on.
bool TowerOfFortuneProvider::CheckExceededSessionTimeLimit(int64_t now) const {
  constexpr int64_t second = 1'000'000'000;  // the limit is in nanoseconds
  const json::Value& limit = _cache.Metadata["sessionMaximumDuration"];
  return !limit.IsNull() && limit.Int() >= second && GetEntryStartTime() > 0 &&
         GetEntryStartTime() + limit.Int() / second < now;
}

json::Value TowerOfFortuneProvider::GetMetadataValue(std::string_view key, json::Value otherwise) const {
  const json::Value* const value = _cache.Metadata.Find(key);
  return value ? *value : otherwise;
}
void TowerOfFortuneProvider::SetMetadataValue(std::string_view key, json::Value value) {
  if (!_cache.Metadata.IsNull()) _cache.Metadata.Set(key, std::move(value));
}

std::vector<TowerOfFortuneAnnouncedPrize> TowerOfFortuneProvider::GetAnnouncedPrizes() const {
  return json::Read<std::vector<TowerOfFortuneAnnouncedPrize>>(_cache.Metadata["announcedPrizes"]);
}
TowerOfFortuneHeaderData TowerOfFortuneProvider::GetHeaderData() const {
  return json::Read<TowerOfFortuneHeaderData>(_cache.Metadata["headerData"]);
}

std::vector<TowerOfFortuneFloor> TowerOfFortuneProvider::GetFloors() const {
  // The placeholder at index 0 lets floor n be found at index n.
  std::vector<TowerOfFortuneFloor> floors(1);
  for (int32_t level = 1; level <= GetNumberOfFloors(); ++level) floors.push_back(Instance().FloorAt(level));
  return floors;
}

std::optional<TowerOfFortuneFloor> TowerOfFortuneProvider::GetNextFloorOfKind(
    std::span<const TowerOfFortuneFloorKind> kinds) const {
  // Starts above the current floor, so that one is never returned. On the last floor or beyond,
  // the result is empty.
  for (int32_t level = GetCurrentFloor().DisplayFloorNumber + 1; level <= GetNumberOfFloors(); ++level) {
    const TowerOfFortuneFloor floor = Instance().FloorAt(level);
    if (std::ranges::find(kinds, floor.Kind) != kinds.end()) return floor;
  }
  return {};
}

int32_t TowerOfFortuneProvider::GetAdditionalJackpots() const {
  int32_t level = 0;
  // The bound is essential: FloorAt returns the last floor for higher levels, so a tower with only
  // lucky floors would keep this loop running forever.
  while (level < GetNumberOfFloors() && Instance().FloorAt(level + 1).Kind == TowerOfFortuneFloorKind::Lucky)
    ++level;
  return level;
}

int32_t TowerOfFortuneProvider::CalculateFirstJackpotLevel() const {
  for (int32_t level = 1; level <= GetNumberOfFloors(); ++level)
    if (Instance().FloorAt(level).Kind == TowerOfFortuneFloorKind::Lucky) return level;
  return 0;
}

bool TowerOfFortuneProvider::ReadyToEndTowerOfFortune() const {
  // Opening a prize on the last of 10 floors raises the level to 11, which ends the tower.
  return IsOnPlayingState() && _cache.PlayerStatus.TowerLevel > GetNumberOfFloors();
}

float TowerOfFortuneProvider::GetEntryMultiplier() const {
  return Instance().GetEntryMultiplier(_cache.PlayerStatus.EntriesCount);
}

const TowerOfFortuneInstance& TowerOfFortuneProvider::Instance() const {
  if (!_cache.Instance) throw core::InvalidOperation("there is no tower of fortune");
  return *_cache.Instance;
}

bool TowerOfFortuneProvider::IsOfAnotherInstance() const {
  const std::string& id = _cache.PlayerStatus.InstanceId;
  // A run with an ID also counts as another tower's if no instance is loaded. A status without an
  // ID never does.
  return !id.empty() && !(_cache.Instance && _cache.Instance->Id == id);
}

// An empty result guarantees an instance, which the callers rely on when they ask for the cost.
std::optional<StartTowerOfFortuneStatus> TowerOfFortuneProvider::WhyNotStart(int64_t now) const {
  if (!HasActiveInstance(now)) return StartTowerOfFortuneStatus::NoActiveInstance;
  if (HasStartedPlaying()) return StartTowerOfFortuneStatus::CannotEnterPlayState;
  return {};
}

std::optional<ContinueTowerOfFortuneStatus> TowerOfFortuneProvider::WhyNotContinue(int64_t now) const {
  if (!HasActiveInstance(now)) return ContinueTowerOfFortuneStatus::NoActiveInstance;
  if (!IsOnContinueState()) return ContinueTowerOfFortuneStatus::NoContinueState;
  return {};
}

core::Task<StartTowerOfFortuneResult> TowerOfFortuneProvider::StartTowerOfFortune(Charger charger,
                                                                                  int64_t now) {
  StartTowerOfFortuneResult result;
  if (const auto reason = WhyNotStart(now)) {
    result.Status = *reason;
    co_return result;
  }
  // The price is fixed before the wait, as a copy, so a change of the cache during the payment
  // can't affect it.
  const ChargerCurrency cost = *GetEntryCost(now);
  result.Payment = co_await charger(cost);
  // Nothing has been sent or changed yet, so a failed payment leaves the player outside the tower.
  if (!result.Payment.Success) {
    result.Status = StartTowerOfFortuneStatus::CannotPayEntryCost;
    co_return result;
  }
  co_await _client->StartTowerOfFortune();
  // The answer to the start isn't used; the new run reaches the cache through this update.
  co_await Update(true);
  co_return result;
}

core::Task<StartTowerOfFortuneStatus> TowerOfFortuneProvider::StartTowerOfFortuneWithAds(int64_t now) {
  if (const auto reason = WhyNotStart(now)) co_return *reason;
  // No start is requested here. The run appears once the back end's state is loaded.
  co_await Update(true);
  co_return StartTowerOfFortuneStatus::TowerOfFortuneStartedWithSuccess;
}

core::Task<std::vector<TowerOfFortuneReward>> TowerOfFortuneProvider::ChooseCard() {
  // The card number must be read before Open changes the level. It stays the same for all
  // repetitions of this request.
  const json::Value answer = co_await _client->ChooseCard(_cache.PlayerStatus.CardNumber());
  std::vector<TowerOfFortuneReward> cards = TowerOfFortuneReward::ReadAll(answer);
  // Observers of this event still see the floor on which the cards were opened; the status changes
  // only afterwards.
  CardsOpened(cards);
  _cache.PlayerStatus.Open(cards.front());
  _cacheChanged(*this);
  co_return cards;
}

core::Task<ContinueTowerOfFortuneResult> TowerOfFortuneProvider::ContinuePlaying(Charger charger,
                                                                                 int64_t now) {
  ContinueTowerOfFortuneResult result;
  if (const auto reason = WhyNotContinue(now)) {
    result.Status = *reason;
    co_return result;
  }
  // A copy, since GetContinueCost() returns a reference into the cached instance, which an update
  // during the payment could replace.
  const ChargerCurrency cost = GetContinueCost();
  result.Payment = co_await charger(cost);
  if (!result.Payment.Success) {
    result.Status = ContinueTowerOfFortuneStatus::CannotPayContinueCost;
    co_return result;
  }
  // The player goes on without waiting for the answer. The client's chain still sends the next
  // card's request after this one, and lasting failures end in a restart.
  _client->ContinuePlaying().Forget();
  Continue();
  co_return result;
}

ContinueTowerOfFortuneStatus TowerOfFortuneProvider::ContinuePlayingWithAds(int64_t now) {
  if (const auto reason = WhyNotContinue(now)) return *reason;
  if (GetContinuesCount() > 0) return ContinueTowerOfFortuneStatus::CannotContinueWithAds;
  Continue();
  return ContinueTowerOfFortuneStatus::TowerOfFortuneContinuedWithSuccess;
}

void TowerOfFortuneProvider::Continue() {
  _cache.PlayerStatus.SetStatusAfterContinue();
  _cacheChanged(*this);
}

core::Task<> TowerOfFortuneProvider::FinishTowerOfFortune(Rewarder rewarder, bool forceLoseRewards) {
  TowerOfFortunePlayerStatus& status = _cache.PlayerStatus;
  // After a bomb the prizes are lost, just as when the caller demands it.
  if (forceLoseRewards || IsOnContinueState()) status.Rewards.clear();
  // Copied before the status is reset or reloaded, because the rewarder needs them at the very
  // end.
  const Rewards prizes = status.Rewards;
  // Only a run in the current tower counts as an entry. One left from another tower is wiped
  // without raising the count.
  if (_cache.Instance && _cache.Instance->Id == status.InstanceId)
    status.SetStatusToFinished();
  else
    status.ResetStatusOnNewInstance();
  // Observers see the end of the run at once, before the back end has answered.
  _cacheChanged(*this);

  json::Value answer;
  try {
    const json::Value wish = json::Object({{"forceLoseRewards", forceLoseRewards}});
    answer = co_await _client->FinishTowerOfFortune(wish);
    // Not awaited, so that the prizes don't have to wait for the reload.
    Update(true).Forget();
  } catch (const TowerOfFortuneRequestError&) {
    // The game restarts right after this.
  }
  // Stands outside the try block so that the prizes are credited after a failed request too;
  // `answer` is then still null.
  rewarder(prizes, answer);
}

}  // namespace metagame
