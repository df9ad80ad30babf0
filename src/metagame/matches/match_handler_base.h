#pragma once

#include "match/assembly/client/match_reward_handler.h"
#include "match/netcode/messages/match_ended_message.h"

namespace analytics {
class RudaraAnalytics;
struct FinishedMatch;
}  // namespace analytics
namespace foundation {
class IClock;
}
namespace match {
struct MatchData;
}

namespace metagame {

enum class SeasonPointsSource : int32_t;
struct MetagameCacheCollection;
struct MetagameConfigCollection;

// What a handler needs to apply a match's result.
struct MatchRewardServices {
  std::shared_ptr<const match::MatchData> Match;
  std::shared_ptr<const MetagameCacheCollection> Caches;
  std::shared_ptr<const MetagameConfigCollection> Configs;
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;
  std::shared_ptr<const foundation::IClock> Clock;
  bool IsTryAgain = false;  // a lost tournament match that the player has paid to play again
};

// Applies a match's result to the player's caches. Each operation updates one of them and reports the change.
// The handler of each kind of match chooses among them. `location` tells analytics where the change happened.
class MatchHandlerBase : public match::IMatchRewardHandler {
 public:
  explicit MatchHandlerBase(MatchRewardServices services) : _services(std::move(services)) {}

  void HandleReward(const match::MatchEndedMessage& message) final;

 protected:
  // Called once `playerResult` and `opponentResult` are set.
  virtual void ApplyResult(const match::MatchEndedMessage& message) = 0;

  bool HasWon() const { return playerResult.WonAgainst(opponentResult); }

  void UpdatePlayerMatchStats() const;
  void UpdatePlayerCurrency() const;
  void UpdateInventoryCache(std::string_view location,
                            std::optional<int32_t> deckId = {}) const;  // nullopt: the active deck
  void UpdateBoosterInventoryCache(std::string_view location) const;
  void UpdateRewardTrackCache(SeasonPointsSource source) const;
  void UpdateChampionBadgeCache(std::string_view location) const;
  void UpdateCoinsPiggyBankCache(std::string_view tourId, std::string_view location) const;
  void UpdateVictoryBag() const;
  void UpdateBagCache() const;
  void UpdatePlayerMuAndSigma() const;
  void UpdatePlayerTourProgress() const;
  void UpdateOneTimeOfferCache() const;
  void UpdateShopCache() const;
  void UpdateClubScore() const;

  using Report = std::function<void(const analytics::FinishedMatch& match, bool hasWon)>;
  void ReportFinished(const match::MatchEndedMessage& message, const Report& report) const;
  void ReportFinished(const match::MatchEndedMessage& message) const;  // as a win or a loss

  const MatchRewardServices _services;
  match::EndMatchPlayerResult playerResult, opponentResult;  // opponentResult is empty without an opponent

 private:
  void CheckChampionBadgeReceived(std::string_view location) const;
};

}  // namespace metagame
