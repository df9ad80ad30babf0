#pragma once

#include "analytics/rudara_analytics.h"
#include "configuration/client_config.h"
#include "engine/core/task.h"

namespace platform {
class IPlayGames;
}

namespace metagame {

class MetagamePlayerCache;
class PlayerInventoryCache;

using ClientConfig = std::shared_ptr<const configuration::IClientConfigProvider>;

struct AchievementReport {
  std::string Id;  // at the platform
  int64_t Score = 0, TargetScore = 0;

  double Percent() const;  // rounded to whole per cent
  int32_t Steps() const;
};

// The achievements of the player who is signed in to Google Play.
class PlayGamesAchievementProvider final : public core::Object {
 public:
  explicit PlayGamesAchievementProvider(std::shared_ptr<platform::IPlayGames> playGames)
      : _playGames(std::move(playGames)) {}

  core::Task<std::vector<std::string>> LoadAsync();  // returns the ids of all that the platform has
  bool IsCompleted(const std::string& id) const;
  // Sends reports that exceed the known progress, one after the other. Returns the ids of achievements that
  // this completes.
  core::Task<std::vector<std::string>> ReportAsync(std::vector<AchievementReport> reports);

 private:
  bool IsAuthenticated(const char* purpose) const;  // if not, logs `purpose`
  core::Task<bool> Send(AchievementReport report);

  const std::shared_ptr<platform::IPlayGames> _playGames;
  std::map<std::string, double> _percents;
};

// Operators define which analytics events advance an achievement, and which parameter of the event is its
// score. This is always the total score: nothing is added up here.
class AchievementsManager final : public core::Object {
 public:
  AchievementsManager(std::shared_ptr<platform::IPlayGames> playGames,
                      std::shared_ptr<analytics::RudaraAnalytics> analytics, ClientConfig configuration)
      : _provider(core::Make<PlayGamesAchievementProvider>(std::move(playGames))),
        _analytics(std::move(analytics)),
        _configuration(std::move(configuration)) {}

  core::Task<> Initialize();  // call once the player is signed in; further calls do nothing

 private:
  void OnAnalyticsEventSubmit(const analytics::EventInfo& info);
  core::Task<> Report(std::vector<AchievementReport> reports, std::map<std::string, std::string> names);

  const std::shared_ptr<PlayGamesAchievementProvider> _provider;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ClientConfig _configuration;
  bool _isInitialized = false, _hasReportedNoInstances = false;
};

// Reports the player's progress to Google Play: at the start, and after analytics events that operators name.
class GameStatsManager final : public core::Object {
 public:
  GameStatsManager(std::shared_ptr<platform::IPlayGames> playGames,
                   std::shared_ptr<analytics::RudaraAnalytics> analytics, ClientConfig configuration)
      : _playGames(std::move(playGames)),
        _analytics(std::move(analytics)),
        _configuration(std::move(configuration)) {}

  void Initialize();  // call once the player is signed in
  void SetCaches(std::shared_ptr<const MetagamePlayerCache> playerCache,
                 std::shared_ptr<const PlayerInventoryCache> inventoryCache);

 private:
  void TryReportSessionStart();
  void OnAnalyticsEventSubmit(const analytics::EventInfo& info);
  void Report(bool reportToAnalytics);

  const std::shared_ptr<platform::IPlayGames> _playGames;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ClientConfig _configuration;
  std::shared_ptr<const MetagamePlayerCache> _playerCache;
  std::shared_ptr<const PlayerInventoryCache> _inventoryCache;
  bool _isSubscribed = false;
  static inline std::string _reportedPlayer;  // whose start was reported last; outlives restarts of the game
};

}  // namespace metagame
