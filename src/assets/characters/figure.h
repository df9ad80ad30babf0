#pragma once

#include "assets/characters/look.h"
#include "assets/characters/skeleton.h"

namespace assets {

// The pose in which every character's skin is bound to the joints: standing, arms down, racket hand empty. A
// ponytail hangs on the side without the racket.
const Skeleton& BindPose(bool leftHanded = false);
// The end of a right-handed character's ponytail, relative to its second joint.
inline constexpr core::Vector3 TailEnd{-0.025f, -0.28f, 0.01f};

// Binds a mesh to the joints, which must be the bones of its vertices.
void Bind(render::Mesh& mesh, bool leftHanded = false);

// Returns a character's whole body with clothes as one skinned mesh. Its bones are in the order of Joint.
// Characters with the same look share the mesh.
std::shared_ptr<render::Mesh> FigureOf(const Look& look);

// Makes the fingers of a left hand that lies over an edge at the origin. They hang down in front of it.
render::Mesh MakeFingers(const Look& look);

// Makes a racket with frame, strings and grip. The hand holds it at the origin, the head points up, and the
// strings face forward.
render::Mesh MakeRacket(const Look& look);
inline constexpr float RacketMiddle = 0.47f;  // from the hand to the middle of the strings

}  // namespace assets
