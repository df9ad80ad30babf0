/*
 * Shows the levels of a track as a recycling list, with a lock bar at the border of the unlocked
 * levels and a panel for the best prize ahead. Setup stores the data, and the list then asks for
 * cells through the delegate methods, which read that stored data. _shownUnlocked, not the track's
 * own value, decides where the lock bar and the progress line stand, so a new level can first
 * appear locked and then open. Scrolling moves the lock bar along, and once it stops, the best
 * prize is picked anew.
 */
#include "ui/screens/season/reward_track_view.h"

#include "engine/core/tween.h"
#include "engine/ui/pointers.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/season/best_next_prize.h"

namespace ui {

using theme::Pin;

// kTitle and kBestPrize are the heights kept free around the list, kScrolling is in seconds, and
// kSeal is the seal's diameter.
constexpr float kTitle = 106, kBestPrize = 215, kScrolling = 0.5f, kSoftEdge = 24, kSeal = 68;

// Walks on while the next tier isn't above that of the start. With tiers 1, 1, 2, 2, 3, index 0
// gives 1, index 2 gives 3, index 4 gives itself, and index 5 gives none.
std::optional<int32_t> TrackData::BestPrizeFrom(int32_t index) const {
  if (index < 0 || index >= std::ssize(Rewards)) return std::nullopt;
  int32_t best = index;
  while (best + 1 < std::ssize(Rewards) && Rewards[size_t(best) + 1].Tier <= Rewards[size_t(index)].Tier)
    ++best;
  return best;
}

RewardTrackTabItemView& RewardTrackTabItemView::Create() {
  RectTransform& rect = RectTransform::Create("RewardTrackTabItemView", nullptr);
  rect.Fill();
  auto& view = rect.GetObject().Add<RewardTrackTabItemView>();
  view._group = &rect.GetObject().Add<Group>();
  const auto title = [&](const char* key, core::Color color, float x) -> Text* {
    theme::Lettering lettering = theme::Caption(theme::Tone::Violet, 46);
    lettering.look.fill = color;
    Text& text = Pin(theme::CreateText(rect, "", lettering), {0.5f, 1}, {x, -kTitle / 2 - 4}, {460, 66});
    Localizer::ApplyLocalization(&text, ToUpper(Localizer::Localize(key)));
    return &text;
  };
  view._freeTitle = title("reward_track_free", core::Color::White, -297);
  view._premiumTitle = title("pro_pass_button", theme::Rgb(0xFFE27A), 297);

  view._area = &RectTransform::Create("Area", &rect);
  view._list = &CreateList(*view._area, 0);
  view._list->GetObject().Get<RectMask>()->softness = {0, kSoftEdge};
  // This comes to 24 + 34 = 58 units: half the seal sticks out above the line, and the soft edge
  // would otherwise fade it.
  view._list->insetStart = kSoftEdge + kSeal / 2;  // room for the lock bar above the first row
  view.MakeRoomForBestPrize(false);
  view._list->SetDelegate(&view);
  view._list->Moved.Add<&RewardTrackTabItemView::PlaceLockBar>(&view);
  view._list->ScrollStopped.Add<&RewardTrackTabItemView::SetupNextBestPrize>(&view);
  view._row = &CreateListCell(*view._list, "Row");
  view._extraRow = &CreateListCell(*view._list, "ExtraRow");

  // The bar is a child of the list itself, not of a row, so it doesn't scroll by itself.
  // PlaceLockBar has to run whenever the list moves.
  view._lockBar = &RectTransform::Create("LockBar", &view._list->GetTransform());
  view._lockBar->SetAnchors({0, 1}, {1, 1});
  view._lockBar->SetSizeDelta({0, 12});
  Image& line = theme::CreatePanel(*view._lockBar, {}, Surface({theme::Rgb(0xFFF08A), theme::Rgb(0xD08A00)}));
  line.GetRect().Fill();
  Image& seal = Pin(theme::CreatePanel(line, {}, Surface(theme::Rgb(0xF0A800), kSeal / 2).Border(6)),
                    {1, 0.5f}, {-40, 0}, {kSeal, kSeal});
  theme::CreateIcon(seal, "lock", 44);
  // Touches must pass through the bar to the prizes that it overlaps.
  for (Image* image : {&line, &seal}) image->takesTouches = false;

  view._nextBestPrizeView = &BattlePassBestNextPrize::Create(rect);
  view._nextBestPrizeView->NextBestPrizeClicked.Add<&RewardTrackTabItemView::JumpToNextBestPrize>(&view);
  return view;
}

void RewardTrackTabItemView::Setup(std::shared_ptr<const TrackPrizeDataFactory> prizes, TrackData track,
                                   const SeasonAssets& look, News news) {
  _prizes = std::move(prizes);
  _track = std::move(track);
  _look = look;
  // With news of level index 7, rows up to 6 appear unlocked and 7 is still the next one.
  // ShowUnlocked makes up the difference after the scrolling.
  _shownUnlocked = _track.LastUnlocked - (news == News::Milestone ? 1 : 0);
  for (Text* title : {_freeTitle.Get(), _premiumTitle.Get()})
    title->look.outlineColor = title->look.shadowColor = look.Line();
  _nextBestPrizeView->Customize(look);
  for (const TrackItemData& item : _track.Rewards)
    for (const metagame::PackReward* reward : {&item.FreeReward, &item.PremiumReward})
      _prizes->PrepareRewardAssets(*reward);
  if (_track.Extra) _prizes->PrepareRewardAssets(_track.Extra->Reward);

  // The first call goes straight to the last claimed prize. Later ones keep the position, so that
  // an update doesn't pull the list away from under the player.
  if (std::exchange(_isLoaded, true)) {
    _list->ReloadInPlace();
  } else {
    _list->Reload();
    if (_track.LastClaimed > 0) _list->Jump(_track.LastClaimed, {});
  }
  PlaceLockBar();
  // Forgetting the index makes the panel refresh even if the same level is still the best, as its
  // prize may have changed.
  _nextBestPrize.reset();
  SetupNextBestPrize();
  // Scrolls to the row before the new level, so that the border is in view when it moves. For
  // index 0 this is -1, which ScrollTo clamps.
  if (news == News::Milestone)
    ScrollTo(_track.LastUnlocked - 1, [this] { ShowUnlocked(); });
  else if (news == News::Premium)
    ScrollTo(_track.LastClaimed, nullptr);
}

// The list

int RewardTrackTabItemView::GetNumberOfCells(RecyclingList&) {
  return int(_track.Rewards.size()) + (_track.Extra ? 1 : 0);
}
float RewardTrackTabItemView::GetCellViewSize(RecyclingList&, int row) {
  return IsExtra(row) ? RewardTrackExtraPrizeCellView::Height : RewardTrackPrizeCellView::Height;
}

// Searches inactive objects, too, since the content of a recycled cell may be switched off. A null
// cell gives null.
template <class T>
static T* ContentOf(const ListCell* cell) {
  return cell ? cell->GetObject().GetInChildren<T>(core::Including::Inactive) : nullptr;
}
template <class T>
T* RewardTrackTabItemView::RowAt(int row) const {
  return ContentOf<T>(_list->CellAt(row));
}

// Cells are reused, so content is created and connected just once per cell; connecting on each
// call would report a click several times. Setup then overwrites what the cell showed for its
// former row.
ListCell* RewardTrackTabItemView::GetCellView(RecyclingList& list, int row, int) {
  if (IsExtra(row)) {
    ListCell& cell = list.Take(*_extraRow);
    auto* view = ContentOf<RewardTrackExtraPrizeCellView>(&cell);
    if (!view) {
      view = &RewardTrackExtraPrizeCellView::Create(cell);
      view->ClaimClicked.Add<&RewardTrackTabItemView::ExtraPrizeClicked>(this);
    }
    view->Setup(*_track.Extra, _prizes->Build(_track.Extra->Reward, _track.Extra->State, 0), _look);
    return &cell;
  }
  ListCell& cell = list.Take(*_row);
  auto* view = ContentOf<RewardTrackPrizeCellView>(&cell);
  if (!view) {
    view = &RewardTrackPrizeCellView::Create(cell);
    view->PrizeClicked.Add<&RewardTrackTabItemView::OnPrizeClicked>(this);
  }
  const TrackItemData& item = _track.Rewards[size_t(row)];
  view->Setup({.Row = item,
               .Free = _prizes->Build(item, false),
               .Premium = _prizes->Build(item, true),
               .HasPremium = _track.HasPremium,
               .IsUnlocked = row <= _shownUnlocked,
               .IsNext = row == _shownUnlocked + 1},
              _look);
  return &cell;
}

void RewardTrackTabItemView::OnPrizeClicked(const RewardTrackPrizeCellView& row, bool isPremium) {
  const TrackItemData item = _track.Rewards.at(size_t(row.Index()));  // a copy: the handler may replace it
  PrizeClicked(item, isPremium);
}

// The place is outside of the list, which would clip the tooltip.
RectTransform& RewardTrackTabItemView::PlaceOver(const RectTransform& widget) {
  // At most one place exists at a time. It copies the widget's size and position once and doesn't
  // follow when the list scrolls.
  if (_tooltipPlace) _tooltipPlace->GetObject().Destroy();
  RectTransform& place = RectTransform::Create("TooltipPlace", &GetTransform());
  place.SetSize(widget.Size());
  place.SetPosition(widget.Position());
  _tooltipPlace = &place;
  return place;
}
RectTransform* RewardTrackTabItemView::PlaceOver(const TrackItemData& item, bool isPremium) {
  const auto* row = RowAt<RewardTrackPrizeCellView>(item.Index);
  return row ? &PlaceOver(theme::RectOf(row->SubCell(isPremium))) : nullptr;
}
RectTransform* RewardTrackTabItemView::PlaceOverExtra() {
  const auto* row = RowAt<RewardTrackExtraPrizeCellView>(int(_track.Rewards.size()));
  return row ? &PlaceOver(row->TooltipAnchor()) : nullptr;
}

// The lock bar separates the levels that the player has reached from those ahead.
void RewardTrackTabItemView::PlaceLockBar() {
  // With nothing unlocked, next is 0 and the bar sits above the first row. With 10 of 10 levels
  // unlocked, next is 10, which is no level, and the bar is hidden.
  const int next = _shownUnlocked + 1;
  const bool isShown = !IsExtra(next);
  _lockBar->GetObject().SetActive(isShown);
  // Upwards is positive: if the list has moved by 500 and the row starts at 900, the offset is
  // -400, or 400 below the list's top.
  if (isShown) _lockBar->SetOffset({0, _list->PositionAlong() - _list->StartOf(next)});
}

// News

void RewardTrackTabItemView::ScrollTo(int32_t row, std::function<void()> then) {
  _list->Stop();  // also ends the former _block
  _block = Pointers::Block();
  // Row 0 may have the lock bar above it, so the list goes to its very start there.
  const RecyclingList::JumpOptions way{.listOffset = row > 0 ? 0.f : 1.f, .seconds = kScrolling};
  // The inner max keeps the upper bound at 0 for an empty list, because std::clamp needs bounds in
  // order.
  _list->Jump(std::clamp(row, 0, std::max(_list->Count() - 1, 0)), way,
              [self = core::Ref<RewardTrackTabItemView>(this), then = std::move(then)] {
                // The view may be gone by the time the scrolling ends. This check also covers the
                // bare this in the callbacks passed as then.
                if (!self) return;
                self->_block.Finish();
                if (then) then();
              });
}

// _shownUnlocked has to change first, as both the reload and the lock bar read it. The row is
// looked up after the reload, which may assign other cells. TierUnlocked fires even if the row is
// out of sight.
void RewardTrackTabItemView::ShowUnlocked() {
  _shownUnlocked = _track.LastUnlocked;
  _list->ReloadInPlace();
  PlaceLockBar();
  if (auto* row = RowAt<RewardTrackPrizeCellView>(_shownUnlocked)) row->PlayUnlockAnimation();
  TierUnlocked();
}

void RewardTrackTabItemView::OnEnable() {
  // Before the first Setup there is no data to build cells from.
  if (_isLoaded) _list->ReloadInPlace();
}

// The best prize ahead

void RewardTrackTabItemView::SetPremiumTitle(std::string_view key) {
  Localizer::ApplyLocalization(_premiumTitle.Get(), ToUpper(Localizer::Localize(key)));
}

// Hiding takes effect at once and gives the room back to the list. Showing just sets the flag; the
// panel appears with the next SetupNextBestPrize.
void RewardTrackTabItemView::SetNextBestPrizeVisible(bool visible) {
  _showsNextBestPrize = visible;
  if (visible) return;
  _nextBestPrizeView->GetObject().SetActive(false);
  if (std::exchange(_nextBestPrize, std::nullopt)) MakeRoomForBestPrize(false);
}

void RewardTrackTabItemView::MakeRoomForBestPrize(bool isShown) {
  _area->Fill(0, isShown ? kBestPrize : 0, 0, kTitle);
}

void RewardTrackTabItemView::SetupNextBestPrize() {
  if (!_showsNextBestPrize) return;
  // Looks beyond both the unlocked levels and the rows in view. With 4 as the last unlocked and 6
  // as the first visible, it starts from 8; with 1 as the first visible, from 5.
  const int32_t ahead = std::max(_track.LastUnlocked, _list->FirstVisible() + 1) + 1;
  const std::optional<int32_t> best = _track.BestPrizeFrom(ahead);
  // Scrolling often stops without a new result, and the panel must not slide again then.
  if (best == _nextBestPrize) return;
  const bool wasShown = _nextBestPrize.has_value();
  _nextBestPrize = best;
  MakeRoomForBestPrize(best.has_value());
  if (wasShown)
    _nextBestPrizeView->SlideOut([this] { ShowNextBestPrize(); });
  else
    ShowNextBestPrize();
}

void RewardTrackTabItemView::ShowNextBestPrize() {
  // Reads the current index instead of a captured one, since it may have changed, or become empty,
  // while the panel slid out.
  if (!_nextBestPrize) return;
  const TrackItemData& item = _track.Rewards.at(size_t(*_nextBestPrize));
  _nextBestPrizeView->Setup(_prizes->Build(item, /*isPremium=*/true), item.Number);
  _nextBestPrizeView->SlideIn();
}

void RewardTrackTabItemView::JumpToNextBestPrize() {
  if (_nextBestPrize) ScrollTo(*_nextBestPrize, nullptr);
}

}  // namespace ui
