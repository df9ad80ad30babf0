#include "metagame/player/achievements.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/metagame_player_cache.h"
#include "platform/identity/google_sdks.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

using platform::ObservabilityToolsWrapper;

static void Report(const std::string& message) {
  platform::Logger::LogError("{message}", {message});
  ObservabilityToolsWrapper::LogError(message, {});
}

double AchievementReport::Percent() const {
  if (TargetScore <= 0) return 0;
  const double percent = static_cast<double>(Score) / static_cast<double>(TargetScore) * 100;
  return std::clamp(std::nearbyint(percent), 0.0, 100.0);
}

int32_t AchievementReport::Steps() const {
  return static_cast<int32_t>(std::clamp<int64_t>(Score, 0, std::clamp<int64_t>(TargetScore, 0, INT32_MAX)));
}

// ---- What the platform knows

// Returns nullopt after a while, as some answers never come. Errors are passed on.
template <class T>
static core::Task<std::optional<T>> WithTimeout(core::Task<T> answer, std::string what) {
  constexpr double patience = 15;
  core::CompletionSource<> source;
  const core::Task<> either = source.GetTask();
  core::CancelSource answered;
  answer.Then([source] { source.Complete(); });
  core::Delay(patience, answered.Token()).Then([source] { source.Complete(); });
  co_await either;
  const bool isThere = answer.IsEnded();
  answered.Cancel();
  if (isThere) co_return answer.Get();
  Report("[PlayGames] " + what + " timed out after 15 seconds");
  co_return std::nullopt;
}

bool PlayGamesAchievementProvider::IsAuthenticated(const char* purpose) const {
  if (_playGames->IsAuthenticated()) return true;
  Report(std::string("[PlayGames] Cannot ") + purpose + " achievements before authentication");
  return false;
}

core::Task<std::vector<std::string>> PlayGamesAchievementProvider::LoadAsync() {
  std::vector<std::string> ids;
  if (!IsAuthenticated("load")) co_return ids;
  const auto achievements = co_await WithTimeout(_playGames->LoadAchievements(), "Loading achievements");
  if (!achievements) {
    Report("[PlayGames] Failed to load achievements");
    co_return ids;
  }
  _percents.clear();
  for (const platform::PlayGamesAchievement& achievement : *achievements) {
    _percents[achievement.Id] = achievement.IsCompleted ? 100 : achievement.PercentComplete;
    ids.push_back(achievement.Id);
  }
  co_return ids;
}

bool PlayGamesAchievementProvider::IsCompleted(const std::string& id) const {
  const auto known = _percents.find(id);
  return known != _percents.end() && known->second >= 100;
}

core::Task<bool> PlayGamesAchievementProvider::Send(AchievementReport report) {
  const std::string& id = report.Id;
  if (report.TargetScore > 1) {
    const auto target = static_cast<int32_t>(std::min<int64_t>(report.TargetScore, INT32_MAX));
    const auto answer = co_await WithTimeout(_playGames->SetStepsAtLeast(id, report.Steps(), target),
                                             "Setting achievement " + id);
    co_return answer.value_or(false);
  }
  if (report.Percent() < 100) co_return true;  // a single-step achievement has no partial progress
  const auto answer = co_await WithTimeout(_playGames->UnlockAchievement(id), "Unlocking achievement " + id);
  co_return answer.value_or(false);
}

core::Task<std::vector<std::string>> PlayGamesAchievementProvider::ReportAsync(
    std::vector<AchievementReport> reports) {
  std::vector<std::string> completed;
  if (!IsAuthenticated("report")) co_return completed;
  for (const AchievementReport& report : reports) {
    const double percent = report.Percent();
    const auto known = _percents.find(report.Id);
    if (known != _percents.end() && known->second >= percent) continue;
    bool isSent = false;
    try {
      isSent = co_await Send(report);
    } catch (const std::exception& error) {
      ObservabilityToolsWrapper::LogException(error);
    }
    if (!isSent) {
      Report("[PlayGames] Failed to report achievement " + report.Id + " at " +
             std::to_string(std::lround(percent)) + "%");
      continue;
    }
    double& now = _percents[report.Id];
    // Another event may have completed the achievement during the request.
    if (now < 100 && percent >= 100) completed.push_back(report.Id);
    now = std::max(now, percent);
  }
  co_return completed;
}

// ---- Events

static bool Matches(const analytics::EventInfo& info,
                    const configuration::AchievementsConfiguration::Instance& achievement) {
  const auto holds = [&](const configuration::EventFilter& filter) {
    // Whole numbers in the configuration have 64 bits, and never match an event's 32-bit numbers.
    const json::Value& wanted = filter.parameterValue;
    const bool isWhole = wanted.GetKind() == json::Kind::Int;
    return !wanted.IsNull() && (info.HasLongNumbers || !isWhole) &&
           info.Parameters[filter.parameterName] == wanted;
  };
  return info.Name == achievement.eventName && std::ranges::all_of(achievement.filters, holds);
}

static int64_t ExtractScore(const analytics::EventInfo& info, const std::string& parameter) {
  const json::Value* const value = info.Parameters.Find(parameter);
  if (!value) throw core::Format("Analytics event " + info.Name + " does not have parameter " + parameter);
  if (value->IsNull()) return 0;
  if (value->GetKind() == json::Kind::Bool) return value->Bool();
  if (value->GetKind() == json::Kind::Real) return std::llrint(std::clamp(value->Real(), -9e18, 9e18));
  return json::Read<int64_t>(*value, json::Lenient, parameter);
}

core::Task<> AchievementsManager::Initialize() {
  if (_isInitialized || !_configuration->Config().AchievementsConfiguration.androidEnabled) co_return;
  _isInitialized = true;
  std::vector<std::string> known;
  try {
    known = co_await _provider->LoadAsync();
  } catch (const std::exception& error) {
    metagame::Report(std::string("[Achievements] Failed to initialize Achievements: ") + error.what());
    ObservabilityToolsWrapper::LogException(error);
    co_return;
  }
  analytics::RudaraAnalytics::OnEventSubmit.Add<&AchievementsManager::OnAnalyticsEventSubmit>(this);
  if (known.size() > _configuration->Config().AchievementsConfiguration.instances.size())
    ObservabilityToolsWrapper::LogException(core::Error(
        "The platform returned more achievements than are configured on CM: " + core::Join(known, "; ")));
}

void AchievementsManager::OnAnalyticsEventSubmit(const analytics::EventInfo& info) {
  const configuration::AchievementsConfiguration& wanted = _configuration->Config().AchievementsConfiguration;
  if (!wanted.androidEnabled) return;
  if (wanted.instances.empty() && !std::exchange(_hasReportedNoInstances, true))
    metagame::Report("[Achievements] Achievements are enabled but the config has no instances");
  std::vector<AchievementReport> reports;
  std::map<std::string, std::string> names;
  for (const auto& [name, achievement] : wanted.instances) {
    const std::string& id = achievement.googlePlayId;
    if (!Matches(info, achievement) || id.empty() || _provider->IsCompleted(id)) continue;
    try {
      reports.push_back({id, ExtractScore(info, achievement.scoreParameterName), achievement.targetScore});
      names[id] = name;
    } catch (const core::Error& error) {
      metagame::Report("[Achievements] Failed to update achievement " + name + " from event " + info.Name +
                       ": " + error.what());
      ObservabilityToolsWrapper::LogException(error);
    }
  }
  if (!reports.empty()) Report(std::move(reports), std::move(names)).Forget();
}

core::Task<> AchievementsManager::Report(std::vector<AchievementReport> reports,
                                         std::map<std::string, std::string> names) {
  const std::vector<std::string> completed = co_await _provider->ReportAsync(std::move(reports));
  for (const std::string& id : completed) _analytics->SendAchievementUnlocked(names.at(id), "PlayGames");
}

// ---- Statistics

void GameStatsManager::Initialize() {
  if (_isSubscribed || !_configuration->Config().GameStatsConfiguration.enabled) return;
  _isSubscribed = true;
  analytics::RudaraAnalytics::OnEventSubmit.Add<&GameStatsManager::OnAnalyticsEventSubmit>(this);
  TryReportSessionStart();
}

void GameStatsManager::SetCaches(std::shared_ptr<const MetagamePlayerCache> playerCache,
                                 std::shared_ptr<const PlayerInventoryCache> inventoryCache) {
  _playerCache = std::move(playerCache);
  _inventoryCache = std::move(inventoryCache);
  TryReportSessionStart();
}

void GameStatsManager::TryReportSessionStart() {
  if (!_isSubscribed || !_playerCache || !_inventoryCache) return;
  const std::string& player = _playerCache->PublicId();
  if (std::exchange(_reportedPlayer, player) != player) Report(true);
}

void GameStatsManager::OnAnalyticsEventSubmit(const analytics::EventInfo& info) {
  if (std::ranges::count(_configuration->Config().GameStatsConfiguration.refreshOn, info.Name)) Report(false);
}

void GameStatsManager::Report(bool reportToAnalytics) {
  if (!_configuration->Config().GameStatsConfiguration.enabled || !_playerCache || !_inventoryCache) return;
  if (!_playGames->IsAuthenticated()) return;
  const PlayerProfile& player = _playerCache->Profile();
  try {
    const json::Value stats =
        json::Object({{"totalMatchesPlayed", _playerCache->TotalMatches()},
                      {"totalVictories", player.Wins},
                      {"charactersUnlocked", _inventoryCache->CharacterUnlockedCount()},
                      {"highestCharacterLevel", _inventoryCache->GetMaxCharacterLevel()},
                      {"peakTrophies", player.MaxTrophies}});
    const json::Value progress =
        json::Object({{"currentProgress", _playerCache->HighestUnlockedTour().TourNumber},
                      {"currentTrophies", player.Trophies}});
    _playGames->RecordEvent("playerStats", stats);
    _playGames->RecordEvent("progressUpdate", progress);
    if (!reportToAnalytics) return;
    analytics::TextMap all;
    for (const json::Value& part : {stats, progress})
      for (const auto& [name, value] : part.Members()) all[name] = json::ToText(value);
    _analytics->SendGameStatsReported(all);
  } catch (const std::exception& error) {
    metagame::Report(std::string("[GameStats] Failed to report: ") + error.what());
    ObservabilityToolsWrapper::LogException(error);
  }
}

}  // namespace metagame
