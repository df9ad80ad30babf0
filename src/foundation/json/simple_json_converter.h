#pragma once

#include "foundation/json/orv_json_object.h"

namespace foundation {

// Server answers for code that reads mapped objects. Numbers and booleans directly under the object become
// texts, which typed reads convert back; whatever lies deeper stays as it is.
struct SimpleJsonConverter {
  static OrvJson ToOrvJson(const json::Value& jsonObject);  // null for null and for an object without members
  static std::vector<OrvJson> ToOrvJsonArray(
      const json::Value& jsonArray);  // null in place of what is no object
};

}  // namespace foundation
