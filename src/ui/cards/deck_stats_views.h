#pragma once

#include "ui/cards/attribute_views.h"
#include "ui/kit/character_details_adjustment.h"

namespace assets {
struct CharacterItemAsset;
}

namespace ui {

class SignatureMoveIconView;

// A column with a lineup's attributes. Its rows are created once and reused.
class DeckStatsList : public core::Behaviour {
 public:
  static DeckStatsList& Create(theme::Parent parent, UpgradeableAttributeView::Ground ground);

  void SetupAttributes(const ItemAttributes& attributes, float slowdownFactor);
  void SetupTooltips(core::Transform& holder) { _tooltipHolder = &holder; }  // call before SetupAttributes

 private:
  std::vector<core::Ref<UpgradeableAttributeView>>& Rows(size_t count);

  UpgradeableAttributeView::Ground _ground{};
  std::vector<core::Ref<UpgradeableAttributeView>> _statsList;
  core::Ref<core::Transform> _tooltipHolder;
};

// A champion with their lineup's power and attributes, in the champion's own colours.
class CharacterLineupDetailsView : public core::Behaviour {
 public:
  static CharacterLineupDetailsView& Create(theme::Parent parent);

  void Setup(const assets::CharacterItemAsset& character, int32_t deckPower,
             std::optional<int32_t> signatureMoveLevel = {});
  void SetupAttributes(const ItemAttributes& currentAttributes, float slowdownFactor) {
    _stats->SetupAttributes(currentAttributes, slowdownFactor);
  }

 private:
  core::Ref<Image> _panel, _character, _power;
  core::Ref<Text> _title;
  core::Ref<SignatureMoveIconView> _signatureMove;
  core::Ref<DeckStatsList> _stats;
};

}  // namespace ui
