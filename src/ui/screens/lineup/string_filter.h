#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/theme/widgets.h"

namespace ui {

// What players can filter racket strings by before a match.
ENUM(MatchmakingStringFilterType, int32_t, ForehandCounter, BackhandCounter, VolleyCounter, ServeCounter,
     StaminaShield, Critical, LongCatch, QuickCatch)

struct MatchmakingStringFilter {
  using Type = MatchmakingStringFilterType;
  using BuffTypes = std::set<AttributeIdentifierType>;

  static AttributeIdentifierType ToAttributeType(Type filter);
  static BuffTypes BuildBuffTypeSet(const ItemAttributes& attributes);
  // True if a string with these attributes passes all filters.
  static bool Matches(const BuffTypes& buffTypes, std::span<const Type> filters);
  // Returns a score for sorting strings. One attribute of a higher tier outweighs several of lower tiers.
  static int32_t ComputeTierScore(const ItemAttributes& attributes);
};

// A button for each filter. Any number of them can be on.
class MatchmakingStringFilterBar : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1013, 208};
  static MatchmakingStringFilterBar& Create(theme::Parent parent);

  core::Event<const std::vector<MatchmakingStringFilterType>&> FilterChanged;  // in the order of selection

  void ClearSelection();  // doesn't raise FilterChanged

 private:
  void OnButtonClicked(MatchmakingStringFilterType filter);
  void ShowState(MatchmakingStringFilterType filter);

  std::map<MatchmakingStringFilterType, core::Ref<Image>> _buttons;
  std::vector<MatchmakingStringFilterType> _selected;
};

}  // namespace ui
