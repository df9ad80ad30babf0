#include "backend/clubs/club_records.h"

#include "backend/clubs/club_contest.h"
#include "backend/database.h"
#include "engine/core/log.h"
#include "metagame/model/clubs/club.h"

namespace backend {

static size_t HashOf(std::string_view text) { return std::hash<std::string_view>()(text); }

json::Value ClubRecords::Find(const std::string& id) const {
  const auto club = _clubs.find(id);
  return club == _clubs.end() ? json::Value() : club->second.document;
}

std::vector<std::string> ClubRecords::Ids() const {
  std::vector<std::string> ids;
  for (const auto& [id, club] : _clubs) ids.push_back(id);
  return ids;
}

const metagame::Club& ClubRecords::Head(const std::string& id) const {
  const Entry& entry = _clubs.at(id);
  if (!entry.head) {
    metagame::Club club = metagame::Club::Read(entry.document, true);
    club.Id = id;
    club.Members = {};
    club.Applications = {};
    entry.head = std::make_shared<const metagame::Club>(std::move(club));
  }
  return *entry.head;
}

void ClubRecords::ForEach(const std::function<void(const std::string& id, const ClubStandings&)>& act) const {
  for (const auto& [id, entry] : _clubs) {
    if (!entry.standings) entry.standings = ClubContest::ReadStandings(entry.document);
    act(id, *entry.standings);
  }
}

void ClubRecords::Put(const std::string& id, json::Value document) {
  if (document.IsNull())
    _clubs.erase(id);
  else
    _clubs.insert_or_assign(id, Entry{std::move(document)});
}

void ClubRecords::Set(const std::string& id, json::Value club) {
  _before.emplace(id, Find(id));
  _uncommitted.insert(id);
  Put(id, std::move(club));
}

void ClubRecords::Save() {
  for (const auto& [id, before] : _before)
    if (const json::Value club = Find(id); club.IsNull())
      _database.Run("DELETE FROM clubs WHERE id = ?", {id});
    else if (!(club == before)) {
      const std::string text = json::Write(club);
      _database.Run("INSERT OR REPLACE INTO clubs VALUES (?, ?)", {id, text});
      _clubs.at(id).hash = HashOf(text);
    }
}

void ClubRecords::RollBack() {
  for (auto& [id, before] : std::exchange(_before, {})) Put(id, std::move(before));
}

// Parses only what has changed, as there may be very many clubs.
void ClubRecords::Read(const std::string& id, std::string_view document) try {
  const size_t hash = HashOf(document);
  if (const auto known = _clubs.find(id); known != _clubs.end() && known->second.hash == hash) return;
  Put(id, json::Parse(document, "club " + id));
  _clubs.at(id).hash = hash;
} catch (const core::Error& error) {
  logging::Error(error, "Unreadable club {id}: it goes on as it was", {id});
}

void ClubRecords::ReloadUncommitted() {
  for (const std::string& id : std::exchange(_uncommitted, {})) {
    bool isKept = false;
    _database.Run("SELECT document FROM clubs WHERE id = ?", {id}, [&](const Database::Row& row) {
      isKept = true;
      Read(id, row.Text(0));
    });
    if (!isKept) _clubs.erase(id);
  }
}

void ClubRecords::ReloadAll() {
  std::set<std::string> kept;
  _database.Run("SELECT id, document FROM clubs", {},
                [&](const Database::Row& row) { Read(*kept.emplace(row.Text(0)).first, row.Text(1)); });
  std::erase_if(_clubs, [&](const auto& club) { return !kept.contains(club.first); });
}

}  // namespace backend
