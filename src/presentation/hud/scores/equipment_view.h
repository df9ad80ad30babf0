#pragma once

#include "engine/core/color.h"
#include "engine/core/ref.h"
#include "ui/framework/view.h"

namespace assets {
struct StringsItemAsset;
}
namespace ui {
class RectTransform;
}

namespace presentation {

// Something that a player brought to the match, as the screen names it.
struct EquipmentLook {
  std::string_view Icon, NameKey;
  core::Color Light, Dark;

  static EquipmentLook OfString(const assets::StringsItemAsset& string);
  static const EquipmentLook EnergyDrink;
};

// What a player plays with: a sign for each thing, and until the first serve its name and what it adds.
class GameplayEquipmentView : public core::Behaviour {
 public:
  // Signs go into a row of others, names below it.
  static GameplayEquipmentView& Create(core::Transform& band, core::Transform& signs, bool fromRight);

  using Gain = std::pair<std::string_view, int32_t>;  // of which stat, by its icon
  void Add(const EquipmentLook& look, std::span<const Gain> gains = {});
  void PlayEnterAnimation();
  void HideNames();  // does so once

 private:
  core::Ref<core::Transform> _signs;
  std::vector<core::Ref<ui::RectTransform>> _lines;
  bool _fromRight = false, _hidden = false;
};

}  // namespace presentation
