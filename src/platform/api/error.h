#pragma once

#include "engine/core/ordered_map.h"

namespace platform {

// An error from a service, which the game recognises by its code.
struct Error {
  std::string Code, Message;
  core::OrderedMap<std::string, std::string> Metadata;

  bool operator==(const Error& other) const { return Code == other.Code && Message == other.Message; }

  std::string ToString() const {  // a line, and one more for each detail
    std::string text = "Error: [" + Code + "] " + Message;
    for (const auto& [key, value] : Metadata) text += "\n- " + key + ": " + value;
    return text;
  }
};

}  // namespace platform
