#pragma once

#include <random>

#include "backend/clubs/club_files.h"
#include "backend/controls.h"
#include "backend/documents.h"
#include "backend/events/event_cycles.h"
#include "backend/matches/current_matches.h"
#include "backend/matches/rooms.h"
#include "backend/players.h"
#include "backend/population.h"
#include "backend/times.h"
#include "engine/core/random.h"

namespace backend {

class Chat;
struct Session;
struct Services;
void CheckContent(Services& services);  // see content_check.h

// What handlers and remotes work with.
struct Services {
  Services(const std::filesystem::path& data, const std::filesystem::path& content, std::string stack)
      : controls(data / "controls.json"),
        documents(content),
        players(data / "players", [this] { return WithTimes(documents.Content(controls.NewPlayer()), clock); }),
        clubs(data / "clubs"),
        events(data / "event_cycles.json"),
        stack(std::move(stack)) {}

  Controls controls;
  Clock clock{controls};
  Documents documents;
  Players players;
  ClubFiles clubs;      // see Clubs
  EventHistory events;  // see FindEvent
  Rooms rooms{clock};
  CurrentMatches matches{clock};
  Population population{documents, clock};
  std::string stack;
  core::SeededRandom random{static_cast<int32_t>(std::random_device()())};  // of what players are given
  Chat* chat = nullptr;                                                     // null: none was asked for

  // Sends to the player's client, if it is there. What a change pushes goes out once it is saved.
  using Push =
      std::function<void(const std::string& playerId, const std::string& route, const json::Value& payload)>;
  Push push = [](const auto&, const auto&, const auto&) {};                // to nobody
  std::function<const Session*(const std::string& playerId)> findSession;  // null: he isn't there

  // Whatever changes players runs in here, as every request does: they are saved when it ends, and when it
  // throws everything is as before. Within another change it is a part of that one.
  template <class F>
  auto Change(F&& change) {
    if (players.IsChanging()) return change();
    const Push send =
        std::exchange(push, [this](const auto& playerId, const auto& route, const auto& payload) {
          _afterwards.push_back([=, this] { push(playerId, route, payload); });
        });
    documents.Refresh([this] { CheckContent(*this); });
    players.BeginChange();
    try {
      auto result = change();
      clubs.Save();
      players.Save();
      clubs.EndChange();
      push = send;
      for (const auto& act : std::exchange(_afterwards, {})) act();
      return result;
    } catch (...) {
      clubs.TakeBack();
      if (players.IsChanging()) players.TakeBack();
      push = send;
      _afterwards.clear();
      throw;
    }
  }

  // For what can't be taken back: happens once the change is saved.
  void WhenSaved(std::function<void()> act) {
    if (players.IsChanging())
      _afterwards.push_back(std::move(act));
    else
      act();
  }

 private:
  std::vector<std::function<void()>> _afterwards;
};

}  // namespace backend
