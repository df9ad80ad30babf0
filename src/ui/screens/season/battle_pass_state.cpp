/*
 * Works out what the season's button and the battle pass show, from the caches of seasons, quests
 * and the premium pass. BattlePassStateHandler keeps the latest progress of each season as
 * IncrementedScore reports it. GetCurrentState joins that record with the track's live values, so
 * a view can start at the old score and move to the new one. SeenState then makes both scores
 * equal.
 */
#include "ui/screens/season/battle_pass_state.h"

#include "assets/factories/feature_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"

namespace ui {

using metagame::PlayerSeason;
using metagame::RewardsTrack;

QuestsState GetQuestsState(const metagame::MetagameQuestsCache& quests) {
  if (quests.HasNoQuestsLeft()) return QuestsState::HasNoQuestsLeft;
  if (quests.HasQuestsToClaim()) return QuestsState::HasClaimableRewards;
  return quests.HasUnseenQuest() ? QuestsState::HasUnseenQuests : QuestsState::Default;
}

SeasonState GetSeasonState(const PlayerSeason& season, const metagame::MetagameQuestsCache& quests) {
  const RewardsTrack& track = season.RewardsTrack;
  // The order is the priority: rewards to claim hide quests to claim, and these hide unseen
  // quests. With HasNoQuestsLeft, the track alone decides.
  if (track.HasClaimableRewards()) return SeasonState::HasClaimableRewards;
  const QuestsState state = GetQuestsState(quests);
  if (state == QuestsState::HasClaimableRewards) return SeasonState::HasClaimableQuests;
  if (state == QuestsState::HasUnseenQuests) return SeasonState::HasUnseenQuests;
  return track.IsComplete() && !track.ExtraTrack.IsAvailable() ? SeasonState::Complete : SeasonState::Default;
}

BattlePassStateHandler::BattlePassStateHandler(const Services& services) : _services(services) {
  metagame::MetagameSeasonCache& seasons = *services->Caches->SeasonCache;
  seasons.IncrementedScore.Add<&BattlePassStateHandler::UpdateProgress>(this);
  // Either season may be null. Without this step, a season would have no record until its score
  // next grows.
  for (const auto& season : {seasons.CurrentSeason(), seasons.PreviousSeason()})
    if (season) SeenState(*season);
}

void BattlePassStateHandler::UpdateProgress(PlayerSeason& season, const RewardsTrack::Progress& progress) {
  // Replaces the entry and doesn't add up earlier amounts.
  _progress[season.Id()] = progress;
}

RewardsTrack::Progress BattlePassStateHandler::ProgressOf(const PlayerSeason& season) const {
  // Uses find because operator[] would insert an entry and doesn't work on a const map.
  const auto known = _progress.find(season.Id());
  return known == _progress.end() ? RewardsTrack::Progress() : known->second;
}

void BattlePassStateHandler::SeenState(const PlayerSeason& season) {
  const int32_t score = season.RewardsTrack.Score;
  // Fields that aren't named here, such as Amount, go back to their defaults.
  _progress[season.Id()] = {.PreviousScore = score, .Score = score};
}

int32_t BattlePassStateHandler::GetScoreDelta(const PlayerSeason& season) const {
  return ProgressOf(season).Amount;
}

BattlePassState BattlePassStateHandler::GetCurrentState(const PlayerSeason& season) const {
  const RewardsTrack& track = season.RewardsTrack;
  const RewardsTrack::Progress progress = ProgressOf(season);
  const bool hasExtra = track.ExtraTrack.IsAvailable();
  // Stays null unless an extra milestone was unlocked; then the track's own previous target is
  // used.
  const metagame::RewardTrackMilestone* lastExtra =
      progress.UnlockedExtraMilestone
          ? track.ExtraTrack.GetMilestone(track.ExtraTrack.LastUnlockedMilestoneIndex)
          : nullptr;
  const assets::FeatureAssets& features = *_services->FeatureAssets;
  // PreviousScore comes from the record, the other scores from the track itself. IsComplete and
  // IsTail exclude each other: once the track is complete, hasExtra picks one of them.
  return {.IsPremium = _services->Caches->PremiumCache->IsActive(),
          .SeasonNumber = season.Season.Numeration,
          .PreviousScore = progress.PreviousScore,
          .CurrentScore = track.Score,
          .CurrentTargetScore = track.TargetScore(),
          .PreviousTargetScore = lastExtra ? lastExtra->ScoreToReach : track.PreviousTargetScore(),
          .TrackLevel = track.TargetMilestone(),
          .UnlockedNewMilestone = progress.UnlockedMilestone || progress.UnlockedExtraMilestone,
          .IsComplete = track.IsComplete() && !hasExtra,
          .IsTail = track.IsComplete() && hasExtra,
          .MilestoneCurrentTier = features.GetTierBadge(track.TargetMilestoneTier()),
          .MilestonePreviousTier = features.GetTierBadge(track.PreviousTargetMilestoneTier())};
}

}  // namespace ui
