/*
 * Passes JSON text and values on to the json functions and keeps no state.
 */
#include "foundation/json/json_processor.h"

namespace foundation {

std::string SimpleJsonProcessor::SerializeObject(const json::Value& value) const {
  return json::Write(value);
}

json::Value SimpleJsonProcessor::DeserializeObject(std::string_view json) const { return json::Parse(json); }

void SimpleJsonProcessor::DeserializeInto(std::string_view json, const json::Type& type, void* target) const {
  // Parsing comes first, so text that fails to parse leaves the target untouched.
  type.read(type, json::Place({}, json::Strict), json::Parse(json), target);
}

}  // namespace foundation
