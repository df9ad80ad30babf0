#pragma once

#include "metagame/caches/player_tokens_cache.h"
#include "metagame/caches/premium_cache.h"
#include "metagame/caches/season_cache.h"
#include "metagame/model/seasons/season.h"
#include "metagame/player/metagame_player_cache.h"

namespace metagame {

class MetagameRewardTrackConfig;
enum class QuestDifficulty : int32_t;
enum class QuestType : int32_t;

// What points were given for, as analytics name it.
ENUM(SeasonPointsSource, int32_t, MatchPoints, TournamentMatchPoints, QuestPoints, VictoryBag)

// The current season and the one before. If there is no current one, points go to the one before.
class MetagameSeasonCache final : public IMetagameSeasonCache, public IPlayerTokensAvailability {
 public:
  using SeasonPtr = std::shared_ptr<PlayerSeason>;

  struct Services {
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents;
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<const IMetagamePremiumCacheReadonly> premium;
    std::shared_ptr<const MetagameRewardTrackConfig> rewardTrack;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
  };
  explicit MetagameSeasonCache(Services services) : _services(std::move(services)) {}

  void UpdateCache(const json::Value& data);  // after an error nothing has changed

  const SeasonPtr& CurrentSeason() const { return _current ? _current : _previous; }  // null if there is none
  const SeasonPtr& PreviousSeason() const { return _previous; }
  bool ShouldRequestNextSeason();  // after the season's end, true once every ten seconds
  bool ShouldShowSeasonStart() const;
  bool ShouldShowSeasonEnd() const;
  bool ShouldShowSeasonPopup() const { return !_services.premium->IsPurchaseBlocked; }  // at its start or end

  // Points for a match and for a quest; these return how many were added.
  core::Event<PlayerSeason&, const RewardsTrack::Progress&> IncrementedScore;
  int32_t GiveMatchPoints(int32_t playerResult);
  int32_t GiveQuestPoints(QuestType type, QuestDifficulty difficulty);
  int32_t IncrementScore(int32_t amount) override;
  void UnlockPremiumTrack() override;

  // The season's own tokens.
  bool CheckEventAvailability() const override;
  std::string TokenKind() const override { return "season_token"; }

 private:
  PlayerSeason::HasUnlockedTour HasUnlockedTour() const;

  const Services _services;
  SeasonPtr _current, _previous;
  int64_t _nextAskedAt = 0;
};

}  // namespace metagame
