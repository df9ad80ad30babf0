/*
 * Draws a league's ranking as a recycling list in which players and the promotion and demotion
 * lines share one row numbering. LeagueRows translates rows into entries, and the list asks the
 * scroll view for the size and the cell of a row. The player's own row exists twice, in the list
 * and as a pinned cell, so a change to it has to be shown in both. SetRankingInfo has to come
 * first, because it stores the services and rewards that Show reads.
 */
#include "ui/screens/ranking/league_list.h"

#include "assets/factories/bag_assets_repository.h"
#include "engine/ui/enclosures.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/pinned_list.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::LeaguePlayerEntry;

namespace {

// kStep is what SlideFrom counts for one place: the height of a player's row plus 16.
constexpr float kSeparator = 70, kStep = PlayerRowView::Height + 16;

}  // namespace

RectTransform& CreateLeagueLine(theme::Parent parent) {
  RectTransform& line = RectTransform::Create("Line", &parent.transform);
  theme::CreatePill(line, "").GetRect().Fill(0, 6, 0, 6);
  return line;
}

void ShowLeagueLine(core::Transform& line, bool isPromotion) {
  // Relies on the pill being the line's first child, as CreateLeagueLine makes it. Lines are
  // reused for both kinds, so surface, lettering and text are all set again.
  Image& pill = *line.Children()[0].GetObject().Get<Image>();
  const theme::Tone& tone = isPromotion ? theme::Tone::Green : theme::Tone::Red;
  pill.surface = theme::PillSurface(tone);
  theme::Dress(theme::CaptionOf(pill), theme::Caption(tone, 36));
  Localizer::ApplyLocalization(&theme::CaptionOf(pill), isPromotion ? "league_promotion" : "league_demotion");
}

const LeaguePlayerEntry* LeagueRows::At(int row) const {
  if (row == PromotionRow() || row == DemotionRow()) return nullptr;
  // Takes off the lines above the row. With 10 players, 3 going up and 2 going down, the lines are
  // rows 3 and 9: row 4 is entry 3, and row 10 is entry 8. The Has checks matter because a missing
  // line has row -1, which every row would otherwise be below.
  const int lines = (HasPromotion() && row > PromotionRow()) + (HasDemotion() && row > DemotionRow());
  return &Ranking.Entries.at(size_t(row - lines));
}

std::optional<int> LeagueRows::PlayerRow() const {
  // Walks rows instead of entries, so that the result already counts the lines above the player.
  // It is empty if the player is not in the ranking.
  for (int row = 0; row < Count(); ++row)
    if (const LeaguePlayerEntry* entry = At(row); entry && entry->IsPlayer) return row;
  return std::nullopt;
}

// A player's row, with the bag for their place over its right end.
class LeagueRankingViewCell : public ListCell {
 public:
  CLONEABLE(LeagueRankingViewCell)
  static LeagueRankingViewCell& Create(RectTransform& cell, LeagueRankingScrollView& list) {
    theme::RectOf(PlayerRowView::Create(cell)).Fill();
    RectTransform& bag = RectTransform::Create("Bag", &cell);
    theme::CreateIcon(bag, "", 88).takesTouches = false;
    bag.GetObject().Add<TouchArea>();
    bag.GetObject().Add<AnimatedButton>();
    theme::Pin(*bag.GetObject().Get<AnimatedButton>(), {1, 0.5f}, {-82, 0}, {140, theme::LeastTouch});
    // The row and the bag are made before this component is added: Player and Bag find them by
    // their position among the children, and Awake uses both.
    auto& view = cell.GetObject().Add<LeagueRankingViewCell>();
    view.List = &list;
    return view;
  }

  core::Ref<LeagueRankingScrollView> List;
  // The row last shown here. Show renews it whenever the cell is reused, and the click handlers
  // depend on it.
  int Row = -1;

  PlayerRowView& Player() const { return *GetTransform().Children()[0].GetObject().Get<PlayerRowView>(); }
  AnimatedButton& Bag() const { return *GetTransform().Children()[1].GetObject().Get<AnimatedButton>(); }

  void SetBag(const std::shared_ptr<Sprite>& sprite) {
    Bag().GetObject().SetActive(sprite != nullptr);
    theme::IconOf(Bag()).sprite = sprite;
  }
  // Slides the row from another row's place to its own.
  void SlideFrom(int rows, float seconds) {
    // Only the player's part moves, while the bag stays, as it belongs to the place. A positive
    // count starts the row that many steps lower, and -1 starts it one step higher. An earlier
    // slide is stopped first, or both would set the offset.
    RectTransform& player = theme::RectOf(Player());
    core::Tween::KillAll(player);
    player.SetOffset({0, float(-rows) * kStep});
    core::TweenTo<core::Vector2>(
        player, [&player] { return player.Offset(); }, [&player](core::Vector2 at) { player.SetOffset(at); },
        {}, seconds);
  }

 protected:
  void Awake() override {
    Player().Clicked.Add<&LeagueRankingViewCell::OnClick>(this);
    Bag().Clicked.Add<&LeagueRankingViewCell::OnBag>(this);
  }

 private:
  void OnClick() { List->OnCell(*this); }
  // SetBag hides the button in rows without a reward, so a touch on it implies that RewardAt finds
  // one.
  void OnBag() { List->OnChest(Row); }
};

LeagueRankingScrollView& LeagueRankingScrollView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("LeagueRankingScrollView", &parent.transform);
  whole.Fill();
  auto& view = whole.GetObject().Add<LeagueRankingScrollView>();
  view._list = &PinnedList::Create(whole, PlayerRowView::Height);
  view._staticCell = &LeagueRankingViewCell::Create(view._list->Pinned(), view);

  // Makes an inactive cell that serves as a template to copy and is not shown itself.
  const auto hidden = [&](const char* name) -> RectTransform& {
    RectTransform& cell = RectTransform::Create(name, &whole);
    cell.GetObject().SetActive(false);
    return cell;
  };
  view._cell = &LeagueRankingViewCell::Create(hidden("LeagueRankingViewCell"), view);
  RectTransform& separator = CreateLeagueLine(whole);
  separator.GetObject().SetActive(false);
  view._separator = &separator.GetObject().Add<ListCell>();
  // The delegate's methods take copies of _cell and _separator, so both are set before the list
  // gets its delegate.
  view._list->GetScroll().SetDelegate(&view);
  view._touches = &view._list->GetScroll().GetObject().Add<Group>();
  return view;
}

void LeagueRankingScrollView::KeepPlayerAt(float place) { _list->ownRowAt = std::clamp(place, 0.f, 1.f); }

void LeagueRankingScrollView::SetRankingInfo(const Services& services, metagame::LeagueRanking ranking,
                                             std::string_view leagueType) {
  _services = services;
  _rows = {std::move(ranking)};
  _rewardsInfo = services->Configs->LeaguesConfig->GetLeagueInfo(leagueType).RewardInfos;
  // The rows and rewards are replaced before this, since the list reads them through the delegate.
  // Without the player in the ranking, the pinned cell is not filled and the list gets no own row.
  _list->GetScroll().Reload();
  const std::optional<int> player = _rows.PlayerRow();
  if (player) Show(*_staticCell, *player);
  _list->SetOwnRow(player);
  _list->JumpToOwnRow(false);
}

void LeagueRankingScrollView::JumpToPlayer() { _list->JumpToOwnRow(); }

// Replaces the player's entry where it stands, without sorting; MovePlayer is for a change of
// place. Nothing happens if the player is not in the ranking.
void LeagueRankingScrollView::UpdatePlayer(const LeaguePlayerEntry& entry) {
  const std::optional<int> row = _rows.PlayerRow();
  if (!row) return;
  *std::ranges::find(_rows.Ranking.Entries, true, &LeaguePlayerEntry::IsPlayer) = entry;
  Show(*_staticCell, *row);
  // The list may have no cell for this row at the moment; GetCellView then fills one from the new
  // entry when it is needed.
  if (ListCell* cell = _list->GetScroll().CellAt(*row))
    Show(static_cast<LeagueRankingViewCell&>(*cell), *row);
}

void LeagueRankingScrollView::MovePlayer(const metagame::LeagueRanking& ranking, float seconds) {
  // The old row has to be found before _rows is replaced.
  const std::optional<int> from = _rows.PlayerRow();
  _rows = {ranking};
  const std::optional<int> to = _rows.PlayerRow();
  if (!from || !to) return;
  RecyclingList& list = _list->GetScroll();
  // In a climb from row 7 to row 4, the player's row starts 3 steps lower, and the players in rows
  // 5 to 7 start one step higher, where they stood before. Nothing slides if the new row is below
  // the old one.
  for (int row = *to; row <= *from; ++row) {
    // Lines are skipped: their cells are plain ListCells, for which the cast below would be wrong.
    ListCell* const cell = _rows.At(row) ? list.CellAt(row) : nullptr;
    if (!cell) continue;
    auto& moved = static_cast<LeagueRankingViewCell&>(*cell);
    Show(moved, row);
    moved.SlideFrom(row == *to ? *from - *to : -1, seconds);
  }
  if (ListCell* player = list.CellAt(*to)) player->GetTransform().SetAsLast();  // above the rows it passes
  Show(*_staticCell, *to);
  _list->SetOwnRow(to);
  // Takes as long as the slides, so that the list follows the player's row while it climbs.
  list.Jump(*to, {.listOffset = _list->ownRowAt,
                  .cellOffset = _list->ownRowAt,
                  .ease = core::Ease::InCubic,
                  .seconds = seconds});
}

float LeagueRankingScrollView::GetCellViewSize(RecyclingList&, int row) {
  return _rows.At(row) ? PlayerRowView::Height : kSeparator;
}

ListCell* LeagueRankingScrollView::GetCellView(RecyclingList& list, int row, int) {
  if (_rows.At(row)) {
    LeagueRankingViewCell& cell = list.Take(*_cell);
    Show(cell, row);
    return &cell;
  }
  ListCell& cell = list.Take(*_separator);
  // A row without an entry is one of the two lines, so if it is not the promotion line it is the
  // demotion line.
  ShowLeagueLine(cell.GetTransform(), row == _rows.PromotionRow());
  return &cell;
}

const metagame::LeagueRewardInfo* LeagueRankingScrollView::RewardAt(int row) const {
  // The row must hold a player. The reward goes by the entry's rank, not by the row, which also
  // counts lines. A reward without chests counts as none, so callers can read the first chest of
  // what they get.
  const metagame::LeagueRewardInfo* reward = _rewardsInfo.GetPositionsReward(_rows.At(row)->Rank);
  return reward && reward->Chests.begin() != reward->Chests.end() ? reward : nullptr;
}

void LeagueRankingScrollView::Show(LeagueRankingViewCell& cell, int row) const {
  const LeaguePlayerEntry& entry = *_rows.At(row);
  const metagame::LeagueRewardInfo* const reward = RewardAt(row);
  // The first chest alone decides the picture. Without a bag, Room is 0 and SetBag hides the
  // button.
  const auto bag = reward ? _services->BagAssets->GetBagAssetsByType(reward->Chests.begin()->first) : nullptr;
  cell.Row = row;
  cell.Player().Setup(_services, {.Place = entry.Rank,
                                  .Name = entry.Name,
                                  .PictureUrl = entry.ProviderUserPicUrl,
                                  .Score = "<sprite name=\"PointsIndividualIcon\"> " +
                                           MetagameUtil::FormatBigNumber(entry.Earnings, 1),
                                  .Room = bag ? 130.f : 0,
                                  .IsPlayer = entry.IsPlayer});
  cell.SetBag(bag ? Sprites::Find(bag->BagSpriteAddress) : nullptr);
}

// A touch on the player's own row scrolls to their place.
void LeagueRankingScrollView::OnCell(const LeagueRankingViewCell& cell) {
  const LeaguePlayerEntry& entry = *_rows.At(cell.Row);
  if (entry.IsPlayer)
    JumpToPlayer();
  else
    CellClicked(entry, cell.GetTransform());
}

}  // namespace ui
