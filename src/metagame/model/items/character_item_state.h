#pragma once

#include "metagame/model/items/item_config.h"
#include "metagame/model/items/player_item_info.h"

namespace metagame {

// A character as shown on screens that list all of them, in its primary form. `Info` is the inventory's own
// record, `Config` belongs to the configuration.
class CharacterItemState {
 public:
  enum class Availability : int32_t { Available, Blocked, InUse };  // Blocked: not owned

  CharacterItemState(const ItemConfig& config, std::shared_ptr<PlayerItemInfo> info,
                     Availability availability, bool equipped = false)
      : Config(&config), Info(std::move(info)), AvailabilityStatus(availability), _equipped(equipped) {}

  const ItemConfig* Config;
  std::shared_ptr<PlayerItemInfo> Info;
  Availability AvailabilityStatus;
  std::string ActiveFormId, LinkedFormId;  // for characters with two forms

  const std::string& ItemId() const { return Config->Id; }
  const std::string& VisualId() const { return ActiveFormId.empty() ? ItemId() : ActiveFormId; }
  bool LeftHanded() const { return Config->GetConstantPhysics().LeftHanded; }

  bool Equipped() const { return _equipped; }
  void Equip();
  void Unequip();

  bool CanUpgrade() const { return Config->MetagameInfo.IsUpgradeAvailable(Info->Level, Info->CopiesOwned); }

 private:
  bool _equipped;
};

}  // namespace metagame
