/*
 * Holds settings that limit the cost of drawing and updating screens, and settings for measuring
 * performance, as plain data. The measuring part is nested: LumettaConfiguration holds a group of
 * loggers and a group of monitors. Its switches start off and its numbers at 0, so a useful
 * measurement needs values from elsewhere.
 */
#pragma once

namespace configuration {

struct ShaderWarmupConfiguration {
  bool Enabled = false;
  int32_t WarmupTimeBudgetMs = 1500;
};

// How many times a second screens with a countdown update it.
struct UpdateFrequencyConfiguration {
  // At 1 a countdown is updated once a second; 2 would mean every half second.
  float FreeBagView = 1, MainHubView = 1, SeasonButton = 1, OfferButtonView = 1, TourSelectionCard = 1,
        MainMenuView = 1;
};

struct UIDragConfiguration {
  float MmDragThreshold = 2.5f;  // millimetres
};

// Which requests to the back end report how long they took.
struct MetagameNetworkingAnalytics {
  bool Enable = false;
  // Empty by default, so setting Enable alone names no route.
  std::vector<std::string> RoutesWhitelist;
};

// What the performance statistics measure.
struct LumettaLoggerData {
  bool Enabled = false;
  int32_t HistogramPrecision = 0;
  float FrameTimeTargetPercentage = 0;
};
struct LumettaLoggerConfigs {
  // Each logger has its own Enabled, separate from the one in LumettaConfiguration.
  LumettaLoggerData AllocatedMemoryLogger, BatteryLevelLogger, BatteryStatusLogger, BatteryTemperatureLogger,
      FrameRateLogger, FrameTimeLogger, LowPowerModeLogger, MemoryLowEventLogger, MemoryModerateEventLogger,
      MemoryCriticalEventLogger, MemoryBackgroundEventLogger, NativeMemoryLogger, ReservedMemoryLogger,
      SegmentedIdleTimeLogger, SegmentedOtherTimeLogger, SegmentedRenderTimeLogger, SegmentedUpdateTimeLogger,
      ThermalStatusLogger, TotalGCLogger;
};
struct LumettaMonitorConfig {
  float SampleInterval = 0;
};
struct LumettaSlowSessionConfig {
  bool Enabled = false;
  float SlowSessionInterval = 0;
};
struct LumettaSubsystemConfigs {
  LumettaMonitorConfig NativeMemoryMonitor, AndroidMonitor;
  LumettaSlowSessionConfig SlowSessionMonitor;
};
struct LumettaConfiguration {
  bool Enabled = false;
  int32_t WarmUpFrames = 0, MinimumSamples = 0;
  LumettaLoggerConfigs Loggers;
  LumettaSubsystemConfigs Subsystems;
};

}  // namespace configuration
