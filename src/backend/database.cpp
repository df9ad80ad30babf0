#include "backend/database.h"

#include <sqlite3.h>

#include "engine/core/log.h"

namespace backend {

// Each player is one document, and most other tables only serve to find players. "edited" keeps a player's
// former document when somebody other than the back end changes it: only the back end raises the revision.
constexpr const char* kSchema = R"(
CREATE TABLE IF NOT EXISTS players (
  id TEXT PRIMARY KEY, revision INTEGER NOT NULL DEFAULT 0, summary TEXT, document TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS clubs (id TEXT PRIMARY KEY, document TEXT NOT NULL CHECK (json_valid(document)));

CREATE TABLE IF NOT EXISTS tokens (hash TEXT PRIMARY KEY, player TEXT NOT NULL) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS accounts (
  provider TEXT, user TEXT, player TEXT, PRIMARY KEY (provider, user, player)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS groups (
  name TEXT, player TEXT, record TEXT NOT NULL, changed INTEGER NOT NULL DEFAULT (unixepoch()),
  PRIMARY KEY (name, player)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS groups_by_age ON groups (changed);
DELETE FROM groups WHERE changed < unixepoch('now', '-100 days');  -- nobody waits for their prizes any more
CREATE TABLE IF NOT EXISTS rankings (
  board TEXT, player TEXT, points INTEGER NOT NULL, PRIMARY KEY (board, player)) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS rankings_by_points ON rankings (board, points, player);

CREATE TABLE IF NOT EXISTS crowds (
  board TEXT, hundred INTEGER, players INTEGER NOT NULL, points INTEGER NOT NULL, PRIMARY KEY (board, hundred)
) WITHOUT ROWID;
CREATE TRIGGER IF NOT EXISTS ranking_begins AFTER INSERT ON rankings BEGIN
  INSERT INTO crowds VALUES (new.board, new.points / 100, 1, new.points)
    ON CONFLICT DO UPDATE SET players = players + 1, points = points + excluded.points;
END;
CREATE TRIGGER IF NOT EXISTS ranking_moves AFTER UPDATE OF points ON rankings BEGIN
  UPDATE crowds SET players = players - 1, points = points - old.points
    WHERE board = old.board AND hundred = old.points / 100;
  INSERT INTO crowds VALUES (new.board, new.points / 100, 1, new.points)
    ON CONFLICT DO UPDATE SET players = players + 1, points = points + excluded.points;
END;
CREATE TRIGGER IF NOT EXISTS ranking_ends AFTER DELETE ON rankings BEGIN
  UPDATE crowds SET players = players - 1, points = points - old.points
    WHERE board = old.board AND hundred = old.points / 100;
END;
CREATE TRIGGER IF NOT EXISTS crowd_ends AFTER UPDATE OF players ON crowds WHEN new.players = 0 BEGIN
  DELETE FROM crowds WHERE board = new.board AND hundred = new.hundred;
END;
DELETE FROM crowds WHERE players = 0;  -- former releases kept them

-- What documents have sold for money; those that have sold the same share it.
CREATE TABLE IF NOT EXISTS goods (hash TEXT PRIMARY KEY, content TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS sold (documents TEXT PRIMARY KEY, goods TEXT NOT NULL) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS edited (id TEXT PRIMARY KEY, document TEXT);
CREATE TRIGGER IF NOT EXISTS player_added AFTER INSERT ON players WHEN new.revision = 0 BEGIN
  SELECT RAISE(ABORT, 'a player is a JSON object') WHERE json_type(new.document) <> 'object';
  INSERT OR IGNORE INTO edited VALUES (new.id, NULL);
END;
CREATE TRIGGER IF NOT EXISTS player_edited AFTER UPDATE OF document ON players WHEN new.revision = old.revision BEGIN
  SELECT RAISE(ABORT, 'a player is a JSON object') WHERE json_type(new.document) <> 'object';
  INSERT OR IGNORE INTO edited VALUES (old.id, old.document);
END;
CREATE TRIGGER IF NOT EXISTS player_removed AFTER DELETE ON players BEGIN
  INSERT OR IGNORE INTO edited VALUES (old.id, old.document);
END;
)";

// Rebuilds the boards of clubs' members, which releases without such boards haven't kept up to date. This
// reads something of every player, so it runs only once; user_version then says so. Players with a damaged
// summary keep their place.
constexpr const char* kClubBoards = R"(
DELETE FROM rankings WHERE board > 'club/' AND board < 'club0' AND board IS NOT
  (SELECT iif(json_valid(summary), 'club/' || json_extract(summary, '$.clubId'), board) FROM players WHERE id = player);
INSERT INTO rankings SELECT 'club/' || json_extract(summary, '$.clubId'), id, ifnull(json_extract(summary, '$.balances.trophies'), 0)
  FROM players WHERE iif(json_valid(summary), json_extract(summary, '$.clubId'), '') <> ''
  ON CONFLICT DO UPDATE SET points = excluded.points WHERE points <> excluded.points;
PRAGMA user_version = 1;
)";

std::string_view Database::Row::Text(int column) const {
  const auto* const text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
  return text ? std::string_view(text, sqlite3_column_bytes(_statement, column)) : std::string_view();
}

int64_t Database::Row::Int(int column) const { return sqlite3_column_int64(_statement, column); }

Database::Database(const std::filesystem::path& file, bool waitsForDisk)
    : Database(file, waitsForDisk ? "FULL" : "OFF", kSchema) {
  int64_t version = 0;
  Run("PRAGMA user_version", {}, [&](const Row& row) { version = row.Int(0); });
  if (version > 0) return;
  Begin();
  Expect(sqlite3_exec(_file, kClubBoards, nullptr, nullptr, nullptr), {SQLITE_OK});
  Commit();
}

std::unique_ptr<Database> Database::OpenOrRecreate(const std::filesystem::path& file, const char* schema) {
  const auto open = [&] { return std::unique_ptr<Database>(new Database(file, "NORMAL", schema)); };
  try {
    return open();
  } catch (const core::Error& error) {
    logging::Error(error, "It is put aside as {file}, and a new one begins", {file.string() + ".unreadable"});
  }
  for (const char* part : {"", "-wal", "-shm"}) {
    std::error_code none;
    std::filesystem::rename(file.string() + part, file.string() + ".unreadable" + part, none);
  }
  return open();
}

Database::Database(const std::filesystem::path& file, const char* synchronous, const char* schema)
    : _name(file.filename()) {
  std::filesystem::create_directories(file.parent_path());
  try {
    Expect(sqlite3_open_v2(file.c_str(), &_file,
                           SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr),
           {SQLITE_OK});
    sqlite3_busy_timeout(_file, 500);  // milliseconds; operators may be writing to the file
    const std::string settings = std::string("PRAGMA journal_mode = WAL; PRAGMA cache_size = -32000; ") +
                                 "PRAGMA synchronous = " + synchronous + ";";
    for (const char* sql : {settings.c_str(), "BEGIN IMMEDIATE", schema, "COMMIT"})
      Expect(sqlite3_exec(_file, sql, nullptr, nullptr, nullptr), {SQLITE_OK});
  } catch (const core::Error& error) {
    sqlite3_close(_file);
    throw core::InvalidOperation(file.parent_path() / error.what());  // what() begins with the file's name
  }
}

Database::~Database() {
  for (const auto& [sql, statement] : _statements) sqlite3_finalize(statement);
  sqlite3_close(_file);
}

void Database::Expect(int result, std::initializer_list<int> wanted) const {
  if (std::ranges::find(wanted, result) == wanted.end())
    throw core::InvalidOperation(_name + ": the database refuses: " + sqlite3_errmsg(_file));
}

void Database::Run(std::string_view sql, std::initializer_list<Value> values,
                   const std::function<void(const Row&)>& read) {
  struct Use {  // takes the statement out of the cache, as `read` may run the same SQL
    Database& database;
    const std::string_view sql;
    sqlite3_stmt* statement = nullptr;
    ~Use() {
      if (!statement) return;
      sqlite3_reset(statement);
      if (!database._statements.emplace(sql, statement).second) sqlite3_finalize(statement);
    }
  } use{*this, sql};
  if (const auto known = _statements.extract(sql))
    use.statement = known.mapped();
  else
    Expect(sqlite3_prepare_v3(_file, sql.data(), static_cast<int>(sql.size()), SQLITE_PREPARE_PERSISTENT,
                              &use.statement, nullptr),
           {SQLITE_OK});
  int place = 0;
  for (const Value& value : values) {
    ++place;
    if (const auto* number = std::get_if<int64_t>(&value))
      sqlite3_bind_int64(use.statement, place, *number);
    else if (const auto* text = std::get_if<std::string_view>(&value))
      sqlite3_bind_text64(use.statement, place, text->data() ? text->data() : "", text->size(), SQLITE_STATIC,
                          SQLITE_UTF8);
    else
      sqlite3_bind_null(use.statement, place);
  }
  while (true) {
    const int result = sqlite3_step(use.statement);
    Expect(result, {SQLITE_ROW, SQLITE_DONE});
    if (result == SQLITE_DONE) return;
    if (read) read(Row(use.statement));
  }
}

void Database::Begin() { Run("BEGIN IMMEDIATE"); }

void Database::Commit() {
  try {
    Run("COMMIT");
  } catch (...) {
    RollBack();
    throw;
  }
}

void Database::RollBack() {
  if (IsInTransaction()) Run("ROLLBACK");  // some errors have rolled it back already
}

bool Database::IsInTransaction() const { return !sqlite3_get_autocommit(_file); }

bool Database::WasChangedByOthers() {
  const int64_t before = _version;
  Run("PRAGMA data_version", {}, [&](const Row& row) { _version = row.Int(0); });
  return _version != before;
}

bool Database::WasReplaced() {
  const int64_t before = _schemaVersion;
  Run("PRAGMA schema_version", {}, [&](const Row& row) { _schemaVersion = row.Int(0); });
  return before >= 0 && _schemaVersion != before;
}

}  // namespace backend
