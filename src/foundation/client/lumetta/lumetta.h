#pragma once

#include "configuration/performance_settings.h"
#include "engine/core/ordered_map.h"
#include "foundation/client/lumetta/monitors.h"
#include "foundation/client/lumetta/stats.h"

namespace foundation {

// Gives one value a frame.
struct LumettaLogger {
  std::string Name;
  std::function<float()> LogFrame;  // not finite: there is none
  std::function<std::unique_ptr<ILumettaStats>()> CreateStats;
};

// Hears all values as they are measured.
class ILumettaStreamer {
 public:
  virtual ~ILumettaStreamer() = default;
  virtual void RecordDataLayout(const std::vector<LumettaLogger>& /*loggers*/) {}  // once, before all else
  virtual void PreLumettaTick() {}  // of each frame; a value of every logger follows, in their order
  virtual void AddFloat(const LumettaLogger& logger, float value) = 0;
  virtual void StartMarker(const std::string& name) = 0;
  virtual void StopMarker(const std::string& name) = 0;
};

// How smoothly the program runs on this device, for each stretch of play that somebody marks: a match on a court,
// a minigame, a screen. Several may run at once. Until it is configured nothing is measured.
//
//   Lumetta::Get().StartMarker("ShopView");
class Lumetta {
 public:
  static Lumetta& Get();  // the program's own
  Lumetta() = default;
  Lumetta(const Lumetta&) = delete;

  void Configure(const configuration::LumettaConfiguration& settings);  // the first that is enabled stays
  bool IsConfigured() const { return _isConfigured; }

  void StartMarker(const std::string& name);
  void StopMarker(const std::string& name);  // what it measured stays; started again it goes on
  void ClearData(bool stopAllMarkers);

  using TextMap = core::OrderedMap<std::string, std::string>;
  TextMap GetFormattedData() const;  // "ShopView_FrameRateLogger_Med": "59.5"
  // Of the device. A quality level or frame rate that is given is told in place of the real one.
  TextMap GetFormattedMetadata(bool usingNonStandardSettings = false, const std::string& overrideQuality = {},
                               const std::string& overrideTargetFramerate = {}) const;

  void Stream(std::shared_ptr<ILumettaStreamer> streamer);  // before it is configured

  void Tick();

 private:
  struct Marker {
    std::string Name;
    int32_t ValuesToSkip = 0;
    std::vector<std::unique_ptr<ILumettaStats>> Stats;  // of each logger, null until it has given a value
  };

  void AddLoggers(const configuration::LumettaLoggerConfigs& settings);
  void WarmUp(Marker& marker) const { marker.ValuesToSkip = _warmUpValues; }

  bool _isConfigured = false;
  int32_t _warmUpValues = 0, _minimumSamples = 0;
  int32_t _wantedRate = 0;  // frames a second
  std::vector<LumettaLogger> _loggers;
  std::vector<std::unique_ptr<Marker>> _markers;  // as they were first started
  std::vector<Marker*> _active;                   // as they were started
  std::vector<std::shared_ptr<ILumettaStreamer>> _streamers;
  std::unique_ptr<SegmentedFrameTimer> _frameTimer;
  std::unique_ptr<SlowSessionMonitor> _slowSession;
  std::unique_ptr<NativeMemoryMonitor> _nativeMemory;
  std::unique_ptr<PhoneMonitor> _phone;
  std::vector<std::pair<std::string, PhoneMonitor::Metric>> _counters;  // for the metadata
  core::Connection _tick, _focus;
};

}  // namespace foundation
