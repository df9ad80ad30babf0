/*
 * Splits a vibration between the gamepad's two motors by its sharpness: intensity 0.8 at sharpness
 * 0.25 gives 0.6 and 0.2.
 */
#include "foundation/client/haptic_driver.h"

#include "engine/core/log.h"
#include "foundation/client/gamepad_input.h"

namespace foundation {

void PackageHapticDriver::Continuous(float intensity, float sharpness, float duration) {
  constexpr float kShortestFelt = 0.03f;  // motors need that long to start
  // This is also null while GamepadInput is switched off, and the vibration is then just logged.
  if (GamepadInput::Current())
    input::Gamepad::Rumble(intensity * (1 - sharpness), intensity * sharpness,
                           std::max(duration, kShortestFelt));
  else
    logging::Debug("Vibration of {intensity}/{sharpness} for {seconds} s", {intensity, sharpness, duration});
}

}  // namespace foundation
