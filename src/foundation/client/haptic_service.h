#pragma once

#include "foundation/client/haptic_step.h"

namespace foundation {

class IHapticDriver;

// Plays short vibrations for events of the game. No-op where vibrations are off or unsupported.
class HapticService {
 public:
  // The player's own setting, which is remembered.
  static bool Enabled();
  static void SetEnabled(bool enabled);

  static void PlayStroke(float radialError);  // the swipe's error: precise swipes feel better
  static void PlayCriticalStroke();
  static void PlayUiClick();
  static void PlayCoin();
  static void PlayGachaReveal();
  static void PlayGachaScroll();
  static void PlayAcademyPullTick();
  static void PlayAcademyBarComplete();
  static void PlayTrophyMilestone();
  static void PlayTrophyProgress(float duration);
  static void PlayPopABarrelGood();
  static void PlayPopABarrelBad();
  static void PlayBullseyeHit();
  static void PlayGiantGrow();
  static void PlayGiantShrink();

  static bool CanPlay();
  // These play a single tap, or a vibration of `duration` seconds. Intensity and sharpness are from 0 to 1.
  static void Transient(float intensity, float sharpness);
  static void Continuous(float intensity, float sharpness, float duration);
  // Returns false if `key` was played less than `minInterval` real seconds ago.
  static bool ThrottledTransient(std::string_view key, float intensity, float sharpness, float minInterval);
  // Plays a whole pattern. With a `throttleKey`, does so only once in `minInterval` seconds.
  static void PlayAhap(const HapticPattern& steps, std::string_view throttleKey = {}, float minInterval = 0);
  static void PlayStep(const HapticStep& step);

  static bool NewFeatureEnabled();  // whether the settings have a switch for vibrations
  static bool HapticsAllowedOnDevice();
  static bool SupportsControllableIntensity();
  static IHapticDriver& Driver();
  static void SetDriver(std::unique_ptr<IHapticDriver> driver);  // replaces the device's own driver
  static void SetDeviceApiLevel(int32_t level);
  static void InvalidateDriver();  // call when the configuration has changed
  static std::string CapabilityReport();
  static void Reset();  // to the state at the program's start
};

}  // namespace foundation
