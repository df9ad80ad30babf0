#include "assets/characters/props.h"

#include "engine/render/solids.h"

namespace assets {

using core::Vector3;
using render::Knob;
using render::Solids;

namespace {

void Ball(Solids& solids) {
  constexpr float Radius = 0.062f;
  solids.Hull({Knob::Ball({}, Radius)}, PaintNamed("ball"), 8);
  std::vector<Vector3> seam;  // one line that winds around the whole ball
  for (int i = 0; i < 40; ++i) {
    const float angle = float(i) * core::kPi / 20;
    seam.push_back(Vector3{std::cos(angle) + 0.4f * std::cos(3 * angle), 0.9f * std::sin(2 * angle),
                           std::sin(angle) - 0.4f * std::sin(3 * angle)}
                       .Normalized() *
                   Radius);
  }
  render::Paint white = PaintNamed("white");
  white.line.a = 0;
  solids.Tube(seam, 0.004f, true, white, 4);
}

void Bottle(Solids& solids) {
  const Vector3 up = Vector3::Up;
  solids.Hull({Knob::Disc(up * -0.1f, up, 0.038f), Knob::Disc(up * 0.07f, up, 0.038f),
               Knob::Disc(up * 0.1f, up, 0.02f)},
              PaintNamed("sky"), 5);
  solids.Hull({Knob::Disc(up * -0.03f, up, 0.041f), Knob::Disc(up * 0.03f, up, 0.041f)}, PaintNamed("white"),
              5);
  solids.Hull({Knob::Disc(up * 0.1f, up, 0.023f), Knob::Disc(up * 0.135f, up, 0.018f)}, PaintNamed("navy"),
              5);
}

// Leans forward as it hangs, over the shorts.
void Towel(Solids& solids) {
  const auto cloth = [&](float top, float bottom, float width, float depth, std::string_view paint) {
    const auto fold = [&](float y) {
      return Knob::Disc({0, y, -0.25f * y}, Vector3::Up, width, depth, Vector3::Right);
    };
    solids.Hull({fold(top), fold(bottom)}, PaintNamed(paint), 5);
  };
  cloth(0.03f, -0.16f, 0.05f, 0.022f, "gold");
  cloth(-0.11f, -0.135f, 0.054f, 0.026f, "white");
}

}  // namespace

render::Mesh MakeProp(Prop prop) {
  Solids solids;
  switch (prop) {
    case Prop::None: break;
    case Prop::Ball: Ball(solids); break;
    case Prop::Bottle: Bottle(solids); break;
    case Prop::Towel: Towel(solids); break;
  }
  return solids.Take(std::string(core::Name(prop)));
}

}  // namespace assets
