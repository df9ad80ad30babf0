#include "backend/call_printer.h"

namespace backend {

void CallPrinter::Print(const Crowd& crowd, const std::function<json::Value()>& line, size_t most) {
  if (!_print) return;
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  const int64_t second = std::chrono::duration_cast<std::chrono::seconds>(now).count();
  const std::lock_guard lock(_mutex);
  if (std::exchange(_second, second) != second) {
    _printed.clear();
    _printedInAll = 0;
    if (const int64_t leftOut = std::exchange(_leftOut, 0))
      _print(json::Write(json::Object({{"leftOut", leftOut}})));
  }
  size_t& printed = _printed[crowd];
  if (printed < most && _printedInAll < kMaxBytesPerSecond) {
    const std::string text = json::Write(line());
    const bool fitsCrowd = text.size() <= most - printed;
    if (fitsCrowd && text.size() <= kMaxBytesPerSecond - _printedInAll) {
      printed += text.size();
      _printedInAll += text.size();
      return _print(text);
    }
    // Treats the limit as reached for the rest of this second, so that no further lines are built in vain.
    if (fitsCrowd)
      _printedInAll = kMaxBytesPerSecond;
    else
      printed = most;
  }
  ++_leftOut;
}

}  // namespace backend
