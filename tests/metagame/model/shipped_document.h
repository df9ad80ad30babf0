#pragma once

#include "engine/core/json.h"

namespace metagame {

// As the back end serves it: content/metagame/<name>.json.
inline json::Value ShippedDocument(const std::string& name) {
  return json::Object({{"hash", "h"}, {"content", json::ParseFile("content/metagame/" + name + ".json")}});
}

}  // namespace metagame
