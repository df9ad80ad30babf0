#pragma once

#include "engine/core/color.h"
#include "engine/core/vector.h"

namespace core {
class SceneObject;
}
namespace render {
class Mesh;
class MeshRenderer;
}  // namespace render

// Flat, see-through shapes on the ground: marks, areas, targets, shadows. Seen from above only.
namespace presentation::ground {

// An ellipse around the origin, of half axes along x and z. Its colour runs from the middle over `edge`, a
// share of the way, to the rim.
std::shared_ptr<render::Mesh> Disc(core::Vector2 halfAxes, core::Color middle, core::Color rim, float edge);
std::shared_ptr<render::Mesh> Ring(float innerRadius, float outerRadius, core::Color color);
std::shared_ptr<render::Mesh> Square(core::Color color);  // of one metre, around the origin

// Gives the object a mesh to draw. Higher orders lie over lower ones.
render::MeshRenderer& AddShape(core::SceneObject& object, std::shared_ptr<render::Mesh> mesh, int order = 0);

}  // namespace presentation::ground
