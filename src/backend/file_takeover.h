#pragma once

#include "engine/core/json.h"

namespace backend {

class Database;
class Players;

// Players and clubs were a file each. They go into the database, and the files into folders beside theirs, "players.old"
// and "clubs.old". One that can't be read stays for somebody to mend it: the next start tries again.
void TakeOverFiles(const std::filesystem::path& data, Database& database, Players& players);

// Takes what earlier versions kept in one file of JSON, and removes it. Callers have filled it: what can't be read is put
// aside.
void TakeOverFile(const std::filesystem::path& file, Database& database,
                  const std::function<void(const json::Value&)>& take);

}  // namespace backend
