#include "backend/services.h"

#include "backend/bans.h"
#include "backend/events/event_calendar.h"
#include "backend/file_takeover.h"
#include "backend/shop/sold_goods.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"

namespace backend {

Services::Services(const std::filesystem::path& data, const std::filesystem::path& content, std::string stack,
                   bool waitsForDisk, bool checksRarely)
    : controls(data / "controls.json", std::chrono::milliseconds(checksRarely ? 100 : 0)),
      documents(content, std::chrono::milliseconds(checksRarely ? 1000 : 0), data / "documents.json"),
      database(data / "game.db", waitsForDisk),
      players(
          database, [this] { return WithTimes(documents.Content(controls.NewPlayer()), clock); },
          [this] { return controls.HasRoomOnDisk(); }),
      clubs(database),
      events(data / "event_cycles.json"),
      rooms(clock, data / "match_servers.json"),
      matches(clock, data / "current_matches.json"),
      stack(std::move(stack)) {
  ImportFiles(data, database, players);
}

void Services::ReloadDocuments() {
  documents.Reload([this] { CheckContent(*this); });
  AdaptToNewDocuments();
}

void Services::AdaptToNewDocuments() {
  StoreCycleLengths(*this);
  players.AddMissingFields();
}

void Services::BeginChange() {
  if (!database.IsInTransaction()) {
    database.Begin();
    try {
      if (database.WasChangedByOthers()) {
        if (database.WasReplaced()) {
          players.ForgetAll();
          _goodsVersion.clear();
        }
        players.ReloadEdited();
        clubs.ReloadAll();
      }
    } catch (...) {
      database.RollBack();
      throw;
    }
  }
  // The check of new documents writes to the database and rolls that back: it needs the lock taken above.
  if (documents.Refresh([this] { CheckContent(*this); })) AdaptToNewDocuments();
  if (_goodsVersion != documents.NewestVersion()) {
    KeepSoldGoods(documents, database);
    _goodsVersion = documents.NewestVersion();
  }
  BeginSavepoint();
}

void Services::BeginSavepoint() {
  database.Run("SAVEPOINT change");
  players.BeginChange();
  _reachesOthers = false;
  _send = std::exchange(push, [this](const auto& playerId, const auto& route, const auto& payload) {
    if (playerId != players.Asker()) MarkReachesOthers();
    WhenSaved([=, this] { push(playerId, route, payload); });
  });
}

void Services::Try(const std::function<void()>& change) {
  const bool isAlone = !database.IsInTransaction();
  if (isAlone) database.Begin();
  BeginSavepoint();
  const auto end = [&] {
    RollBackChange();
    if (isAlone) database.RollBack();
  };
  try {
    change();
  } catch (...) {
    end();
    throw;
  }
  end();
}

void Services::Admit(const Player& asker) {
  RequireNotBanned(asker, *this);
  _pushLimit.Check(asker.id);
  players.SetAsker(asker.id);
}

void Services::EndChange() {
  clubs.Save();
  players.Save();
  database.Run("RELEASE change");
  if (_reachesOthers && !players.Asker().empty()) _pushLimit.Count(players.Asker());
  players.EndChange();
  clubs.EndChange();
  push = std::move(_send);
  std::ranges::move(std::exchange(_changeCallbacks, {}), std::back_inserter(_commitCallbacks));
}

void Services::RollBackChange() {
  clubs.RollBack();
  players.RollBack();
  push = std::move(_send);
  _changeCallbacks.clear();
  if (!database.IsInTransaction()) return Lose();  // a full disk made SQLite roll back everybody's changes
  database.Run("ROLLBACK TO change");
  database.Run("RELEASE change");
}

void Services::WhenSaved(std::function<void()> act, std::function<void()> whenLost) {
  if (players.IsChanging())
    _changeCallbacks.push_back({std::move(act), std::move(whenLost)});
  else if (database.IsInTransaction())
    _commitCallbacks.push_back({std::move(act), std::move(whenLost)});
  else
    act();
}

void Services::CommitSoon() {
  if (std::exchange(_willCommit, true)) return;
  core::DispatchQueue::Post([self = std::weak_ptr(_self)] {
    const auto services = self.lock();
    if (!services) return;
    (*services)->_willCommit = false;
    (*services)->Commit();
  });
}

void Services::Commit() {
  if (!database.IsInTransaction()) return;
  try {
    database.Commit();
  } catch (...) {
    Lose();
    throw;
  }
  clubs.EndCommit();
  for (const Afterwards& one : std::exchange(_commitCallbacks, {}))
    core::Guarded("What follows a change", one.act);
}

void Services::TryCommit() noexcept {
  core::Guarded("Saving what others have changed", [this] { Commit(); });
}

void Services::Lose() {
  const std::vector<Afterwards> lost = std::exchange(_commitCallbacks, {});
  players.ForgetAll();
  _goodsVersion.clear();
  core::Guarded("Reading clubs again", [this] { clubs.ReloadUncommitted(); });
  for (const Afterwards& one : lost)
    if (one.whenLost) core::Guarded("What follows a lost change", one.whenLost);
}

}  // namespace backend
