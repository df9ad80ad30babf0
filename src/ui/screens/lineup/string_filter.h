#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/theme/widgets.h"

namespace ui {

// By what players look for strings before a match.
ENUM(MatchmakingStringFilterType, int32_t, ForehandCounter, BackhandCounter, VolleyCounter, ServeCounter,
     StaminaShield, Critical, LongCatch, QuickCatch)

struct MatchmakingStringFilter {
  using Type = MatchmakingStringFilterType;
  using BuffTypes = std::set<AttributeIdentifierType>;

  static AttributeIdentifierType ToAttributeType(Type filter);
  static BuffTypes BuildBuffTypeSet(const ItemAttributes& attributes);
  static bool Matches(const BuffTypes& buffTypes, std::span<const Type> filters);  // all of them
  static int32_t ComputeTierScore(
      const ItemAttributes& attributes);  // one higher tier outweighs several lower
};

// A button for each. Any number of them may be on.
class MatchmakingStringFilterBar : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1013, 208};
  static MatchmakingStringFilterBar& Create(theme::Parent parent);

  core::Event<const std::vector<MatchmakingStringFilterType>&> FilterChanged;  // the first chosen first

  void ClearSelection();  // tells nobody

 private:
  void OnButtonClicked(MatchmakingStringFilterType filter);
  void ShowState(MatchmakingStringFilterType filter);

  std::map<MatchmakingStringFilterType, core::Ref<Image>> _buttons;
  std::vector<MatchmakingStringFilterType> _selected;
};

}  // namespace ui
