#pragma once

namespace backend {

class Database;
class Players;

// Players and clubs were a file each. They go into the database, and the files into folders beside theirs, "players.old"
// and "clubs.old". One that can't be read stays for somebody to mend it: the next start tries again.
void TakeOverFiles(const std::filesystem::path& data, Database& database, Players& players);

}  // namespace backend
