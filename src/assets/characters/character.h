#pragma once

#include "assets/characters/look.h"
#include "assets/characters/skeleton.h"
#include "engine/core/scene_object.h"

namespace assets {

// A character in the scene, facing along its z:
//
//   Character
//     Rig          its animator, and below it the joints as NameOf names them, with the helpers "..._U"
//     Body         its skinned mesh
//
// The racket hangs on "RacketSceneOffset_U" in the playing hand, its own meshes below "Racket".
core::SceneObject& CreateCharacter(const Look& look, core::Transform* parent = nullptr);

// Its racket alone: "Racket" with one mesh below it for each of its parts.
core::SceneObject& CreateRacket(const Look& look, core::Transform* parent = nullptr);

// The joints alone, in the bind pose, below a new "Rig".
using Joints = std::array<core::Transform*, JointCount>;
Joints CreateJoints(core::Transform& figure);

}  // namespace assets
