#pragma once

#include <random>

#include "backend/clubs/club_records.h"
#include "backend/controls.h"
#include "backend/database.h"
#include "backend/documents.h"
#include "backend/events/event_cycles.h"
#include "backend/matches/current_matches.h"
#include "backend/matches/rooms.h"
#include "backend/players.h"
#include "backend/population.h"
#include "backend/push_limit.h"
#include "backend/times.h"
#include "engine/core/random.h"

namespace backend {

class Chat;
struct Session;
struct Services;
void CheckContent(Services& services);  // see content_check.h

// What handlers and remotes work with.
struct Services {
  Services(const std::filesystem::path& data, const std::filesystem::path& content, std::string stack,
           bool waitsForDisk = false, bool looksSeldom = false);  // see Options

  Controls controls;
  Clock clock{controls};
  Documents documents;
  Database database;
  Players players;
  ClubRecords clubs;    // see Clubs
  EventHistory events;  // see FindEvent
  Rooms rooms;
  CurrentMatches matches{clock};
  Population population{documents, clock};
  std::string stack;
  core::SeededRandom random{static_cast<int32_t>(std::random_device()())};  // of what players are given
  Chat* chat = nullptr;                                                     // null: none was asked for

  // Sends to the player's client, if it is there. What a change pushes goes out once it is saved.
  using Push =
      std::function<void(const std::string& playerId, const std::string& route, const json::Value& payload)>;
  Push push = [](const auto&, const auto&, const auto&) {};  // to nobody
  // His games' connections, the latest first; none: he isn't there.
  std::function<std::vector<const Session*>(const std::string& playerId)> sessionsOf;

  // Whatever changes players runs in here, as every request does: they are saved when it ends, and when it
  // throws everything is as before. Within another change it is a part of that one.
  template <class F>
  auto Change(F&& change) {
    if (players.IsChanging()) return change();
    try {
      auto result = Apply(change);
      Commit();
      return result;
    } catch (...) {
      EndEarly();
      throw;
    }
  }

  // The same for what comes in numbers: all that waits in the dispatch queue is saved at once. WhenSaved says when.
  template <class F>
  auto ChangeWithOthers(F&& change) {
    if (players.IsChanging()) return change();
    CommitSoon();
    return Apply(change);
  }

  // By whose request the running change is made, before it does anything. Throws when he isn't served now.
  void Admit(const Player& asker);
  // For what reaches others in another way than `push`, such as their chat.
  void CountPush() { _reachesOthers = true; }

  // For what can't be taken back: happens once all changes until now are saved.
  void WhenSaved(std::function<void()> act, std::function<void()> whenLost = {});

  void Commit();  // now

 private:
  struct Afterwards {
    std::function<void()> act, whenLost;
  };

  template <class F>
  auto Apply(F& change) {
    BeginChange();
    try {
      auto result = change();
      EndChange();
      return result;
    } catch (...) {
      TakeBackChange();
      throw;
    }
  }
  void BeginChange();
  void EndChange();
  void TakeBackChange();
  void CommitSoon();
  void EndEarly() noexcept;
  void Lose();

  PushLimit _pushLimit{clock};
  bool _reachesOthers = false;  // the change that runs
  Push _send;                   // while it pushes
  std::vector<Afterwards> _ofChange;
  std::vector<Afterwards> _afterwards;
  bool _willCommit = false;
  std::string _soldBy;  // whose goods the database has: see KeepSoldGoods
  const std::shared_ptr<Services*> _self = std::make_shared<Services*>(this);  // for what comes later
};

}  // namespace backend
