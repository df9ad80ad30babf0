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
  TrophyRoadMarkerState LastState = TrophyRoadMarkerState::Undefined;  // the state that was last shown
  std::string Name, Text, Icon;
  bool IsClaimableToPremium = false;
  PrizesSpec Reward;

  bool StateDirty() const { return State != LastState; }  // the change hasn't been shown yet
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
  std::string TrophyRangeKey;        // begins the keys under which PresentedTrophyRange is stored
};

// The prizes for trophies, by tour. While a season of the grand tour counts its own trophies, the grand tour
// has a separate road.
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
  // The claimer itself refers to this cache, so it is only kept weakly. The caller must keep it for the whole
  // session.
  void SetRewards(std::weak_ptr<const IRewardClaimer> rewards) { _rewards = std::move(rewards); }
  core::Task<> UpdateData() override;
  // Loads the road again once the grand tour's season has ended. The next season may change the look of the
  // grand tour.
  core::Task<> TryToRefresh(std::function<void(const std::string& tourAsset)> setGrandTourAsset = {});

  const TrophyRoadProgress& RegularToursProgress() const { return _regular; }
  const TrophyRoadProgress& GrandTourProgress() const {
    return IsGrandTourSeparate() ? _grandTour : _regular;
  }
  bool IsTrophyRoadInstanceOn() const { return _data.regularTours.has_value(); }

  // Markers, sorted by trophies.
  Markers GetTourMarkers(std::string_view tourId) const;  // without those that announce features
  Markers GetFeatureMarkers(std::string_view tourId) const;
  // How many markers the player can claim. Some are only for holders of the pass.
  int32_t GetRegularToursMarkersAchieved(bool hasPass) const { return CountAchieved(false, hasPass); }
  int32_t GetExclusiveGrandTourMarkersAchieved(bool hasPass) const { return CountAchieved(true, hasPass); }
  bool MarkerAchievedAfterMatch() const { return _achievedNewMarker; }  // and hasn't been seen yet
  void ForgetAchievedMarker() { _achievedNewMarker = false; }           // the road still shows it as new
  // The marker shows as claimed at once.
  core::Task<RewardList> ClaimMarkerAsync(std::shared_ptr<TrophyRoadMarker> marker);
  void CleanPresentation(const TrophyRoadProgress& presented);  // call once all of this road has been shown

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

  // The star champion, which players can change a few times in each season.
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
  bool IsStarChampionChosen() const;  // whether players choose it in this season, so that it doesn't move
  void CharacterTrophiesChanged(const ICharacterTrophyCache&);
  int32_t CountAchieved(bool ofSeparateGrandTour, bool hasPass) const;
  std::optional<PlayerGrandTourSeason> SeasonOf(
      const std::optional<TrophyRoadPlayerProgressionStatus>& status,
      std::optional<RewardList> rewards) const;

  const Services _services;
  std::shared_ptr<ITrophyRoadClient> _client;
  std::weak_ptr<const IRewardClaimer> _rewards;
  TrophyRoadProgressionStatus _data;
  TrophyRoadProgress _regular, _grandTour;
  core::OrderedMap<std::string, Markers> _markers;  // by tour
  std::set<std::string> _claimed;                   // answers already on their way may not know these yet
  bool _achievedNewMarker = false, _refreshing = false;
  int64_t _refreshedAt = 0;
};

}  // namespace metagame
