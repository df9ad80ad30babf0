#pragma once

#include "match/model/item_type.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

// Shows a racket, a grip, shoes or wristbands from all sides, together with the champion's other gear.
class EquipViewCamera : public ModelPicture {
 public:
  static EquipViewCamera& Create(theme::Parent parent, core::Vector2 size) {
    return CreatePicture<EquipViewCamera>(parent, "EquipViewCamera", size, {-0.3f, 0.3f});
  }
  static bool CanShow(match::ItemType item);  // some types of cards have no model

  void SetupItem(const assets::Look& look, match::ItemType item);

 protected:
  void Update() override;

 private:
  core::Ref<core::Transform> _visual;  // rotates
  float _angle = 0;
};

}  // namespace ui
