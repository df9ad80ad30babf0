#pragma once

#include "engine/core/log.h"
#include "match/assembly/factory/server_match.h"
#include "match/assembly/server/match_timers.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/messages/equipped_messages.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/packet.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/match_end.h"

namespace match {

class InputMessage;
struct GameplayFeaturesCheatMessage;
struct ServerCheats;
struct StartGameMessage;

// How long a match waits for its players, in seconds.
struct MatchServerTimes {
  float ConsumableOfferDelay = 9;      // to choose a string, when it is offered
  float ConsumableOfferTolerance = 4;  // from the first choice until all are applied
  float MatchStartTimeout = 10;        // for the second player to be ready
  float MatchAbortTimeout = 15;        // for both players to join
  float MatchAutoForfeitTimeout = 20;  // for a player who left to come back
};

// The result of a match, for the back end.
struct MatchResult {
  std::string MatchId;
  PlayerGameplayProfile Winner, Loser;
  int32_t WinnerPoints = 0, LoserPoints = 0;
  std::vector<std::string> ForfeiterIds;  // player ids
  int32_t RematchCount = 0;
  bool IsDisconnection = false;                       // ended by a forfeit or because everybody left
  std::optional<std::array<FootballGoals, 2>> Goals;  // of winner and loser
  MatchEnd End;  // the match's own report; names no players if everybody left
};

// What a match server needs from outside: the transport, the back end, the catalogue of racket strings.
// Called on the main thread. The match mustn't be destroyed before a call has returned.
class IMatchHost {
 public:
  virtual ~IMatchHost() = default;

  virtual void Send(const Packet& packet, std::span<const int32_t> connectionIds) = 0;

  // Answers with the message for the players, or with nullopt if the report failed: then the match is
  // cancelled.
  virtual void ReportResult(const MatchResult& result,
                            std::function<void(std::optional<MatchEndedMessage>)> answered) = 0;
  // `missing` are the ids of players who didn't join, if that is why the match is cancelled.
  virtual void ReportCancelled(const MatchData& match, const std::vector<std::string>& missing) = 0;
  virtual void UploadReplay(const MatchData&, RudaraContexts&, const ReplayOutcome&) {}
  virtual void UploadCrashedReplay(const MatchData&, RudaraContexts&) {}
  virtual void Count(std::string_view /*metric*/, const MatchData&) {}

  // Returns the player's profile with this racket string instead of their own. Returns nullopt if the item
  // isn't a racket string.
  virtual std::optional<PlayerGameplayProfile> WithString(const PlayerGameplayProfile&,
                                                          const std::string& /*itemId*/,
                                                          const std::string& /*packId*/) {
    return std::nullopt;
  }
};

// The authoritative server of one match: two players, of whom any may be a bot, and any number of spectators.
// Leads the players from joining through the choice of strings into the match, relays between them and the
// match's systems, and reports the result.
class GameplayMatchServer final : public core::Object, public IGameplayMatchServer, public IMatchRelay {
 public:
  GameplayMatchServer(std::shared_ptr<IMatchHost> host, const MatchServerTimes& times);
  void CreateMatch(const ServerMatchContent& content, ServerMatch::Settings settings);
  void Update(double seconds);  // every frame

  const MatchData& Match() const { return _match->Match(); }
  const logging::Enricher& LogContext() const {
    return *_logContext;
  }  // for whatever is logged about the match
  RudaraContexts& Contexts() const { return _match->Contexts(); }
  bool AreStringsFixed() const { return _equipped; }
  bool HasStarted() const { return _started; }
  bool HasEnded() const { return _ended; }
  bool CanBeDestroyed() const { return _destroyable; }

  // Returns the player to whom the token belongs, or null. Bots have no valid token.
  const PlayerGameplayProfile* FindByToken(std::string_view accessToken) const;

  // Called by the transport. Messages from connections that aren't players' are logged and ignored.
  void AddConnection(int16_t gameId, int32_t connectionId);  // throws a PacketError for a flood of joins
  void AddSpectatorConnection(int32_t connectionId);
  void RemoveConnection(int32_t connectionId);
  void ReceivedJoinMatch(int32_t connectionId, bool consumableSuggestionEnabled);
  void ReceivedEquipped(int32_t connectionId, const EquippingMessage& choice);
  void ReceivedReadyForMatch(int32_t connectionId);
  void ReceivedInputs(int32_t connectionId, InputMessage& message);
  void ReceiveMatchRejoinCheck(int32_t connectionId);
  void PreparingMatch(int32_t connectionId) { RepeatEnd(connectionId); }
  void ReceivedCheats(
      const GameplayFeaturesCheatMessage& message);  // ignored unless the match has ServerCheats

  void ForceStart();
  void SetPaused(bool paused);  // pauses or resumes a running match; for replays
  void CancelMatch(const std::vector<std::string>& missing = {});  // for `missing`, see ReportCancelled

  // Called by the match's systems.
  void SendStartGame() override;
  void UploadReplay(const ReplayOutcome& outcome) override;
  void SendMatchEnd(MatchEnd end) override;
  void SendReplayMatchEnd(const ReplayMatchEndedMessage& message) override;
  void SendMatchCancel() override { CancelMatch(); }
  void Send(const Packet& packet, std::span<const int16_t> gameIds) override;
  void SendToAll(const Packet& packet) override;

 private:
  struct Choice {
    std::string ItemId, PackId;
  };
  // What one of the two players has done so far. It stays when they lose their connection.
  struct Player {
    bool hasJoined = false, isReady = false;
    bool knowsResult = false;      // the result has been sent to them
    std::optional<Choice> choice;  // of a racket string
  };

  const PlayerGameplayProfile* FindPlayer(int32_t connectionId, std::string_view purpose) const;
  const PlayerGameplayProfile& Profile(int16_t gameId) const;
  int64_t Count(bool Player::*done) const;  // returns for how many players `done` is true
  void SendTo(int32_t connectionId, const Packet& packet) { _host->Send(packet, {&connectionId, 1}); }
  void SendToPlayers(const Packet& packet);
  void SendPrepareMatch();
  void StartMatch();
  void ForceEquipConsumable();
  template <class Message>
  Message StringsInPlay() const;
  StartGameMessage StartMessage() const;
  std::string_view ForfeitTimer(int16_t gameId) const;
  void ForfeitAbsentPlayer(int16_t gameId);
  void EndByDisconnection();
  void Report(MatchResult result);
  void SendEnd(Packet message);
  void RepeatEnd(int32_t connectionId);  // no-op until the match has a result

  const std::shared_ptr<IMatchHost> _host;
  const MatchServerTimes _times;
  std::unique_ptr<ServerMatch> _match;
  std::unique_ptr<const logging::Enricher> _logContext;
  std::shared_ptr<ServerCheats> _cheats;  // null on servers for players
  MatchTimers _timers;

  core::OrderedMap<int32_t, int16_t> _players;       // connection to game id
  core::OrderedMap<int16_t, int32_t> _participants;  // game id to connection, spectators too
  core::OrderedMap<int32_t, int16_t> _spectators;

  std::map<int16_t, double> _recentInputs, _recentJoins;  // counts by game id, which fall with time

  std::map<int16_t, Player> _progress;  // by game id
  std::vector<int32_t> _waitingRejoinChecks;
  bool _suggestsConsumables = false;
  bool _equipped = false, _started = false, _ended = false, _destroyable = false;
  std::optional<Packet> _endMessage;  // for players who arrive after the end
};

}  // namespace match
