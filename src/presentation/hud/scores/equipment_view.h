#pragma once

#include "engine/core/color.h"
#include "engine/core/ref.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"

namespace assets {
class ItemAssetsFactory;
struct StringsItemAsset;
}  // namespace assets
namespace match {
class IMetagameBoostersConfig;
struct PlayerBooster;
}  // namespace match
namespace ui {
class RectTransform;
}

namespace presentation {

// Something that a player brought to the match, as the screen names it.
struct EquipmentLook {
  std::string Icon;  // its picture's name
  ui::LocalizedString Name;
  core::Color Light, Dark;
  int32_t Amount = 1;

  static EquipmentLook OfString(const assets::StringsItemAsset& string);
  // The last energy drink of which he has any; empty without one.
  static EquipmentLook OfEnergyDrink(std::span<const match::PlayerBooster> boosters,
                                     const match::IMetagameBoostersConfig& configs,
                                     const assets::ItemAssetsFactory& assets);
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
