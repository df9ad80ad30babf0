#pragma once

namespace match {

// Runs an action on the main thread after a number of seconds. 0 means the next routine pass, never at once.
using RunLater = std::function<void(std::function<void()> action, float afterSeconds)>;

}  // namespace match
