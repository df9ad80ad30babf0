#pragma once

#include "backend/content_check.h"
#include "backend/handlers/handlers.h"
#include "backend/matches/matchmaker.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"

namespace backend::testing {

// Answers requests without a connection, so that they may contain anything.
struct RequestTest : core::EngineTest {
  RequestTest() {
    core::ReplaceFile(data / "controls.json", R"({"newPlayer": "seasoned_player"})");
    Start();
  }

  // Starts a back end, which finds the database of the former one.
  void Start() {
    matchmaker.reset();
    routes = {};
    services.reset();
    services = std::make_unique<Services>(data, core::Folders::Content() / "metagame", "");
    CheckContent(*services);
    services->sessionsOf = [](const auto&) { return std::vector<const Session*>(); };
    matchmaker = core::Make<Matchmaker>(*services, cluster);
    AddHandlers(routes, *services, *matchmaker);
  }

  // Returns the answer, or the refusal's code as text.
  json::Value Ask(const std::string& route, const json::Value& parameters = json::Object()) {
    try {
      return services->Change([&] {
        return (*routes.Find(route))({session, services->players.Find(session.playerId), parameters});
      });
    } catch (const Refusal& refusal) {
      return refusal.code;
    }
  }

  // Requests from here on are this player's.
  Player& As(const std::string& id) {
    session.playerId = id;
    return *services->players.Find(id);
  }

  // Founds a club that everybody may join. Returns the answer.
  json::Value CreateClub(const std::string& name, const std::string& badge = "badge-lion-red") {
    const json::Value config = json::Object({{"name", name},
                                             {"description", ""},
                                             {"allowApplication", true},
                                             {"autoApprove", true},
                                             {"badge", badge},
                                             {"region", "en"},
                                             {"minPlayerTrophies", 0}});
    return Ask("metagame.clubHandler.createClub", json::Object({{"config", config}}));
  }

  const std::filesystem::path data = core::Folders::Data();
  std::unique_ptr<Services> services;
  cluster::TarrowCluster cluster;
  std::shared_ptr<Matchmaker> matchmaker;
  Routes routes;
  Session session;  // of the player who asks
};

}  // namespace backend::testing
