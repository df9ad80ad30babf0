#include "backend/routes.h"

#include "backend/sent_json.h"

namespace backend {

using foundation::TarrowCodes;

const json::Value& Parameters::Get(const char* key, json::Kind kind) const {
  const json::Value* const value = Find(key);
  if (!value || value->GetKind() != kind)
    throw Refusal(TarrowCodes::BadRequest, std::string(key) + " is missing or of another kind");
  return *value;
}

const std::string& Parameters::Text(const char* key) const { return Get(key, json::Kind::Text).Text(); }
bool Parameters::Bool(const char* key) const { return Get(key, json::Kind::Bool).Bool(); }
Parameters Parameters::Object(const char* key) const { return Get(key, json::Kind::Object); }

int32_t Parameters::Int(const char* key) const {
  const int64_t number = Get(key, json::Kind::Int).Int();
  if (!std::in_range<int32_t>(number))
    throw Refusal(TarrowCodes::BadRequest, std::string(key) + " is no such number");
  return static_cast<int32_t>(number);
}

bool IsKeepable(const json::Value& value) {
  constexpr int mostLevels = 32;
  constexpr size_t largest = 64 * 1024;
  return !IsNestedDeeper(value, mostLevels) && json::Write(value).size() <= largest;
}

const json::Value& CheckKeepable(const json::Value& sent) {
  if (!IsKeepable(sent)) throw Refusal(TarrowCodes::BadRequest, "this is too much to keep");
  return sent;
}

std::vector<std::string> Parameters::Texts(const char* key) const {
  constexpr size_t most = 5000;  // as many friends as somebody can have elsewhere
  std::vector<std::string> texts;
  std::set<std::string_view> known;
  const json::Value& items = Get(key, json::Kind::Array);
  if (items.Size() > most) throw Refusal(TarrowCodes::BadRequest, std::string(key) + " has too many texts");
  for (const json::Value& item : items.Items()) {
    if (!item.IsText())
      throw Refusal(TarrowCodes::BadRequest, std::string(key) + " has something else than texts");
    if (known.insert(item.Text()).second) texts.push_back(item.Text());
  }
  return texts;
}

}  // namespace backend
