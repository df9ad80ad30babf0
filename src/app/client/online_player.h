#pragma once

#include "app/client/online_services.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"

namespace metagame {
struct FoundMatch;
class MatchmakingClient;
}  // namespace metagame
namespace net {
class IMetagameAsyncClientQueue;
class MetagameClient;
class MetagameClientQueue;
}  // namespace net

namespace app {

// A player who is known to the back end for as long as the program runs.
class OnlinePlayer final : public core::Object {
 public:
  OnlinePlayer();
  ~OnlinePlayer() override;

  // Looks for an opponent, joins the server of their match and ends with what the client's side is made from.
  // The match starts once the client is ready. A bot comes when nobody else wants to play. Goes on looking when
  // the back end is started again meanwhile; fails when it stays away.
  core::Task<match::ClientMatch::Settings> FindMatch(std::string tourId);
  const std::string& Id() const { return _id; }  // public; empty until then
  core::Event<> LoggedIn;

 private:
  class Connection;
  core::Task<> SignUp();
  core::Task<> WaitForServers();
  core::Task<metagame::FoundMatch> Search(std::string tourId);

  OnlineServices _services;
  std::shared_ptr<Connection> _connection;
  std::shared_ptr<net::MetagameClient> _client;
  std::shared_ptr<net::MetagameClientQueue> _lanes;
  std::shared_ptr<net::IMetagameAsyncClientQueue> _queue;
  std::shared_ptr<metagame::MatchmakingClient> _matchmaking;
  std::string _id, _accessToken;
};

}  // namespace app
