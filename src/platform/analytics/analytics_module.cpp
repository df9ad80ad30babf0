/*
 * Sets up the game's analytics and sends events through one list of loggers, in which Ombrix, the
 * one that uploads, comes first. Identifiers take another path: they go to Ombrix alone and become
 * headers of its batches. The constructor sets these headers before it reports an update, so that
 * this event carries them. Later changes of the player id and pauses arrive through subscriptions.
 * Preferences hold the last reported build and the time of the last pause.
 */
#include "platform/analytics/analytics_module.h"

#include "engine/core/application.h"
#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "foundation/device/build_info.h"
#include "foundation/metrics/monitor.h"
#include "foundation/modules/module_data.h"
#include "foundation/modules/player_profile.h"
#include "foundation/time/trusted_clock.h"
#include "platform/identity/device_accounts.h"

FIELDS(platform::AnalyticsData::AnalyticsLogger, {"Logger", &R::Logger}, {"Enable", &R::Enable})
FIELDS(platform::AnalyticsData, {"androidOmbrixAppKey", &R::AndroidOmbrixAppKey},
       {"ombrixEventThreshold", &R::OmbrixEventThreshold}, {"ombrixUploadInterval", &R::OmbrixUploadInterval},
       {"AvailableAnalyticsLoggers", &R::AvailableAnalyticsLoggers})

namespace platform {

using foundation::BuildInfo;
using foundation::PlayerProfile;

// Keys of stored preferences. Under another kInstallVersion, the next start would find no version
// and report an update from an empty one.
constexpr std::string_view kInstallVersion = "AnalyticsInstallVersion",
                           kLastSession = "analytics-lastsessiontime";

AnalyticsData AnalyticsData::Load() {
  return json::Read<AnalyticsData>(foundation::LoadModuleData("AnalyticsData"), json::Strict,
                                   "AnalyticsData");
}

AnalyticsModule::AnalyticsModule(const AnalyticsData& data)
    : _ombrix(core::Make<Ombrix>(OmbrixOptions{.AppKey = data.AndroidOmbrixAppKey,
                                               .EventThreshold = data.OmbrixEventThreshold,
                                               .UploadInterval = data.OmbrixUploadInterval,
                                               .Folder = core::Folders::Data() / "analytics"})) {
  _loggers.Add(_ombrix);
  AddConfiguredLoggers(data);
  SetIdentifier("buildNumber", BuildInfo::BuildNumber());
  UpdatePlayer();
  PlayerProfile::PlayerIdChanged.Add<&AnalyticsModule::UpdatePlayer>(this);
  core::Application::PauseChanged.Add<&AnalyticsModule::OnPause>(this);
  ReportUpdate();
}

void AnalyticsModule::AddConfiguredLoggers(const AnalyticsData& data) {
  for (const auto& [type, isEnabled] : data.AvailableAnalyticsLoggers) {
    if (!isEnabled) continue;
    // Names are compared with this literal text. Any other enabled name is reported as an error,
    // and the loop goes on with the next.
    if (type == "ConsoleAnalyticsLogger") {
      _loggers.Add(std::make_shared<ConsoleAnalyticsLogger>());
    } else {
      logging::Error("Logger type not found for {type}", {type});
      foundation::Monitor("Analytics").LogEvent("faildToInstantiate", {{"logger", type}});
    }
  }
}

// An empty id changes nothing: the header keeps its last value, or stays absent.
void AnalyticsModule::UpdatePlayer() {
  const std::string id = PlayerProfile::PlayerId();
  if (!id.empty()) SetIdentifier("QelPlayerId", id);
}

// The first start counts as an update, too, from an empty version.
void AnalyticsModule::ReportUpdate() {
  const std::string before = core::Preferences::GetText(kInstallVersion), now = BuildInfo::BuildNumber();
  if (before == now) return;
  // Sent before the version is stored, so a crash in between repeats the event at the next start
  // instead of losing it. With "41" stored and build "42" running, OldVersion is "41"; the next
  // start of "42" returns above.
  SendEvent("AppUpdate", {{"OldVersion", before}});
  core::Preferences::SetText(kInstallVersion, now);
  core::Preferences::Save();
}

void AnalyticsModule::SendEvent(const std::string& eventId, const Parameters& parameters, bool oneTime) {
  _loggers.LogEvent(eventId, parameters, oneTime);
}

void AnalyticsModule::SetIdentifier(const std::string& key, const std::string& value) {
  _ombrix->SetHeaderModifier(key, value);
}

void AnalyticsModule::OnPause(bool isPaused) {
  // Only leaving stamps the time. On return the stored one stays, so LastSession can still tell
  // when the player left.
  if (isPaused) core::Preferences::SetText(kLastSession, foundation::AppDateTime::UtcNow().Format());
  core::Preferences::Save();  // a hidden program may be ended at any time
}

std::string AnalyticsModule::AdId() { return ReadAdvertisingId().value_or(AdvertisingId()).id; }

// Falls back to the present time if nothing is stored or the text can't be parsed, so a first
// start looks as if the player had just left.
core::DateTime AnalyticsModule::LastSession() {
  if (!core::Preferences::Has(kLastSession)) return foundation::AppDateTime::UtcNow();
  return core::DateTime::Parse(core::Preferences::GetText(kLastSession)).value_or(core::DateTime::Now());
}

}  // namespace platform
