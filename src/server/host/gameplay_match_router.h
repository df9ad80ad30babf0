#pragma once

#include "engine/core/event.h"
#include "match/assembly/server/gameplay_match_server.h"
#include "match/netcode/messages/server.h"
#include "match/netcode/replay/replay_capture.h"
#include "match/rules/flow/match_end_server_system.h"
#include "metagame/model/metagame_config_collection.h"
#include "server/host/gameplay_match_remote_handler.h"
#include "server/host/match_environment.h"

namespace server {

class IBaseGameplayMatchServer;

// The matches of this server, from their creation to their end, and whose connection belongs to which.
class GameplayMatchRouter final : public core::Object, public IGameplayMatchRemoteHandler {
 public:
  struct Settings {
    std::string Region;
    std::string Address;  // sent to players; empty: they are in this process
    match::MatchServerTimes Times;
    float MinigameDisconnectedTimeout = 300;
    match::ServerInputConfig InputConfig;
    match::StuckMatchLimits StuckMatches;
    match::ReplayCapture ReplayCapture;
    int32_t MaxSpectators = 16;
    bool IsDevelopment = false;  // players may change their match by cheats, and cancel it
    std::function<void(match::ServerMatch::Settings&)>
        ChangeMatch;  // for development; null: matches stay as ordered
  };

  GameplayMatchRouter(MatchEnvironment environment, match::ServerMatchContent content,
                      metagame::MetagameConfigCollection configs, Settings settings);
  ~GameplayMatchRouter() override;

  core::Event<int32_t, const std::string&> OnMatchCreated, OnMatchDestroyed;  // room and match id

  void Update(double seconds);                                            // every frame
  void UpdateMetagameConfig(metagame::MetagameConfigCollection configs);  // for new matches
  void Close() { _isClosed = true; }                                      // no new matches from now on
  void CancelMatches();                                                   // all of them

  protos::CreateMatchResponse ReceivedCreateMatch(const match::MatchmakingData& matchmaking) override;
  protos::CreateMatchResponse ReceivedCreateMinigameMatch(
      const match::MinigameCreateMatchArg& minigame) override;
  bool HasMatch(const std::string& matchId) const override { return _matches.contains(matchId); }
  int32_t GetMatchesCount() const override { return static_cast<int32_t>(_matches.size()); }
  bool HasHadPlayers() const override { return _isReached; }
  void CancelMatchServer(const std::string& matchId) override;

 private:
  using MatchPtr = std::shared_ptr<IBaseGameplayMatchServer>;
  using Result = match::HandlerResult;

  protos::CreateMatchResponse Create(const std::string& matchId, std::string_view name,
                                     const std::function<void()>& create);
  void Add(MatchPtr match);
  void DestroyMatchServer(const std::string& matchId);

  IBaseGameplayMatchServer* Find(const std::string& matchId) const;  // null: there is none
  const std::string& FindMatchForConnection(int32_t connectionId) const;
  match::MatchTags GetTags(int32_t connectionId) const;
  void Enter(match::INetworkConnection& connection, const std::string& matchId);
  void Leave(int32_t connectionId);
  void DropOldConnection(IBaseGameplayMatchServer& match, int32_t connectionId);
  void OnDisconnected(const std::shared_ptr<match::INetworkConnection>& connection);

  // Passes a message to the match of its sender. If there is none, `failure` is logged.
  Result HandOver(const match::NetworkMessage& message, std::string_view failure,
                  const std::function<void(IBaseGameplayMatchServer&)>& take);
  Result JoinMatch(const match::NetworkMessage& message);
  Result JoinSpectatorMatch(const match::NetworkMessage& message);
  Result PreparingMatch(const match::NetworkMessage& message);
  Result ReadyForMatch(const match::NetworkMessage& message);
  Result MatchRejoinCheck(const match::NetworkMessage& message);
  Result Input(const match::NetworkMessage& message);
  Result Equipped(const match::NetworkMessage& message);
  Result GameplayFeaturesCheat(const match::NetworkMessage& message);
  Result Healthcheck(const match::NetworkMessage& message);
  struct Route {
    match::GameplayMsg code;
    Result (GameplayMatchRouter::*handler)(const match::NetworkMessage&);
  };
  static const Route kRoutes[];

  const MatchEnvironment _environment;
  match::ServerMatchContent _content;
  const Settings _settings;
  bool _isClosed = false, _isReached = false;
  std::map<std::string, MatchPtr> _matches;
  std::set<std::string> _unjoined;                        // matches that no player has joined yet
  std::unordered_map<int32_t, std::string> _connections;  // by connection, bots included
  std::unordered_set<int32_t> _spectators;                // connections that only watch
};

}  // namespace server
