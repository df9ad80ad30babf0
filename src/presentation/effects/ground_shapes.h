#pragma once

#include "engine/core/color.h"
#include "engine/core/rect.h"

namespace core {
class SceneObject;
class Transform;
}  // namespace core
namespace match {
class GroundArea;
}
namespace render {
class Mesh;
class MeshRenderer;
}  // namespace render

// Flat, see-through shapes on the ground: marks, areas, targets, shadows. Seen from above only. Signs that
// float in the world are made of them, too.
namespace presentation::ground {

// An ellipse around the origin, with half axes along x and z. It has the colour of its middle up to the share
// `edge` of the way to the rim, then blends into the rim's colour.
std::shared_ptr<render::Mesh> Disc(core::Vector2 halfAxes, core::Color middle, core::Color rim, float edge);
std::shared_ptr<render::Mesh> Ring(float innerRadius, float outerRadius, core::Color color);
// A white ring for materials with a picture: u runs from its inner edge to its outer one, and the tangents
// point outwards.
std::shared_ptr<render::Mesh> TexturedRing(uint32_t segments, float innerRadius, float outerRadius);
std::shared_ptr<render::Mesh> Square(core::Color color);  // of one metre, around the origin
std::shared_ptr<render::Mesh> Rects(std::span<const core::Rect> rects, core::Color color);
std::shared_ptr<render::Mesh> Area(const match::GroundArea& area, core::Color color);
// A line with round ends through (x, z) points, with a colour for each.
std::shared_ptr<render::Mesh> Line(std::span<const core::Vector2> points, float width,
                                   std::span<const core::Color> colors);
std::shared_ptr<render::Mesh> Line(std::span<const core::Vector2> points, float width, core::Color color);
// Later meshes lie over earlier ones.
std::shared_ptr<render::Mesh> Joined(std::initializer_list<std::shared_ptr<render::Mesh>> meshes);

// Gives the object a mesh to draw. Higher orders lie over lower ones.
render::MeshRenderer& AddShape(core::SceneObject& object, std::shared_ptr<render::Mesh> mesh, int order = 0);
// Creates an object with a mesh to draw.
render::MeshRenderer& AddShape(std::string name, core::Transform& parent, std::shared_ptr<render::Mesh> mesh,
                               int order = 0);

}  // namespace presentation::ground
