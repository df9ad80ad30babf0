#include "analytics/reporting.h"
#include "engine/core/text.h"
#include "foundation/client/quality_wrapper.h"

namespace analytics {

static std::string_view QualityName() {
  return foundation::QualityWrapper::QualityName(foundation::QualityWrapper::Level());
}

void RudaraAnalytics::TrackTaskStart(std::string_view) {}

void RudaraAnalytics::TrackTaskFinish(std::string_view) {}

void RudaraAnalytics::LoadingFinished(bool, std::span<const int32_t>) {}

void RudaraAnalytics::ApplicationQuitDuringLoading() {}

void RudaraAnalytics::ConfigTasksFinished(TaskTimes&, TaskTimes&) {}

void RudaraAnalytics::ShaderQualityWarmUp(std::string_view qualityLevel, int64_t elapsedMilliseconds) {
  Log("QualityShadersWarmup", [&] {
    return json::Object({{"quality_level", qualityLevel}, {"elapsedMilliseconds", elapsedMilliseconds}});
  });
}

void RudaraAnalytics::ShaderVariantCollectionWarmUp(std::string_view qualityLevel, std::string_view shader,
                                                    int64_t elapsedMilliseconds) {
  Log("ShaderVariantCollectionWarmup", [&] {
    return json::Object(
        {{"quality_level", qualityLevel}, {"shader", shader}, {"elapsedMilliseconds", elapsedMilliseconds}});
  });
}

void RudaraAnalytics::MatchmakingShaderWarmup(int64_t elapsedMilliseconds, int32_t variantCount,
                                              bool completed, bool bundleSkipped, std::string_view matchType,
                                              std::string_view pass) {
  Log("MatchmakingShaderWarmup", [&] {
    return json::Object({{"elapsedMilliseconds", elapsedMilliseconds},
                         {"variantCount", variantCount},
                         {"completed", completed},
                         {"bundleSkipped", bundleSkipped},
                         {"matchType", matchType},
                         {"pass", pass}});
  });
}

void RudaraAnalytics::TutorialShaderWarmup(int64_t elapsedMilliseconds, int32_t variantCount, bool completed,
                                           bool bundleSkipped, int32_t budgetMs) {
  Log("TutorialShaderWarmup", [&] {
    return json::Object({{"elapsedMilliseconds", elapsedMilliseconds},
                         {"variantCount", variantCount},
                         {"completed", completed},
                         {"bundleSkipped", bundleSkipped},
                         {"budgetMs", budgetMs}});
  });
}

void RudaraAnalytics::SendTechnicalPerformanceTrackingData(const TextMap&) {}

void RudaraAnalytics::SendLiveopsModulesStartupComplete(const std::vector<std::string>& modules) {
  Log("liveops-tools:modules-startup-complete", [&] {
    return json::Object({{"Modules", core::Join(modules, " ")}});
  });
}

void RudaraAnalytics::StartRemoteCharactersDownload(const std::vector<std::string>& bundleNames) {
  Log("StartRemoteCharactersDownload", [&] {
    return json::Object({{"BundleNames", core::Join(bundleNames, ",")}});
  });
}

void RudaraAnalytics::FinishRemoteCharactersDownload() { Log("FinishRemoteCharactersDownload"); }

void RudaraAnalytics::FailRemoteCharactersDownload(const std::vector<std::string>& bundleNames) {
  Log("FailRemoteCharactersDownload", [&] {
    return json::Object({{"BundleNames", core::Join(bundleNames, ",")}});
  });
}

void RudaraAnalytics::DownloadedBytesInBackgroundDuringGameplayTutorial(bool areDownloadsComplete,
                                                                        uint64_t bytes) {
  Log("GameplayTutorialBackgroundDownloads", [&] {
    return json::Object({{"AllDownloadsComplete", areDownloadsComplete}, {"DownloadedBytes", bytes}});
  });
}

void RudaraAnalytics::DownloadedBytesInBackgroundDuringWholeTutorial(bool areDownloadsComplete,
                                                                     uint64_t bytes) {
  Log("TutorialBackgroundDownloads", [&] {
    return json::Object({{"AllDownloadsComplete", areDownloadsComplete}, {"DownloadedBytes", bytes}});
  });
}

void RudaraAnalytics::UpdateLoadingState(bool) {}

void RudaraAnalytics::RemoteConfigDownloaded() { Log("RemoteConfigDownloaded"); }

void RudaraAnalytics::OpenViewDuration(std::string_view source, float milliseconds) {
  Log("OpenViewDuration", [&] {
    return json::Object({{"Source", source}, {"Duration", milliseconds}, {"Quality", QualityName()}});
  });
}

void RudaraAnalytics::FailedToLoadAssetBundle() { Log("FailedToLoadAssetBundle"); }

void RudaraAnalytics::AssetBundleDownloaded(const AssetBundleDownload&) {}

void RudaraAnalytics::AssetBundleDownloadError(const AssetBundleDownload&, std::string_view) {}

void RudaraAnalytics::ReclassifiedQualitySettings(int32_t initialQuality, int32_t newQuality) {
  Log("ReclassifiedQuality", [&] {
    return json::Object({{"initialQuality", initialQuality}, {"newQuality", newQuality}});
  });
}

void RudaraAnalytics::SetSessionMetadata(const TextMap&) {}

void RudaraAnalytics::LogStartupLoadingEnded(std::string_view sessionId, bool isRestarting,
                                             int64_t endingAtMilliseconds) {
  Log("StartupLoadingEnded", [&] {
    return json::Object({{"sessionId", sessionId},
                         {"isRestarting", isRestarting},
                         {"endingAtMilliseconds", endingAtMilliseconds}});
  });
}

void RudaraAnalytics::LogStartupMethodStart(const StartupMethod& method) {
  Log("StartupMethodStart", [&] {
    return json::Object({{"sessionId", method.SessionId},
                         {"className", method.ClassName},
                         {"methodName", method.MethodName},
                         {"isRestarting", method.IsRestarting},
                         {"startingAtMilliseconds", OrNull(method.StartingAtMilliseconds)}});
  });
}

void RudaraAnalytics::LogStartupMethodEnd(const StartupMethod& method,
                                          std::optional<int64_t> endingAtMilliseconds, int64_t duration) {
  Log("StartupMethodEnd", [&] {
    return json::Object({{"sessionId", method.SessionId},
                         {"className", method.ClassName},
                         {"methodName", method.MethodName},
                         {"isRestarting", method.IsRestarting},
                         {"startingAtMilliseconds", OrNull(method.StartingAtMilliseconds)},
                         {"endingAtMilliseconds", OrNull(endingAtMilliseconds)},
                         {"durationInMilliseconds", duration}});
  });
}

void RudaraAnalytics::DownloadLanguageTimeoutError(int32_t timeoutNumber, int64_t timeSpent) {
  Log("DownloadLanguageTimeoutError", [&] {
    return json::Object({{"timeoutNumber", timeoutNumber}, {"timeSpent", timeSpent}, {"locale", Locale()}});
  });
}

void RudaraAnalytics::DownloadLanguageUnexpectedError(int64_t timeSpent) {
  Log("DownloadLanguageUnexpectedError", [&] {
    return json::Object({{"timeSpent", timeSpent}, {"locale", Locale()}});
  });
}

}  // namespace analytics
