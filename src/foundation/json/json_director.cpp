#include "foundation/json/json_director.h"

namespace foundation {

void SimpleJsonObject::Add(std::string_view key, json::Value value) {
  if (jsonObject.Contains(key)) throw core::DuplicateKey("the JSON object already has " + std::string(key));
  jsonObject.Set(key, std::move(value));
}

bool SimpleJsonObject::TryGetValue(std::string_view key, json::Value& value) const {
  const json::Value* found = jsonObject.Find(key);
  value = found ? *found : json::Value();
  return found != nullptr;
}

json::Value SimpleJsonObject::GetAt(int32_t index) const {
  const auto members = jsonObject.Members();
  if (index < 0 || static_cast<size_t>(index) >= members.size())
    throw core::OutOfRange("the JSON object has no member at " + std::to_string(index));
  return members[index].value;
}

std::vector<std::string> SimpleJsonObject::Keys() const {
  std::vector<std::string> keys;
  for (const json::Member& member : jsonObject.Members()) keys.push_back(member.key);
  return keys;
}

std::vector<json::Value> SimpleJsonObject::Values() const {
  std::vector<json::Value> values;
  for (const json::Member& member : jsonObject.Members()) values.push_back(member.value);
  return values;
}

std::shared_ptr<IJsonProcessor> JsonDirector::GetJsonProcessor() {
  if (!jsonProcessor) jsonProcessor = std::make_shared<SimpleJsonProcessor>();
  return jsonProcessor;
}

}  // namespace foundation
