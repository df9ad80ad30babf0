#pragma once

#include "match/model/item_type.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

// A racket, a grip, shoes or wristbands from all sides, as they look with all that a champion wears.
class EquipViewCamera : public ModelPicture {
 public:
  static EquipViewCamera& Create(theme::Parent parent, core::Vector2 size) {
    return CreatePicture<EquipViewCamera>(parent, "EquipViewCamera", size, {-0.3f, 0.3f});
  }
  static bool CanShow(match::ItemType item);  // some cards are no things

  void SetupItem(const assets::Look& look, match::ItemType item);

 protected:
  void Update() override;

 private:
  core::Ref<core::Transform> _visual;  // turns
  float _angle = 0;
};

}  // namespace ui
