#pragma once

#include "engine/core/fields.h"
#include "engine/core/files.h"

namespace platform {

class InvalidFilePersistencyParametersException : public core::Argument {
 public:
  using Argument::Argument;
};

// One record in one JSON file. Errors of the disk and the JSON reader are thrown.
class FilePersistency {
 public:
  explicit FilePersistency(std::filesystem::path file) : _file(std::move(file)) {
    if (_file.empty() || _file.native().find('\0') != std::string::npos)
      throw InvalidFilePersistencyParametersException(
          "Error trying to create new FilePersistency with parameters: filepath: `" + _file.string() +
          "`, serializer: `JsonSerializer`");
  }

  template <class T>
  std::optional<T> Read() const {  // none when there is no file
    const auto text = core::ReadFile(_file);
    if (!text) return std::nullopt;
    return json::Read<T>(json::Parse(*text, _file.string()), json::Lenient, _file.string());
  }

  template <class T>
  void Write(const T& record) const {
    core::ReplaceFile(_file, json::Write(json::From(record)));
  }

  void Delete() const { std::filesystem::remove(_file); }

 private:
  const std::filesystem::path _file;
};

}  // namespace platform
