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

// How the match's screen shows a string or an energy drink that a player brought.
struct EquipmentLook {
  std::string Icon;  // its picture's name
  ui::LocalizedString Name;
  core::Color Light, Dark;
  int32_t Amount = 1;

  static EquipmentLook OfString(const assets::StringsItemAsset& string);
  // Returns the last energy drink of which the player has any, or an empty look.
  static EquipmentLook OfEnergyDrink(std::span<const match::PlayerBooster> boosters,
                                     const match::IMetagameBoostersConfig& configs,
                                     const assets::ItemAssetsFactory& assets);
};

// Shows a player's string and energy drink: an icon for each, and until the first serve also its name and the
// stats that it improves.
class GameplayEquipmentView : public core::Behaviour {
 public:
  // Signs go into the row `signs`, names below it.
  static GameplayEquipmentView& Create(core::Transform& band, core::Transform& signs, bool fromRight);

  using Gain = std::pair<std::string_view, int32_t>;  // the icon of a stat, and what it gains
  void Add(const EquipmentLook& look, std::span<const Gain> gains = {});
  void PlayEnterAnimation();
  void HideNames();  // no-op after the first call

 private:
  core::Ref<core::Transform> _signs;
  std::vector<core::Ref<ui::RectTransform>> _lines;
  bool _fromRight = false, _hidden = false;
};

}  // namespace presentation
