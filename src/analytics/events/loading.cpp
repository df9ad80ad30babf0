/*
 * Reports how long loading took, along with shader warm-ups, downloads, startup steps and language
 * errors. TrackTaskStart and TrackTaskFinish note times by name in two tables shared by this code,
 * and LoadingFinished turns them into durations, so starts and finishes must be recorded before it
 * is called. ApplicationQuitDuringLoading reads the same tables when loading is cut short. The
 * other events take their values from the caller and hand Log a name, usually with a function that
 * builds the JSON. Two larger messages are typed catalog structures passed to Send instead.
 */
#include "analytics/catalog/loading_finished.h"
#include "analytics/catalog/tracking_summary.h"
#include "analytics/loading_state.h"
#include "analytics/reporting.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/text.h"
#include "foundation/client/lumetta/lumetta.h"
#include "foundation/client/quality_wrapper.h"

namespace analytics {

// Returns milliseconds: the largest number if the start is missing, the smallest if the end is missing.
static int32_t CalculateDuration(std::optional<double> start, std::optional<double> finish) {
  using Limits = std::numeric_limits<int32_t>;
  // The start is checked first, so when both times are missing the result is the largest number,
  // not the smallest.
  if (!start) return Limits::max();
  // A task that has begun but not ended gives -2147483648, which sets it apart from an ordinary
  // short duration.
  if (!finish) return Limits::min();
  // Clamping happens on the double, before the cast, because casting a double outside the int32_t
  // range is undefined. The fraction is cut off: a start of 1.5 and an end of 3.75 give 2250.
  return static_cast<int32_t>(std::clamp<double>((*finish - *start) * 1000, Limits::min(), Limits::max()));
}

// When tasks began and ended, in seconds since the program's start. Kept when the game restarts.
struct LoadingTimes {
  using Times = core::OrderedMap<std::string, double>;
  // Both maps use the task's name as key. A name can be in one map and not in the other, and the
  // durations below have to cope with that.
  Times Starts, Finishes;

  // Takes the end from the caller, for something still running that has no entry in Finishes.
  int32_t Duration(std::string_view name, std::optional<double> finish) const {
    return CalculateDuration(Find(Starts, name), finish);
  }
  // Uses the recorded end. With none recorded, Find returns nullopt and the result is the smallest
  // number.
  int32_t Duration(std::string_view name) const { return Duration(name, Find(Finishes, name)); }

  // Returns an optional so that an unknown name differs from a task recorded at second 0.
  static std::optional<double> Find(const Times& times, std::string_view name) {
    const auto found = times.find(name);
    return found == times.end() ? std::nullopt : std::optional(found->second);
  }
};
// LoadingFinished empties Tasks but leaves Frames alone, so an entry in Frames stays until the
// same name is tracked again.
static LoadingTimes Frames, Tasks;  // Frames: the whole loading and its sections; Tasks: all else

// Returns a reference, because the callers write into the chosen table.
static LoadingTimes& TimesOf(std::string_view taskName) {
  // These four names are the ones LoadingFinished reads from Frames. A name missing from this list
  // goes to Tasks and is then reported among loading_tasks_ms, so both places must change
  // together.
  constexpr std::array frames{"total_time", "loading_time", "pre_load_total_time", "post_load_total_time"};
  return std::ranges::find(frames, taskName) == frames.end() ? Tasks : Frames;
}

// Starting a name again replaces its start but keeps its old finish. With start 10, finish 12 and
// a new start 20, the duration reads -8000 until the finish is tracked again.
void RudaraAnalytics::TrackTaskStart(std::string_view taskName) {
  TimesOf(taskName).Starts.insert_or_assign(std::string(taskName), core::Time::Real());
}

// A finish without a start is accepted. In Tasks it is later left out of the report, while in
// Frames it makes the duration the largest number.
void RudaraAnalytics::TrackTaskFinish(std::string_view taskName) {
  TimesOf(taskName).Finishes.insert_or_assign(std::string(taskName), core::Time::Real());
}

// The total and the post-load section are measured up to this call, so they need a recorded start
// but no finish. The pre-load section and loading_time need both.
void RudaraAnalytics::LoadingFinished(bool isOnboarding, std::span<const int32_t> retryDelays) {
  if (Tasks.Starts.empty() || Tasks.Finishes.empty()) return;  // nothing was loaded since the last time
  // Moves the tasks out and leaves the shared table empty, so a second call returns early and the
  // next loading does not report these tasks again.
  const LoadingTimes tasks = std::exchange(Tasks, {});
  // Read once, so that the total and the post-load section end at the same moment.
  const double now = core::Time::Real();
  // The builder refers to local variables and to the caller's span, so it must not be kept beyond
  // this call.
  Send([&] {
    catalog::LoadingFinished loading{
        .total_time_ms = static_cast<double>(Frames.Duration("total_time", now)),
        .pre_load_time_ms = static_cast<double>(Frames.Duration("pre_load_total_time")),
        .post_load_time_ms = static_cast<double>(Frames.Duration("post_load_total_time", now)),
        .retry_delays_ms = {retryDelays.begin(), retryDelays.end()},
        .load_time_ms = static_cast<double>(Frames.Duration("loading_time")),
        .onboarding = isOnboarding};
    // Tasks that lack a finish are skipped rather than sent with a placeholder number. A start of
    // 2.0 and a finish of 2.5 are sent as 500.
    for (const auto& [name, start] : tasks.Starts)
      if (const auto finish = LoadingTimes::Find(tasks.Finishes, name))
        loading.loading_tasks_ms.insert_or_assign(name, CalculateDuration(start, finish));
    return loading;
  });
}

void RudaraAnalytics::ApplicationQuitDuringLoading() {
  Log("QuitDuringLoading", [] {
    // If total_time was not started, this sends 2147483647, the mark for a missing start.
    return json::Object({{"loadingDuration", Frames.Duration("total_time", core::Time::Real())}});
  });
}

// Pairs the two maps by name and leaves out a task found in just one of them. Unlike
// CalculateDuration, it neither clamps nor rounds to whole milliseconds: 1500 microseconds become
// 1.5.
void RudaraAnalytics::ConfigTasksFinished(const TaskTimes& starts, const TaskTimes& finishes) {
  Log("ConfigTasksFinished", [&] {
    json::Value durations = json::Object();
    for (const auto& [name, start] : starts)
      if (const auto finish = finishes.find(name); finish != finishes.end())
        durations.Set(name, std::chrono::duration<double, std::milli>(finish->second - start).count());
    return durations;
  });
}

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

// The budget is sent beside the elapsed time, so the two can be compared within a single event.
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

// Passes the marker straight to Lumetta without sending an event.
void RudaraAnalytics::StartMarker(const std::string& marker) {
  foundation::Lumetta::Get().StartMarker(marker);
}

void RudaraAnalytics::StopMarker(const std::string& marker) { foundation::Lumetta::Get().StopMarker(marker); }

// Sends Lumetta's measurements as one summary and then clears them. With no configuration service,
// sending counts as enabled.
void RudaraAnalytics::SendTechnicalPerformanceTrackingData(const TextMap& additionalMetadata) {
  foundation::Lumetta& lumetta = foundation::Lumetta::Get();
  // Lumetta measures until the program ends, even if operators have switched it off since.
  const bool isEnabled =
      !_services.Configuration || _services.Configuration->RemoteConfiguration().LumettaConfiguration.Enabled;
  // The data is fetched first, but an empty set or a disabled setting means that no message goes
  // out.
  if (const TextMap measured = lumetta.GetFormattedData(); isEnabled && !measured.empty())
    Send([&] {
      catalog::TrackingSummary summary;
      for (const auto& [name, value] : measured) summary.markers[name] = value;
      for (const auto& [name, value] : lumetta.GetFormattedMetadata()) summary.metadata[name] = value;
      // Written after Lumetta's own metadata, so the caller's value wins when both have the same
      // key.
      for (const auto& [name, value] : additionalMetadata) summary.metadata[name] = value;
      return summary;
    });
  // Comes after the builder has read the metadata from Lumetta. It also runs when nothing was
  // sent, so old measurements do not reach a later summary.
  lumetta.ClearData(true);
}

// Module names are joined by spaces into one string, while the bundle lists below use commas. A
// name containing the separator could not be split apart again.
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

// Has the same keys as the event for the gameplay tutorial, so the event name alone tells the two
// apart.
void RudaraAnalytics::DownloadedBytesInBackgroundDuringWholeTutorial(bool areDownloadsComplete,
                                                                     uint64_t bytes) {
  Log("TutorialBackgroundDownloads", [&] {
    return json::Object({{"AllDownloadsComplete", areDownloadsComplete}, {"DownloadedBytes", bytes}});
  });
}

// Sends no event itself and does nothing when there is no LoadingState service.
void RudaraAnalytics::UpdateLoadingState(bool isLoading) {
  if (_services.LoadingState) _services.LoadingState->UpdateGameState({isLoading});
}

void RudaraAnalytics::RemoteConfigDownloaded() { Log("RemoteConfigDownloaded"); }

void RudaraAnalytics::OpenViewDuration(std::string_view source, float milliseconds) {
  Log("OpenViewDuration", [&] {
    return json::Object({{"Source", source},
                         {"Duration", milliseconds},
                         {"Quality", foundation::QualityWrapper::LevelName()}});
  });
}

void RudaraAnalytics::FailedToLoadAssetBundle() { Log("FailedToLoadAssetBundle"); }

// Shared by the downloaded, cancelled and error events, so a key added here appears in all three.
static json::Value DownloadKeys(const AssetBundleDownload& download) {
  // Duration and Progress are cut to whole numbers, so a progress of 0.756 is sent as 75.
  return json::Object({{"Name", download.Name},
                       {"Url", download.Url},
                       {"StatusCode", download.StatusCode},
                       {"Duration", static_cast<int64_t>(download.Milliseconds)},
                       {"DownloadedBytes", download.DownloadedBytes},
                       {"Progress", static_cast<int32_t>(download.Progress * 100)},
                       {"IsBackground", download.IsBackground},
                       {"IsEssential", download.IsEssential},
                       {"BundleLoadIntent", download.LoadIntent}});
}
void RudaraAnalytics::AssetBundleDownloaded(const AssetBundleDownload& download) {
  Log("AssetBundleDownloaded", [&] { return DownloadKeys(download); });
}

void RudaraAnalytics::AssetBundleDownloadError(const AssetBundleDownload& download, std::string_view error) {
  // A cancelled download is recognised by this exact text and gets its own event without the Error
  // key. Different wording or capitals would make it count as an error.
  if (error == "Request aborted")
    Log("AssetBundleDownloadCancelled", [&] { return DownloadKeys(download); });
  else
    Log("AssetBundleDownloadError", [&] {
      return Merge({DownloadKeys(download), json::Object({{"Error", error}})});
    });
}

void RudaraAnalytics::ReclassifiedQualitySettings(int32_t initialQuality, int32_t newQuality) {
  Log("ReclassifiedQuality", [&] {
    return json::Object({{"initialQuality", initialQuality}, {"newQuality", newQuality}});
  });
}

// Each entry becomes a parameter of its own under its own name, not part of a nested object.
void RudaraAnalytics::SetSessionMetadata(const TextMap& metadata) {
  const auto build = [&] {
    json::Value parameters = json::Object();
    for (const auto& [name, value] : metadata) parameters.Set(name, value);
    return parameters;
  };
  Log("SessionMetadata", build, true);
}

void RudaraAnalytics::LogStartupLoadingEnded(std::string_view sessionId, bool isRestarting,
                                             int64_t endingAtMilliseconds) {
  Log("StartupLoadingEnded", [&] {
    return json::Object({{"sessionId", sessionId},
                         {"isRestarting", isRestarting},
                         {"endingAtMilliseconds", endingAtMilliseconds}});
  });
}

// OrNull keeps the startingAtMilliseconds key in the event even when the start time is unknown.
void RudaraAnalytics::LogStartupMethodStart(const StartupMethod& method) {
  Log("StartupMethodStart", [&] {
    return json::Object({{"sessionId", method.SessionId},
                         {"className", method.ClassName},
                         {"methodName", method.MethodName},
                         {"isRestarting", method.IsRestarting},
                         {"startingAtMilliseconds", OrNull(method.StartingAtMilliseconds)}});
  });
}

// Repeats the keys of StartupMethodStart, so the two events can be matched. The duration comes
// from the caller and is not worked out from the two times, so it can be sent even when either is
// null.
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

// Carries no timeout number, which is what sets its keys apart from those of the timeout event.
void RudaraAnalytics::DownloadLanguageUnexpectedError(int64_t timeSpent) {
  Log("DownloadLanguageUnexpectedError", [&] {
    return json::Object({{"timeSpent", timeSpent}, {"locale", Locale()}});
  });
}

}  // namespace analytics
