/*
 * Turns the back end's announcement of a match into a FoundMatch whose client has all it needs to
 * connect. The message is read twice: here for the server's address and settings, and by the
 * factory for the match data.
 */
#include "metagame/matchmaking/found_match.h"

#include "engine/core/fields.h"
#include "net/game_client_factory.h"

namespace metagame {

struct ServerAddress {
  std::string ip, region = "default";
  uint16_t port = 0;
  json::Value protocolConfig, gameplayConfig;
};

}  // namespace metagame

using json::Optional;

// Only ip and port are required; without a region, "default" stays in place.
FIELDS(metagame::ServerAddress, {"ip", &R::ip}, {"region", &R::region, Optional}, {"port", &R::port},
       {"protocolConfig", &R::protocolConfig, Optional}, {"gameplayConfig", &R::gameplayConfig, Optional})

namespace metagame {

FoundMatch FoundMatch::Read(const json::Value& message, const std::string& tourId,
                            const match::LocalGameplayMatchFactory& factory,
                            std::shared_ptr<const configuration::IClientConfigProvider> operators) {
  const auto server = json::Read<ServerAddress>(message, json::Complete, "the match found");
  // The client is filled in below because it needs the MatchId from the match data made here.
  FoundMatch found{factory.CreateMatchmakingData(tourId, message), nullptr,
                   match::GameplayRemoteConfig(server.gameplayConfig)};
  match::NetworkingConfig connection;
  connection.Override(server.protocolConfig);
  found.Client = core::Make<match::GameplayClient>(
      match::ConnectionInfo{server.ip, server.port, server.region, found.Data.Match.MatchId},
      net::GameClientFactory(connection)
          .CreateConnectionClient(match::GetConnectionAPI(server.protocolConfig)),
      LoggingOf(std::move(operators)));
  return found;
}

std::function<configuration::GameplayLoggingConfig()> LoggingOf(
    std::shared_ptr<const configuration::IClientConfigProvider> operators) {
  // Asks for the configuration at each call, so a later change takes effect. The function shares
  // ownership of `operators`.
  return [operators = std::move(operators)] {
    return operators ? operators->Config().GameplayLogging : configuration::GameplayLoggingConfig();
  };
}

}  // namespace metagame
