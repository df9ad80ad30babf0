#include "metagame/progress/trophy_road_cache.h"

#include "engine/core/ref.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/player.h"

namespace metagame {

using enum TrophyRoadMarkerState;

constexpr std::string_view kPresentedTrophies = "TrophyRoadPresentedTrophies",
                           kPresentedMaxTrophies = "TrophyRoadPresentedMaxTrophies",
                           kPresented = "TrophyRoadPresented";

static TrophyRoadMarkerType ToMarkerType(std::string_view type) {
  if (type == "reward") return TrophyRoadMarkerType::Claim;
  if (type == "message-celebration") return TrophyRoadMarkerType::Milestone;
  if (type == "feature-celebration") return TrophyRoadMarkerType::FeatureCelebration;
  if (type == "item-celebration") return TrophyRoadMarkerType::ItemCelebration;
  return TrophyRoadMarkerType::Undefined;
}

TrophyRoadCache::TrophyRoadCache(Services services, std::shared_ptr<ITrophyRoadClient> client)
    : _services(std::move(services)),
      _client(std::move(client)),
      _regular(LoadProgress("")),
      _grandTour(LoadProgress("GrandTour.")) {
  _services.characters->AddCacheObserverCallback<&TrophyRoadCache::CharacterTrophiesChanged>(this, true);
  _services.characters->SetupIsChangeStarChampionAllowed(
      [self = core::Ref<TrophyRoadCache>(this)] { return !self || self->IsStarChampionChosen(); });
}

TrophyRoadProgress TrophyRoadCache::LoadProgress(std::string key) const {
  const auto saved = [&](std::string_view name) {
    return _services.lifetimeEvents->GetIntData(key + std::string(name));
  };
  const TrophyRange presented{saved(kPresentedTrophies), saved(kPresentedMaxTrophies)};
  return {.PresentedTrophyRange = presented, .TrophyRangeKey = std::move(key)};
}

void TrophyRoadCache::MarkPresented(TrophyRoadProgress& progress) {
  progress.PresentedTrophyRange = {progress.Trophies, progress.MaxTrophies};
  const auto save = [&](std::string_view name, int32_t value) {
    _services.lifetimeEvents->SetIntData(progress.TrophyRangeKey + std::string(name), value);
  };
  save(kPresentedTrophies, progress.Trophies);
  save(kPresentedMaxTrophies, progress.MaxTrophies);
  _services.lifetimeEvents->MarkSeen(progress.TrophyRangeKey + std::string(kPresented));
}

void TrophyRoadCache::Load(TrophyRoadProgress& progress, const TrophyRoadPlayerProgressionStatus& road) {
  progress.Trophies = road.trophies;
  progress.MaxTrophies = road.maxTrophiesAchieved;
  progress.PresentationDirty = true;
  auto& presented = progress.PresentedTrophyRange;  // may come from an earlier season
  presented = {std::min(presented.Current, progress.MaxTrophies),
               std::min(presented.Max, progress.MaxTrophies)};
  // If this installation has never shown the road, nothing on it counts as new.
  if (!_services.lifetimeEvents->HasSeen(progress.TrophyRangeKey + std::string(kPresented)))
    MarkPresented(progress);
}

void TrophyRoadCache::Credit(const RewardList& given) const {
  if (const auto rewards = _rewards.lock()) rewards->ClaimRewards(given);
}

core::Task<> TrophyRoadCache::UpdateData() {
  TrophyRoadProgressionStatus data = co_await _client->Get(_services.player->GetPlayer().AccessToken());
  const bool isNewSeason = _data.grandTourCurrent && data.grandTourCurrent &&
                           _data.grandTourCurrent->id != data.grandTourCurrent->id;
  if (data.rewards) Credit(*data.rewards);
  // Only a new login repeats these rewards, so they are kept until the player has seen them.
  if (!data.rewards && !isNewSeason) data.rewards = std::move(_data.rewards);
  // Done before the new answer is kept, because the road follows all changes of the characters' trophies.
  if (isNewSeason && data.regularTours) {
    CharacterTrophyCache& characters = *_services.characters;
    characters.CapTrophies(data.grandTourCurrent->minTrophiesToReset);
    // The cap also took what the player has won since the season's end.
    if (const int32_t since = data.regularTours->trophies - characters.GetTotalTrophies(); since != 0)
      characters.AddTrophies(since);
  }
  _data = std::move(data);
  if (!_data.regularTours) co_return;
  Load(_regular, *_data.regularTours);
  if (_services.player->Trophies() != _regular.Trophies) _services.player->UpdateTrophies(_regular.Trophies);
  if (IsGrandTourSeparate()) Load(_grandTour, *_data.grandTourCurrent);
  BuildMarkers();
  NotifyObservers();
}

core::Task<> TrophyRoadCache::TryToRefresh(std::function<void(const std::string&)> setGrandTourAsset) {
  constexpr int64_t pause = 60;  // seconds; the next season may be a long time coming
  const int64_t now = _services.clock->Now();
  if (!IsTrophyRoadInstanceOn() || RemainingTime() > 0 || _refreshing || now < _refreshedAt + pause)
    co_return;
  _refreshing = true;
  _refreshedAt = now;
  try {
    co_await UpdateData();
  } catch (...) {
    _refreshing = false;
    throw;
  }
  _refreshing = false;
  const auto season = CurrentGrandTourSeason();
  if (setGrandTourAsset && season && season->GrandTourSeasonAssets &&
      !season->GrandTourSeasonAssets->IsTourEmpty())
    setGrandTourAsset(season->GrandTourSeasonAssets->tourAsset);
}

// Updates the existing records, as screens go on showing them.
void TrophyRoadCache::BuildMarkers() {
  std::map<std::string, std::shared_ptr<TrophyRoadMarker>> known;
  for (const auto& [tourId, markers] : std::exchange(_markers, {}))
    for (const auto& marker : markers) known[marker->UniqueID] = marker;
  for (const TourConfig& tour : _services.tours->GetTours(true)) {
    if (tour.IsPractice) continue;
    const bool isSeparate = IsSeparate(tour.TourId);
    const TrophyRoadProgress& progress = isSeparate ? _grandTour : _regular;
    Markers& markers = _markers[tour.TourId];
    for (const RoadMarker& marker : (isSeparate ? _data.grandTourCurrent : _data.regularTours)->markers) {
      if (marker.tourID != tour.TourId) continue;
      std::shared_ptr<TrophyRoadMarker>& record = known[marker.UID];
      if (!record) record = std::make_shared<TrophyRoadMarker>();
      const bool isClaimed = marker.isClaimed || _claimed.contains(marker.UID);
      *record =
          TrophyRoadMarker{.UniqueID = marker.UID,
                           .TourId = marker.tourID,
                           .MarkerType = ToMarkerType(marker.type),
                           .TrophyCount = marker.trophyCount,
                           .State = marker.EvaluateState(progress.MaxTrophies, isClaimed),
                           .LastState = marker.EvaluateState(progress.PresentedTrophyRange.Max, isClaimed),
                           .Name = marker.celebrationMessageTitle,
                           .Text = marker.celebrationMessage,
                           .Icon = marker.celebrationMessageIcon,
                           .IsClaimableToPremium = marker.isPremium,
                           .Reward = marker.rewards};
      markers.push_back(record);
    }
    std::ranges::stable_sort(markers, {}, [](const auto& marker) { return marker->TrophyCount; });
  }
}

void TrophyRoadCache::CharacterTrophiesChanged(const ICharacterTrophyCache&) {
  if (!_data.regularTours) return;
  const auto follow = [](TrophyRoadPlayerProgressionStatus& road, TrophyRoadProgress& progress,
                         int32_t trophies) {
    if (progress.Trophies != trophies) progress.PresentationDirty = true;
    road.trophies = progress.Trophies = trophies;
    road.maxTrophiesAchieved = progress.MaxTrophies = std::max(road.maxTrophiesAchieved, trophies);
  };
  follow(*_data.regularTours, _regular, _services.characters->GetTotalTrophies());
  if (auto& grandTour = _data.grandTourCurrent; IsGrandTourSeparate()) {
    follow(*grandTour, _grandTour,
           _services.characters->GetTotalTrophiesAbove(grandTour->minTrophiesToReset));
  } else if (grandTour) {
    grandTour->trophies = _regular.Trophies;
    grandTour->maxTrophiesAchieved = _regular.MaxTrophies;
  }

  for (const auto& [tourId, markers] : _markers) {
    const int32_t trophies = (IsSeparate(tourId) ? _grandTour : _regular).MaxTrophies;
    for (const auto& marker : markers) {
      if (marker->State != Locked || marker->TrophyCount > trophies) continue;
      marker->State = Achieved;
      _achievedNewMarker = true;
    }
  }
}

static TrophyRoadCache::Markers Filter(const core::OrderedMap<std::string, TrophyRoadCache::Markers>& all,
                                       std::string_view tourId, bool areFeatures) {
  TrophyRoadCache::Markers result;
  if (const auto tour = all.find(tourId); tour != all.end())
    std::ranges::copy_if(tour->second, std::back_inserter(result), [&](const auto& marker) {
      return (marker->MarkerType == TrophyRoadMarkerType::FeatureCelebration) == areFeatures;
    });
  return result;
}

TrophyRoadCache::Markers TrophyRoadCache::GetTourMarkers(std::string_view tourId) const {
  return Filter(_markers, tourId, false);
}
TrophyRoadCache::Markers TrophyRoadCache::GetFeatureMarkers(std::string_view tourId) const {
  return Filter(_markers, tourId, true);
}

int32_t TrophyRoadCache::CountAchieved(bool ofSeparateGrandTour, bool hasPass) const {
  int64_t count = 0;
  for (const auto& [tourId, markers] : _markers)
    if (IsSeparate(tourId) == ofSeparateGrandTour)
      count += std::ranges::count_if(markers, [&](const auto& marker) {
        return marker->State == Achieved && marker->IsClaimable() &&
               (hasPass || !marker->IsClaimableToPremium);
      });
  return static_cast<int32_t>(count);
}

core::Task<RewardList> TrophyRoadCache::ClaimMarkerAsync(std::shared_ptr<TrophyRoadMarker> marker) {
  marker->State = marker->LastState = Claimed;  // so that the player sees at once that the button worked
  _claimed.insert(marker->UniqueID);
  NotifyObservers();
  const std::string& token = _services.player->GetPlayer().AccessToken();
  const core::Task<RewardList> claiming =
      marker->TourId == kGrandTour && _data.grandTourCurrent
          ? _client->ClaimGrandTourMarker(token, marker->UniqueID, _data.grandTourCurrent->id)
          : _client->ClaimDefaultMarker(token, marker->UniqueID);
  co_await claiming.Ended();
  if (!claiming.HasSucceeded()) {
    _claimed.erase(marker->UniqueID);
    marker->State = marker->LastState = Achieved;
    NotifyObservers();
  }
  const RewardList given = claiming.Get();
  Credit(given);
  co_return given;
}

void TrophyRoadCache::CleanPresentation(const TrophyRoadProgress& presented) {
  const bool isRegular = presented.TrophyRangeKey == _regular.TrophyRangeKey;
  for (const auto& [tourId, markers] : _markers)
    if (IsSeparate(tourId) != isRegular)
      for (const auto& marker : markers) marker->LastState = marker->State;
  TrophyRoadProgress& progress = isRegular ? _regular : _grandTour;
  progress.PresentationDirty = false;
  _achievedNewMarker = false;
  MarkPresented(progress);
}

const TourConfig& TrophyRoadCache::GetCurrentTour() const {
  const MetagameTourConfigs& tours = *_services.tours;
  const int32_t trophies = _data.regularTours ? _data.regularTours->trophies : _services.player->Trophies();
  if (!IsGrandTourSeparate()) return tours.GetHighestTourFromTrophies(trophies, true);
  const TourConfig& tour = tours.GetHighestTourFromTrophies(trophies, false);
  if (tour.TourId != tours.GetFinalTour(false).TourId) return tour;
  const Markers markers = GetTourMarkers(tour.TourId);
  const bool isOnTheWay =
      std::ranges::any_of(markers, [](const auto& marker) { return marker->State == Locked; });
  return isOnTheWay ? tour : tours.GetFinalTour(true);
}

bool TrophyRoadCache::IsTourUnlocked(std::string_view tourId) const {
  return IsSeparate(tourId)
             ? _services.characters->IsAnyChampionAboveTrophies(_data.grandTourCurrent->minTrophiesToReset)
             : _regular.MaxTrophies >= _services.tours->GetTourById(tourId).MinTrophies;
}

bool TrophyRoadCache::IsGrandTourSeparate() const {
  return _data.regularTours && _data.regularTours->separateGrandTour && _data.grandTourCurrent;
}

std::string TrophyRoadCache::CurrentGrandTourID() const {
  return _data.grandTourCurrent ? _data.grandTourCurrent->id : "unknown";
}

std::optional<PlayerGrandTourSeason> TrophyRoadCache::SeasonOf(
    const std::optional<TrophyRoadPlayerProgressionStatus>& status, std::optional<RewardList> rewards) const {
  if (!status || !_services.configuration->RemoteConfiguration().GrandTourConfiguration.Enabled) return {};
  return PlayerGrandTourSeason(_services.lifetimeEvents, *status, std::move(rewards), _services.clock);
}
std::optional<PlayerGrandTourSeason> TrophyRoadCache::CurrentGrandTourSeason() const {
  return SeasonOf(_data.grandTourCurrent, {});
}
std::optional<PlayerGrandTourSeason> TrophyRoadCache::PreviousGrandTourSeason() const {
  return SeasonOf(_data.grandTourPrevious, _data.rewards);
}

bool TrophyRoadCache::ShouldShowGrandTourSeasonEnd() const {
  const auto previous = PreviousGrandTourSeason();
  return previous && !previous->SeenGrandTourSeasonEnd() && CurrentGrandTourSeason();
}

int64_t TrophyRoadCache::RemainingTime() const {
  if (!_data.grandTourCurrent) return 0;
  return foundation::SecondsSinceStringDateWithMillis(_data.grandTourCurrent->endTime) -
         _services.clock->Now();
}

bool TrophyRoadCache::IsCharacterTrophiesOnGrandTour(int32_t trophies) const {
  return IsGrandTourSeparate() && trophies >= _data.grandTourCurrent->minTrophiesToReset;
}

bool TrophyRoadCache::HasSeenChangeStarChampionPopup() const {
  const auto season = CurrentGrandTourSeason();
  return !season || season->SeenChangeStarChampionPopup();
}
void TrophyRoadCache::SetHasSeenChangeStarChampionPopup(bool seen) {
  if (auto season = CurrentGrandTourSeason()) season->SetSeenChangeStarChampionPopup(seen);
}

bool TrophyRoadCache::IsChangeStarChampionAllowed() const {
  const auto season = CurrentGrandTourSeason();
  return season && season->StarChampionChangeCount < season->StarChampionChangeLimit;
}

bool TrophyRoadCache::IsStarChampionChosen() const {
  const auto season = CurrentGrandTourSeason();
  return season && season->StarChampionChangeLimit > 0;
}

bool TrophyRoadCache::IsChangeStarChampionUnlocked() const {
  const auto& settings = _services.configuration->RemoteConfiguration().TrophiesPerChampionConfiguration;
  return CurrentGrandTourSeason() && settings.ChangeStarChampionEnabled &&
         _services.player->HighestUnlockedTour() >=
             _services.tours->GetTourById(settings.MinTourChangeStarChampion);
}

void TrophyRoadCache::RegisterStarChampionChange() {
  if (_data.grandTourCurrent) ++_data.grandTourCurrent->starChampionChangeCount;
}

}  // namespace metagame
