#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/log.h"

namespace liveops {

ENUM(OrvLogLevel, uint8_t, Verbose, Debug, Info, Warning, Error)  // in the order of logging::Level

// The log of the code that connects the game with the ads library. Omits lines below the library's log level.
struct OrvLog {
  static inline std::atomic<OrvLogLevel> Level = OrvLogLevel::Warning;
  static void ApplyNativeLevel(std::string_view text);  // no-op for unknown levels

  static void Debug(const std::string& text, logging::Values values = {}) {
    Write(OrvLogLevel::Debug, text, values);
  }
  static void Info(const std::string& text, logging::Values values = {}) {
    Write(OrvLogLevel::Info, text, values);
  }
  static void Warn(const std::string& text, logging::Values values = {}) {
    Write(OrvLogLevel::Warning, text, values);
  }
  static void Error(const std::string& text, logging::Values values = {}) {
    Write(OrvLogLevel::Error, text, values);
  }

 private:
  static void Write(OrvLogLevel level, const std::string& text, logging::Values values);
};

}  // namespace liveops
