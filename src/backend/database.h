#pragma once

#include "engine/core/error.h"

struct sqlite3;
struct sqlite3_stmt;

namespace backend {

// A SQLite file, which operators may open beside the back end.
class Database {
 public:
  class Row {
   public:
    explicit Row(sqlite3_stmt* statement) : _statement(statement) {}
    std::string_view Text(int column) const;  // until the next row; empty when there is nothing
    int64_t Int(int column) const;

   private:
    sqlite3_stmt* const _statement;
  };
  using Value = std::variant<std::nullptr_t, int64_t, std::string_view>;

  // Whoever waits for the disk loses nothing that was saved when the power fails; without, only the system's end does
  // harm.
  Database(const std::filesystem::path& file, bool waitsForDisk);  // the game's own

  // One that callers fill. It never keeps the back end from starting: what can't be read is put aside. The schema is a
  // constant. What was saved last may be lost when the power fails.
  static std::unique_ptr<Database> OpenOrRenew(const std::filesystem::path& file, const char* schema);
  ~Database();

  // A statement stays prepared: its text is a constant, and what changes comes as values for its question marks.
  void Run(std::string_view sql, std::initializer_list<Value> values = {},
           const std::function<void(const Row&)>& read = {});

  // From Begin to Commit nobody else writes. A savepoint is a part of that which can be taken back alone.
  void Begin();
  void Commit();  // all of it, or a core::Error and nothing
  void TakeBack();
  bool IsInTransaction() const;

  bool WasChangedByOthers();  // since the last time one asked; true at first
  bool WasReplaced();         // by others, too: a copy was put back into the open file

 private:
  Database(const std::filesystem::path& file, const char* synchronous, const char* schema);
  void Expect(int result, std::initializer_list<int> wanted) const;

  sqlite3* _file = nullptr;
  std::unordered_map<std::string_view, sqlite3_stmt*> _statements;  // those that don't run just now
  int64_t _version = -1, _schemaVersion = -1;
};

}  // namespace backend
