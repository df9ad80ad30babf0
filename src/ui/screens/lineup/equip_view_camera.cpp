#include "ui/screens/lineup/equip_view_camera.h"

#include "engine/core/time.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_menu_visual.h"
#include "presentation/characters/racket_assembler.h"

namespace ui {

using match::ItemType;

namespace {

// How the camera sees an item, which rotates about its long axis.
struct ItemPositioning {
  ItemType Item;
  ModelPicture::Framing Framing;
  bool IsHeld = false;  // otherwise a champion wears it
  float Lean = 0;       // degrees
  float Middle = 0;     // metres above the hand
};
constexpr ItemPositioning kPositionings[] = {
    {ItemType::RACKET, {-0.26f, 0.26f}, true, -78, 0.29f},
    {ItemType::GRIP, {-0.11f, 0.11f}, true, -78, 0.05f},
    {ItemType::SHOES, {-0.06f, 0.34f}},
    {ItemType::WRISTBAND, {0.62f, 1.3f}},
};
constexpr float kRotationSpeed = 40;  // degrees a second

const ItemPositioning* Find(ItemType item) {
  const auto* const found = std::ranges::find(kPositionings, item, &ItemPositioning::Item);
  return found == std::end(kPositionings) ? nullptr : found;
}

}  // namespace

bool EquipViewCamera::CanShow(ItemType item) { return Find(item) != nullptr; }

void EquipViewCamera::SetupItem(const assets::Look& look, ItemType item) {
  const ItemPositioning& positioning = *Find(item);
  if (_visual) _visual->Parent()->GetObject().DestroyNow();
  core::Transform& place = core::SceneObject::Create("Item", &Stage()).GetTransform();
  place.SetLocalRotation(core::Quaternion::Euler(0, 0, positioning.Lean));
  _visual = &core::SceneObject::Create("Visual", &place).GetTransform();
  const auto film = [this](auto& visual) {
    visual.ToggleShadow(false);
    Film([shown = core::Ref<std::remove_reference_t<decltype(visual)>>(&visual)](bool visible) {
      if (shown) shown->SetVisible(visible);
    });
  };
  SetFraming(positioning.Framing);
  if (positioning.IsHeld) {
    auto& racket = presentation::RacketAssembler::Create(look, _visual.Get());
    racket.GetTransform().SetLocalPosition({0, -positioning.Middle, 0});
    film(racket);
  } else {
    film(presentation::CharacterMenuVisual::Create(look, _visual.Get()).Customization());
  }
}

void EquipViewCamera::Update() {
  ModelPicture::Update();
  _angle += kRotationSpeed * core::Time::Delta();
  if (_visual) _visual->SetLocalRotation(core::Quaternion::Euler(0, _angle, 0));
}

}  // namespace ui
