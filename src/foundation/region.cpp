/*
 * Answers questions about the device's region, language and time zone from one shared reading,
 * which is renewed whenever the program resumes.
 */
#include "foundation/region.h"

#include "engine/core/application.h"
#include "engine/device/information.h"

namespace foundation {

static const device::Information& Current() {
  static device::Information information = device::Information::Read();
  // Static, so the first call subscribes once and the subscription lasts.
  static const core::Connection resuming = core::Application::PauseChanged.Add([](bool paused) {
    if (!paused) information = device::Information::Read();
  });
  return information;
}

std::string Region::Id() { return Current().region; }
std::string Region::Locale() { return Current().language; }
std::string Region::TimeZone() { return Current().timeZone; }

}  // namespace foundation
