#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/theme/widgets.h"

namespace ui {

class AttributeCompareView;

// A champion's portrait on their colour, with their name, level and play style.
class CharacterButtonView : public core::Behaviour {
 public:
  static CharacterButtonView& Create(theme::Parent parent, const Services& services,
                                     const std::string& characterId);

  void ShowLevel(int32_t level, bool isMax);

 private:
  LocalizedString _name;
  core::Ref<Text> _label;
};

class CharacterCompareView : public PopupView {
 public:
  static CharacterCompareView& Create();

  void Setup(const Services& services, const std::string& playerId, const std::string& opponentId);

 private:
  void ShowMaxStats(bool shown);

  struct Side {
    core::Ref<CharacterButtonView> Button;
    int32_t Level = 1, MaxLevel = 1;
  };
  std::array<Side, 2> _sides;
  std::vector<core::Ref<AttributeCompareView>> _attributes;
};

// Compares the current champion with another one of the player's, attribute by attribute.
std::shared_ptr<PopupViewController<CharacterCompareView>> CreateCharacterCompareViewController(
    const Services& services, const std::string& playerId, const std::string& opponentId);

}  // namespace ui
