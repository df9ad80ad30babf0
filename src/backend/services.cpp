#include "backend/services.h"

#include "backend/bans.h"
#include "backend/file_takeover.h"
#include "backend/shop/sold_goods.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"

namespace backend {

Services::Services(const std::filesystem::path& data, const std::filesystem::path& content, std::string stack,
                   bool waitsForDisk, bool looksSeldom)
    : controls(data / "controls.json", std::chrono::milliseconds(looksSeldom ? 100 : 0)),
      documents(content, std::chrono::milliseconds(looksSeldom ? 1000 : 0), data / "documents.json"),
      database(data / "game.db", waitsForDisk),
      players(database, [this] { return WithTimes(documents.Content(controls.NewPlayer()), clock); }),
      clubs(database),
      events(data / "event_cycles.json"),
      rooms(clock, data / "match_servers.json"),
      stack(std::move(stack)) {
  TakeOverFiles(data, database, players);
}

void Services::BeginChange() {
  if (documents.Refresh([this] { CheckContent(*this); })) players.CompleteAll();
  if (!database.IsInTransaction()) {
    database.Begin();
    try {
      if (database.WasChangedByOthers()) {
        if (database.WasReplaced()) {
          players.ForgetAll();
          _soldBy.clear();
        }
        players.FollowEdits();
        clubs.ReadAgain();
      }
    } catch (...) {
      database.TakeBack();
      throw;
    }
  }
  if (_soldBy != documents.NewestVersion()) {
    KeepSoldGoods(documents, database);
    _soldBy = documents.NewestVersion();
  }
  database.Run("SAVEPOINT change");
  players.BeginChange();
  _reachesOthers = false;
  _send = std::exchange(push, [this](const auto& playerId, const auto& route, const auto& payload) {
    if (playerId != players.Asker()) CountPush();
    WhenSaved([=, this] { push(playerId, route, payload); });
  });
}

void Services::Admit(const Player& asker) {
  RefuseBanned(asker, *this);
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
  std::ranges::move(std::exchange(_ofChange, {}), std::back_inserter(_afterwards));
}

void Services::TakeBackChange() {
  clubs.TakeBack();
  players.TakeBack();
  push = std::move(_send);
  _ofChange.clear();
  if (!database.IsInTransaction()) return Lose();  // a full disk ends it with all that others have changed
  database.Run("ROLLBACK TO change");
  database.Run("RELEASE change");
}

void Services::WhenSaved(std::function<void()> act, std::function<void()> whenLost) {
  if (players.IsChanging())
    _ofChange.push_back({std::move(act), std::move(whenLost)});
  else if (database.IsInTransaction())
    _afterwards.push_back({std::move(act), std::move(whenLost)});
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
  for (const Afterwards& one : std::exchange(_afterwards, {}))
    core::Guarded("What follows a change", one.act);
}

void Services::EndEarly() noexcept {
  core::Guarded("Saving what others have changed", [this] { Commit(); });
}

void Services::Lose() {
  const std::vector<Afterwards> lost = std::exchange(_afterwards, {});
  players.ForgetAll();
  _soldBy.clear();
  core::Guarded("Reading clubs again", [this] { clubs.ReadLost(); });
  for (const Afterwards& one : lost)
    if (one.whenLost) core::Guarded("What follows a lost change", one.whenLost);
}

}  // namespace backend
