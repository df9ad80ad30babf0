#pragma once

#include "backend/clubs/club_records.h"
#include "backend/clubs/sleeping_clubs.h"
#include "backend/controls.h"
#include "backend/database.h"
#include "backend/documents.h"
#include "backend/events/event_cycles.h"
#include "backend/matches/current_matches.h"
#include "backend/matches/rooms.h"
#include "backend/players.h"
#include "backend/population.h"
#include "backend/prize_random.h"
#include "backend/push_limit.h"
#include "backend/times.h"

namespace backend {

class Chat;
struct Session;
struct Services;
void CheckContent(Services& services);  // see content_check.h

// What handlers and remotes work with.
struct Services {
  Services(const std::filesystem::path& data, const std::filesystem::path& content, std::string stack,
           bool waitsForDisk = false, bool checksRarely = false);  // see Options

  Controls controls;
  Clock clock{controls};
  Documents documents;
  Database database;
  Players players;
  ClubRecords clubs;    // see Clubs
  EventHistory events;  // see FindEvent
  Rooms rooms;
  CurrentMatches matches;
  Population population{documents, clock};
  SleepingClubs sleepingClubs{*this};
  std::string stack;
  PrizeRandom random{players};
  Chat* chat = nullptr;  // null: runs without chat

  // Sends to the player's clients, if any are connected. Pushes within a change go out once it is saved.
  using Push =
      std::function<void(const std::string& playerId, const std::string& route, const json::Value& payload)>;
  Push push = [](const auto&, const auto&, const auto&) {};  // to nobody
  // Returns the connections of the player's games, the latest first. Empty if the player is offline.
  std::function<std::vector<const Session*>(const std::string& playerId)> sessionsOf;

  // Runs code that changes players, as every request does. They are saved when it ends. If it throws,
  // everything is as before. Within another change it is a part of that one.
  template <class F>
  auto Change(F&& change) {
    if (players.IsChanging()) return change();
    try {
      auto result = Apply(change);
      Commit();
      return result;
    } catch (...) {
      TryCommit();
      throw;
    }
  }

  // Like Change, but saves all changes together that wait in the dispatch queue. WhenSaved tells when.
  template <class F>
  auto ChangeInBatch(F&& change) {
    if (players.IsChanging()) return change();
    CommitSoon();
    return Apply(change);
  }

  // Runs code that changes players, and takes everything back: nothing of it is saved or sent. For trying
  // documents out before they are in use.
  void Try(const std::function<void()>& change);

  // For tests that change documents while the back end runs: all changes hold at once, as after a restart.
  void ReloadDocuments();

  // Call first in a change that a player requests. Throws a Refusal for players who are banned, or whose
  // changes have reached too many others lately.
  void Admit(const Player& asker);
  // Call when the change reaches others in another way than `push`, such as their chat.
  void MarkReachesOthers() { _reachesOthers = true; }

  // For effects that can't be taken back: calls `act` once all changes so far are saved, else `whenLost`.
  void WhenSaved(std::function<void()> act, std::function<void()> whenLost = {});

  void Commit();  // saves all changes now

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
      RollBackChange();
      throw;
    }
  }
  void AdaptToNewDocuments();  // adapts stored data; call once new documents are in use
  void BeginChange();
  void BeginSavepoint();  // the part of BeginChange that RollBackChange undoes
  void EndChange();
  void RollBackChange();
  void CommitSoon();
  void TryCommit() noexcept;
  void Lose();

  PushLimit _pushLimit{clock};
  bool _reachesOthers = false;  // whether the running change does
  Push _send;                   // the original `push` during a change
  std::vector<Afterwards> _changeCallbacks;
  std::vector<Afterwards> _commitCallbacks;
  bool _willCommit = false;
  std::string _goodsVersion;  // the version whose goods the database has: see KeepSoldGoods
  const std::shared_ptr<Services*> _self = std::make_shared<Services*>(this);  // for later callbacks
};

}  // namespace backend
