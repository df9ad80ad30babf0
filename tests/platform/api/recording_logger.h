#pragma once

#include "platform/api/i_platform_logger.h"

namespace platform {

// Records lines such as "WARN [Prefix] text", also those of all loggers extended from this one.
class RecordingLogger final : public IPlatformLogger {
 public:
  PlatformLogLevel Level = PlatformLogLevel::Trace;
  std::shared_ptr<std::vector<std::string>> Lines = std::make_shared<std::vector<std::string>>();
  Fields LastFields;  // of the last line logged through this very logger

  PlatformLogLevel LogLevel() const override { return Level; }
  std::string Prefix() const override { return _prefix; }
  std::shared_ptr<IPlatformLogger> Extend() override {
    auto logger = std::make_shared<RecordingLogger>();
    logger->Lines = Lines;
    logger->Level = Level;
    logger->_outer = _outer + _prefix + (_prefix.empty() ? "" : " ");
    return logger;
  }
  IPlatformLogger& WithPrefix(std::string prefix) override {
    _prefix = std::move(prefix);
    return *this;
  }
  IPlatformLogger& WithFields(const Fields&) override { return *this; }
  void Write(PlatformLogLevel level, const std::exception* exception, const Message& message,
             std::span<const core::Token> objects, const Fields& fields) noexcept override {
    LastFields = fields;
    std::string line = ToUpperString(level) + " " + _outer + _prefix + (_prefix.empty() ? "" : " ");
    line += core::FormatPositional(message.text, objects);
    if (exception) line += std::string(" | ") + exception->what();
    Lines->push_back(std::move(line));
  }

 private:
  std::string _outer, _prefix;
};

}  // namespace platform
