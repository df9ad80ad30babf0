#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "metagame/tower/tower_of_fortune.h"

namespace metagame {

// The error of a request to the back end.
class TowerOfFortuneRequestError final : public core::Error {
 public:
  TowerOfFortuneRequestError(std::string code, const std::string& message, json::Value data = {})
      : Error(message), Code(std::move(code)), Data(std::move(data)) {}
  std::string Code;
  json::Value Data;
};

// What the tower needs from the game around it.
struct TowerOfFortuneGame {
  // Fails with a TowerOfFortuneRequestError.
  std::function<core::Task<json::Value>(const std::string& route, const json::Value& parameters)> Request;
  std::function<void(std::string_view route, std::string_view errorCode, std::string_view errorMessage)>
      LuckyCanMachineRetryLimitExceeded;
  std::function<void()> RestartGame;
  std::function<int32_t()> MaximumNumberOfRetries;
};

// Sends one request after the other, because each depends on the changes of the one before. Repeats failed
// requests, and restarts the game if that doesn't help.
class TowerOfFortuneClient final : public core::Object {
 public:
  explicit TowerOfFortuneClient(TowerOfFortuneGame game) : _game(std::move(game)) {}

  core::Task<json::Value> StartTowerOfFortune() { return Send("startTowerOfFortune"); }
  core::Task<json::Value> UpdatePlayerTowerOfFortune(bool shouldRetry) {
    return Send("getPlayerTowerOfFortune", json::Object(), shouldRetry);
  }
  // `card` is the card's number in this run, so that a repeated request doesn't draw another one.
  core::Task<json::Value> ChooseCard(int32_t card) {
    return Send("chooseCard", json::Object({{"card", card}}));
  }
  core::Task<json::Value> ContinuePlaying() { return Send("continuePlaying"); }
  core::Task<json::Value> FinishTowerOfFortune(const json::Value& parameters) {
    return Send("finishTowerOfFortune", parameters);
  }

 private:
  using Answer = core::CompletionSource<json::Value>;

  core::Task<json::Value> Send(std::string_view method, const json::Value& parameters = json::Object(),
                               bool shouldRetry = true);
  core::Task<> Run(Answer answer, core::Task<> previous, std::string route, json::Value parameters,
                   int32_t retries);

  const TowerOfFortuneGame _game;
  core::Task<> _latest;
};

using ChargerCurrency = TowerOfFortuneCurrency;
struct ChargerPaymentResponse {
  bool Success = false;
  std::vector<ChargerCurrency> ChargedCosts, MissingFunds;
};

// The charger can't take this currency.
class InvalidCurrencyTypeException final : public core::Error {
 public:
  explicit InvalidCurrencyTypeException(const ChargerCurrency& currency)
      : Error("Invalid currency type: " + currency.Type + " amount: " + std::to_string(currency.Amount) +
              " value: " + currency.Value) {}
};

ENUM(StartTowerOfFortuneStatus, int32_t, TowerOfFortuneStartedWithSuccess, NoActiveInstance,
     CannotEnterPlayState, CannotPayEntryCost)
ENUM(ContinueTowerOfFortuneStatus, int32_t, TowerOfFortuneContinuedWithSuccess, NoActiveInstance,
     NoContinueState, CannotPayContinueCost, CannotContinueWithAds)

struct StartTowerOfFortuneResult {
  StartTowerOfFortuneStatus Status{};
  ChargerPaymentResponse Payment;
};
struct ContinueTowerOfFortuneResult {
  ContinueTowerOfFortuneStatus Status{};
  ChargerPaymentResponse Payment;
};

// The tower of fortune, for its screens. On each floor the player opens one of several cards. It contains a
// prize, which is credited at the end of the run, or a bomb, after which continuing costs something. `now` is
// in Unix seconds.
class TowerOfFortuneProvider final : public core::Object {
 public:
  using Rewards = TowerOfFortunePlayerStatus::Amounts;
  using Charger = std::function<core::Task<ChargerPaymentResponse>(const ChargerCurrency& cost)>;
  // `answer` is the back end's answer to the end of the run; null if there was none.
  using Rewarder = std::function<void(const Rewards& rewards, const json::Value& answer)>;

  explicit TowerOfFortuneProvider(TowerOfFortuneGame game)
      : _client(core::Make<TowerOfFortuneClient>(std::move(game))) {}

  // Observers are called after each change. One that is added again moves to the end.
  template <auto Method, class Owner>
  void AddObserverCallback(Owner* owner) {
    RemoveObserverCallback<Method>(owner);
    _cacheChanged.template Add<Method>(owner);
  }
  template <auto Method, class Owner>
  void RemoveObserverCallback(Owner* owner) {
    _cacheChanged.template Remove<Method>(owner);
  }

  // Loads the state from the back end. With `shouldRetry`, repeats a failed request, and restarts the game if
  // that doesn't help.
  core::Task<> Update(bool shouldRetry);

  bool HasActiveInstance(int64_t now) const { return _cache.Instance && _cache.Instance->IsActive(now); }
  int32_t GetEntryCount(int64_t now) { return _cache.PlayerStatus.RefreshEntriesCount(now); }
  // Returns a ticket if the player has one. Nullopt without an instance.
  std::optional<TowerOfFortuneCurrency> GetEntryCost(int64_t now);
  std::optional<TowerOfFortuneCurrency> GetPreviousEntryCost(int64_t now);
  int32_t GetRemainingFreeEntries(int64_t now);  // -1 without an instance
  int64_t GetNextEntryIntervalResetTime() const {
    return _cache.PlayerStatus.NextEntryIntervalResetTime.UnixSeconds();
  }
  int64_t GetEntryStartTime() const { return _cache.PlayerStatus.EntryIntervalStartTime.UnixSeconds(); }
  int64_t GetPlayerRemainingTickets() const { return _cache.GetPlayerRemainingTickets(); }
  bool IsFreeEntry(int64_t now);  // also true if a ticket pays
  bool IsPremiumEntry() const { return GetEntryMultiplier() > 1; }
  // Whether the run has taken longer than allowed.
  bool CheckExceededSessionTimeLimit(int64_t now) const;

  // Settings from operators. `otherwise` is returned for missing keys. Changes last until the back end sends
  // new settings.
  json::Value GetMetadataValue(std::string_view key, json::Value otherwise = {}) const;
  void SetMetadataValue(std::string_view key, json::Value value);  // no-op before the first settings arrive
  std::vector<TowerOfFortuneAnnouncedPrize> GetAnnouncedPrizes() const;
  TowerOfFortuneHeaderData GetHeaderData() const;

  // The tower. Most of these throw without an instance.
  std::vector<TowerOfFortuneFloor> GetFloors() const;  // indexed by floor number; the first entry is no floor
  int32_t GetNumberOfFloors() const { return Instance().NumberOfFloors; }
  TowerOfFortuneFloor GetCurrentFloor() const { return Instance().FloorAt(_cache.PlayerStatus.TowerLevel); }
  std::optional<TowerOfFortuneFloor> GetNextFloorOfKind(std::span<const TowerOfFortuneFloorKind> kinds) const;
  int32_t GetAdditionalJackpots() const;       // the number of lucky floors in a row from floor 1
  int32_t CalculateFirstJackpotLevel() const;  // 0 if no floor is lucky
  bool ReadyToEndTowerOfFortune() const;       // whether all floors are completed
  float GetEntryMultiplier() const;            // for the prizes
  const TowerOfFortuneCurrency& GetContinueCost() const {
    return Instance().GetContinueCost(_cache.PlayerStatus.ContinuesUsed);
  }

  // The run.
  const std::string& GetCurrentPlaythroughId() const { return _cache.PlayerStatus.PlaythroughId; }
  int32_t GetContinuesCount() const { return _cache.PlayerStatus.ContinuesUsed; }
  bool HasStartedPlaying() const { return !Is(TowerOfFortuneGameState::Finished); }
  bool IsOnContinueState() const { return Is(TowerOfFortuneGameState::Continue); }
  bool IsOnPlayingState() const { return Is(TowerOfFortuneGameState::Playing); }
  bool IsFloorFirstTryUsed() const { return _cache.PlayerStatus.FloorFirstTryUsed; }
  const Rewards& GetPendingRewards() const { return _cache.PlayerStatus.Rewards; }

  // A run that is left from an earlier tower.
  bool CheckUnfinishedTowerOfFortune() const { return IsOfAnotherInstance() && HasStartedPlaying(); }
  bool CheckPendingRewards() const {
    return IsOfAnotherInstance() && IsOnPlayingState() && !GetPendingRewards().empty();
  }

  core::Task<StartTowerOfFortuneResult> StartTowerOfFortune(Charger charger, int64_t now);
  // Call this after the video was reported.
  core::Task<StartTowerOfFortuneStatus> StartTowerOfFortuneWithAds(int64_t now);
  // Returns the chosen card first, then the others. The run has then moved on.
  core::Task<std::vector<TowerOfFortuneReward>> ChooseCard();
  core::Event<const std::vector<TowerOfFortuneReward>&> CardsOpened;  // raised right before the run moves on
  core::Task<ContinueTowerOfFortuneResult> ContinuePlaying(Charger charger, int64_t now);
  ContinueTowerOfFortuneStatus ContinuePlayingWithAds(int64_t now);  // possible only for the first continue
  // Ends once the prizes are credited; after a bomb there are none. They are credited even if the back end
  // can't be reached.
  core::Task<> FinishTowerOfFortune(Rewarder rewarder, bool forceLoseRewards);

 private:
  bool Is(TowerOfFortuneGameState state) const { return _cache.PlayerStatus.GameState == state; }
  bool IsOfAnotherInstance() const;
  const TowerOfFortuneInstance& Instance() const;
  std::optional<StartTowerOfFortuneStatus> WhyNotStart(int64_t now) const;
  std::optional<ContinueTowerOfFortuneStatus> WhyNotContinue(int64_t now) const;
  void Continue();

  const std::shared_ptr<TowerOfFortuneClient> _client;
  TowerOfFortuneCache _cache;
  core::Event<const TowerOfFortuneProvider&> _cacheChanged;
};

}  // namespace metagame
