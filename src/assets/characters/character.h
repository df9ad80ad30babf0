#pragma once

#include "assets/characters/look.h"
#include "assets/characters/skeleton.h"
#include "engine/core/scene_object.h"

namespace assets {

// Creates a character that faces along its z axis:
//
//   Character
//     Rig          its animator; below it the joints, named by NameOf, and helper objects, named "..._U"
//     Body         its skinned mesh
//
// The racket hangs on "RacketSceneOffset_U" in the playing hand. Everything else that the character wears is
// part of the body, so a character takes two draw calls.
core::SceneObject& CreateCharacter(const Look& look, core::Transform* parent = nullptr);

// Creates the character's racket alone.
core::SceneObject& CreateRacket(const Look& look, core::Transform* parent = nullptr);

// Creates four fingers that lie over an edge, see MakeFingers.
core::SceneObject& CreateFingers(const Look& look, core::Transform* parent = nullptr);

// Creates something to hold or carry in menus, around the origin. A bottle stands, a towel hangs.
core::SceneObject& CreateProp(Prop prop, core::Transform* parent = nullptr);

// Creates the joints alone, in the bind pose, below a new "Rig".
using Joints = std::array<core::Transform*, JointCount>;
Joints CreateJoints(core::Transform& figure, bool leftHanded = false);

}  // namespace assets
