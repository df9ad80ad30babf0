#include "backend/clubs/club_records.h"

#include "backend/database.h"
#include "engine/core/log.h"
#include "metagame/model/clubs/club.h"

namespace backend {

json::Value ClubRecords::Find(const std::string& id) const {
  const auto club = _clubs.find(id);
  return club == _clubs.end() ? json::Value() : club->second;
}

std::vector<std::string> ClubRecords::Ids() const {
  std::vector<std::string> ids;
  for (const auto& [id, club] : _clubs) ids.push_back(id);
  return ids;
}

const metagame::Club& ClubRecords::Head(const std::string& id) const {
  std::shared_ptr<const metagame::Club>& head = _heads[id];
  if (!head) {
    metagame::Club club = metagame::Club::Read(_clubs.at(id), true);
    club.Id = id;
    club.Members = {};
    club.Applications = {};
    head = std::make_shared<const metagame::Club>(std::move(club));
  }
  return *head;
}

void ClubRecords::Set(const std::string& id, json::Value club) {
  _before.emplace(id, Find(id));
  _uncommitted.insert(id);
  _heads.erase(id);
  if (club.IsNull())
    _clubs.erase(id);
  else
    _clubs[id] = std::move(club);
}

void ClubRecords::Save() {
  for (const auto& [id, before] : _before)
    if (const json::Value club = Find(id); club.IsNull())
      _database.Run("DELETE FROM clubs WHERE id = ?", {id});
    else if (!(club == before))
      _database.Run("INSERT OR REPLACE INTO clubs VALUES (?, ?)", {id, json::Write(club)});
}

void ClubRecords::TakeBack() {
  for (auto& [id, before] : std::exchange(_before, {})) {
    _heads.erase(id);
    if (before.IsNull())
      _clubs.erase(id);
    else
      _clubs[id] = std::move(before);
  }
}

void ClubRecords::Read(const std::string& id, std::string_view document) try {
  _clubs.insert_or_assign(id, json::Parse(document, "club " + id));
} catch (const core::Error& error) {
  logging::Error(error, "Unreadable club {id}: it goes on as it was", {id});
}

void ClubRecords::ReadLost() {
  for (const std::string& id : std::exchange(_uncommitted, {})) {
    bool isKept = false;
    _database.Run("SELECT document FROM clubs WHERE id = ?", {id}, [&](const Database::Row& row) {
      isKept = true;
      Read(id, row.Text(0));
    });
    if (!isKept) _clubs.erase(id);
    _heads.erase(id);
  }
}

void ClubRecords::ReadAgain() {
  std::set<std::string> kept;
  _database.Run("SELECT id, document FROM clubs", {},
                [&](const Database::Row& row) { Read(*kept.emplace(row.Text(0)).first, row.Text(1)); });
  std::erase_if(_clubs, [&](const auto& club) { return !kept.contains(club.first); });
  _heads.clear();
}

}  // namespace backend
