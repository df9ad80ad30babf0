#pragma once

#include "configuration/performance_settings.h"
#include "engine/core/ordered_map.h"
#include "foundation/client/lumetta/monitors.h"
#include "foundation/client/lumetta/stats.h"

namespace foundation {

// Measures one value a frame.
struct LumettaLogger {
  std::string Name;
  std::function<float()> LogFrame;  // not finite if there is no value
  std::function<std::unique_ptr<ILumettaStats>()> CreateStats;
};

// Receives all values as they are measured.
class ILumettaStreamer {
 public:
  virtual ~ILumettaStreamer() = default;
  // Called once, before the other methods.
  virtual void RecordDataLayout(const std::vector<LumettaLogger>& /*loggers*/) {}
  virtual void PreLumettaTick() {}  // called each frame; a value of each logger follows, in order
  virtual void AddFloat(const LumettaLogger& logger, float value) = 0;
  virtual void StartMarker(const std::string& name) = 0;
  virtual void StopMarker(const std::string& name) = 0;
};

// Measures how smoothly the program runs on this device, separately for each marker: a match on a court, a
// minigame, a screen. Several markers may run at once. Nothing is measured before Configure.
//
//   Lumetta::Get().StartMarker("ShopView");
class Lumetta {
 public:
  static Lumetta& Get();  // the program's own
  Lumetta() = default;
  Lumetta(const Lumetta&) = delete;

  // No-op once enabled settings have been applied.
  void Configure(const configuration::LumettaConfiguration& settings);
  bool IsConfigured() const { return _isConfigured; }

  void StartMarker(const std::string& name);
  void StopMarker(const std::string& name);  // keeps the marker's data; starting it again adds to them
  void ClearData(bool stopAllMarkers);

  using TextMap = core::OrderedMap<std::string, std::string>;
  TextMap GetFormattedData() const;  // "ShopView_FrameRateLogger_Med": "59.5"
  // Facts about the device and its settings. Overrides replace the real quality level and frame rate.
  TextMap GetFormattedMetadata(bool usingNonStandardSettings = false, const std::string& overrideQuality = {},
                               const std::string& overrideTargetFramerate = {}) const;

  void Stream(std::shared_ptr<ILumettaStreamer> streamer);  // call before Configure

  void Tick();

 private:
  struct Marker {
    std::string Name;
    int32_t ValuesToSkip = 0;
    std::vector<std::unique_ptr<ILumettaStats>> Stats;  // one for each logger; null until its first value
  };

  void AddLoggers(const configuration::LumettaLoggerConfigs& settings);
  void WarmUp(Marker& marker) const { marker.ValuesToSkip = _warmUpValues; }

  bool _isConfigured = false;
  int32_t _warmUpValues = 0, _minimumSamples = 0;
  int32_t _wantedRate = 0;  // frames a second
  std::vector<LumettaLogger> _loggers;
  std::vector<std::unique_ptr<Marker>> _markers;  // in the order of their first start
  std::vector<Marker*> _active;                   // in the order of their last start
  std::vector<std::shared_ptr<ILumettaStreamer>> _streamers;
  std::unique_ptr<SegmentedFrameTimer> _frameTimer;
  std::unique_ptr<SlowSessionMonitor> _slowSession;
  std::unique_ptr<NativeMemoryMonitor> _nativeMemory;
  std::unique_ptr<PhoneMonitor> _phone;
  std::vector<std::pair<std::string, PhoneMonitor::Metric>> _counters;  // for the metadata
  core::Connection _tick, _focus;
};

}  // namespace foundation
