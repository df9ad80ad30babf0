#include "backend/clubs/club_files.h"

#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"

namespace backend {

ClubFiles::ClubFiles(std::filesystem::path folder) : _folder(std::move(folder)) {
  std::filesystem::create_directories(_folder);
}

json::Value ClubFiles::Find(const std::string& id) {
  if (_before.contains(id)) return _clubs[id].data;  // as this change has made it
  // Ids come from outside and become part of a path.
  if (id.empty() || !std::ranges::all_of(id, [](uint8_t c) { return std::isalnum(c) || c == '-'; }))
    return {};
  std::error_code missing;
  const auto written = std::filesystem::last_write_time(File(id), missing);
  if (missing) {
    _clubs.erase(id);
    return {};
  }
  Entry& entry = _clubs[id];
  if (entry.written == written) return entry.data;
  entry.written = written;
  try {
    entry.data = json::ParseFile(File(id));
  } catch (const core::Error& error) {  // goes on as it was
    logging::Error(error, "Unreadable club {file}", {File(id).string()});
  }
  return entry.data;
}

std::vector<std::string> ClubFiles::Ids() const {
  std::set<std::string> ids;
  for (const auto& file : std::filesystem::directory_iterator(_folder))
    if (file.path().extension() == ".json") ids.insert(file.path().stem());
  for (const auto& [id, before] : _before) ids.insert(id);
  return {ids.begin(), ids.end()};
}

void ClubFiles::Set(const std::string& id, json::Value club) {
  const json::Value before = Find(id);
  _before.emplace(id, before);
  _clubs[id].data = std::move(club);
}

void ClubFiles::Write(const std::string& id) {
  Entry& entry = _clubs.at(id);
  if (entry.data.IsNull()) {
    std::filesystem::remove(File(id));
    return;
  }
  core::ReplaceFile(File(id), json::Write(entry.data, 2));
  entry.written = std::filesystem::last_write_time(File(id));
}

void ClubFiles::Save() {
  for (const auto& [id, before] : _before)
    if (!(_clubs.at(id).data == before)) Write(id);
}

void ClubFiles::TakeBack() {
  for (auto& [id, before] : std::exchange(_before, {})) {
    if (_clubs.at(id).data == before) continue;
    _clubs.at(id).data = before;
    core::Guarded("Taking back a club", [&] { Write(id); });
  }
}

}  // namespace backend
