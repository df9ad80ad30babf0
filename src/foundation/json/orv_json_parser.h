#pragma once

#include "foundation/json/orv_json_object.h"

namespace foundation {

// Maps JSON text onto records and back. Every field must be present unless it is marked json::Optional; null
// is allowed.
class IOrvJsonParser {
 public:
  virtual ~IOrvJsonParser() = default;
  virtual void Configure(bool camelCaseEnabled, bool serializeEnumAsString) = 0;

  template <class T>
  T Deserialize(std::string_view json) const {
    return json::Read<T>(json::Parse(json), Settings());
  }
  OrvJson DeserializeToJsonObject(std::string_view json) const {
    return OrvJsonObject::CreateFromNode(json::Parse(json));
  }
  template <class T>
  std::string Serialize(const T& record) const {  // empty for null
    const json::Value value = json::From(record, Settings());
    return value.IsNull() ? "" : json::Write(value);
  }

 private:
  virtual const json::Options& Settings() const = 0;
};

class OrvJsonParser final : public IOrvJsonParser {
 public:
  void Configure(bool camelCaseEnabled, bool serializeEnumAsString) override {
    _serializerSettings = json::Complete;
    if (camelCaseEnabled) _serializerSettings.naming = json::Naming::LowerCamel;
    _serializerSettings.enumNames = serializeEnumAsString;
  }

 private:
  const json::Options& Settings() const override { return _serializerSettings; }

  json::Options _serializerSettings = json::Complete;
};

// The parser of the whole process.
struct OrvJsonManager {
  static IOrvJsonParser& Instance() {
    static OrvJsonParser instance;
    return instance;
  }
  static void Configure(bool camelCaseEnabled, bool serializeEnumAsString) {
    Instance().Configure(camelCaseEnabled, serializeEnumAsString);
  }
};

}  // namespace foundation
