#include "backend/file_takeover.h"

#include "backend/database.h"
#include "backend/players.h"
#include "engine/core/log.h"

namespace backend {

using ImportDocument = std::function<void(const std::string& id, const json::Value& document)>;

static void ImportFolder(const std::filesystem::path& folder, Database& database,
                         const ImportDocument& take) {
  if (!std::filesystem::is_directory(folder)) return;
  const std::filesystem::path old = folder.string() + ".old";
  std::filesystem::create_directories(old);
  std::vector<std::filesystem::path> files, taken;
  for (const auto& file : std::filesystem::directory_iterator(folder))
    if (file.path().extension() == ".json") files.push_back(file.path());
  if (!files.empty())
    logging::Information("Taking over {count} files of {folder}", {files.size(), folder.string()});

  // If this is interrupted, the next start goes on with the files that are left.
  const auto finish = [&] {
    database.Commit();
    for (const auto& file : std::exchange(taken, {})) std::filesystem::rename(file, old / file.filename());
  };
  database.Begin();
  for (const auto& file : files) {
    json::Value document;
    try {
      document = json::ParseFile(file);
      if (!document.IsObject()) throw core::Format("this is no JSON object");
    } catch (const core::Error& error) {
      logging::Error(error, "Unreadable: {file}", {file.string()});
      continue;
    }
    take(file.stem(), document);
    taken.push_back(file);
    if (taken.size() < 1000) continue;
    finish();
    database.Begin();
  }
  finish();
  std::error_code stays;  // the folder stays if it still has unreadable files
  std::filesystem::remove(folder, stays);
}

void ImportFiles(const std::filesystem::path& data, Database& database, Players& players) {
  ImportFolder(data / "players", database,
               [&](const std::string& id, const json::Value& player) { players.ImportFormer(id, player); });
  ImportFolder(data / "clubs", database, [&](const std::string& id, const json::Value& club) {
    database.Run("INSERT OR IGNORE INTO clubs VALUES (?, ?)", {id, json::Write(club)});
  });
}

void ImportFile(const std::filesystem::path& file, Database& database,
                const std::function<void(const json::Value&)>& take) {
  if (!std::filesystem::exists(file)) return;
  database.Begin();
  try {
    take(json::ParseFile(file));
    database.Commit();
    std::filesystem::remove(file);
  } catch (const core::Error& error) {
    database.RollBack();
    const std::string aside = file.string() + ".unreadable";
    logging::Error(error, "It is put aside as {file}", {aside});
    std::filesystem::rename(file, aside);
  }
}

}  // namespace backend
