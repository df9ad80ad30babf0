#pragma once

#include "engine/core/json.h"

namespace metagame {

// Returns content/metagame/<name>.json in the form in which the back end sends it.
inline json::Value ShippedDocument(const std::string& name) {
  return json::Object({{"hash", "h"}, {"content", json::ParseFile("content/metagame/" + name + ".json")}});
}

}  // namespace metagame
