/*
 * Samples a set of loggers once a frame and gathers their values in statistics for each running
 * marker. Configure creates the monitors that the enabled loggers read, then the loggers, and then
 * starts Tick. Tick updates the monitors first, reads each logger, and passes the value to the
 * active markers and to the streamers. Marker data outlive StopMarker, until ClearData empties
 * them, and GetFormattedData turns them into text. A logger's position in _loggers is also the
 * position of its statistics in a marker, so the list must not change once measuring has begun.
 */
#include "foundation/client/lumetta/lumetta.h"

#include <malloc.h>

#include "engine/core/application.h"
#include "engine/core/frame.h"
#include "engine/core/json.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/device/current_device.h"

namespace foundation {

using configuration::LumettaLoggerConfigs;
using configuration::LumettaLoggerData;
using core::Time;

Lumetta& Lumetta::Get() {
  static auto* lumetta = new Lumetta;
  return *lumetta;
}

void Lumetta::Configure(const configuration::LumettaConfiguration& settings) {
  // Disabled settings return before the flag is set, so enabled ones can still be applied later.
  if (!settings.Enabled || std::exchange(_isConfigured, true)) return;
  _warmUpValues = settings.WarmUpFrames;
  _minimumSamples = settings.MinimumSamples;
  const LumettaLoggerConfigs& loggers = settings.Loggers;
  const auto anyOf = [&](auto... logger) { return ((loggers.*logger).Enabled || ...); };
  using L = LumettaLoggerConfigs;
  const configuration::LumettaSubsystemConfigs& subsystems = settings.Subsystems;
  const bool isSlowSessionEnabled = subsystems.SlowSessionMonitor.Enabled;
  // Made before the slow session monitor, which is given a reference to it. The segmented loggers
  // read it without a null check, so a new one must be added to this condition.
  if (isSlowSessionEnabled || anyOf(&L::SegmentedIdleTimeLogger, &L::SegmentedOtherTimeLogger,
                                    &L::SegmentedRenderTimeLogger, &L::SegmentedUpdateTimeLogger))
    _frameTimer = std::make_unique<SegmentedFrameTimer>();
  if (isSlowSessionEnabled)
    _slowSession =
        std::make_unique<SlowSessionMonitor>(*_frameTimer, subsystems.SlowSessionMonitor.SlowSessionInterval);
  // Lists the loggers whose functions read _phone. One that is missing here would use a null
  // pointer when it alone is enabled.
  if (anyOf(&L::BatteryLevelLogger, &L::BatteryStatusLogger, &L::BatteryTemperatureLogger,
            &L::LowPowerModeLogger, &L::MemoryLowEventLogger, &L::MemoryModerateEventLogger,
            &L::MemoryCriticalEventLogger, &L::MemoryBackgroundEventLogger, &L::ThermalStatusLogger))
    _phone = std::make_unique<PhoneMonitor>(subsystems.AndroidMonitor.SampleInterval);
  if (loggers.NativeMemoryLogger.Enabled)
    _nativeMemory = std::make_unique<NativeMemoryMonitor>(subsystems.NativeMemoryMonitor.SampleInterval);
  AddLoggers(loggers);
  // Comes after AddLoggers, because the layout is the finished list of loggers.
  for (const auto& streamer : _streamers) streamer->RecordDataLayout(_loggers);
  // Both losing and gaining focus restart the warm-up, which keeps the uneven frames around the
  // switch out of the statistics.
  _focus = core::Application::FocusChanged.Add([this](bool) {
    for (const auto& marker : _markers) WarmUp(*marker);
  });
  // Runs before the frame timer's next step, so that all values of a tick describe the same frame: the last
  // one.
  _tick = core::Frame::Add(core::Phase::Dispatch, "measure how smoothly it runs", [this] { Tick(); },
                           {core::Frame::Place::First});
}

void Lumetta::AddLoggers(const LumettaLoggerConfigs& settings) {
  // A disabled logger isn't added at all, so positions count the enabled ones only.
  const auto add = [&](const char* name, const LumettaLoggerData& data, std::function<float()> logFrame,
                       auto make) {
    if (data.Enabled) _loggers.push_back({name, std::move(logFrame), std::move(make)});
  };
// Gives two arguments at once: the logger's name as text and its settings. The text becomes part
// of the keys in GetFormattedData.
#define LOGGER(name) #name, settings.name
  const auto phone = [this](PhoneMonitor::Metric metric) {
    return [this, metric] { return _phone->Get(metric); };
  };
  // An enabled event logger also registers its metric for the metadata, under the counter's name.
  const auto addEvents = [&](const char* name, const LumettaLoggerData& data, PhoneMonitor::Metric metric,
                             const char* counter) {
    add(name, data, phone(metric), MakeDeltaStats);
    if (data.Enabled) _counters.emplace_back(counter, metric);
  };
  // Turns seconds into milliseconds: 0.004 becomes 4. The statistics are created at a marker's
  // first counted value and take the wanted frame rate of that moment.
  const auto addSegment = [&](const char* name, const LumettaLoggerData& data,
                              double (*seconds)(const SegmentedFrameTimer&), bool higherIsBetter = false) {
    add(
        name, data, [this, seconds] { return float(seconds(*_frameTimer) * 1000); },
        [this, share = data.FrameTimeTargetPercentage, higherIsBetter] {
          return MakeFrameTimeStats(_wantedRate, share, higherIsBetter);
        });
  };
  // Heap bytes in use plus the bytes of separately mapped blocks.
  const auto allocated = [] { return float(mallinfo2().uordblks + mallinfo2().hblkhd); };
  using T = SegmentedFrameTimer;

  add(LOGGER(AllocatedMemoryLogger), allocated, MakeDefaultStats);
  add(LOGGER(BatteryLevelLogger), phone(PhoneMonitor::BatteryLevel), MakeDeltaStats);
  add(LOGGER(BatteryStatusLogger), phone(PhoneMonitor::BatteryStatus), MakeAverageStats);
  add(LOGGER(BatteryTemperatureLogger), phone(PhoneMonitor::BatteryTemperature), MakeDefaultStats);
  // A frame time of zero gives infinity, which Tick keeps out of the markers.
  add(
      LOGGER(FrameRateLogger), [] { return 1 / Time::UnscaledDelta(); },
      [this, precision = settings.FrameRateLogger.HistogramPrecision] {
        return MakeFrameRateStats(_wantedRate, precision);
      });
  add(
      LOGGER(FrameTimeLogger), [] { return Time::UnscaledDelta() * 1000; },
      [this] { return MakeFrameTimeStats(_wantedRate, 1, false); });
  add(LOGGER(LowPowerModeLogger), phone(PhoneMonitor::LowPowerMode), MakeAverageStats);
  addEvents(LOGGER(MemoryLowEventLogger), PhoneMonitor::MemoryLowEvents, "MemoryLowEventCount");
  addEvents(LOGGER(MemoryModerateEventLogger), PhoneMonitor::MemoryModerateEvents,
            "MemoryModerateEventCount");
  addEvents(LOGGER(MemoryCriticalEventLogger), PhoneMonitor::MemoryCriticalEvents,
            "MemoryCriticalEventCount");
  addEvents(LOGGER(MemoryBackgroundEventLogger), PhoneMonitor::MemoryBackgroundEvents,
            "MemoryBackgroundEventCount");
  add(
      LOGGER(NativeMemoryLogger), [this] { return _nativeMemory->LatestReading; }, MakeDefaultStats);
  // Counts the whole heap, including its free space, where the allocated figure counts only the
  // part in use.
  add(
      LOGGER(ReservedMemoryLogger), [] { return float(mallinfo2().arena + mallinfo2().hblkhd); },
      MakeDefaultStats);
  // Idle time is what the CPU leaves of the frame: 16 ms with 10 ms of work gives 6 ms. It is the
  // one segment where more is better.
  addSegment(
      LOGGER(SegmentedIdleTimeLogger),
      [](const T& t) { return t.LastFrameRoundtripInterval - t.LastTotalCPUInterval; }, true);
  addSegment(LOGGER(SegmentedOtherTimeLogger), [](const T& t) { return t.LastOtherInterval; });
  addSegment(LOGGER(SegmentedRenderTimeLogger), [](const T& t) { return t.LastRenderInterval; });
  addSegment(LOGGER(SegmentedUpdateTimeLogger), [](const T& t) { return t.LastUpdateInterval; });
  add(LOGGER(ThermalStatusLogger), phone(PhoneMonitor::ThermalStatus), MakeDefaultStats);
  add(LOGGER(TotalGCLogger), allocated, MakeDefaultStats);
#undef LOGGER
}

void Lumetta::Tick() {
  // Must precede the loggers, since statistics created in this tick use the rate. The monitors are
  // updated next for the same reason: loggers only read what they hold.
  _wantedRate = FrameRateWrapper::Target;
  if (_nativeMemory) _nativeMemory->Update();
  if (_phone) _phone->Update();
  if (_slowSession) _slowSession->Update();
  for (const auto& streamer : _streamers) streamer->PreLumettaTick();
  for (size_t i = 0; i < _loggers.size(); ++i) {
    const LumettaLogger& logger = _loggers[i];
    const float value = logger.LogFrame();
    if (std::isfinite(value))
      for (Marker* marker : _active) {
        // The warm-up counts values and not frames: with 10 loggers that all have a value, 20
        // lasts for two frames. A value that isn't finite doesn't use it up.
        if (marker->ValuesToSkip > 0) {
          --marker->ValuesToSkip;
          continue;
        }
        marker->Stats.resize(_loggers.size());
        auto& stats = marker->Stats[i];
        if (!stats) stats = logger.CreateStats();
        stats->AddMeasurement(value);
      }
    // Streamers get each value, even during a warm-up, without an active marker or when it isn't
    // finite.
    for (const auto& streamer : _streamers) streamer->AddFloat(logger, value);
  }
}

void Lumetta::StartMarker(const std::string& name) {
  // An empty name, or one that is already running, is ignored, so a repeated start doesn't restart
  // the warm-up.
  if (name.empty() || std::ranges::find(_active, name, &Marker::Name) != _active.end()) return;
  auto marker =
      std::ranges::find(_markers, name, [](const auto& known) -> const std::string& { return known->Name; });
  // Markers are held by pointer and never removed, so the plain pointers in _active stay valid
  // when this vector grows.
  if (marker == _markers.end()) marker = _markers.insert(marker, std::make_unique<Marker>(name));
  WarmUp(**marker);
  _active.push_back(marker->get());
  for (const auto& streamer : _streamers) streamer->StartMarker(name);
}

// Streamers are told even if no such marker was running.
void Lumetta::StopMarker(const std::string& name) {
  std::erase_if(_active, [&](const Marker* marker) { return marker->Name == name; });
  for (const auto& streamer : _streamers) streamer->StopMarker(name);
}

// Empties the statistics but keeps the markers. Those still running go on collecting without a new
// warm-up.
void Lumetta::ClearData(bool stopAllMarkers) {
  while (stopAllMarkers && !_active.empty()) StopMarker(std::string(_active.front()->Name));
  for (const auto& marker : _markers)
    for (const auto& stats : marker->Stats)
      if (stats) stats->ClearData();
}

void Lumetta::Stream(std::shared_ptr<ILumettaStreamer> streamer) {
  _streamers.push_back(std::move(streamer));
}

Lumetta::TextMap Lumetta::GetFormattedData() const {
  TextMap data;
  std::vector<LumettaStat> results;
  for (const auto& marker : _markers) {
    std::string name = marker->Name;
    // Removes the separators from the marker's name, so that the first underscore in a key ends
    // it: "Shop View" gives "ShopView_...".
    std::erase_if(name, [](char c) { return c == ' ' || c == '_'; });
    for (size_t i = 0; i < marker->Stats.size(); ++i) {
      const auto& stats = marker->Stats[i];
      // Statistics with too few samples are left out whole.
      if (!stats || stats->GetSampleAmount() < _minimumSamples) continue;
      results.clear();
      stats->PopulateStats(results);
      for (const LumettaStat& result : results)
        if (std::isfinite(result.Value))  // if shortened names are equal, the first marker counts
          data.try_emplace(name + "_" + _loggers[i].Name + "_" + std::string(result.Name),
                           json::ToText(result.Value));
    }
  }
  return data;
}

Lumetta::TextMap Lumetta::GetFormattedMetadata(bool usingNonStandardSettings,
                                               const std::string& overrideQuality,
                                               const std::string& overrideTargetFramerate) const {
  if (!IsConfigured()) return {};
  // An empty override means that the real value is used.
  const auto either = [](const std::string& given, int32_t real) {
    return given.empty() ? std::to_string(real) : given;
  };
  const core::Vector2 screen = input::Input::ScreenSize();
  std::array<char, 32> dpi;
  std::snprintf(dpi.data(), dpi.size(), "%.2f", double(input::Input::Dpi()));
  // Megabytes become bytes: 4096 gives 4294967296. The product is a float, so large integers
  // aren't overflowed.
  TextMap metadata{{"TotalMemory", json::ToText(float(CurrentDevice().memoryMegabytes) * 1024 * 1024)},
                   {"QualityLevel", either(overrideQuality, QualityWrapper::Level())},
                   {"ScreenWidth", std::to_string(int(screen.x))},
                   {"ScreenHeight", std::to_string(int(screen.y))},
                   {"DPI", dpi.data()},
                   {"TargetFPS", either(overrideTargetFramerate, FrameRateWrapper::Target)},
                   {"NonStandardSettings", usingNonStandardSettings ? "True" : "False"},
                   {"SessionTime", json::ToText(Time::UnscaledNow())}};
  // JSON has no NaN, so it is written as plain text here.
  const auto text = [](float value) { return std::isnan(value) ? std::string("NaN") : json::ToText(value); };
  if (_slowSession) metadata["SlowSessionPercentile"] = text(_slowSession->GetSlowSessionPercentile());
  // An entry exists only for an enabled event logger, and for those Configure has created _phone.
  for (const auto& [name, metric] : _counters) metadata[name] = text(_phone->Get(metric));
  return metadata;
}

}  // namespace foundation
