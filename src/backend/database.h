#pragma once

#include "engine/core/error.h"

struct sqlite3;
struct sqlite3_stmt;

namespace backend {

// A SQLite file that operators may open while the back end uses it.
class Database {
 public:
  class Row {
   public:
    explicit Row(sqlite3_stmt* statement) : _statement(statement) {}
    std::string_view Text(int column) const;  // valid until the next row; empty for null
    int64_t Int(int column) const;

   private:
    sqlite3_stmt* const _statement;
  };
  using Value = std::variant<std::nullptr_t, int64_t, std::string_view>;

  // Opens the game's own database. With `waitsForDisk`, a power failure loses nothing that was saved. Without
  // it, saved data survives a crash of the program, but not always one of the whole machine.
  Database(const std::filesystem::path& file, bool waitsForDisk);

  // Opens a database that callers fill. An unreadable file is put aside, so that it never keeps the back end
  // from starting. A power failure may lose what was saved last. `schema` must be a constant.
  static std::unique_ptr<Database> OpenOrRecreate(const std::filesystem::path& file, const char* schema);
  ~Database();

  // Runs a statement and keeps it prepared: `sql` must be a constant, with question marks for the `values`.
  void Run(std::string_view sql, std::initializer_list<Value> values = {},
           const std::function<void(const Row&)>& read = {});

  // From Begin to Commit nobody else can write. Callers may set savepoints in between, to undo only a part.
  void Begin();
  void Commit();  // saves all of it, or throws a core::Error and saves nothing
  void RollBack();
  bool IsInTransaction() const;

  bool WasChangedByOthers();  // since the last call; true at the first one
  bool WasReplaced();         // since the last call: a backup was restored into the open file

 private:
  Database(const std::filesystem::path& file, const char* synchronous, const char* schema);
  void Expect(int result, std::initializer_list<int> wanted) const;

  const std::string _name;  // without its folder, as error messages that reach players' games contain it
  sqlite3* _file = nullptr;
  std::unordered_map<std::string_view, sqlite3_stmt*> _statements;  // prepared, and not running now
  int64_t _version = -1, _schemaVersion = -1;
};

}  // namespace backend
