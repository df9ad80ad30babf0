#pragma once

#include "backend/controls.h"
#include "backend/documents.h"
#include "backend/players.h"

namespace backend {

// What handlers and remotes work with.
struct Services {
  Controls controls;
  Clock clock{controls};
  Documents documents;
  Players players;
  std::string stack;

  // Sends to the player's client, if it is there.
  std::function<void(const std::string& playerId, const std::string& route, const json::Value& payload)> push;
};

}  // namespace backend
