/*
 * Builds the quests page and feeds its recycling list. SetupQuests flattens the sections into
 * _rows; the list then asks this class, as its delegate, for the height and the cell of a row, and
 * both answers start from QuestAt. Clicks on cards go out as events that carry a copy of the
 * quest. The page also runs the flights of points to their target and tracks them in _animators,
 * so that a new flight can wait for those still in the air.
 */
#include "ui/screens/season/quests_view.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "ui/kit/currency_animation_behaviour.h"
#include "ui/kit/list_area.h"
#include "ui/kit/loading_notice.h"

namespace ui {

QuestsTabItemView& QuestsTabItemView::Create() {
  RectTransform& rect = RectTransform::Create("QuestsTabItemView", nullptr);
  rect.Fill();
  auto& view = rect.GetObject().Add<QuestsTabItemView>();
  view._scroller = &CreateList(theme::CreatePageRoom(rect), 0);
  view._scroller->insetStart = 12;
  view._scroller->insetEnd = 60;
  view._scroller->SetDelegate(&view);
  view._questCell = &CreateListCell(*view._scroller, "Quest");
  view._stripCell = &CreateListCell(*view._scroller, "Strip");
  view._titleCell = &CreateListCell(*view._scroller, "TitleRow");
  view._loadingView = &LoadingNotice::Create(rect);
  return view;
}

// Rows hold indices into _sections, so both are replaced together. If the first section has a
// title and two quests, it gives the rows {0, none}, {0, 0} and {0, 1}. Without a title key the
// first of these is left out.
void QuestsTabItemView::SetupQuests(std::vector<QuestsSectionDescriptor> sections) {
  _sections = std::move(sections);
  _rows.clear();
  for (size_t section = 0; section < _sections.size(); ++section) {
    const QuestsSectionDescriptor& its = _sections[section];
    if (!its.Quests.empty() && !its.TitleLocKey.empty()) _rows.push_back({section, {}});
    for (size_t quest = 0; quest < its.Quests.size(); ++quest) _rows.push_back({section, quest});
  }
  // The first call does a full reload and unfolds the rows; from then on _loaded is true and the
  // list is reloaded in place.
  if (std::exchange(_loaded, true)) return _scroller->ReloadInPlace();
  _scroller->Reload();
  TransitionEnter();
}

void QuestsTabItemView::TurnClaimButtonOff(std::string_view questId) {
  for (QuestsSectionDescriptor& section : _sections)
    for (QuestCardData& quest : section.Quests)
      if (quest.Id == questId) quest.Claim = QuestCardData::Button::Off;
  _scroller->ReloadInPlace();
}

// The rows unfold one after the other.
void QuestsTabItemView::TransitionEnter() {
  for (int row = 0; row < _scroller->Count(); ++row) {
    const ListCell* cell = _scroller->CellAt(row);
    // The first row that has no cell ends the loop, as there is nothing to animate. Row 4 would
    // start after 0.2 s.
    if (!cell) break;
    core::Transform& content = cell->GetTransform().Children()[0];
    content.SetLocalScale({0.9f, 0, 1});
    TweenLocalScale(content, core::Vector3::One, 0.3f).Eased(core::Ease::OutBack).Delayed(0.05f * float(row));
  }
}

void QuestsTabItemView::SetWaitingForRefresh(bool waits) {
  _scroller->GetObject().SetActive(!waits);
  waits ? _loadingView->ShowLoading() : _loadingView->Hide();
}

// The list

const QuestCardData* QuestsTabItemView::QuestAt(int row) const {
  const Row& its = _rows.at(size_t(row));
  return its.Quest ? &_sections[its.Section].Quests[*its.Quest] : nullptr;
}

// The height has to fit the content that GetCellView picks for the same row, so a new kind of row
// needs a change in both.
float QuestsTabItemView::GetCellViewSize(RecyclingList&, int row) {
  const QuestCardData* quest = QuestAt(row);
  if (!quest) return QuestsSectionTitleWithRefreshView::Height;
  if (quest->TimeToExpire) return QuestStripView::BagHeight;
  return quest->IsClaimed ? QuestStripView::Height : QuestViewCell::Height;
}

template <class T>
static std::pair<T&, bool> ContentOf(ListCell& cell) {  // the second value is true for new content
  // Inactive content counts, too. Otherwise a reused cell whose content is switched off would get
  // a second one.
  if (T* known = cell.GetObject().GetInChildren<T>(core::Including::Inactive)) return {*known, false};
  return {T::Create(cell), true};
}

ListCell* QuestsTabItemView::GetCellView(RecyclingList& list, int row, int) {
  const QuestCardData* quest = QuestAt(row);
  if (!quest) {
    ListCell& cell = list.Take(*_titleCell);
    const QuestsSectionDescriptor& section = _sections[_rows[size_t(row)].Section];
    auto& title = ContentOf<QuestsSectionTitleWithRefreshView>(cell).first;
    title.SetLine(_line);
    title.Setup(section.TitleLocKey, section.RefreshLocKey, section.TimeToExpire);
    return &cell;
  }
  if (quest->IsClaimed || quest->TimeToExpire) {
    ListCell& cell = list.Take(*_stripCell);
    QuestStripView& strip = ContentOf<QuestStripView>(cell).first;
    quest->IsClaimed ? strip.SetupClaimed(quest->Name) : strip.SetupBag(quest->TimeToExpire);
    return &cell;
  }
  ListCell& cell = list.Take(*_questCell);
  const auto [card, isNew] = ContentOf<QuestViewCell>(cell);
  // Cards are reused for other quests. Connecting them on each use would raise the events several
  // times per click.
  if (isNew) {
    card.ClaimClicked.Add<&QuestsTabItemView::OnClaim>(this);
    card.SwapClicked.Add<&QuestsTabItemView::OnSwap>(this);
    card.CardClicked.Add<&QuestsTabItemView::OnCard>(this);
  }
  card.Setup(*quest);
  return &cell;
}

void QuestsTabItemView::OnClaim(const QuestViewCell& card) {
  // Read before the event is raised, as a handler may reload the list and so change the card.
  const core::Vector2 place = theme::RectOf(card).WorldRect().Center();
  ClaimClicked(QuestCardData(card.Quest()), place);
}

// Points

core::Task<> QuestsTabItemView::RunRewardTrackPointsAnimation(int32_t points, core::Vector2 origin,
                                                              core::Transform& target, float depth,
                                                              std::function<void(float)> landed) {
  float timeLeft = 0;
  // Flights destroy themselves on arrival, which leaves empty references here.
  std::erase_if(_animators, [](const auto& ended) { return !ended; });
  for (const auto& other : _animators) timeLeft = std::max(timeLeft, other->GetAnimationTimeLeft());
  auto& flight = CurrencyAnimationBehaviour::Create(depth + 0.5f);
  _animators.emplace_back(&flight);
  flight.SetupWithTargetTransform(
      points, origin, target,
      [self = core::Ref<QuestsTabItemView>(this), landed = std::move(landed)](int32_t share, core::Vector2) {
        // Only the sound needs the page, so landed is called without this check.
        if (self) self->PlayProgressSound();
        landed(float(share));
      });
  // Waits for half of the longest remaining flight, so that the two overlap: with 1.2 s left, this
  // one starts after 0.6 s.
  flight.SetDelay(timeLeft / 2);
  core::CompletionSource<> arrived;
  flight.SetCompletionCallback([&flight, arrived]() mutable {
    flight.GetObject().Destroy();
    arrived.Complete();
  });
  flight.RunRewardTrackPoints();
  return arrived.GetTask();
}

void QuestsTabItemView::OnDestroy() {
  for (const auto& flight : _animators)
    if (flight) flight->GetObject().Destroy();
}

}  // namespace ui
