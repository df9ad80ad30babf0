/*
 * Pairs the members of the performance settings with the names they go by as text, one FIELDS
 * entry per struct. The entries run from the inside out: each logger or monitor struct comes
 * before the group that holds it, and LumettaConfiguration, which holds both groups, comes last.
 * Defaults come from the initializers in the header. A member added to a struct has no text name
 * until its entry here gets one.
 */
#include "configuration/performance_settings.h"

#include "engine/core/fields.h"

// Inside an entry R stands for the struct named first. The text and the member pointer are written
// separately: the compiler rejects a pointer to a member that was renamed, but it cannot tell that
// a text is misspelt. The loggers all share one type, so a name paired with the wrong logger would
// compile as well.
FIELDS(configuration::ShaderWarmupConfiguration, {"Enabled", &R::Enabled},
       {"WarmupTimeBudgetMs", &R::WarmupTimeBudgetMs})
FIELDS(configuration::UpdateFrequencyConfiguration, {"FreeBagView", &R::FreeBagView},
       {"MainHubView", &R::MainHubView}, {"SeasonButton", &R::SeasonButton},
       {"OfferButtonView", &R::OfferButtonView}, {"TourSelectionCard", &R::TourSelectionCard},
       {"MainMenuView", &R::MainMenuView})
FIELDS(configuration::UIDragConfiguration, {"MmDragThreshold", &R::MmDragThreshold})
FIELDS(configuration::MetagameNetworkingAnalytics, {"Enable", &R::Enable},
       {"RoutesWhitelist", &R::RoutesWhitelist})
FIELDS(configuration::LumettaLoggerData, {"Enabled", &R::Enabled},
       {"HistogramPrecision", &R::HistogramPrecision},
       {"FrameTimeTargetPercentage", &R::FrameTimeTargetPercentage})
FIELDS(configuration::LumettaLoggerConfigs, {"AllocatedMemoryLogger", &R::AllocatedMemoryLogger},
       {"BatteryLevelLogger", &R::BatteryLevelLogger}, {"BatteryStatusLogger", &R::BatteryStatusLogger},
       {"BatteryTemperatureLogger", &R::BatteryTemperatureLogger}, {"FrameRateLogger", &R::FrameRateLogger},
       {"FrameTimeLogger", &R::FrameTimeLogger}, {"LowPowerModeLogger", &R::LowPowerModeLogger},
       {"MemoryLowEventLogger", &R::MemoryLowEventLogger},
       {"MemoryModerateEventLogger", &R::MemoryModerateEventLogger},
       {"MemoryCriticalEventLogger", &R::MemoryCriticalEventLogger},
       {"MemoryBackgroundEventLogger", &R::MemoryBackgroundEventLogger},
       {"NativeMemoryLogger", &R::NativeMemoryLogger}, {"ReservedMemoryLogger", &R::ReservedMemoryLogger},
       {"SegmentedIdleTimeLogger", &R::SegmentedIdleTimeLogger},
       {"SegmentedOtherTimeLogger", &R::SegmentedOtherTimeLogger},
       {"SegmentedRenderTimeLogger", &R::SegmentedRenderTimeLogger},
       {"SegmentedUpdateTimeLogger", &R::SegmentedUpdateTimeLogger},
       {"ThermalStatusLogger", &R::ThermalStatusLogger}, {"TotalGCLogger", &R::TotalGCLogger})
FIELDS(configuration::LumettaMonitorConfig, {"SampleInterval", &R::SampleInterval})
FIELDS(configuration::LumettaSlowSessionConfig, {"Enabled", &R::Enabled},
       {"SlowSessionInterval", &R::SlowSessionInterval})
FIELDS(configuration::LumettaSubsystemConfigs, {"NativeMemoryMonitor", &R::NativeMemoryMonitor},
       {"AndroidMonitor", &R::AndroidMonitor}, {"SlowSessionMonitor", &R::SlowSessionMonitor})
FIELDS(configuration::LumettaConfiguration, {"Enabled", &R::Enabled}, {"WarmUpFrames", &R::WarmUpFrames},
       {"MinimumSamples", &R::MinimumSamples}, {"Loggers", &R::Loggers}, {"Subsystems", &R::Subsystems})
