#pragma once

#include "engine/core/error.h"
#include "engine/core/json.h"

namespace backend {

// Throws unless each prize takes more points than the one before it: back end and games count on this order.
inline void CheckOrder(const json::Value& prizes, const std::string& place, const char* points) {
  const json::Value* former = nullptr;
  for (const json::Value& prize : prizes.Items()) {
    if (former && prize.At(points).Int() <= former->At(points).Int())
      throw core::Format(place + "/" + points + ": " + json::ToText(prize[points]) + " comes after " +
                         json::ToText((*former)[points]));
    former = &prize;
  }
}

}  // namespace backend
