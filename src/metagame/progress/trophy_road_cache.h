#pragma once

#include "metagame/caches/i_trophy_road_cache.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/model/seasons/grand_tour_season.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/metagame_trophy_road_client.h"

namespace metagame {

enum class TrophyRoadMarkerType : int32_t {
  Undefined,
  Milestone,
  FeatureCelebration,
  ItemCelebration,
  Claim
};

// A marker as screens show it.
struct TrophyRoadMarker {
  std::string UniqueID, TourId;
  TrophyRoadMarkerType MarkerType = TrophyRoadMarkerType::Undefined;
  int32_t TrophyCount = 0;
  TrophyRoadMarkerState State = TrophyRoadMarkerState::Undefined;
  TrophyRoadMarkerState LastState = TrophyRoadMarkerState::Undefined;  // as it was shown last
  std::string Name, Text, Icon;
  bool IsClaimableToPremium = false;
  PrizesSpec Reward;

  bool StateDirty() const { return State != LastState; }  // its change hasn't been shown
  bool IsClaimable() const {
    return MarkerType == TrophyRoadMarkerType::Claim || MarkerType == TrophyRoadMarkerType::Milestone;
  }
};

struct TrophyRange {
  int32_t Current = 0, Max = 0;
  bool operator==(const TrophyRange&) const = default;
};

struct TrophyRoadProgress {
  int32_t Trophies = 0, MaxTrophies = 0;
  TrophyRange PresentedTrophyRange;  // what the player was shown last
  bool PresentationDirty = false;    // there is something new to show
  std::string TrophyRangeKey;
};

// The prizes for trophies, tour by tour. While a season of the grand tour counts its own trophies, it is a road
// of its own.
class TrophyRoadCache final : public ITrophyRoadCache, public core::Object {
 public:
  using Markers = std::vector<std::shared_ptr<TrophyRoadMarker>>;

  struct Services {
    std::shared_ptr<MetagamePlayerCache> player;
    std::shared_ptr<CharacterTrophyCache> characters;
    std::shared_ptr<const MetagameTourConfigs> tours;
    std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<const foundation::IClock> clock;
  };
  explicit TrophyRoadCache(Services services, std::shared_ptr<ITrophyRoadClient> client = nullptr);

  void UpdateClient(std::shared_ptr<ITrophyRoadClient> client) { _client = std::move(client); }
  // The claimer knows this cache in turn: whoever gives it keeps it as long as the session lasts.
  void SetRewards(std::weak_ptr<const IRewardClaimer> rewards) { _rewards = std::move(rewards); }
  core::Task<> UpdateData() override;
  // Once the grand tour's season has ended. The next one may give that tour another look.
  core::Task<> TryToRefresh(std::function<void(const std::string& tourAsset)> setGrandTourAsset = {});

  const TrophyRoadProgress& RegularToursProgress() const { return _regular; }
  const TrophyRoadProgress& GrandTourProgress() const {
    return IsGrandTourSeparate() ? _grandTour : _regular;
  }
  bool IsTrophyRoadInstanceOn() const { return _data.regularTours.has_value(); }

  // Markers, by their trophies.
  Markers GetTourMarkers(std::string_view tourId) const;  // without new features
  Markers GetFeatureMarkers(std::string_view tourId) const;
  int32_t GetRegularToursMarkersAchieved() const;  // that wait for the player
  int32_t GetExclusiveGrandTourMarkersAchieved() const;
  bool MarkerAchievedAfterMatch() const { return _achievedNewMarker; }  // and not seen yet
  void ForgetAchievedMarker() { _achievedNewMarker = false; }           // it goes on being new on the road
  // It shows as claimed at once.
  core::Task<RewardList> ClaimMarkerAsync(std::shared_ptr<TrophyRoadMarker> marker);
  void CleanPresentation(const TrophyRoadProgress& presented);  // all of that road has been shown

  // Tours.
  const TourConfig& GetCurrentTour() const;
  bool IsTourUnlocked(std::string_view tourId) const;
  bool IsGrandTourUnlocked() const { return IsTourUnlocked(kGrandTour); }

  // The grand tour's seasons.
  bool IsGrandTourSeparate() const;
  bool RegularToursIncludeGrandTour() const { return !IsGrandTourSeparate(); }
  std::string CurrentGrandTourID() const;
  std::optional<PlayerGrandTourSeason> CurrentGrandTourSeason() const;
  std::optional<PlayerGrandTourSeason> PreviousGrandTourSeason() const;
  bool ShouldShowGrandTourSeasonEnd() const;
  int64_t RemainingTime() const;  // seconds, negative after the end
  bool IsCharacterTrophiesOnGrandTour(int32_t trophies) const override;

  // The star champion, whom the player may change a few times in each season.
  bool HasSeenChangeStarChampionPopup() const;
  void SetHasSeenChangeStarChampionPopup(bool seen);
  bool IsChangeStarChampionAllowed() const;
  bool IsChangeStarChampionUnlocked() const;
  bool CanChangeStarChampion() const {
    return IsChangeStarChampionUnlocked() && IsChangeStarChampionAllowed();
  }
  void RegisterStarChampionChange() override;

 private:
  static constexpr std::string_view kGrandTour = "GrandTour";

  TrophyRoadProgress LoadProgress(std::string key) const;
  void MarkPresented(TrophyRoadProgress& progress);
  void Load(TrophyRoadProgress& progress, const TrophyRoadPlayerProgressionStatus& road);
  bool IsSeparate(std::string_view tourId) const { return tourId == kGrandTour && IsGrandTourSeparate(); }
  void BuildMarkers();
  void Credit(const RewardList& given) const;
  bool IsStarChampionChosen() const;  // by the player, in this season: he keeps the one whom he has
  void CharacterTrophiesChanged(const ICharacterTrophyCache&);
  int32_t CountAchieved(bool ofSeparateGrandTour) const;
  std::optional<PlayerGrandTourSeason> SeasonOf(
      const std::optional<TrophyRoadPlayerProgressionStatus>& status,
      std::optional<RewardList> rewards) const;

  const Services _services;
  std::shared_ptr<ITrophyRoadClient> _client;
  std::weak_ptr<const IRewardClaimer> _rewards;
  TrophyRoadProgressionStatus _data;
  TrophyRoadProgress _regular, _grandTour;
  core::OrderedMap<std::string, Markers> _markers;  // by tour
  std::set<std::string> _claimed;                   // which answers on their way may not know yet
  bool _achievedNewMarker = false, _refreshing = false;
  int64_t _refreshedAt = 0;
};

}  // namespace metagame
