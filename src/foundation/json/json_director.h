#pragma once

#include "foundation/json/json_processor.h"

namespace foundation {

// Stands in for a processor: reads and writes only empty objects.
class NullJsonProcessor final : public IJsonProcessor {
 public:
  using IJsonProcessor::DeserializeObject;
  using IJsonProcessor::SerializeObject;
  std::string SerializeObject(const json::Value&) const override { return "{}"; }
  json::Value DeserializeObject(std::string_view) const override { return json::Object(); }

 private:
  void DeserializeInto(std::string_view, const json::Type&, void*) const override {}
};

// Provides the program's one processor, and empty JSON values.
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

// Turns an object's direct members into texts, for readers that expect these: 5 becomes "5", true "True",
// null "". Nested objects and arrays stay as they are. Returns null for empty objects and all other values.
json::Value ToOrvJson(const json::Value& object);
std::vector<json::Value> ToOrvJson(std::span<const json::Value> array);  // null for each that isn't an object

}  // namespace foundation
