#pragma once

#include "engine/core/date_time.h"
#include "engine/core/event.h"

namespace foundation {

class ITimeSource;

// A time that the player can't change. The clock learns from the network how far the device's clock is off,
// and stores this offset. After a restart of the program, the offset is valid only if the device has neither
// rebooted nor had its clock changed. Until it is valid again, time stands still at the last valid moment.
class TrustedClock : public core::Object {
 public:
  struct Device {
    std::function<core::DateTime()> utcNow = core::DateTime::Now;
    std::function<core::TimeSpan()> uptime = ReadUptime;
  };
  // The preferences' keys.
  struct Keys {
    std::string serverOffset, latestValidTime, boot;
  };

  // If several sources have answered, the first in the list counts. From now on, the clock updates itself
  // each frame.
  TrustedClock(Keys keys, std::vector<std::shared_ptr<ITimeSource>> sources, Device device);

  core::DateTime UtcNow() const;
  bool Validated() const { return _validated; }
  core::DateTime LastValidTime() const;
  core::Event<bool> ValidationChanged;  // raised before Validated changes, with the new value

  void SyncClock();
  void CheckTime();  // call after a pause: the device's clock may have been changed
  void SaveLastValidTime();

  static core::TimeSpan ReadUptime();  // includes the time that the device slept

 private:
  void Update();
  void AdoptServerTime();
  void OnPause(bool paused);
  void SetValidated(bool validated);
  core::DateTime BootTime() const { return _device.utcNow() - _device.uptime(); }
  bool IsSameBoot() const;

  const Keys _keys;
  const std::vector<std::shared_ptr<ITimeSource>> _sources;
  const Device _device;
  core::TimeSpan _serverOffset{0};
  core::DateTime _lastTrustableBootTime;
  mutable std::optional<core::DateTime> _latestValidTime;
  bool _validated = false, _waitingClock = false, _hasStarted = false;
  core::Connection _step;
};

// The game has two trusted times. They work alike, but each stores its own state.
//
// The time of the platform's services.
struct SafeDateTime {
  static TrustedClock& Clock();  // created when first asked for
  static core::DateTime UtcNow() { return Clock().UtcNow(); }
  static bool Validated() { return Clock().Validated(); }
};

// The time of offers, subscriptions and analytics.
struct AppDateTime {
  static void Initialize();        // call once the program runs
  static TrustedClock& Clock();    // also calls Initialize
  static core::DateTime UtcNow();  // before Initialize, the device's time
  static bool Validated();
};

}  // namespace foundation
