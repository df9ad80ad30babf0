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

// What takes over the result of one match.
struct MatchRewardServices {
  std::shared_ptr<const match::MatchData> Match;
  std::shared_ptr<const MetagameCacheCollection> Caches;
  std::shared_ptr<const MetagameConfigCollection> Configs;
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;
  std::shared_ptr<const foundation::IClock> Clock;
  bool IsTryAgain = false;  // a tournament's match, lost before and paid for again
};

// What a match's result changes for its player, piece by piece: each operation brings one of his caches up to date
// and reports what that was. Kinds of match choose among them. `location` is where reports say it happened.
class MatchHandlerBase : public match::IMatchRewardHandler {
 public:
  explicit MatchHandlerBase(MatchRewardServices services) : _services(std::move(services)) {}

  void HandleReward(const match::MatchEndedMessage& message) final;

 protected:
  virtual void TakeOver(const match::MatchEndedMessage& message) = 0;  // the results are there

  bool HasWon() const { return playerResult.WonAgainst(opponentResult); }

  void UpdatePlayerMatchStats() const;
  void UpdatePlayerCurrency() const;
  void UpdateInventoryCache(std::string_view location,
                            std::optional<int32_t> deckId = {}) const;  // none: the active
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
  void ReportFinished(const match::MatchEndedMessage& message) const;  // as most kinds do

  const MatchRewardServices _services;
  match::EndMatchPlayerResult playerResult, opponentResult;  // the second is empty when there is none

 private:
  void CheckChampionBadgeReceived(std::string_view location) const;
};

}  // namespace metagame
