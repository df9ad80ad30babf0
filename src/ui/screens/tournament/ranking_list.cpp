#include "ui/screens/tournament/ranking_list.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/generic_scroller_button.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/vertical_scroll_rect_fade.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::TournamentBracket;
using metagame::TournamentPlayerEntry;

static constexpr float kRow = PlayerRowView::Height, kRowGap = 16;

// The standings

int32_t TournamentRanking::GetQualificationSize(int32_t zone, std::span<const TournamentPlayerEntry> players,
                                                int32_t minMatches) {
  int32_t size = std::min(zone, int32_t(players.size()));
  while (size > 0 && players[size_t(size - 1)].TotalMatches < minMatches) --size;
  return std::max(size, 0);
}

TournamentRanking::TournamentRanking(const TournamentBracket& bracket, std::string_view leagueType)
    : Entries(bracket.Players),
      PlayerEntry(bracket.PlayerEntry()),
      HasQualificationZone(bracket.Round.RoundType != metagame::TournamentRoundType::Final),
      QualificationSize(
          GetQualificationSize(bracket.QualificationZoneSize, Entries, bracket.Round.MinMatches)),
      MinMatches(bracket.Round.MinMatches),
      QualifiedPercentage(bracket.Round.GetQualifiedPercentage(leagueType)) {}

TournamentRanking::TournamentRanking(const TournamentBracket& bracket, std::string_view leagueType,
                                     int32_t previousPosition)
    : TournamentRanking(bracket, leagueType) {
  const auto player = std::ranges::find(Entries, PlayerEntry.Id, &TournamentPlayerEntry::Id);
  if (previousPosition < 1 || previousPosition == PlayerEntry.Rank || player == Entries.end()) return;
  Entries.erase(player);
  const auto place = std::min(size_t(previousPosition - 1), Entries.size());
  Entries.insert(Entries.begin() + std::ptrdiff_t(place), PlayerEntry);
  QualificationSize = GetQualificationSize(bracket.QualificationZoneSize, Entries, MinMatches);
}

const TournamentPlayerEntry* TournamentRanking::At(int row) const {
  if (row == ZoneRow()) return nullptr;
  return &Entries.at(size_t(row - (HasQualificationZone && row > QualificationSize)));
}

int TournamentRanking::FindRow(std::string_view playerId) const {
  const auto entry = std::ranges::find(Entries, playerId, &TournamentPlayerEntry::Id);
  if (entry == Entries.end()) return -1;
  const int index = int(entry - Entries.begin());
  return index + (HasQualificationZone && index >= QualificationSize);
}

bool TournamentRanking::IsPlayerCellTied(int row) const {
  if (row < 1 || row >= Count() || row == ZoneRow() || row - 1 == ZoneRow()) return false;
  const TournamentPlayerEntry &entry = *At(row), &above = *At(row - 1);
  if ((entry.Score == 0 && entry.Balance == 0) || entry.Score != above.Score ||
      entry.Balance != above.Balance)
    return false;
  const int player = PlayerRow();
  return row == player || (player >= 0 && row == player + 1 && !IsPlayerCellTied(player));
}

// Rows

PlayerRowInfo DescribeEntry(const TournamentPlayerEntry& entry, bool isPlayer) {
  return {.Place = entry.Rank,
          .Name = entry.Name,
          .PictureUrl = entry.PictureUrl,
          .Details = Localizer::Localize(
              entry.TotalMatches == 1 ? "tournaments_match_played" : "tournaments_matches_played",
              {entry.TotalMatches}),
          .Score = std::to_string(entry.Score),
          .Change = (entry.Balance > 0 ? "+" : "") + std::to_string(entry.Balance),
          .IsPlayer = isPlayer};
}

TournamentQualificationZoneCellView& TournamentQualificationZoneCellView::Create(theme::Parent parent) {
  Image& ground =
      theme::CreatePanel(parent, {997, 96}, Surface(theme::Tone::Green.Fill(), 24).Gloss(0.12f).Shadow(8, 5));
  ground.GetObject().name = "QualificationZone";
  ground.takesTouches = false;
  theme::Lettering words = theme::Caption(theme::Tone::Green, 40);
  words.style.leastScale = 0.5f;
  theme::CreateText(ground, "", words).GetRect().Fill(24, 4, 24, 4);
  return ground.GetObject().Add<TournamentQualificationZoneCellView>();
}

void TournamentQualificationZoneCellView::Setup(float percentage, int32_t minMatches) {
  // The share is a float: 29 % must not become 28 % when it is truncated.
  const auto percent = static_cast<int32_t>(double(percentage) * 100 + 1e-4);
  Localizer::ApplyLocalization(&theme::CaptionOf(*this), "tournaments_qualification_description",
                               {std::to_string(percent) + "%", minMatches});
}

void TournamentQualificationZoneCellView::Setup(int32_t minMatches) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*this), "tournaments_qualification_generic_description",
                               {minMatches});
}

// A player's row, and a button on it that explains a tie.
class TournamentRankingViewCell : public ListCell {
 public:
  CLONEABLE(TournamentRankingViewCell)
  static TournamentRankingViewCell& Create(RectTransform& cell, TournamentRankingScrollView& list) {
    cell.GetObject().Add<Group>();
    theme::RectOf(PlayerRowView::Create(cell)).Fill();
    auto& tied = theme::CreateIconButton<AnimatedButton>(cell, "question");
    tied.GetObject().name = "Tied";
    theme::Pin(tied, {1, 0.5f}, {-390, 0}, {72, 72});
    tied.GetObject().Get<Image>()->touchMargin = (theme::LeastTouch - 72) / 2;
    auto& view = cell.GetObject().Add<TournamentRankingViewCell>();
    view.List = &list;
    return view;
  }

  core::Ref<TournamentRankingScrollView> List;
  int Row = -1;

  PlayerRowView& Player() const { return *GetTransform().Children()[0].GetObject().Get<PlayerRowView>(); }
  AnimatedButton& Tied() const { return *GetTransform().Children()[1].GetObject().Get<AnimatedButton>(); }

 protected:
  void Awake() override {
    Player().Clicked.Add<&TournamentRankingViewCell::OnClick>(this);
    Tied().Clicked.Add<&TournamentRankingViewCell::OnTied>(this);
  }

 private:
  void OnClick() { List->CellClicked(*List->_ranking.At(Row)); }
  void OnTied() { List->TiedClicked(); }
};

// The list

TournamentRankingScrollView& TournamentRankingScrollView::Create(theme::Parent parent) {
  RectTransform& whole = RectTransform::Create("TournamentRankingScrollView", &parent.transform);
  whole.Fill();
  auto& view = whole.GetObject().Add<TournamentRankingScrollView>();
  view._list = &CreateList(whole, kRowGap);
  VerticalScrollRectFade::Create(*view._list, theme::Rgb(0x0E337F));

  const auto hidden = [&](const char* name) -> RectTransform& {
    RectTransform& cell = RectTransform::Create(name, &whole);
    cell.GetObject().SetActive(false);
    return cell;
  };
  view._cell = &TournamentRankingViewCell::Create(hidden("TournamentRankingViewCell"), view);
  RectTransform& zone = hidden("QualificationZoneCell");
  theme::RectOf(TournamentQualificationZoneCellView::Create(zone)).Fill(0, 4, 0, 4);
  view._zoneCell = &zone.GetObject().Add<ListCell>();
  view._list->SetDelegate(&view);

  using Direction = GenericScrollerButton::Direction;
  const auto button = [&](const char* name, Direction direction, std::string_view textKey) {
    GenericScrollerButton& made =
        GenericScrollerButton::Create(whole, direction, Localizer::Localize(textKey), 12);
    made.GetObject().name = name;
    return &made;
  };
  view._scrollToTop = button("ToTop", Direction::Top, "tournament_raking_scroll_top");
  view._scrollToPlayerTop = button("ToPlayerAbove", Direction::Top, "tournament_raking_scroll_player");
  view._scrollToPlayerBottom = button("ToPlayerBelow", Direction::Bottom, "tournament_raking_scroll_player");
  view._scrollToTop->Clicked.Add<&TournamentRankingScrollView::ScrollToTop>(&view);
  view._scrollToPlayerTop->Clicked.Add<&TournamentRankingScrollView::ScrollToPlayer>(&view);
  view._scrollToPlayerBottom->Clicked.Add<&TournamentRankingScrollView::ScrollToPlayer>(&view);
  return view;
}

float TournamentRankingScrollView::GetCellViewSize(RecyclingList&, int) { return kRow; }

ListCell* TournamentRankingScrollView::GetCellView(RecyclingList& list, int row, int) {
  if (row == _ranking.ZoneRow()) {
    ListCell& cell = list.Take(*_zoneCell);
    cell.GetTransform().Children()[0].GetObject().Get<TournamentQualificationZoneCellView>()->Setup(
        _ranking.QualifiedPercentage, _ranking.MinMatches);
    return &cell;
  }
  TournamentRankingViewCell& cell = list.Take(*_cell);
  Show(cell, row);
  return &cell;
}

void TournamentRankingScrollView::Show(TournamentRankingViewCell& cell, int row) const {
  const TournamentPlayerEntry& entry = *_ranking.At(row);
  const bool isPlayer = entry.Id == _ranking.PlayerEntry.Id;
  cell.Row = row;
  cell.GetObject().Get<Group>()->alpha = _ranking.IsBelowQualification(row) && !isPlayer ? 0.7f : 1;
  cell.Player().Setup(_services, DescribeEntry(entry, isPlayer));
  cell.Tied().GetObject().SetActive(_ranking.IsPlayerCellTied(row));
}

void TournamentRankingScrollView::SetRanking(const Services& services, TournamentRanking ranking) {
  _services = services;
  _ranking = std::move(ranking);
  const bool headsForPlayer = _headsForPlayer;  // reloading stops the scrolling and resets this
  _list->ReloadInPlace();
  if (headsForPlayer) JumpToPlayer(true);
}

void TournamentRankingScrollView::JumpToPlayer(bool animated) {
  const int row = _ranking.PlayerRow();
  if (row < 0) return;
  // Rows near an end of the list show near that end of the view.
  const float share = float(row) / float(std::max(_ranking.Count(), 1));
  _headsForPlayer = animated;
  _list->Jump(row, {.listOffset = share, .cellOffset = share, .seconds = animated ? 0.75f : 0},
              [this] { _headsForPlayer = false; });
}

void TournamentRankingScrollView::ScrollToTop() { _list->Jump(0, {.seconds = 0.75f}); }

void TournamentRankingScrollView::Climb(TournamentRanking ranking, float seconds) {
  const TournamentRanking before = std::exchange(_ranking, std::move(ranking));
  _list->ReloadInPlace();
  for (int row = _list->FirstVisible(); row >= 0 && row <= _list->LastVisible(); ++row) {
    ListCell* const cell = _list->CellAt(row);
    const TournamentPlayerEntry* const entry = _ranking.At(row);
    const int from = entry ? before.FindRow(entry->Id) : before.ZoneRow();
    if (!cell || from < 0 || from == row) continue;
    RectTransform& inner = *RectTransform::Of(&cell->GetTransform().Children()[0]);
    core::Tween::KillAll(inner);
    inner.SetOffset({0, float(row - from) * (kRow + kRowGap)});
    core::TweenTo<core::Vector2>(
        inner, [&inner] { return inner.Offset(); }, [&inner](core::Vector2 at) { inner.SetOffset(at); }, {},
        seconds)
        .Eased(core::Ease::OutExpo);
  }
  const int player = _ranking.PlayerRow();
  if (player < 0) return;
  if (ListCell* cell = _list->CellAt(player)) cell->GetTransform().SetAsLast();  // above the rows it passes
  JumpToPlayer(true);
}

// Shows a button in the direction of scrolling: to the player's row if it lies ahead, or else up to the top.
// Shows none while the list scrolls to the player's row by itself.
void TournamentRankingScrollView::Update() {
  const float position = _list->PositionAlong();
  const float moved = position - std::exchange(_position, position);
  if (std::abs(moved) < 1 || _list->FirstVisible() < 0) return;
  const int player = _ranking.PlayerRow(), first = _list->FirstVisible(), last = _list->LastVisible();
  const bool isDown = moved > 0;
  const auto show = [&](GenericScrollerButton& button, bool shown) {
    shown && !_headsForPlayer ? button.Show() : button.Hide();
  };
  const bool isAbove = player >= 0 && player < first;
  const bool isBelow = player > last;
  show(*_scrollToPlayerTop, !isDown && isAbove);
  show(*_scrollToTop, !isDown && !isAbove && first > 1);
  show(*_scrollToPlayerBottom, isDown && isBelow);
}

}  // namespace ui
