#pragma once

#include "backend/controls.h"
#include "backend/documents.h"
#include "backend/players.h"
#include "backend/rooms.h"

namespace backend {

class Chat;

// What handlers and remotes work with.
struct Services {
  Services(const std::filesystem::path& data, const std::filesystem::path& content, std::string stack)
      : controls(data / "controls.json"),
        documents(content),
        players(data / "players"),
        stack(std::move(stack)) {}

  Controls controls;
  Clock clock{controls};
  Documents documents;
  Players players;
  Rooms rooms{clock};
  std::string stack;
  Chat* chat = nullptr;  // null: none was asked for

  // Sends to the player's client, if it is there.
  std::function<void(const std::string& playerId, const std::string& route, const json::Value& payload)> push;
};

}  // namespace backend
