#pragma once

#include "ui/screens/consumables/consumable_choice.h"
#include "ui/screens/lineup/string_filter.h"

namespace ui {

class ScrollView;

// Strings to choose from, three to a row. The bar above them filters by what the strings are good for.
class MatchmakingEquipConsumableView : public core::Behaviour {
 public:
  using Card = MatchmakingConsumableCardView;
  static MatchmakingEquipConsumableView& Create(theme::Parent parent);  // fills the parent

  core::Event<const std::string&, Card::CardClickAction> CardClicked;

  void SetFilterEnabled(bool enable);                               // off by default
  void SetupScrollerData(std::span<const Card::ViewData> strings);  // can be called again; the filter stays
  void SetLoadingModal(bool isActive);

 private:
  using Filters = std::vector<MatchmakingStringFilterType>;
  void OnFilterChanged(const Filters& filters);
  void Show();

  std::vector<Card::ViewData> _allData;
  Filters _filters;
  core::Ref<MatchmakingStringFilterBar> _filterBar;
  core::Ref<RectTransform> _scroll, _cards;
  core::Ref<ScrollView> _scrollView;
  core::Ref<Text> _emptyFilterResult;
  std::vector<core::Ref<Card>> _list;
};

}  // namespace ui
