/*
 * Shows a ranking as a recycled list of clubs, with lines and gaps between them. Setup stores the
 * rows and reloads the list, which then asks the view for sizes and cells by index; GetCellView
 * takes a copy of a hidden prototype and fills it from the row. One more club cell is pinned to
 * the list's edge for the player's own row. Cells keep the index of their row and hand touches
 * back to the view, which looks the row up again, so an index is valid only until the next Setup.
 */
#include "ui/screens/clubcontest/club_ranking.h"

#include "assets/factories/bag_assets_repository.h"
#include "engine/core/format.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/pinned_list.h"
#include "ui/screens/ranking/league_list.h"

namespace ui {

using theme::Tone;
using RankingRowKind = ClubRankingRow::RowKind;

static constexpr float kClubRow = 112, kLineRow = 78;

// Keeps the ground as light as that of other rows, so that the name and the score can be read in the club's
// dark colour.
static std::pair<Surface, core::Color> DressOwnRow(const core::Gradient& colors) {
  const core::Color light = colors.Evaluate(0), dark = colors.Evaluate(1);
  Surface ground = theme::OwnRow;
  // Mixes 55% and 10% white into the light end of the gradient for the ground. The ink goes the
  // other way: a channel of 0.6 at the dark end becomes 0.3.
  ground.fill = {Lerp(light, core::Color::White, 0.55f), Lerp(light, core::Color::White, 0.1f)};
  ground.borderColor = dark;
  return {ground, Lerp(dark, core::Color::Black, 0.5f)};
}

class ClubRankingCell : public ListCell {
 public:
  CLONEABLE(ClubRankingCell)
  static ClubRankingCell& Create(RectTransform& cell, ClubRankingView& list) {
    auto& view = cell.GetObject().Add<ClubRankingCell>();
    view._list = &list;
    Image& ground = theme::CreatePanel(cell, {}, theme::Row);
    ground.GetRect().Fill();
    ground.GetObject().name = "Club";
    view._ground = &ground;
    view._button = &ground.GetObject().Add<AnimatedButton>();
    view._place = &theme::Pin(theme::CreatePanel(ground, {}), {0, 0.5f}, {63, 0}, {94, 80});
    // Lets touches on the plate fall through to the row's button beneath it.
    view._place->takesTouches = false;
    theme::CreateText(*view._place, "").GetRect().Fill(6, 0, 6, 0);
    view._badge = &theme::Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {172, 0}, {92, 92});
    view._name = &theme::CreateText(ground, "");
    view._name->GetObject().name = "Name";
    // Club names are free text, so tags in them are not interpreted.
    view._name->SetTags(false);
    view._score = &theme::CreateText(ground, "");
    view._score->GetObject().name = "Score";
    RectTransform& bag = RectTransform::Create("Bag", &ground.GetTransform());
    // The touch area sits on the parent of 130 by 100, so the target is larger than the picture.
    theme::CreateIcon(bag, "", 92).takesTouches = false;
    bag.GetObject().Add<TouchArea>();
    view._bag = &theme::Pin(bag.GetObject().Add<AnimatedButton>(), {1, 0.5f}, {-76, 0}, {130, 100});
    return view;
  }

  // Cells are reused, so this sets every part in both directions, such as hiding the bag again. A
  // row with OwnColors takes them even if IsOwn is also set; gold is the fallback.
  void Show(const Services& services, const ClubRankingRow& row, int index) {
    _row = index;
    const auto& [ground, ink] = row.OwnColors ? DressOwnRow(*row.OwnColors)
                                : row.IsOwn   ? std::pair(theme::OwnRow, theme::GoldInk)
                                              : std::pair(theme::Row, theme::Ink);
    _ground->surface = ground;
    const Tone& tone = row.Place == 1   ? Tone::Gold
                       : row.Place == 2 ? Tone::Silver
                       : row.Place == 3 ? Tone::Bronze
                                        : Tone::Blue;
    _place->surface = Surface(tone.Fill(), 20);
    Text& place = theme::CaptionOf(*_place);
    theme::Dress(place, theme::Caption(tone, 46));
    // Place 0 leaves the plate empty, in blue like the places from 4 on.
    place.SetText(row.Place > 0 ? std::to_string(row.Place) : "");
    _badge->sprite = ClubBadgeAndNameView::FindSprite(row.Badge);

    const auto bag = row.BagType.empty() ? nullptr : services->BagAssets->GetBagAssetsByType(row.BagType);
    _bag->GetObject().SetActive(bag != nullptr);
    if (bag) theme::IconOf(*_bag).sprite = Sprites::Find(bag->BagSpriteAddress);
    // With a bag, the score spans 396 to 146 units from the right edge and the name ends at 406.
    // Without one, these are 278, 28 and 288, so the name gains the bag's room.
    const float right = bag ? 146 : 28, score = 250;
    theme::Dress(*_name, theme::Strong(ink, 42).At(Align::Left));
    _name->SetText(row.Name);
    _name->GetRect().Fill(232, 0, right + score + 10, 0);
    theme::Dress(*_score, theme::Strong(ink, 46).At(Align::Right));
    _score->SetText(row.Score);
    _score->GetRect().SetAnchors({1, 0}, {1, 1});
    _score->GetRect().SetOffsets({-right - score, 0}, {-right, 0});
  }

 protected:
  // Binding here rather than in Create lets a copied cell register itself, with its own row index.
  void Awake() override {
    _button->Clicked.Add<&ClubRankingCell::OnClub>(this);
    _bag->Clicked.Add<&ClubRankingCell::OnBag>(this);
  }
  // Points the copy's references at its own parts; otherwise Show would change those of the
  // prototype. `_list` is left out, as copies report to the same view. A new part has to be added
  // to this list.
  void OnCloned(const core::Copies& copies) override {
    const auto follow = [&](auto&... parts) { (copies.Follow(parts), ...); };
    follow(_ground, _place, _badge, _button, _bag, _name, _score);
  }

 private:
  void OnClub() { _list->OnClub(_row); }
  void OnBag() { _list->OnBag(_row); }

  core::Ref<ClubRankingView> _list;
  core::Ref<Image> _ground, _place, _badge;
  core::Ref<AnimatedButton> _button, _bag;
  core::Ref<Text> _name, _score;
  int _row = 0;
};

ClubRankingView& ClubRankingView::Create(std::string name, float headHeight) {
  RectTransform& whole = RectTransform::Create(std::move(name), nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ClubRankingView>();
  view._head = &RectTransform::Create("Head", &whole);
  view._head->SetAnchors({0, 1}, {1, 1});
  view._head->SetOffsets({theme::Margin, -headHeight}, {-theme::Margin, 0});
  RectTransform& room = RectTransform::Create("Room", &whole);
  // Without a head the gap is dropped too, so the list starts at the very top.
  room.Fill(theme::Margin, 0, theme::Margin, headHeight > 0 ? headHeight + theme::Gap : 0);
  view._list = &PinnedList::Create(room, kClubRow);
  view._ownCell = &ClubRankingCell::Create(view._list->Pinned(), view);
  view._notice = &LoadingNotice::Create(room);

  const auto hidden = [&](const char* cell) -> RectTransform& {
    RectTransform& made = RectTransform::Create(cell, &whole);
    made.GetObject().SetActive(false);
    return made;
  };
  view._cell = &ClubRankingCell::Create(hidden("ClubRankingCell"), view);
  RectTransform& line = CreateLeagueLine(whole);
  line.GetObject().SetActive(false);
  view._line = &line.GetObject().Add<ListCell>();
  RectTransform& skipped = hidden("Skipped");
  theme::CreateText(skipped, "", theme::Strong(theme::Pale, 40));
  view._skipped = &skipped.GetObject().Add<ListCell>();
  // Comes after the prototypes are made, because GetCellView copies them.
  view._list->GetScroll().SetDelegate(&view);
  return view;
}

void ClubRankingView::ShowLoading() {
  _list->GetObject().SetActive(false);
  _notice->ShowLoading();
}

void ClubRankingView::ShowMessage(const LocalizedString& message) {
  _list->GetObject().SetActive(false);
  _notice->ShowMessage(message);
}

void ClubRankingView::Setup(const Services& services, std::vector<ClubRankingRow> rows, OwnClubRow own) {
  _services = services;
  _rows = std::move(rows);
  _notice->Hide();
  _list->GetObject().SetActive(true);
  // Has to follow the change of `_rows`, since the list reads their number and heights through the
  // delegate.
  _list->GetScroll().Reload();
  // Colored is treated as if no own row were found, so nothing is pinned.
  const auto row =
      own == OwnClubRow::Colored ? _rows.end() : std::ranges::find(_rows, true, &ClubRankingRow::IsOwn);
  const auto index = int(row - _rows.begin());
  if (row != _rows.end()) _ownCell->Show(services, *row, index);
  // Passing nullopt also clears the pin that an earlier Setup may have left.
  _list->SetOwnRow(row == _rows.end() ? std::nullopt : std::optional(index));
  if (own == OwnClubRow::Shown) _list->JumpToOwnRow(false);
}

// While the player's club is pinned to the list's edge, touching it scrolls to its row.
void ClubRankingView::OnClub(int row) {
  const ClubRankingRow& club = _rows.at(size_t(row));
  // The pinned cell carries the same index as the row it copies, so the state of the pinned area
  // decides what a touch means.
  if (club.IsOwn && _list->Pinned().GetObject().IsActiveSelf())
    _list->JumpToOwnRow();
  else
    ClubClicked(club);
}

// If nobody handles touches on bags, they count as touches on the row.
void ClubRankingView::OnBag(int row) {
  BagClicked.HasHandlers() ? BagClicked(_rows.at(size_t(row))) : OnClub(row);
}

float ClubRankingView::GetCellViewSize(RecyclingList&, int row) {
  return _rows.at(size_t(row)).Kind == RankingRowKind::Club ? kClubRow : kLineRow;
}

ListCell* ClubRankingView::GetCellView(RecyclingList& list, int index, int) {
  const ClubRankingRow& row = _rows.at(size_t(index));
  if (row.Kind == RankingRowKind::Club) {
    ClubRankingCell& cell = list.Take(*_cell);
    cell.Show(_services, row, index);
    return &cell;
  }
  // Promotion and demotion share a prototype, so the line is set up again on each use. The skipped
  // text is found as the first child, which is how Create builds it.
  ListCell& cell = list.Take(row.Kind == RankingRowKind::Skipped ? *_skipped : *_line);
  if (row.Kind == RankingRowKind::Skipped)
    Localizer::ApplyLocalization(cell.GetTransform().Children()[0].GetObject().Get<Text>(),
                                 "ranking_positions_count", {core::FormatNumber(row.Skipped, "N0")});
  else
    ShowLeagueLine(cell.GetTransform(), row.Kind == RankingRowKind::Promotion);
  return &cell;
}

}  // namespace ui
