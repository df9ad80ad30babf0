#pragma once

#include "engine/core/json.h"
#include "engine/core/log.h"

namespace platform {

// Adds its fields to every event, in place of properties of the same names.
class FieldEnricher final : public logging::Enricher {
 public:
  FieldEnricher() : _fields(json::Object()) {}
  explicit FieldEnricher(const json::Value& fields);
  template <class Map>
  requires requires(Map map) { map.begin()->second; }
  explicit FieldEnricher(const Map& fields) : FieldEnricher() {
    for (const auto& [name, value] : fields) _fields.Set(name, value);
  }
  void Enrich(logging::Properties& properties) const override;

 private:
  json::Value _fields;
};

// Adds which match an event belongs to, and which program reports it: "Client", "GameServer" and so on.
class MatchInfoEnricher final : public logging::Enricher {
 public:
  MatchInfoEnricher(std::string matchId, std::vector<std::string> players, std::string appType)
      : matchId(std::move(matchId)), appType(std::move(appType)), players(std::move(players)) {}
  void Enrich(logging::Properties& properties) const override;

 private:
  const std::string matchId;
  const std::string appType;
  const std::vector<std::string> players;
};

class MatchServerEnricher final : public logging::Enricher {
 public:
  MatchServerEnricher(std::string matchId, std::vector<std::string> players)
      : matchId(std::move(matchId)), players(std::move(players)) {}
  void Enrich(logging::Properties& properties) const override;

 private:
  const std::string matchId;
  const std::vector<std::string> players;
};

class RemoteActionsEnricher final : public logging::Enricher {
 public:
  explicit RemoteActionsEnricher(int32_t gameId) : gameId(gameId) {}
  void Enrich(logging::Properties& properties) const override { properties.AddIfAbsent("GameId", gameId); }

 private:
  const int32_t gameId;
};

}  // namespace platform
