#pragma once

#include "assets/characters/character.h"
#include "assets/characters/motions.h"
#include "engine/animation/clip_player.h"

namespace assets {

// Poses a character as at `time` of a movement, until its animator runs again.
inline void Pose(core::SceneObject& character, const Look& look, std::string_view movement, float time) {
  core::SceneObject& rig = character.GetTransform().Find("Rig")->GetObject();
  const core::Ref<animation::Animator> player =
      &rig.Add<animation::ClipPlayer>(std::vector{Motions::For(look.LeftHanded)[movement]});
  player->Advance(time);
  rig.Remove(*player);
}

}  // namespace assets
