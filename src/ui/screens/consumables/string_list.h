#pragma once

#include "ui/screens/consumables/consumable_choice.h"
#include "ui/screens/lineup/string_filter.h"

namespace ui {

// Strings to choose from, three abreast. A bar above them leaves those that are good for something.
class MatchmakingEquipConsumableView : public core::Behaviour {
 public:
  using Card = MatchmakingConsumableCardView;
  static MatchmakingEquipConsumableView& Create(theme::Parent parent);  // all over it

  core::Event<const std::string&, Card::CardClickAction> CardClicked;

  void SetFilterEnabled(bool enable);                               // off at first
  void SetupScrollerData(std::span<const Card::ViewData> strings);  // again: the filter stays
  void SetLoadingModal(bool isActive);

 private:
  using Filters = std::vector<MatchmakingStringFilterType>;
  void OnFilterChanged(const Filters& filters);
  void Show();

  std::vector<Card::ViewData> _allData;
  Filters _filters;
  core::Ref<MatchmakingStringFilterBar> _filterBar;
  core::Ref<RectTransform> _scroll, _cards;
  core::Ref<Text> _emptyFilterResult;
  std::vector<core::Ref<Card>> _list;
};

}  // namespace ui
