#pragma once

#include "engine/core/gradient.h"
#include "engine/ui/recycling_list.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class ClubRankingCell;
class LoadingNotice;
class PinnedList;

// A row of a ranking: a club, or a divider between two places.
struct ClubRankingRow {
  enum class RowKind : uint8_t { Club, Promotion, Demotion, Skipped } Kind = RowKind::Club;
  std::string ClubId, Name, Badge;
  int32_t Place = 0;  // 0: none yet
  std::string Score;
  std::string BagType;  // the place's prize; empty: none
  bool IsOwn = false;
  std::optional<core::Gradient> OwnColors = {};  // none: gold
  int32_t Skipped = 0;                           // number of places left out here

  static ClubRankingRow Line(bool isPromotion) {
    return {.Kind = isPromotion ? RowKind::Promotion : RowKind::Demotion};
  }
};

// How the player's own club stands out. Colored: in its colours. Pinned: also with a copy of its row at the
// edge. Shown: the list opens at its row, too.
enum class OwnClubRow : uint8_t { Colored, Pinned, Shown };

// A ranking of clubs. Above it is room for what the clubs play for.
class ClubRankingView : public RegularView, public ListDelegate {
 public:
  static ClubRankingView& Create(std::string name, float headHeight = 0);

  core::Event<const ClubRankingRow&> ClubClicked, BagClicked;
  core::Event<> Updated;  // every frame

  RectTransform& Head() const { return *_head; }
  void Setup(const Services& services, std::vector<ClubRankingRow> rows, OwnClubRow own = OwnClubRow::Shown);
  void ShowLoading();
  void ShowMessage(const LocalizedString& message);  // instead of the rows

  int GetNumberOfCells(RecyclingList&) override { return int(_rows.size()); }
  float GetCellViewSize(RecyclingList&, int row) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 protected:
  void Update() override { Updated(); }

 private:
  friend class ClubRankingCell;
  void OnClub(int row);
  void OnBag(int row);

  Services _services;
  std::vector<ClubRankingRow> _rows;
  core::Ref<RectTransform> _head;
  core::Ref<PinnedList> _list;
  core::Ref<ClubRankingCell> _cell, _ownCell;  // `_cell` is copied for each row, `_ownCell` is the pinned one
  core::Ref<ListCell> _line, _skipped;         // copied for each row
  core::Ref<LoadingNotice> _notice;
};

}  // namespace ui
