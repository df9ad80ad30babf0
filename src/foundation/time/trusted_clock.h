#pragma once

#include "engine/core/date_time.h"
#include "engine/core/event.h"

namespace foundation {

class ITimeSource;

// A time that the player can't change. It learns from the network how far the device's clock is off and
// remembers that. After a restart the remembered offset holds only if the device has neither been started
// anew nor had its clock moved. Until it is sure again, time stands still at the last moment it was.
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

  // Earlier sources are preferred when several have answered. From now on it is part of the frame.
  TrustedClock(Keys keys, std::vector<std::shared_ptr<ITimeSource>> sources, Device device);

  core::DateTime UtcNow() const;
  bool Validated() const { return _validated; }
  core::DateTime LastValidTime() const;
  core::Event<bool> ValidationChanged;  // raised while Validated is still the old one

  void SyncClock();
  void CheckTime();  // after a pause: the device's clock may have been moved
  void SaveLastValidTime();

  static core::TimeSpan ReadUptime();  // with the time that the device slept

 private:
  void Update();
  void TakeServerTime();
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

// The game's trusted times. Both work alike; they are told apart by what they remember.
//
// The one of the platform's services.
struct SafeDateTime {
  static TrustedClock& Clock();  // made when first asked for
  static core::DateTime UtcNow() { return Clock().UtcNow(); }
  static bool Validated() { return Clock().Validated(); }
};

// The one of offers, subscriptions and analytics.
struct AppDateTime {
  static void Initialize();        // once the program runs
  static TrustedClock& Clock();    // which this begins, too
  static core::DateTime UtcNow();  // without that, the device's time
  static bool Validated();
};

}  // namespace foundation
