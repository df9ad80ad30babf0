#pragma once

#include "foundation/client/haptic_step.h"

namespace configuration {
struct HapticsConfiguration;
}

namespace configuration {
struct AhapPattern;
}

namespace foundation {

// Which vibrations are on and how they feel. These defaults apply until the player has logged in.
struct HapticConfig {
  bool GameplayEnabled = true, UiEnabled = true, RewardsEnabled = true, GachaEnabled = true,
       TrophyRoadEnabled = true, PopABarrelEnabled = true, BullseyeEnabled = true, BossModeEnabled = true;
  int32_t MaxDisabledAndroidApi = 32;  // the highest API level without vibrations
  bool UsePackageHaptics = false;      // false: no vibrations, and no switch for them in the settings
  float ErrorMax = 1;                  // the radial error of the worst strokes
  float GoodStrokeMaxError = 0.65f;    // as a share of ErrorMax

  HapticPattern GoodStroke{{false, 1, 0.1f}};
  HapticPattern BadStroke{{true, 0.7f, 0.45f, 0.12f}};
  HapticPattern CriticalStroke{{false, 1, 0.3f}, {false, 1, 0.3f, 0, 0.014f}};
  HapticPattern UiButtonClick{{false, 0.53f, 0.9f}};
  HapticPattern Coins{{false, 0.6f, 0.9f}};
  HapticPattern GachaReveal{{false, 1, 0.3f}, {false, 0.7f, 0.9f, 0, 0.05f}};
  HapticPattern GachaScroll{{false, 0.5f, 0.9f}};
  HapticPattern TrophyMilestone{{false, 1, 0.5f}};
  HapticPattern BullseyeHit{{false, 0.83f, 0.9f}};
  HapticPattern GiantGrow{{false, 0.9f, 0.3f}};
  HapticPattern GiantShrink{{false, 0.6f, 0.5f}};

  static HapticConfig& Current();

  // Applies the remote configuration. Call HapticService::InvalidateDriver afterwards.
  void ApplyFrom(const configuration::HapticsConfiguration& remote, bool isAndroid = true);

  static HapticPattern Resolve(const std::optional<configuration::AhapPattern>& remote,
                               const HapticPattern& byDefault, bool isAndroid, float androidScale);
  static HapticPattern ParseAhap(const std::optional<configuration::AhapPattern>& remote,
                                 const HapticPattern& fallback);
};

}  // namespace foundation
