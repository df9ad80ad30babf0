#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/object.h"
#include "engine/ui/sprite.h"
#include "metagame/model/seasons/reward_track.h"
#include "ui/framework/client_services.h"

namespace metagame {
class MetagameQuestsCache;
class PlayerSeason;
}  // namespace metagame

namespace ui {

// What the player's quests call for.
enum class QuestsState : uint8_t { Default, HasClaimableRewards, HasUnseenQuests, HasNoQuestsLeft };
QuestsState GetQuestsState(const metagame::MetagameQuestsCache& quests);

// What the season's button invites the player to do.
ENUM(SeasonState, int32_t, Default, HasClaimableRewards, HasClaimableQuests, HasUnseenQuests, Complete)
SeasonState GetSeasonState(const metagame::PlayerSeason& season, const metagame::MetagameQuestsCache& quests);

// A player's progress in a season.
struct BattlePassState {
  bool IsPremium = false;  // the player has the pro pass
  int32_t SeasonNumber = 0;
  int32_t PreviousScore = 0, CurrentScore = 0;  // when the player last looked, and now
  int32_t CurrentTargetScore = 0, PreviousTargetScore = 0;
  int32_t TrackLevel = 0;
  bool UnlockedNewMilestone = false;  // since the player last looked
  bool IsComplete = false;            // complete, without any bonuses left
  bool IsTail = false;                // complete, but there are bonuses
  std::shared_ptr<Sprite> MilestoneCurrentTier, MilestonePreviousTier;
};

// Remembers for each season which points the player hasn't seen arrive yet. One object serves the whole
// session. Points from before its creation count as seen.
class BattlePassStateHandler : public core::Object {
 public:
  explicit BattlePassStateHandler(const Services& services);

  void SeenState(const metagame::PlayerSeason& season);
  int32_t GetScoreDelta(const metagame::PlayerSeason& season) const;  // points the player hasn't seen yet
  BattlePassState GetCurrentState(const metagame::PlayerSeason& season) const;

 private:
  void UpdateProgress(metagame::PlayerSeason& season, const metagame::RewardsTrack::Progress& progress);
  metagame::RewardsTrack::Progress ProgressOf(const metagame::PlayerSeason& season) const;

  const Services _services;
  std::map<std::string, metagame::RewardsTrack::Progress> _progress;  // by season
};

}  // namespace ui
