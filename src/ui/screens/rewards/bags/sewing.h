#pragma once

#include "engine/render/solids.h"
#include "ui/theme/colors.h"

// Building blocks for bags. Lengths are in metres. Bags stand on the ground and look towards -z.
namespace ui::bags {

inline constexpr float kSides[]{-1, 1};

constexpr render::Paint Dye(uint32_t lit, uint32_t shade, uint32_t line) {
  return {theme::Rgb(lit), theme::Rgb(shade), theme::Rgb(line)};
}
// The same paint with a thinner outline. `width` is a share of the usual width.
constexpr render::Paint Thin(render::Paint paint, float width = 0) {
  paint.line.a = width;
  return paint;
}

// A flat side of something: a point on it, two axes along it, and one that leads away.
struct Face {
  core::Vector3 origin, right, up, out;

  static Face Front(core::Vector3 at);
  static Face Back(core::Vector3 at);
  static Face Below(float height);  // a lid's lower side
  static Face Level(float height);

  core::Vector3 At(float x, float y, float proud = 0) const {
    return origin + right * x + up * y + out * proud;
  }
  Face Moved(float x, float y, float proud) const { return {At(x, y, proud), right, up, out}; }
  // Returns an egg whose centre is at `x`, `y`. `half` holds its half axes; `proud` is how far the centre
  // stands out from the face.
  render::Knob Pad(float x, float y, core::Vector3 half, float proud = 0) const {
    return {At(x, y, proud), right * half.x, up * half.y, out * half.z};
  }
};
render::Knob Egg(core::Vector3 center, core::Vector3 half);

// Each entry gives four equal balls: one at `at`, the others with x, z or both negated.
struct Corner {
  core::Vector3 at;
  float radius;
};
std::vector<render::Knob> AtCorners(std::initializer_list<Corner> corners);

// A box with round edges, whose lower and upper sides may differ.
struct Box {
  float height;
  core::Vector2 lower, upper;  // width and depth
  float bottom = 0;

  void Draw(render::Solids& solids, float edge, const render::Paint& paint, int detail = 5) const;
  // The box's four faces, seen from outside, each from its lower middle.
  Face Front() const { return Side(core::Vector3::Back); }
  Face Back() const { return Side(core::Vector3::Forward); }
  Face Left() const { return Side(core::Vector3::Left); }
  Face Right() const { return Side(core::Vector3::Right); }
  // Adds a seam around the box at `height`.
  void Piping(render::Solids& solids, float height, float proud, float edge, float radius,
              const render::Paint& paint) const;

 private:
  Face Side(core::Vector3 out) const;
};

// What is visible once the lid is open: the rim with the dark inside, and the lid's lining.
void Opening(render::Solids& body, float height, core::Vector2 size, const render::Paint& rim,
             const render::Paint& inside);
void Lining(render::Solids& lid, float height, core::Vector2 size, const render::Paint& paint,
            const render::Paint& seam);

// On a face

struct Patch {
  float x, y, width, height;  // x and y are the patch's middle
};
void Plate(render::Solids& solids, const Face& face, const Patch& patch, float round, float thick,
           const render::Paint& paint, int detail = 5);
void Band(render::Solids& solids, const Face& face, core::Vector2 from, core::Vector2 to, float width,
          float thick, const render::Paint& paint);
void Disc(render::Solids& solids, const Face& face, core::Vector2 at, float radius, float thick,
          const render::Paint& paint, int detail = 8);

struct Thread {
  float dash = 0.03f, gap = 0.022f, radius = 0.0055f;
};
void Stitch(render::Solids& solids, const Face& face, std::initializer_list<core::Vector2> way, float proud,
            const render::Paint& paint, const Thread& thread = {});
void StitchAround(render::Solids& solids, const Face& face, const Patch& patch, float proud,
                  const render::Paint& paint);

// A bent tube around the face's origin.
struct Bow {
  float width, height;       // from the middle to the edge
  float from = 0, to = 180;  // degrees from the right
  int steps = 16;            // how round it is
};
void Bend(render::Solids& solids, const Face& face, const Bow& bow, float radius, const render::Paint& paint);

// Free in space

void Rod(render::Solids& solids, core::Vector3 from, core::Vector3 to, float radius,
         const render::Paint& paint, int detail = 4);
// A flat belt that lies over points from front to back.
void Strap(render::Solids& solids, std::span<const core::Vector3> way, float width, float thick,
           const render::Paint& paint);

// Bodies turned around an upright axis. Their rings are listed from the bottom up.
struct Ring {
  float radius, height, folds = 0;  // `folds`: their depth, as a share of the radius
};
struct Lathe {
  float square = 2;  // 2: round; more: nearly a square
  int steps = 40;
  float depth = 1;  // as a share of the width
};
void Turn(render::Solids& solids, std::span<const Ring> rings, const Lathe& lathe,
          const render::Paint& paint);
inline void Turn(render::Solids& solids, std::initializer_list<Ring> rings, const Lathe& lathe,
                 const render::Paint& paint) {
  Turn(solids, std::span(rings.begin(), rings.size()), lathe, paint);
}

}  // namespace ui::bags
