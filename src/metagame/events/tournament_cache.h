#pragma once

#include "metagame/events/events_cache.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/metagame_async_client.h"

namespace metagame {

// The tournament that the player may enter next, and the one for which he signed up.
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
  core::Event<> SeenTransition;

  explicit MetagameTournamentCache(Services services) : _services(std::move(services)) {}

  // {"nextTournament", "signedTournament"}: one that is missing is over. After an error nothing has changed.
  void UpdateCache(const json::Value& data) override;

  // Null: none.
  const std::shared_ptr<Tournament>& NextTournament() const { return _next; }
  const std::shared_ptr<PlayerTournament>& SignedTournament() const { return _signed; }
  // For developers and tests: observers don't hear of it.
  void MockSignedTournament(std::shared_ptr<PlayerTournament> tournament) { _signed = std::move(tournament); }
  const Tournament* GetTournament(std::string_view id) const;
  bool IsAvailable() const { return _next || _signed; }
  const TourConfig& MinTournamentTour() const;
  bool UnlockedTournaments() const;
  bool HasAvailableTournamentRegistration() const { return IsNextIn(TournamentState::OpenForRegistration); }
  bool ShouldShowTournamentHighlight() const;  // he can play or sign up
  bool ShouldShowMainMenuPlayButton() const;

  // What screens tell him once.
  bool ShouldShowTournamentTeaser() const;
  bool ShouldShowTournamentRegistration() const;
  bool ShouldShowTournamentDisqualificationTransition() const;
  bool ShouldShowTournamentQualificationTransition() const;  // he has reached another round
  bool ShouldShowTournamentRewardsTransition() const;
  bool HasPendingTransition() const;
  void SeenTournament(std::string_view tournamentId);  // the next one's teaser and registration
  void UpdateTournamentSeenInfo();
  void SeenTournamentDisqualificationTransition(std::string_view tournamentId);
  void SeenTournamentQualificationTransition(std::string_view tournamentId);

  // A lost match may be tried again for gems, for a while.
  int32_t CalculateNextTryAgainMatchCost(const TournamentBracket& bracket) const;
  void ExpireTryAgain();

 private:
  bool HasBrackets() const { return _signed && !_signed->Brackets.empty(); }
  bool IsNextIn(TournamentState state) const { return !_signed && _next && _next->State() == state; }
  bool CanPlay() const { return HasBrackets() && _signed->HasMatchesAvailable(); }
  bool HasSeen(std::string_view what, const std::string& tournamentId) const;
  bool HasSeenDisqualification() const { return HasSeen("disqualification", _signed->Id()); }
  std::vector<std::string> UnseenQualifications() const;
  void MarkSeen(const std::string& key);

  const Services _services;
  std::shared_ptr<Tournament> _next;
  std::shared_ptr<PlayerTournament> _signed;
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
  // Ends when a round has been settled. Whoever asked before is told no more.
  core::Task<> NextQualificationResults();

 private:
  const std::shared_ptr<net::IMetagameAsyncClientQueue> _queue;
  bool _isSubscribed = false;
};

}  // namespace metagame
