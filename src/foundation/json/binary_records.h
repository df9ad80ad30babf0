#pragma once

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/log.h"

// Reads and writes records in files of the binary format [MS-NRBF]. The records' field lists say what to
// write; a BinaryClass adds what only this format needs:
//
//   constexpr BinaryClass kAction{"Journeys.Action", "Journeys"};
//   constexpr BinaryClass::Member kParts[] = {{"Queue", BinaryClass::List, &kAction}};
//   const FileManager<ActionFile> file(path, {"Journeys.ActionFile", "Journeys", kParts});

namespace foundation {

struct BinaryClass {
  // Members that are 32-bit numbers, booleans or texts need no description.
  enum Form : uint8_t { Record, Array, List, Map, Date };  // maps have texts as keys
  struct Member {
    std::string_view name;  // the field's key
    Form form;
    const BinaryClass* of = nullptr;  // the class of the record or of its elements; null: texts
  };

  std::string_view name, library;
  std::span<const Member> members = {};  // only those that need a description
};

std::string WriteBinaryRecord(const json::Value& record, const BinaryClass& type);
// Returns null if the file's record is of another class. Throws a core::Error if the file is damaged.
json::Value ReadBinaryRecord(std::string_view file, const BinaryClass& type);

// A file with one record in this format.
template <class T>
class FileManager {
 public:
  FileManager(std::filesystem::path file, const BinaryClass& type) : _file(std::move(file)), _type(type) {}

  std::optional<T> LoadFile() const {  // nullopt if the file is missing or unreadable
    try {
      const auto content = core::ReadFile(_file);
      const json::Value record = content ? ReadBinaryRecord(*content, _type) : json::Value();
      if (!record.IsNull()) return json::Read<T>(record);
    } catch (const std::exception& error) {
      logging::Debug("{file} can't be read: {reason}", {_file.string(), error.what()});
    }
    return std::nullopt;
  }
  void SaveFile(const T& data) const { core::ReplaceFile(_file, WriteBinaryRecord(json::From(data), _type)); }
  void DeleteFile() const { std::filesystem::remove(_file); }

 private:
  const std::filesystem::path _file;
  const BinaryClass _type;
};

}  // namespace foundation
