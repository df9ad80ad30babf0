#pragma once

#include "engine/core/event.h"
#include "engine/core/log.h"

namespace devtools {

// A line of the log as people read it.
struct ScreenLog {
  std::string time, message;
  logging::Level level = logging::Level::Warning;
  std::string stackTrace;  // for errors: what caused them
};

// Reads a line of the log. Placeholders in its message, such as {matchId}, are replaced with their values.
ScreenLog ReadLogLine(logging::Level level, std::string_view line);

// The last lines that the program has logged, on whichever thread.
class LogHistory {
 public:
  static constexpr size_t Most = 500;
  LogHistory();

  int64_t Count() const;  // changes with every line
  std::deque<ScreenLog> Lines() const;
  void Clear();

 private:
  struct State {
    std::mutex mutex;
    std::deque<ScreenLog> lines;
    int64_t count = 0;
  };
  // Shared, as another thread may still be writing when this object is destroyed.
  const std::shared_ptr<State> _state = std::make_shared<State>();
  core::Connection _listening;
};

}  // namespace devtools
