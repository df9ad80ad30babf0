/*
 * Keeps a network-based time by adding a stored offset to the device's clock. The constructor
 * restores the offset if the boot time still matches; later, Update polls the sources after each
 * SyncClock and adopts the first time it finds. CheckTime withdraws the validity when the boot
 * time has moved, and UtcNow then falls back to the last valid time. The saved preferences carry
 * this state across restarts.
 */
#include "foundation/time/trusted_clock.h"

#include "engine/core/application.h"
#include "engine/core/environment.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "foundation/time/time_source.h"
#include "foundation/time/time_span_text.h"

namespace foundation {

using core::DateTime;
using core::Preferences;
using core::TimeSpan;

TimeSpan TrustedClock::ReadUptime() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  // A TimeSpan tick is 100 nanoseconds.
  return std::chrono::seconds(time.tv_sec) + TimeSpan(time.tv_nsec / 100);
}

TrustedClock::TrustedClock(Keys keys, std::vector<std::shared_ptr<ITimeSource>> sources, Device device)
    : _keys(std::move(keys)), _sources(std::move(sources)), _device(std::move(device)) {
  // Without a stored boot time, Min makes IsSameBoot fail, so a stored offset is ignored.
  _lastTrustableBootTime = DateTime::Parse(Preferences::GetText(_keys.boot)).value_or(DateTime::Min);
  const auto offset = ParseTimeSpan(Preferences::GetText(_keys.serverOffset));
  if (offset && IsSameBoot()) {
    _serverOffset = *offset;
    // Set directly, without the event: nobody can have subscribed during construction.
    _validated = true;
    SaveLastValidTime();
  }
  core::Application::PauseChanged.Add<&TrustedClock::OnPause>(this);
  _step = core::Frame::Add(core::Phase::Update, "trusted time", [this] { Update(); });
}

DateTime TrustedClock::UtcNow() const {
  return _validated ? _device.utcNow() + _serverOffset : LastValidTime();
}

DateTime TrustedClock::LastValidTime() const {
  // Read once and then cached. If nothing is stored, the device's time at the first call is kept,
  // so the result stands still in that case too.
  if (!_latestValidTime) {
    const auto stored = DateTime::Parse(Preferences::GetText(_keys.latestValidTime));
    _latestValidTime = stored ? stored->ToUtc() : _device.utcNow();
  }
  return *_latestValidTime;
}

void TrustedClock::SaveLastValidTime() {
  if (!_validated) return;
  _latestValidTime = UtcNow();
  Preferences::SetText(_keys.latestValidTime, _latestValidTime->Format("O"));
}

void TrustedClock::SetValidated(bool validated) {
  // Raised before the assignment, so a handler that calls UtcNow still gets the time of the old
  // state.
  if (validated != _validated) ValidationChanged(validated);
  _validated = validated;
}

bool TrustedClock::IsSameBoot() const {
  // Device time minus uptime stays constant while the clock runs undisturbed: 12:00 after 2 hours
  // and 13:00 after 3 hours both give 10:00. A reboot or a changed clock moves it. Ten seconds
  // leave room for small corrections.
  const TimeSpan moved = BootTime() - _lastTrustableBootTime;
  return std::chrono::abs(moved) < std::chrono::seconds(10);
}

void TrustedClock::CheckTime() {
  if (_validated && !IsSameBoot()) SetValidated(false);
}

void TrustedClock::SyncClock() {
  // Stays set until a source has answered, so Update keeps polling each frame.
  _waitingClock = true;
  for (const auto& source : _sources) source->Sync();
}

void TrustedClock::Update() {
  // True in the first frame only, because exchange sets the flag while returning its old value.
  if (!std::exchange(_hasStarted, true)) {
    CheckTime();
    SyncClock();
  }
  if (_waitingClock) AdoptServerTime();
  // Limits writes to one per ten minutes of valid time while the program runs.
  if (_validated && UtcNow() - LastValidTime() > std::chrono::minutes(10)) SaveLastValidTime();
}

void TrustedClock::AdoptServerTime() {
  std::optional<DateTime> serverTime;
  for (const auto& source : _sources)
    if (!serverTime) serverTime = source->ServerTime();
  if (!serverTime) return;
  // A server time of 12:05 at a device time of 12:00 gives +5 minutes. This must precede
  // SetValidated, after which UtcNow uses the offset.
  _serverOffset = *serverTime - _device.utcNow();
  _waitingClock = false;
  SetValidated(true);
  // The offset holds for this boot time only, so the two are stored together.
  _lastTrustableBootTime = BootTime();
  Preferences::SetText(_keys.boot, _lastTrustableBootTime.Format());
  Preferences::SetText(_keys.serverOffset, ToText(_serverOffset));
  Preferences::Save();
  SaveLastValidTime();
}

void TrustedClock::OnPause(bool paused) {
  if (!paused) {
    if (!_validated) SyncClock();
    CheckTime();
  }
  // Comes after the check, so that on resuming, a time based on a changed clock isn't stored.
  SaveLastValidTime();
}

// The address "ntp" has no host if the online services run on this machine. Tests can shift the services'
// clock, and the game's clock must agree with it.
static std::vector<std::shared_ptr<ITimeSource>> Sources() {
  std::vector<core::Environment::Address> servers{core::Environment::At("ntp")};
  // An empty list makes the NTP source do nothing, which leaves the web server as the one source.
  if (servers.front().host.empty()) servers.clear();
  return {MakeNtpClock(std::move(servers)), MakeHttpClock(core::Environment::At("time").Url())};
}

TrustedClock& SafeDateTime::Clock() {
  // Never deleted, so code that runs during exit can still use it. The three strings fill Keys in
  // the order of its fields.
  static auto* clock = new TrustedClock(
      {"SafeDateTime_ServerOffset", "SafeDateTime_LatestValidTime", "SafeDateTimeBoot"}, Sources(), {});
  return *clock;
}

static std::unique_ptr<TrustedClock> appClock;

void AppDateTime::Initialize() {
  // Further calls keep the existing clock and its state.
  if (!appClock)
    appClock = std::make_unique<TrustedClock>(
        TrustedClock::Keys{"AppDateTimeServerOffset", "AppDateTime_LatestValidTime", "AppDateTimeBoot"},
        Sources(), TrustedClock::Device{});
}
TrustedClock& AppDateTime::Clock() {
  Initialize();
  return *appClock;
}
// Reading the time doesn't create the clock, unlike Clock().
DateTime AppDateTime::UtcNow() { return appClock ? appClock->UtcNow() : DateTime::Now(); }
bool AppDateTime::Validated() { return appClock && appClock->Validated(); }

}  // namespace foundation
