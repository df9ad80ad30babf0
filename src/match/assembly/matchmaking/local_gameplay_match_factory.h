#pragma once

#include "match/assembly/matchmaking/matchmaking_data.h"
#include "metagame/model/metagame_config_collection.h"

namespace json {
class Value;
}

namespace match {

struct FoundPlayer;

// Reads the back end's description of a match that it found for this client.
class LocalGameplayMatchFactory {
 public:
  // Bots are named by a text's key; `localize` leaves people's names as they are.
  using Localize = std::function<std::string(const std::string& nameOrKey)>;

  LocalGameplayMatchFactory(metagame::MetagameConfigCollection configs, Localize localize)
      : _configs(std::move(configs)), _localize(std::move(localize)) {}

  // `tourId` is where the player looked for a match. Throws if the match is incomplete or impossible.
  MatchmakingData CreateMatchmakingData(const std::string& tourId, const json::Value& found) const;

 private:
  PlayerGameplayProfile CreateProfile(const FoundPlayer& player, Team team) const;

  const metagame::MetagameConfigCollection _configs;
  const Localize _localize;
};

}  // namespace match
