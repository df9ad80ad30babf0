#pragma once

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/log.h"

// Records in files of the binary format [MS-NRBF]. They are read and written through their field lists; a BinaryClass
// adds what such files say besides:
//
//   constexpr BinaryClass kAction{"Journeys.Action", "Journeys"};
//   constexpr BinaryClass::Member kParts[] = {{"Queue", BinaryClass::List, &kAction}};
//   const FileManager<ActionFile> file(path, {"Journeys.ActionFile", "Journeys", kParts});

namespace foundation {

struct BinaryClass {
  // Numbers of 32 bits, booleans and texts speak for themselves.
  enum Form : uint8_t { Record, Array, List, Map, Date };  // maps have texts as keys
  struct Member {
    std::string_view name;  // the field's key
    Form form;
    const BinaryClass* of = nullptr;  // the record it is or holds; null: texts
  };

  std::string_view name, library;
  std::span<const Member> members = {};  // those that need it
};

std::string WriteBinaryRecord(const json::Value& record, const BinaryClass& type);
// Null when the file holds a record of another class. A damaged one is a core::Error.
json::Value ReadBinaryRecord(std::string_view file, const BinaryClass& type);

// One record in one such file.
template <class T>
class FileManager {
 public:
  FileManager(std::filesystem::path file, const BinaryClass& type) : _file(std::move(file)), _type(type) {}

  std::optional<T> LoadFile() const {  // none when there is no file, or nobody can read it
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
