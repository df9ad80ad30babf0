#pragma once

namespace match {

// Runs an action on the main thread after a number of seconds. With 0, it runs in the main loop's next pass,
// never at once.
using RunLater = std::function<void(std::function<void()> action, float afterSeconds)>;

}  // namespace match
