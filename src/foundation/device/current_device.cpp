#include "foundation/device/current_device.h"

#include "engine/core/application.h"

namespace foundation {

const device::Information& CurrentDevice() {
  static device::Information information = device::Information::Read();
  static const core::Connection resuming = core::Application::PauseChanged.Add([](bool paused) {
    if (!paused) information = device::Information::Read();
  });
  return information;
}

}  // namespace foundation
