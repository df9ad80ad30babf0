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

// A club's place in a ranking, or what stands between two places.
struct ClubRankingRow {
  enum class RowKind : uint8_t { Club, Promotion, Demotion, Skipped } Kind = RowKind::Club;
  std::string ClubId, Name, Badge;
  int32_t Place = 0;  // 0: none yet
  std::string Score;
  std::string BagType;  // for that place; empty: none
  bool IsOwn = false;
  std::optional<core::Gradient> OwnColors = {};  // none: gold
  int32_t Skipped = 0;                           // places that are left out here

  static ClubRankingRow Line(bool isPromotion) {
    return {.Kind = isPromotion ? RowKind::Promotion : RowKind::Demotion};
  }
};

// What the player's own club has besides its colours: its row pinned at the edge, and the list opened there.
enum class OwnClubRow : uint8_t { Colored, Pinned, Shown };

// Clubs by their places. Above them is room for what they play for.
class ClubRankingView : public RegularView, public ListDelegate {
 public:
  static ClubRankingView& Create(std::string name, float headHeight = 0);

  core::Event<const ClubRankingRow&> ClubClicked, BagClicked;
  core::Event<> Updated;  // every frame

  RectTransform& Head() const { return *_head; }
  void Setup(const Services& services, std::vector<ClubRankingRow> rows, OwnClubRow own = OwnClubRow::Shown);
  void ShowLoading();
  void ShowMessage(const LocalizedString& message);  // in their place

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
  core::Ref<ClubRankingCell> _cell, _ownCell;  // to copy; the copy of the own row
  core::Ref<ListCell> _line, _skipped;         // to copy
  core::Ref<LoadingNotice> _notice;
};

}  // namespace ui
