#pragma once

#include "match/assembly/matchmaking/matchmaking_data.h"
#include "metagame/model/metagame_config_collection.h"

namespace protos {
class CreateMatchArg;
class TeamPlayer;
}  // namespace protos

namespace server {

// Converts the back end's order for a match into the data from which the match is prepared.
class ServerMatchmakingDataFactory {
 public:
  using Configs = metagame::MetagameConfigCollection;

  explicit ServerMatchmakingDataFactory(Configs configs) : _configs(std::move(configs)) {}
  void UpdateMetagameConfig(Configs configs) { _configs = std::move(configs); }

  // Throws for anything that the game's configuration doesn't know, and for values that no match can have.
  match::MatchmakingData CreateMatchmakingData(const protos::CreateMatchArg& msg,
                                               std::string_view matchType) const;
  match::MatchmakingData CreateMatchmakingData(const protos::CreateMatchArg& msg, int32_t points,
                                               std::string_view matchType) const;

 private:
  match::PlayerGameplayProfile CreateProfile(const protos::TeamPlayer& player, match::Team side) const;

  Configs _configs;
};

}  // namespace server
