#pragma once

#include "foundation/json/json_processor.h"

namespace foundation {

// In place of one: keeps nothing and knows nothing.
class NullJsonProcessor final : public IJsonProcessor {
 public:
  using IJsonProcessor::DeserializeObject;
  using IJsonProcessor::SerializeObject;
  std::string SerializeObject(const json::Value&) const override { return "{}"; }
  json::Value DeserializeObject(std::string_view) const override { return json::Object(); }

 private:
  void DeserializeInto(std::string_view, const json::Type&, void*) const override {}
};

// Hands out a program's one processor, and empty documents.
class JsonDirector {
 public:
  const std::shared_ptr<const IJsonProcessor>& GetJsonProcessor() {
    if (!_jsonProcessor) _jsonProcessor = std::make_shared<SimpleJsonProcessor>();
    return _jsonProcessor;
  }
  static json::Value NewIJsonObject() { return json::Object(); }
  static json::Value NewIJsonArray() { return json::Array(); }

 private:
  std::shared_ptr<const IJsonProcessor> _jsonProcessor;
};

// For readers that expect a document's own members as texts: 5 becomes "5", true "True", null "". What lies deeper
// stays as it is. Null for null, and for an object without members.
json::Value ToOrvJson(const json::Value& object);
std::vector<json::Value> ToOrvJson(std::span<const json::Value> array);  // null for each that is no object

}  // namespace foundation
