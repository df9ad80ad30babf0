#include "assets/procedural/landmark.h"

namespace assets {
namespace {

using core::Color;
using core::Vector2;
using core::Vector3;

constexpr float kSpan = 6.6f;  // the measures below are for this span

// No colour is brighter than the haze before the stands: the ball is the brightest thing in the picture.
Color Painted(std::string_view hex) { return Color::ParseHex(hex).value(); }

struct Set {
  render::Solids& solids;
  Vector3 place;
  float scale;

  Vector3 At(Vector2 at, int layer) const {
    return place + Vector3{at.x, at.y, -0.012f * float(layer)} * scale;
  }
  // Corners clockwise from the lower left, lit from above.
  void Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, int layer, Color top, Color bottom) {
    solids.Quad({At(a, layer), At(b, layer), At(c, layer), At(d, layer)}, {bottom, top, top, bottom});
  }
  void Box(float left, float bottom, float right, float top, int layer, Color light, Color dark) {
    Quad({left, bottom}, {left, top}, {right, top}, {right, bottom}, layer, light, dark);
  }
  void Box(float left, float bottom, float right, float top, int layer, Color color) {
    Box(left, bottom, right, top, layer, color, color);
  }
  void Disc(Vector2 middle, float radius, int layer, Color light, Color dark) {
    constexpr int Corners = 16;
    const auto corner = [&](int i) {
      const float angle = float(i) * 2 * core::kPi / Corners;
      return Vector2{std::sin(angle), std::cos(angle)};
    };
    const auto at = [&](Vector2 out) { return At(middle + out * radius, layer); };
    const auto color = [&](Vector2 out) { return Lerp(dark, light, 0.5f + 0.5f * out.y); };
    for (int i = 0; i < Corners; i += 2) {
      const Vector2 a = corner(i), b = corner(i + 1), c = corner(i + 2);
      solids.Quad({at({}), at(a), at(b), at(c)}, {color({}), color(a), color(b), color(c)});
    }
  }
};

// A stone tower with two pointed arches, and half the cables to the next towers.
void AddBridge(Set set) {
  const Color stone = Painted("C89B84"), shade = Painted("7C5A66"), cable = Painted("B9CCF2");
  constexpr float Deck = 0.5f, Top = 5.3f, Lowest = 1.1f;
  for (const float x : {-0.78f, 0.f, 0.78f}) set.Box(x - 0.19f, 0, x + 0.19f, 4.6f, 1, stone, shade);
  for (const float x : {-0.39f, 0.39f})
    for (const float side : {-1.f, 1.f}) {
      const float wall = x + side * 0.2f;
      side < 0 ? set.Quad({wall, 3.6f}, {wall, 4.6f}, {x, 4.6f}, {x, 4.3f}, 1, stone, stone)
               : set.Quad({x, 4.3f}, {x, 4.6f}, {wall, 4.6f}, {wall, 3.6f}, 1, stone, stone);
    }
  set.Box(-0.97f, 4.6f, 0.97f, Top, 1, stone);
  set.Box(-1.08f, Top, 1.08f, Top + 0.22f, 2, Painted("E0B79C"));
  set.Box(-kSpan / 2, Deck - 0.16f, kSpan / 2, Deck, 2, cable, Painted("5F7FC4"));
  constexpr int Steps = 8;
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < Steps; ++i) {
      const auto at = [&](int step) {
        const float out = 1 - float(step) / Steps;
        return Vector2{side * kSpan / 2 * float(step) / Steps, core::Lerp(Lowest, Top, out * out)};
      };
      const Vector2 from = side > 0 ? at(i) : at(i + 1), to = side > 0 ? at(i + 1) : at(i), thick{0, 0.11f};
      set.Quad(from, from + thick, to + thick, to, 0, cable, cable);
      if (i > 1) set.Box(at(i).x - 0.022f, Deck, at(i).x + 0.022f, at(i).y, 0, cable);
    }
}

void AddSails(Set set, int index) {
  struct Cloth {
    std::string_view main, jib;
  };
  constexpr std::array<Cloth, 3> Cloths{{{"FFF4E0", "FF5A48"}, {"FF5A48", "FFC04A"}, {"2FC4B8", "FFF4E0"}}};
  const Cloth& cloth = Cloths[size_t(index + 300) % Cloths.size()];
  const auto sail = [&](Vector2 foot, Vector2 top, Vector2 out, std::string_view paint) {
    // The sail's rear edge is round.
    const Vector2 belly = Lerp(top, out, 0.55f) + Vector2{(out.x - foot.x) * 0.13f, 0.1f};
    const Color color = Painted(paint), dark = Lerp(color, Painted("173A8A"), 0.3f);
    if (out.x > foot.x) {
      set.Quad(foot, top, belly, out, 1, color, dark);
    } else {
      set.Quad(out, belly, top, foot, 1, dark, color);
    }
  };
  set.Box(-0.045f, 0.3f, 0.045f, 6.1f, 0, Painted("6B4A3A"));
  sail({0.09f, 0.85f}, {0.09f, 5.9f}, {1.3f, 0.85f}, cloth.main);
  sail({-0.09f, 0.75f}, {-0.09f, 5.2f}, {-1.15f, 0.7f}, cloth.jib);
  set.Quad({-1.0f, 0.02f}, {-1.35f, 0.58f}, {1.4f, 0.58f}, {1.1f, 0.02f}, 2, Painted("FFF4E0"),
           Painted("8FA3C8"));
  set.Quad({-1.24f, 0.4f}, {-1.28f, 0.48f}, {1.34f, 0.48f}, {1.29f, 0.4f}, 3, Painted("FF5A48"),
           Painted("FF5A48"));
  // The sea laps along the whole stand.
  constexpr int Waves = 6;
  for (int i = 0; i < Waves; ++i) {
    const float left = kSpan * (float(i) / Waves - 0.5f), width = kSpan / Waves;
    set.Quad({left, 0}, {left + width * 0.3f, 0.24f}, {left + width * 0.7f, 0.24f}, {left + width, 0}, 3,
             Painted("6CCBF0"), Painted("2C8FD8"));
  }
}

void AddTrees(Set set, int index) {
  const float high = index % 2 == 0 ? 0.f : 0.5f;
  set.Box(-0.11f, 0, 0.11f, 2.4f, 0, Painted("8A5C3C"), Painted("5A3A2A"));
  for (const auto& [at, radius] :
       {std::pair(Vector2{-0.55f, 2.1f}, 0.72f), {{0.58f, 2.3f}, 0.7f}, {{0.02f, 3.2f + high}, 0.86f}}) {
    set.Disc(at, radius, 1, Painted("5CB84A"), Painted("1E7038"));
    set.Disc(at + Vector2{-0.2f, 0.22f} * radius, 0.66f * radius, 2, Painted("8FE06A"), Painted("4FB04A"));
  }
  constexpr std::array Flowers{"F28AB8", "F2D05A", "FFF4E0"};
  set.Box(-kSpan / 2, 0, kSpan / 2, 0.34f, 4, Painted("3F9C4A"), Painted("1E6034"));
  constexpr int Count = 15;
  for (int i = 0; i < Count; ++i) {
    const Vector2 at{kSpan * ((float(i) + 0.5f) / Count - 0.5f), i % 2 ? 0.34f : 0.22f};
    constexpr float Half = 0.095f;
    const Color color = Painted(Flowers[size_t(i) % Flowers.size()]);
    set.Quad({at.x - Half, at.y}, {at.x, at.y + Half}, {at.x + Half, at.y}, {at.x, at.y - Half}, 5, color,
             color);
  }
}

void AddTowers(Set set, int index) {
  struct Tower {
    float left, right, height;
  };
  constexpr std::array<Tower, 3> Towers{{{-1.25f, -0.35f, 3.9f}, {-0.5f, 0.55f, 5.9f}, {0.45f, 1.3f, 4.7f}}};
  const Color wall = Painted("4A3FA6"), foot = Painted("241F63"), lit = Painted("FFD46A");
  for (size_t i = 0; i < Towers.size(); ++i) {
    const auto& [left, right, full] = Towers[i];
    const int layer = i == 1 ? 0 : 2;
    const float height = full - 0.5f * float((index + int(i) + 300) % 3);
    set.Box(left, 0, right, height, layer, wall, foot);
    set.Box(left + 0.1f, height, right - 0.1f, height + 0.18f, layer, wall);
    if (i == 1) set.Box(-0.01f, height, 0.07f, height + 0.9f, layer, wall);
    constexpr float Story = 0.42f, Window = 0.15f;
    int window = index * 5 + int(i) * 3 + 300;  // some are dark
    for (float y = 0.45f; y + Window < height; y += Story)
      for (float x = left + 0.12f; x + Window < right; x += 0.255f)
        if (window++ * 7 % 5 < 3) set.Box(x, y, x + Window, y + 0.22f, layer + 1, lit);
  }
}

}  // namespace

void AddLandmark(render::Solids& solids, Landmark landmark, Vector3 place, float span, int index) {
  const Set set{solids, place, span / kSpan};
  switch (landmark) {
    case Landmark::None: break;
    case Landmark::Bridge: AddBridge(set); break;
    case Landmark::Sails: AddSails(set, index); break;
    case Landmark::Trees: AddTrees(set, index); break;
    case Landmark::Towers: AddTowers(set, index); break;
  }
}

}  // namespace assets
