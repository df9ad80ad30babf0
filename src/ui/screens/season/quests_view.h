#pragma once

#include "engine/core/task.h"
#include "engine/ui/recycling_list.h"
#include "ui/framework/view.h"
#include "ui/screens/season/quest_cells.h"

namespace ui {

class CurrencyAnimationBehaviour;
class LoadingNotice;

// Quests under a common title. Hidden if there are none.
struct QuestsSectionDescriptor {
  std::string TitleLocKey, RefreshLocKey;  // may be empty
  std::function<int64_t()> TimeToExpire;   // seconds
  std::vector<QuestCardData> Quests;
};

// The page with the player's quests.
class QuestsTabItemView : public RegularView, public ListDelegate {
 public:
  static QuestsTabItemView& Create();

  core::Event<const QuestCardData&, core::Vector2> ClaimClicked;  // passes the card's place, too
  core::Event<const QuestCardData&> SwapClicked, CardClicked;
  core::Event<> Updated;            // each frame
  core::Event<> PlayProgressSound;  // raised when points land

  void SetLine(core::Color color) { _line = color; }                // titles' outline; SetupQuests applies it
  void SetupQuests(std::vector<QuestsSectionDescriptor> sections);  // keeps the scroll position
  void TurnClaimButtonOff(std::string_view questId);                // until the next SetupQuests
  void SetWaitingForRefresh(bool waits);
  // The task ends once all points have landed.
  core::Task<> RunRewardTrackPointsAnimation(int32_t points, core::Vector2 origin, core::Transform& target,
                                             float depth, std::function<void(float)> landed);

 protected:
  void Update() override { Updated(); }
  void OnDestroy() override;

 private:
  struct Row {
    size_t Section;
    std::optional<size_t> Quest;  // none: the row is the section's title
  };
  const QuestCardData* QuestAt(int row) const;  // null if the row is a title
  int GetNumberOfCells(RecyclingList&) override { return int(_rows.size()); }
  float GetCellViewSize(RecyclingList&, int row) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;
  void TransitionEnter();
  void OnClaim(const QuestViewCell& card);
  void OnSwap(const QuestViewCell& card) {
    SwapClicked(QuestCardData(card.Quest()));
  }  // a copy, as the card may change meanwhile
  void OnCard(const QuestViewCell& card) { CardClicked(QuestCardData(card.Quest())); }

  std::vector<QuestsSectionDescriptor> _sections;
  std::vector<Row> _rows;
  core::Ref<RecyclingList> _scroller;
  core::Ref<ListCell> _questCell, _stripCell, _titleCell;
  core::Ref<LoadingNotice> _loadingView;
  std::vector<core::Ref<CurrencyAnimationBehaviour>> _animators;
  core::Color _line = theme::Tone::Violet.line;
  bool _loaded = false;
};

}  // namespace ui
