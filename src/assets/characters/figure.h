#pragma once

#include "assets/characters/look.h"
#include "assets/characters/skeleton.h"

namespace assets {

// How the skin of every character lies on its joints: standing, arms down, racket hand empty.
// A tail hangs on the other side than the racket.
const Skeleton& BindPose(bool leftHanded = false);
// The end of a right-handed character's tail, from its second joint.
inline constexpr core::Vector3 TailEnd{-0.025f, -0.28f, 0.01f};

// Lets a mesh whose vertices have joints as their bones follow them.
void Bind(render::Mesh& mesh, bool leftHanded = false);

// A character's whole body with its clothes, one skinned mesh. Bones are in the order of Joint. All who look the
// same share it.
std::shared_ptr<render::Mesh> FigureOf(const Look& look);

// A left hand's, which lie over an edge at the origin and hang down before it.
render::Mesh MakeFingers(const Look& look);

// Frame, strings and grip, around the hand that holds it at the origin: its head upwards, its strings facing
// forward.
render::Mesh MakeRacket(const Look& look);
inline constexpr float RacketMiddle = 0.47f;  // from the hand to the middle of the strings

}  // namespace assets
