#pragma once

#include "engine/core/event.h"

namespace core {

// Errors that nobody caught and that end the program.
class UnhandledErrors {
 public:
  // Called right before the end, on the thread that failed. Nothing posted or awaited runs any more.
  [[nodiscard]] static Connection Listen(std::function<void(const std::exception& error)> listener);
};

}  // namespace core
