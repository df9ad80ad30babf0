#include "foundation/device/engine_logger.h"

namespace foundation {

std::string EngineLogger::Sanitize(std::string_view text) {
  const auto isWord = [](uint8_t c) { return std::isalnum(c) || c == '_'; };
  std::string numbered;
  int32_t number = 0;
  while (!text.empty()) {
    const size_t open = std::min(text.find('{'), text.size());
    numbered += text.substr(0, open);
    text.remove_prefix(open);
    if (text.empty()) break;
    const size_t end =
        static_cast<size_t>(std::find_if_not(text.begin() + 1, text.end(), isWord) - text.begin());
    if (end > 1 && end < text.size() && text[end] == '}') {
      numbered += '{' + std::to_string(number++) + '}';
      text.remove_prefix(end + 1);
    } else {
      numbered += '{';
      text.remove_prefix(1);
    }
  }
  return numbered;
}

std::string EngineLogger::Format(std::string_view message, Values values) {
  return values.size() == 0 ? std::string(message) : core::FormatPositional(Sanitize(message), values);
}

void EngineLogger::Write(core::LogType type, std::string_view message, Values values) {
  core::EngineLog::Write(type, Format(message, values) + "\n Fields: ");
}

void EngineLogger::LogError(std::string_view message, const std::exception& exception, Values values) const {
  core::EngineLog::Write(core::LogType::Error,
                         Format(message, values) + ". Exception: " + exception.what() + "\n Fields ");
}

}  // namespace foundation
