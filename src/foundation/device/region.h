#pragma once

namespace foundation {

// The device's country and language, read again when the program comes back from a pause.
struct Region {
  static std::string Id();      // "US"
  static std::string Locale();  // "en"
  static std::string TimeZone();
};

}  // namespace foundation
