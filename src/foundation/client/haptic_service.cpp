/*
 * Turns game events into vibrations. An event method checks its switches in the configuration and
 * usually passes a pattern to PlayAhap, which throttles it by key and plays its steps at once or
 * through MainThreadDispatcher. Each step ends in Transient or Continuous, which ask CanPlay,
 * bring the values into range and call the driver. The driver, the times of the last plays and the
 * device's API level live in one shared State, while the patterns and switches come from
 * HapticConfig.
 */
#include "foundation/client/haptic_service.h"

#include "engine/core/numbers.h"
#include "engine/core/preferences.h"
#include "engine/core/time.h"
#include "engine/device/information.h"
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_driver.h"
#include "foundation/tasks/main_thread_dispatcher.h"

namespace foundation {
namespace {

constexpr std::string_view kEnabled = "haptics_enabled";

struct State {
  std::unique_ptr<IHapticDriver> driver;
  std::map<std::string, double, std::less<>> lastPlayed;  // by throttle key
  // Read when a State is built, so Reset reads it again and drops a level given to
  // SetDeviceApiLevel.
  int32_t apiLevel = device::Information().apiLevel;
};

// Built at the first call and never deleted, so it can still be used while other static objects
// are being destroyed.
State& Now() {
  static auto* state = new State;
  return *state;
}

HapticConfig& Config() { return HapticConfig::Current(); }

// Also records the play: a false result stores the current time for the key, so ask only when a
// play will follow. A refused call leaves the time alone and therefore can't postpone the next
// play. With an interval of 0.03 and a call each 20 ms, the plays come at 0, 40 and 80 ms.
// Unscaled time keeps the interval the same when the game is slowed or paused.
bool IsTooSoon(std::string_view key, float minInterval) {
  auto& played = Now().lastPlayed;
  const double now = core::Time::UnscaledNow();
  const auto last = played.find(key);
  if (last == played.end()) {
    played.emplace(key, now);
    return false;
  }
  if (now - last->second < minInterval) return true;
  last->second = now;
  return false;
}

// An empty pattern gives a tap of zero intensity, so callers can read the first step without a
// check.
HapticStep FirstStep(const HapticPattern& pattern) {
  return pattern.empty() ? HapticStep{false, 0, 0} : pattern.front();
}

}  // namespace

// A player who has never chosen gets 1, which means on. Any stored value other than 1 means off.
bool HapticService::Enabled() { return core::Preferences::GetInt(kEnabled, 1) == 1; }
void HapticService::SetEnabled(bool enabled) {
  core::Preferences::SetInt(kEnabled, enabled);
  core::Preferences::Save();
}

// Chooses a driver when there is none: at first use, after InvalidateDriver or Reset, or after
// SetDriver was given null. The choice then stays, even if UsePackageHaptics changes. The returned
// reference ends with the next call that replaces or drops the driver.
IHapticDriver& HapticService::Driver() {
  auto& driver = Now().driver;
  if (!driver && Config().UsePackageHaptics) driver = std::make_unique<PackageHapticDriver>();
  if (!driver) driver = std::make_unique<NullHapticDriver>();
  return *driver;
}

void HapticService::SetDriver(std::unique_ptr<IHapticDriver> driver) { Now().driver = std::move(driver); }
void HapticService::SetDeviceApiLevel(int32_t level) { Now().apiLevel = level; }
void HapticService::InvalidateDriver() { Now().driver.reset(); }
void HapticService::Reset() {
  Now() = {};
  Config() = {};
}

bool HapticService::NewFeatureEnabled() { return Config().UsePackageHaptics; }
// The limit itself is still excluded: with a maximum of 28, level 28 is refused and 29 is allowed.
bool HapticService::HapticsAllowedOnDevice() { return Config().MaxDisabledAndroidApi < Now().apiLevel; }
bool HapticService::SupportsControllableIntensity() { return Driver().SupportsControllableIntensity(); }
// The player's setting comes first, so no driver is created here while vibrations are switched
// off.
bool HapticService::CanPlay() { return Enabled() && Driver().IsSupported() && HapticsAllowedOnDevice(); }

void HapticService::Transient(float intensity, float sharpness) {
  if (CanPlay()) Driver().Transient(core::Clamp01(intensity), core::Clamp01(sharpness));
}

void HapticService::Continuous(float intensity, float sharpness, float duration) {
  if (CanPlay())
    Driver().Continuous(core::Clamp01(intensity), core::Clamp01(sharpness), std::max(0.f, duration));
}

bool HapticService::ThrottledTransient(std::string_view key, float intensity, float sharpness,
                                       float minInterval) {
  // CanPlay must come before IsTooSoon, which would otherwise use up the key's interval for a tap
  // that isn't played. False therefore also means that vibrations can't play now.
  if (!CanPlay() || IsTooSoon(key, minInterval)) return false;
  Transient(intensity, sharpness);
  return true;
}

void HapticService::PlayAhap(const HapticPattern& steps, std::string_view throttleKey, float minInterval) {
  // These tests come before the throttle, so an empty or blocked pattern doesn't use up the key's
  // interval. The throttle applies to the pattern as a whole and not to its steps.
  if (steps.empty() || !CanPlay()) return;
  if (!throttleKey.empty() && IsTooSoon(throttleKey, minInterval)) return;
  for (const HapticStep& step : steps) {
    // Delays count from this call and not from the previous step: times of 0, 0.1 and 0.25 play
    // now, after 0.1 s and after 0.25 s. A delayed step is copied, because the pattern may be gone
    // or changed by then. It passes CanPlay again when it is due, so switching vibrations off
    // silences the rest of a pattern.
    if (step.Time <= 0)
      PlayStep(step);
    else
      MainThreadDispatcher::DispatchAfter(step.Time, [step] { PlayStep(step); });
  }
}

void HapticService::PlayStep(const HapticStep& step) {
  if (step.Continuous)
    Continuous(step.Intensity, step.Sharpness, step.Duration);
  else
    Transient(step.Intensity, step.Sharpness);
}

void HapticService::PlayStroke(float radialError) {
  const HapticConfig& config = Config();
  if (!config.GameplayEnabled) return;
  // The sign of the error doesn't matter. With ErrorMax 0.5, an error of -0.1 becomes 0.2, which
  // is good if GoodStrokeMaxError is 0.25. Without a positive ErrorMax there is no division and
  // the error counts as 0.
  const float error = config.ErrorMax > 0 ? core::Clamp01(std::abs(radialError) / config.ErrorMax) : 0;
  PlayAhap(error <= config.GoodStrokeMaxError ? config.GoodStroke : config.BadStroke);
}

void HapticService::PlayCriticalStroke() {
  if (NewFeatureEnabled() && Config().GameplayEnabled) PlayAhap(Config().CriticalStroke);
}
void HapticService::PlayUiClick() {
  if (NewFeatureEnabled() && Config().UiEnabled) PlayAhap(Config().UiButtonClick, "ui_click", 0.03f);
}
void HapticService::PlayCoin() {
  if (NewFeatureEnabled() && Config().RewardsEnabled) PlayAhap(Config().Coins, "coins", 0.03f);
}
void HapticService::PlayGachaReveal() {
  if (NewFeatureEnabled() && Config().GachaEnabled) PlayAhap(Config().GachaReveal);
}
void HapticService::PlayGachaScroll() {
  if (NewFeatureEnabled() && Config().GachaEnabled) PlayAhap(Config().GachaScroll, "gacha_scroll", 0.03f);
}
// Borrows only the intensity of the first trophy step; the sharpness is fixed. The switch is still
// the gacha one.
void HapticService::PlayAcademyPullTick() {
  if (NewFeatureEnabled() && Config().GachaEnabled)
    ThrottledTransient("academy_pull_tick", FirstStep(Config().TrophyMilestone).Intensity, 0.8f, 0.03f);
}
void HapticService::PlayAcademyBarComplete() {
  if (NewFeatureEnabled() && Config().GachaEnabled)
    PlayAhap(Config().GachaReveal, "academy_bar_complete", 0.1f);
}
void HapticService::PlayTrophyMilestone() {
  if (NewFeatureEnabled() && Config().TrophyRoadEnabled)
    PlayAhap(Config().TrophyMilestone, "trophy_milestone", 0.04f);
}
// Holds half the intensity of the first milestone step for the whole duration, so 0.8 becomes 0.4.
// The step's own time and duration are ignored.
void HapticService::PlayTrophyProgress(float duration) {
  const HapticStep step = FirstStep(Config().TrophyMilestone);
  if (NewFeatureEnabled() && duration > 0 && Config().TrophyRoadEnabled)
    Continuous(step.Intensity / 2, step.Sharpness, duration);
}
// Borrows the swipe patterns but has its own switch. Good and bad use separate keys, so neither
// holds back the other.
void HapticService::PlayPopABarrelGood() {
  if (NewFeatureEnabled() && Config().PopABarrelEnabled) PlayAhap(Config().GoodStroke, "pab_good", 0.03f);
}
void HapticService::PlayPopABarrelBad() {
  if (NewFeatureEnabled() && Config().PopABarrelEnabled) PlayAhap(Config().BadStroke, "pab_bad", 0.15f);
}
void HapticService::PlayBullseyeHit() {
  if (NewFeatureEnabled() && Config().BullseyeEnabled) PlayAhap(Config().BullseyeHit, "bullseye_hit", 0.03f);
}
void HapticService::PlayGiantGrow() {
  if (Config().BossModeEnabled) PlayAhap(Config().GiantGrow);
}
void HapticService::PlayGiantShrink() {
  if (Config().BossModeEnabled) PlayAhap(Config().GiantShrink);
}

// Asking for the report creates the driver if there is none yet. Three of the entries repeat the
// same answer about controllable intensity, and the level shown is the one set by
// SetDeviceApiLevel, if any.
std::string HapticService::CapabilityReport() {
  const auto text = [](bool value) { return value ? "true" : "false"; };
  const IHapticDriver& driver = Driver();
  const bool controllable = driver.SupportsControllableIntensity();
  std::string report = "driver=" + std::string(driver.Name());
  report += std::string(", supported=") + text(driver.IsSupported());
  report += std::string(", controllableIntensity=") + text(controllable);
  report += std::string(", allowed=") + text(HapticsAllowedOnDevice());
  report += std::string(", enabled=") + text(Enabled());
  report += ", maxDisabledAndroidApi=" + std::to_string(Config().MaxDisabledAndroidApi);
  report += std::string(", usePackageHaptics=") + text(Config().UsePackageHaptics);
  report += ", sdk=" + std::to_string(Now().apiLevel);
  report += std::string(", amplitudeControl=") + text(controllable);
  return report + ", advancedRequirements=" + text(controllable);
}

}  // namespace foundation
