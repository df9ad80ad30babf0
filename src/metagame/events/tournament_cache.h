#pragma once

#include "metagame/events/events_cache.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/metagame_async_client.h"

namespace metagame {

// The tournament that the player can enter next, and the one that they signed up for.
class MetagameTournamentCache final : public MetagameCache<MetagameTournamentCache>,
                                      public IUpdatableCache,
                                      public core::Object {
 public:
  struct Services {
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<const MetagameEventsConfig> events;
    std::shared_ptr<const MetagameTourConfigs> tours;
  };
  core::Event<> SeenTransition;  // raised when one of the notices below is marked as seen

  explicit MetagameTournamentCache(Services services) : _services(std::move(services)) {}

  // Takes {"nextTournament", "signedTournament"}. A tournament that is missing is over. If it throws, nothing
  // has changed.
  void UpdateCache(const json::Value& data) override;

  // Null if there is none.
  const std::shared_ptr<Tournament>& NextTournament() const { return _next; }
  const std::shared_ptr<PlayerTournament>& SignedTournament() const { return _signedUp; }
  // For developers and tests. Observers aren't notified.
  void MockSignedTournament(std::shared_ptr<PlayerTournament> tournament) {
    _signedUp = std::move(tournament);
  }
  const Tournament* GetTournament(std::string_view id) const;
  bool IsAvailable() const { return _next || _signedUp; }
  const TourConfig& MinTournamentTour() const;
  bool UnlockedTournaments() const;
  bool HasAvailableTournamentRegistration() const { return IsNextIn(TournamentState::OpenForRegistration); }
  bool ShouldShowTournamentHighlight() const;  // whether the player can play or sign up
  bool ShouldShowMainMenuPlayButton() const;

  // What screens tell the player only once.
  bool ShouldShowTournamentTeaser() const;
  bool ShouldShowTournamentRegistration() const;
  bool ShouldShowTournamentDisqualificationTransition() const;
  bool ShouldShowTournamentQualificationTransition() const;  // the player has reached another round
  bool ShouldShowTournamentRewardsTransition() const;
  bool HasPendingTransition() const;
  // Marks the teaser and the registration as seen if this is the next tournament.
  void SeenTournament(std::string_view tournamentId);
  void UpdateTournamentSeenInfo();
  void SeenTournamentDisqualificationTransition(std::string_view tournamentId);
  void SeenTournamentQualificationTransition(std::string_view tournamentId);

  // For a while, players can pay gems to repeat a lost match.
  int32_t CalculateNextTryAgainMatchCost(const TournamentBracket& bracket) const;
  void ExpireTryAgain();

 private:
  bool HasBrackets() const { return _signedUp && !_signedUp->Brackets.empty(); }
  bool IsNextIn(TournamentState state) const { return !_signedUp && _next && _next->State() == state; }
  bool CanPlay() const { return HasBrackets() && _signedUp->HasMatchesAvailable(); }
  bool HasSeen(std::string_view what, const std::string& tournamentId) const;
  bool HasSeenDisqualification() const { return HasSeen("disqualification", _signedUp->Id()); }
  std::vector<std::string> UnseenQualifications() const;
  void MarkSeen(const std::string& key);

  const Services _services;
  std::shared_ptr<Tournament> _next;
  std::shared_ptr<PlayerTournament> _signedUp;
};

class MetagameTournamentClient final {
 public:
  explicit MetagameTournamentClient(std::shared_ptr<net::IMetagameAsyncClientQueue> queue)
      : _queue(std::move(queue)) {}
  ~MetagameTournamentClient();
  MetagameTournamentClient(const MetagameTournamentClient&) = delete;

  core::Task<json::Value> SignUp(const std::string& league, bool forceGemsUsage,
                                 const PlayerTournamentMetadata& metadata) const;
  core::Task<json::Value> RefreshAsync(const std::string& bracketId, const std::string& tournamentId) const;
  core::Task<> ExpireTournamentTryAgain() const;
  // Ends when a round has been settled. Only the latest call gets an answer.
  core::Task<> NextQualificationResults();

 private:
  const std::shared_ptr<net::IMetagameAsyncClientQueue> _queue;
  bool _isSubscribed = false;
};

}  // namespace metagame
