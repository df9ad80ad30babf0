#pragma once

#include "engine/core/completion.h"
#include "engine/ui/enclosures.h"
#include "ui/framework/view.h"
#include "ui/screens/season/reward_track_cells.h"

namespace ui {

class BattlePassBestNextPrize;

// The state of a reward track for a player.
struct TrackData {
  std::vector<TrackItemData> Rewards;
  std::optional<TrackExtraItemData> Extra;
  int32_t LastClaimed = -1, LastUnlocked = -1;  // indices
  bool HasPremium = false;

  // Returns the index of the last prize in the tier of the prize at `index`; none if `index` is out of range.
  std::optional<int32_t> BestPrizeFrom(int32_t index) const;
};

// The prizes of a season or an event: two tracks, side by side. The view only knows the data passed to it.
//
//   view.Setup(core::Make<TrackPrizeDataFactory>(services), track, look);
//   view.PrizeClicked.Add<&Panel::Claim>(this);
class RewardTrackTabItemView : public RegularView, public ListDelegate {
 public:
  static RewardTrackTabItemView& Create();  // fills its parent

  core::Event<const TrackItemData&, bool> PrizeClicked;  // true for the pro pass's prize
  core::Event<> ExtraPrizeClicked;
  core::Event<> TierUnlocked;  // for sounds

  // What has changed since the player last looked. The view scrolls there and shows it.
  enum class News : uint8_t { None, Premium, Milestone };
  void Setup(std::shared_ptr<const TrackPrizeDataFactory> prizes, TrackData track, const SeasonAssets& look,
             News news = News::None);
  void SetPremiumTitle(std::string_view key);
  void SetNextBestPrizeVisible(bool visible);
  void SetInteractable(bool interactable) { _group->takesTouches = interactable; }

  // Returns a place for a tooltip, or null while the prize is out of sight.
  RectTransform* PlaceOver(const TrackItemData& item, bool isPremium);
  RectTransform* PlaceOverExtra();

  int GetNumberOfCells(RecyclingList&) override;
  float GetCellViewSize(RecyclingList&, int row) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 protected:
  void OnEnable() override;
  void OnDisable() override { _block.Finish(); }

 private:
  bool IsExtra(int row) const { return row >= int(_track.Rewards.size()); }
  template <class T>
  T* RowAt(int row) const;
  void OnPrizeClicked(const RewardTrackPrizeCellView& row, bool isPremium);
  RectTransform& PlaceOver(const RectTransform& widget);
  void ScrollTo(int32_t row, std::function<void()> then);
  void ShowUnlocked();
  void PlaceLockBar();
  void MakeRoomForBestPrize(bool isShown);
  void SetupNextBestPrize();
  void ShowNextBestPrize();
  void JumpToNextBestPrize();

  std::shared_ptr<const TrackPrizeDataFactory> _prizes;
  TrackData _track;
  SeasonAssets _look;
  int32_t _shownUnlocked = -1;  // one less than LastUnlocked until the new level has been presented
  std::optional<int32_t> _nextBestPrize;
  bool _isLoaded = false, _showsNextBestPrize = true;
  core::Completion _block;

  core::Ref<Group> _group;
  core::Ref<Text> _freeTitle, _premiumTitle;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _row, _extraRow;  // templates
  core::Ref<RectTransform> _area, _lockBar, _tooltipPlace;
  core::Ref<BattlePassBestNextPrize> _nextBestPrizeView;
};

}  // namespace ui
