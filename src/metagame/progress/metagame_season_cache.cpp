#include "metagame/progress/metagame_season_cache.h"

#include "foundation/time/clock.h"
#include "metagame/model/seasons/metagame_quests_config.h"

namespace metagame {

void MetagameSeasonCache::UpdateCache(const json::Value& data) {
  if (data.IsNull()) return;
  const auto read = [&](const char* key) -> SeasonPtr {
    if (data[key].IsNull()) return nullptr;
    return std::make_shared<PlayerSeason>(
        data[key], _services.clock, _services.lifetimeEvents,
        [player = _services.player] { return player->GetChestSuitableTourID(); });
  };
  SeasonPtr current = read("currentSeason");
  _previous = read("previousSeason");
  _current = std::move(current);
  NotifyObservers();
}

bool MetagameSeasonCache::ShouldRequestNextSeason() {
  constexpr int64_t pause = 10;
  const int64_t now = _services.clock->Now();
  if (!CurrentSeason() || !CurrentSeason()->Ended() || now < _nextAskedAt + pause) return false;
  _nextAskedAt = now;
  return true;
}

PlayerSeason::HasUnlockedTour MetagameSeasonCache::HasUnlockedTour() const {
  return [this](const std::string& tourId) { return _services.player->HasUnlockedTour(tourId); };
}
bool MetagameSeasonCache::ShouldShowSeasonStart() const {
  return _current && _current->ShouldShowSeasonStart(HasUnlockedTour());
}
bool MetagameSeasonCache::ShouldShowSeasonEnd() const {
  return _current && _current->ShouldShowSeasonEnd(HasUnlockedTour());
}

int32_t MetagameSeasonCache::GiveMatchPoints(int32_t playerResult) {
  return IncrementScore(_services.rewardTrack->GetMatchPoints(playerResult));
}
int32_t MetagameSeasonCache::GiveQuestPoints(QuestType type, QuestDifficulty difficulty) {
  return IncrementScore(_services.rewardTrack->GetQuestPoints(type, difficulty));
}

int32_t MetagameSeasonCache::IncrementScore(int32_t amount) {
  const SeasonPtr season = CurrentSeason();
  if (!season || !_services.premium->IsEnabled()) return 0;
  const RewardsTrack::Progress progress = season->IncrementScore(amount, _services.premium->IsActive());
  if (!progress) return 0;
  IncrementedScore.Raise(*season, progress);
  NotifyObservers();
  return progress.Amount;
}

void MetagameSeasonCache::UnlockPremiumTrack() {
  if (!CurrentSeason()) return;
  CurrentSeason()->UnlockPremiumTrack();
  NotifyObservers();
}

bool MetagameSeasonCache::CheckEventAvailability() const {
  const auto& settings = _services.configuration->RemoteConfiguration();
  const auto areUsable = [](const SeasonPtr& season) { return season && !season->TokensExpired(); };
  return settings.SeasonTokensEnabled && settings.TicketsRefactorConfiguration.TokensEnable &&
         (areUsable(_current) || areUsable(_previous));
}

}  // namespace metagame
