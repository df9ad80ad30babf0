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
// The racket hangs on "RacketSceneOffset_U" in the playing hand. Whatever else it wears is part of its body:
// a character is two draws.
core::SceneObject& CreateCharacter(const Look& look, core::Transform* parent = nullptr);

// Its racket alone.
core::SceneObject& CreateRacket(const Look& look, core::Transform* parent = nullptr);

// Four fingers that lie over an edge, as MakeFingers has them.
core::SceneObject& CreateFingers(const Look& look, core::Transform* parent = nullptr);

// What it may hold or carry in menus, around the origin; a bottle stands and a towel hangs.
core::SceneObject& CreateProp(Prop prop, core::Transform* parent = nullptr);

// The joints alone, in the bind pose, below a new "Rig".
using Joints = std::array<core::Transform*, JointCount>;
Joints CreateJoints(core::Transform& figure, bool leftHanded = false);

}  // namespace assets
