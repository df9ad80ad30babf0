#pragma once

#include "engine/core/json.h"

namespace backend {

class Database;
class Players;

// Imports the players and clubs of earlier versions, which kept each in a file of its own. The files move to
// the folders "players.old" and "clubs.old". An unreadable one stays until it is mended: each start retries.
void ImportFiles(const std::filesystem::path& data, Database& database, Players& players);

// Imports data that earlier versions kept in a single JSON file, and removes the file. An unreadable one is
// put aside: its data came from callers, who must not be able to keep the back end from starting.
void ImportFile(const std::filesystem::path& file, Database& database,
                const std::function<void(const json::Value&)>& take);

}  // namespace backend
