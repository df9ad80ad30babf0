/*
 * Turns structured log lines into readable ones and keeps the latest for display. The listener
 * that LogHistory sets up runs for each logged line, reads it and appends it to the mutex-guarded
 * state. Count, Lines and Clear take the same mutex, and Lines returns a copy.
 */
#include "devtools/menu/screen_log.h"

#include "engine/core/json.h"
#include "engine/core/log_listener.h"
#include "engine/core/text.h"

namespace devtools {

static std::string TimeOfDay() {
  const time_t now = std::time(nullptr);
  tm local;
  localtime_r(&now, &local);
  std::array<char, 16> text;
  std::strftime(text.data(), text.size(), "%I:%M:%S", &local);
  return text.data();
}

ScreenLog ReadLogLine(logging::Level level, std::string_view line) {
  const json::Value entry = json::Parse(line);
  std::string message = entry.At("msg").Text();
  for (const auto& [name, value] : entry.Members()) {
    const std::string hole = "{" + std::string(name);
    const size_t at = message.find(hole);
    const size_t end = at == std::string::npos ? at : message.find('}', at);
    // The name must end where the match does: for a member "id", "{id}" and "{id:000}" are
    // replaced up to the brace, but "{idle}" is left alone.
    if (end == std::string::npos || (message[at + hole.size()] != '}' && message[at + hole.size()] != ':'))
      continue;
    message.replace(at, end + 1 - at, value.IsText() ? value.Text() : json::Write(value));
  }
  const bool hasTrace = level >= logging::Level::Error && entry["@x"].IsText();
  return {TimeOfDay(), std::move(message), level, hasTrace ? entry["@x"].Text() : ""};
}

LogHistory::LogHistory() {
  _listening = logging::Listen([state = _state](logging::Level level, std::string_view line) {
    ScreenLog read = ReadLogLine(level, line);
    const std::lock_guard lock(state->mutex);
    state->lines.push_back(std::move(read));
    if (state->lines.size() > Most) state->lines.pop_front();
    ++state->count;
  });
}

int64_t LogHistory::Count() const {
  const std::lock_guard lock(_state->mutex);
  return _state->count;
}

std::deque<ScreenLog> LogHistory::Lines() const {
  const std::lock_guard lock(_state->mutex);
  return _state->lines;
}

void LogHistory::Clear() {
  const std::lock_guard lock(_state->mutex);
  _state->lines.clear();
  // Counted like a new line, so that whoever compares counts notices the clearing too.
  ++_state->count;
}

}  // namespace devtools
