/*
 * Builds a tennis court and its stadium from generated meshes, text and textures, coloured by a
 * CourtLook. CreateCourt runs the steps one after another, and each hangs its objects under the
 * court. Solids gathers quads and hulls, Take turns them into a mesh, and Place puts that mesh
 * with a material on a new child object. The stands, the haze and the crowd share RowPlace and the
 * constants beside it, so they move together. The haze exists twice, and BlendCrowdHaze finds both
 * objects by name, so their names must match in both places.
 */
#include "assets/procedural/court.h"

#include "assets/procedural/crowd.h"
#include "assets/procedural/landmark.h"
#include "engine/core/random.h"
#include "engine/render/effects.h"
#include "engine/render/solids.h"
#include "engine/render/text.h"

namespace assets {
namespace {

using core::Color;
using core::SceneObject;
using core::Vector3;
using render::Knob;
using render::Material;
using render::Mesh;
using render::Paint;
using render::Solids;

Color Hex(std::string_view text) { return Color::ParseHex(text).value(); }

struct SurfaceColors {
  Color inside, insideNear, outside, outsideNear, lines;
};
// Picks the row by the surface's number, so the rows must follow the order of Surface: hard, clay,
// grass. at() throws for a surface without a row. A colour given in the look replaces the far
// colour, and the near one is derived by going 45% of the way to dark blue. Alpha 0 means that
// none was given.
SurfaceColors ColorsOf(const CourtLook& look) {
  static const std::array<SurfaceColors, 3> all = {{
      {Hex("3C97F5"), Hex("1F63CE"), Hex("23B09E"), Hex("0E6F78"), Hex("FFFFFF")},
      {Hex("F08A4B"), Hex("C9562A"), Hex("D0602F"), Hex("8F3517"), Hex("FFF6EC")},
      {Hex("74C94A"), Hex("3A9A36"), Hex("3F9C3A"), Hex("1F6A2C"), Hex("FFFFFF")},
  }};
  SurfaceColors colors = all.at(size_t(look.Surface));
  const auto paint = [](Color paint, Color& far, Color& near) {
    if (paint.a == 0) return;
    far = paint;
    near = Lerp(paint, Hex("0A1A58"), 0.45f);
  };
  paint(look.Court, colors.inside, colors.insideNear);
  paint(look.Surround, colors.outside, colors.outsideNear);
  return colors;
}

// How high a line across the court appears in a match's picture. The ground's colours change evenly there,
// not in metres.
float HeightInPicture(float z) {
  // The tangent of the angle between the view's axis and the ground at z, positive above the axis.
  // With the eye 9.3 m up at z = -23.3 and tilted down by 21.7 degrees, the far base line gives
  // about 0.12, the net 0 and the near base line -0.315. The divisor reaches zero near z = -27, so
  // ground must end before that.
  const float away = z - MatchView::Eye.z, down = MatchView::Eye.y;
  const float pitch = MatchView::Pitch * core::kDegreesToRadians;
  return (away * std::sin(pitch) - down * std::cos(pitch)) /
         (away * std::cos(pitch) + down * std::sin(pitch));
}

struct Run {  // a gradient from the far edge over `middle` to the near one
  float far, near;
  Color farColor, middleColor, nearColor;
  float middle;
  Color At(float z) const {
    // t runs from 0 at the far edge to 1 at the near one, as measured in the picture. On the court
    // the net lies at t = 0.28, though it is halfway in metres. Keep `middle` between 0 and 1,
    // since both halves divide by it.
    const float t = core::InverseLerp(HeightInPicture(far), HeightInPicture(near), HeightInPicture(z));
    return t < middle ? Lerp(farColor, middleColor, t / middle)
                      : Lerp(middleColor, nearColor, (t - middle) / (1 - middle));
  }
};

// A flat field in strips fine enough for its colours. Mown grass has broad bands.
void Field(Solids& solids, float halfWidth, float near, float far, const Run& run, bool mown = false) {
  constexpr int Rows = 36, Columns = 12, BandRows = 3;
  for (int row = 0; row < Rows; ++row)
    for (int column = 0; column < Columns; ++column) {
      const auto color = [&](float x, float z) {  // a soft spot of light left of the middle
        const float distance = std::hypot((x + 2.5f) / 6, (z - 1) / 10);
        // The band depends on the row and not on z, so rows that meet at a band's edge give their
        // shared corners different colours. That keeps the edge sharp. The 36 rows make 12 bands,
        // each about 2 m deep on the court.
        const float band = mown && row / BandRows % 2 == 0 ? 0.09f : 0;
        return Lerp(run.At(z), Color::White, 0.17f * core::SmoothStep(1, 0, distance) + band);
      };
      const auto x = [&](int i) { return halfWidth * (float(i) / Columns * 2 - 1); };
      const auto z = [&](int i) { return near + (far - near) * float(i) / Rows; };
      const float x0 = x(column), x1 = x(column + 1), z0 = z(row), z1 = z(row + 1);
      solids.Quad({{{x0, 0, z0}, {x0, 0, z1}, {x1, 0, z1}, {x1, 0, z0}}},
                  {color(x0, z0), color(x0, z1), color(x1, z1), color(x1, z0)});
    }
}

// Needs x0 <= x1 and z0 <= z1. With one pair swapped, the corners would go round the other way and
// the strip would face down.
void Strip(Solids& solids, float x0, float z0, float x1, float z1, Color color) {
  solids.Quad({{{x0, 0, z0}, {x0, 0, z1}, {x1, 0, z1}, {x1, 0, z0}}}, color);
}

std::shared_ptr<Material> MakeMaterial(std::string name, int queue, float outline) {
  auto material = std::make_shared<Material>(render::Toon(), queue);
  material->name = std::move(name);
  material->SetFloat("_OutlineWidth", outline);
  return material;
}

SceneObject& Place(SceneObject& parent, std::string name, Mesh mesh, std::shared_ptr<Material> material) {
  SceneObject& object = SceneObject::Create(std::move(name), &parent.GetTransform());
  object.Add<render::MeshFilter>(std::make_shared<Mesh>(std::move(mesh)));
  object.Add<render::MeshRenderer>(std::move(material));
  return object;
}

// Flat things are painted in order, without the depth buffer, so that they can't flicker.
void AddGround(SceneObject& court, const CourtLook& look) {
  const SurfaceColors colors = ColorsOf(look);
  const Run outside{
      20, -14.5f, Lerp(colors.outside, Color::White, 0.1f), colors.outside, colors.outsideNear, 0.35f};
  const Run inside{CourtHalfLength, -CourtHalfLength,  Lerp(colors.inside, Color::White, 0.18f),
                   colors.inside,   colors.insideNear, 0.30f};
  // The surround fills the whole field and the court is laid over it in the same mesh. Without
  // depth writes the later quads win, so the two Field calls can't change places.
  const auto add = [&](std::string name, float wide, float near, float far, float courtWide) -> SceneObject& {
    Solids solids;
    Field(solids, wide, near, far, outside);
    Field(solids, courtWide, -CourtHalfLength, CourtHalfLength, inside, look.Surface == Surface::Grass);
    auto material = MakeMaterial(name, render::Queue::Background, 0);
    material->SetInt("_ZWrite", 0);
    SceneObject& ground = Place(court, name, solids.Take(name), material);
    ground.layer = CourtLayer;
    auto& renderer = *ground.Get<render::MeshRenderer>();
    renderer.castShadows = false;
    renderer.receiveShadows = true;
    return ground;
  };
  add("Ground", 40, -24, 20, DoublesHalfWidth);
  // Sorting order 1 paints this over the ordinary ground once it is switched on. It is only as
  // large as the doubles court, because the surround's colour now begins at the singles lines.
  SceneObject& judged =
      add("SinglesGround", DoublesHalfWidth, -CourtHalfLength, CourtHalfLength, SinglesHalfWidth);
  judged.layer = ReviewLayer;
  judged.Get<render::MeshRenderer>()->sortingOrder = 1;
  judged.SetActive(false);
}

// A half circle before the middle of either end.
void AddGoalAreas(Solids& solids, Color color) {
  // Both coordinates are multiplied by `side`, which turns the far half circle by 180 degrees to
  // make the near one and keeps the order of its corners. Steps 0 and 40 lie on the base line;
  // step 20 lies 3.4 m before it, at z = 8.49.
  constexpr float Radius = 3.4f, Width = 0.09f;
  constexpr int Steps = 40;
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < Steps; ++i) {
      const auto at = [&](int step, float radius) {
        const float angle = core::kPi * float(step) / Steps;
        return Vector3{side * radius * std::cos(angle), 0,
                       side * (CourtHalfLength - radius * std::sin(angle))};
      };
      solids.Quad({{at(i, Radius - Width), at(i, Radius), at(i + 1, Radius), at(i + 1, Radius - Width)}},
                  color);
    }
}

// Lines belong to the areas that they border, as when balls are judged: the court's measures end at their
// outer edges.
void AddLines(SceneObject& court, const CourtLook& look) {
  const SurfaceColors colors = ColorsOf(look);
  Solids solids;
  constexpr float Width = 0.09f, BaseWidth = 0.14f, Mark = 0.3f;
  for (const float side : {-1.f, 1.f}) {
    // x is the outer edge and the width goes inwards: the singles line covers 4.025 to 4.115 m. On
    // the negative side the two ends swap, so minmax sorts them for Strip. Its braced form returns
    // copies; the form with two arguments would return references to temporaries that are gone by
    // the next line.
    const auto along = [&](float x) {
      const auto [from, to] = std::minmax({side * x, side * (x - Width)});
      Strip(solids, from, -CourtHalfLength, to, CourtHalfLength, colors.lines);
    };
    const auto across = [&](float z, float width, float half) {
      const auto [from, to] = std::minmax({side * z, side * (z - width)});
      Strip(solids, -half, from, half, to, colors.lines);
    };
    along(SinglesHalfWidth);
    along(DoublesHalfWidth);
    across(CourtHalfLength, BaseWidth, DoublesHalfWidth);
    // The centre mark, 9 cm wide, reaching 30 cm into the court from the base line.
    across(CourtHalfLength, Mark, Width / 2);
    across(ServiceLine, Width, SinglesHalfWidth);
  }
  Strip(solids, -Width / 2, -ServiceLine, Width / 2, ServiceLine, colors.lines);
  if (look.Football) AddGoalAreas(solids, colors.lines);

  auto material = MakeMaterial("Lines", render::Queue::Background + 1, 0);
  material->SetInt("_ZWrite", 0);
  SceneObject& lines = Place(court, "Lines", solids.Take("Lines"), material);
  lines.layer = CourtLayer;
  auto& renderer = *lines.Get<render::MeshRenderer>();
  renderer.castShadows = false;
  renderer.receiveShadows = true;
}

// Writes the place's name twice behind both base lines, where neither the picture's edge nor a button hides
// it. The letters are long enough to be read from a low angle.
void AddGroundWords(SceneObject& court, const std::string& place) {
  constexpr float Width = 2.2f, HighestLetters = 0.8f, Length = 1.5f, FromBaseLine = 0.9f, FromMiddle = 2.25f;
  SceneObject& words = SceneObject::Create("GroundWords", &court.GetTransform());
  for (const float side : {-1.f, 1.f})
    for (const float x : {-FromMiddle, FromMiddle}) {
      SceneObject& object = SceneObject::Create("Words", &words.GetTransform());
      auto& text = object.Add<render::TextRenderer>();
      text.text = place;
      text.spacing = 0.06f;
      text.color = Color::White.WithAlpha(0.2f);
      text.sortingOrder = -100;  // under all marks of the match
      // Measured after text and spacing are set, since both change the width. A width of 5.5 gives
      // 2.2 / 5.5 = 0.4, and up to 2.75 the letters keep the highest size of 0.8. The lower limit
      // of 1 avoids a division by zero for a text without width.
      text.size = std::min(HighestLetters, Width / std::max(1.f, text.Measure().x));
      object.GetTransform().SetLocalPosition({x, 0.005f, side * (CourtHalfLength + FromBaseLine)});
      object.GetTransform().SetLocalRotation(core::Quaternion::Euler(90, 0, 0));
      object.GetTransform().SetLocalScale({1, Length, 1});
    }
}

// One tile has a light thread along two of its edges and a faint dark filling. Repeated, the
// threads join into a mesh.
std::shared_ptr<render::Texture> NetPattern() {
  constexpr int Size = 32, Thread = 3;
  auto texture = std::make_shared<render::Texture>(Size, Size);
  texture->wrap = render::Wrap::Repeat;
  texture->filter = render::Filter::Smooth;
  for (int y = 0; y < Size; ++y)
    for (int x = 0; x < Size; ++x) {
      const bool thread = x < Thread || y < Thread;
      texture->SetPixel(x, y, thread ? Hex("E8F1FF").WithAlpha(0.62f) : Hex("0A2358").WithAlpha(0.26f));
    }
  return texture;
}

void AddNet(SceneObject& court) {
  // An even number of steps also puts corners at x = 0, where the net's upper edge has its lowest
  // point and a kink. An odd number would cut that point off.
  constexpr int Steps = 48, Rows = 6;  // fine enough to bulge where a ball hits
  constexpr float Mesh = 0.14f, Tape = 0.085f, Bottom = 0.03f;
  Solids net, tape;
  std::vector<core::Vector2> uv;
  for (int i = 0; i < Steps; ++i) {
    const float x0 = NetHalfWidth * (float(i) / Steps * 2 - 1),
                x1 = NetHalfWidth * (float(i + 1) / Steps * 2 - 1);
    for (int row = 0; row < Rows; ++row) {
      const float low = float(row) / Rows, high = float(row + 1) / Rows;
      const auto at = [](float x, float up) { return Vector3{x, core::Lerp(Bottom, NetHeight(x), up), 0}; };
      net.Quad({{at(x0, low), at(x0, high), at(x1, high), at(x1, low)}}, Color::White);
      // One pair for each corner, in the order given to Quad, as the mesh matches them by index.
      // Across, a tile is 14 cm wide. Upwards there are 7 tiles at any height of the net, so each
      // is about 12.6 cm high in the middle and 14.9 cm at the posts.
      uv.insert(uv.end(),
                {{x0 / Mesh, 7 * low}, {x0 / Mesh, 7 * high}, {x1 / Mesh, 7 * high}, {x1 / Mesh, 7 * low}});
    }
    const float low0 = NetHeight(x0) - Tape, low1 = NetHeight(x1) - Tape;
    const Color light = Color::White, dark = Hex("C4D3F0");
    tape.Quad({{{x0, low0, -0.005f},
                {x0, NetHeight(x0), -0.005f},
                {x1, NetHeight(x1), -0.005f},
                {x1, low1, -0.005f}}},
              {dark, light, light, dark});
  }
  auto mesh = net.Take("Net");
  mesh.uv = std::move(uv);
  auto material = MakeMaterial("Net", render::Queue::Transparent, 0);
  material->SetTexture("_MainTex", NetPattern());
  Place(court, "Net", std::move(mesh), material);

  // The strap in the middle. It overlaps the tape, whose lower edge is at 0.829 m there, and lies
  // half a centimetre nearer so that the two don't share a plane.
  tape.Quad({{{-0.04f, 0, -0.01f}, {-0.04f, 0.87f, -0.01f}, {0.04f, 0.87f, -0.01f}, {0.04f, 0, -0.01f}}},
            Color::White);
  auto& band =
      Place(court, "Tape", tape.Take("Tape"), MakeMaterial("Tape", render::Queue::Transparent + 1, 0));
  band.Get<render::MeshRenderer>()->castShadows = false;

  Solids posts;
  const Paint navy = Paint::Hex("4C78D8", "173A8A", "081A45");
  for (const float x : {-NetHalfWidth, NetHalfWidth})
    posts.Hull({Knob::Ball({x, 0.03f, 0}, 0.06f), Knob::Ball({x, 1.09f, 0}, 0.06f)}, navy);
  Place(court, "Posts", posts.Take("Posts"), MakeMaterial("Posts", render::Queue::Solid, 1.6f));
}

constexpr float WallZ = 20, WallHeight = 1.75f;
constexpr int Rows = 19;
constexpr float StairsEvery = 6.6f, CrowdReach = 23, OuterCrowdReach = 49;
// Row 0 is at height 2.0 and z = 21; each further row is 0.52 m higher and 0.86 m deeper. Row 19,
// one past the last, serves as the upper edge of the stands, at height 11.88 and z = 37.34.
Vector3 RowPlace(int row) {
  return {0, WallHeight + 0.25f + float(row) * 0.52f, WallZ + 1 + float(row) * 0.86f};
}

// A ball with its seams, as a sign.
std::shared_ptr<render::Texture> BallSign() {
  constexpr int Size = 64;
  auto texture = std::make_shared<render::Texture>(Size, Size);
  texture->filter = render::Filter::Smooth;
  for (int y = 0; y < Size; ++y)
    for (int x = 0; x < Size; ++x) {
      const float u = (float(x) + 0.5f) / Size * 2 - 1, v = (float(y) + 0.5f) / Size * 2 - 1;
      // The seams are parts of two circles around u = -1.15 and 1.15, which abs(u) folds into one.
      // They cross the middle at u = -0.4 and 0.4. One unit is 32 pixels, so the factor Size / 2
      // below makes edges fade over one pixel.
      const float seam = std::abs(std::hypot(std::abs(u) - 1.15f, v) - 0.75f);
      const float ball = core::Clamp01((1 - std::hypot(u, v)) * Size / 2);
      texture->SetPixel(x, y, Color::White.WithAlpha(ball * core::Clamp01((seam - 0.09f) * Size / 2)));
    }
  return texture;
}

void AddWallWords(SceneObject& court, const CourtLook& look) {
  SceneObject& words = SceneObject::Create("WallWords", &court.GetTransform());
  const auto place = [&](std::string name, float x, float y) -> SceneObject& {
    SceneObject& object = SceneObject::Create(std::move(name), &words.GetTransform());
    object.GetTransform().SetLocalPosition({x, y, WallZ - 0.03f});
    return object;
  };
  for (const auto& [x, words] : {std::pair(-4.2f, look.Place), {3.4f, look.Stage}}) {
    auto& text = place("Words", x, 0.84f).Add<render::TextRenderer>();
    text.text = words;
    constexpr float fitting = 9;  // letters between two signs
    // Up to 9 letters keep the full size, and 12 give 0.95 * 9 / 12 = 0.71. size() counts bytes,
    // so an accented letter in UTF-8 counts more than once.
    text.size = 0.95f * std::min(1.f, fitting / std::max(1.f, float(words.size())));
    text.spacing = 0.02f;
    text.color = Color::White.WithAlpha(0.3f);
  }
  const auto sign = BallSign();
  for (const float x : {-8.9f, -0.6f, 6.3f}) {
    auto& sprite = place("Sign", x, 0.84f).Add<render::SpriteRenderer>();
    sprite.texture = sign;
    sprite.size = {0.8f, 0.8f};
    sprite.color = Color::White.WithAlpha(0.2f);
  }
}

// Haze in front of the crowd, which must never distract from the ball.
void AddHaze(SceneObject& court, float wide) {
  constexpr float z = WallZ + 0.3f;
  // The heights must rise, as the search in `seen` goes through them in order. The last entry
  // repeats the colour before it without alpha, so the haze fades out and keeps its hue.
  const std::array<std::pair<float, Color>, 5> heights{{{WallHeight, Hex("0F348880")},
                                                        {4.2f, Hex("1F52BE57")},
                                                        {7.2f, Hex("123A928A")},
                                                        {12.5f, Hex("0A2358DB")},
                                                        {18, Hex("0A235800")}}};
  const auto add = [&](std::string name, Solids& haze) -> SceneObject& {
    return Place(court, name, haze.Take(name), MakeMaterial("Haze", render::Queue::Transparent - 1, 0));
  };
  const auto strip = [wide](Solids& haze, Vector3 low, Vector3 high, Color bottom, Color top) {
    haze.Quad(
        {{{-wide, low.y, low.z}, {-wide, high.y, high.z}, {wide, high.y, high.z}, {wide, low.y, low.z}}},
        {bottom, top, top, bottom});
  };
  Solids wall, rows;
  for (size_t i = 0; i + 1 < heights.size(); ++i)
    strip(wall, {0, heights[i].first, z}, {0, heights[i + 1].first, z}, heights[i].second,
          heights[i + 1].second);
  add("Haze", wall);

  // Haze on the rows, over the people's heads. To a winner's camera, each row looks as hazy as it would
  // behind the wall of haze. This haze ends below the sky.
  constexpr float head = 1.15f, eyeHeight = 1, eyeZ = -17;
  // Follows the line from the camera to a place and takes the wall's colour where it crosses the
  // wall of haze. The heads of the last row, at height 12.51 and z = 36.48, are seen through
  // height 1 + 11.51 * 37.3 / 53.48 = 9.03, about a third of the way from 7.2 to 12.5.
  const auto seen = [&](Vector3 place) {
    const float height = eyeHeight + (place.y - eyeHeight) * (z - eyeZ) / (place.z - eyeZ);
    size_t i = 0;
    while (i + 2 < heights.size() && heights[i + 1].first < height) ++i;
    return Lerp(heights[i].second, heights[i + 1].second,
                core::InverseLerp(heights[i].first, heights[i + 1].first, height));
  };
  Vector3 low{0, WallHeight, z};
  for (int row = 0; row < Rows; ++row) {
    const Vector3 high = RowPlace(row) + Vector3::Up * head;
    const bool isLast = row + 1 == Rows;
    strip(rows, low, high, seen(low), isLast ? seen(high).WithAlpha(0) : seen(high));
    low = high;
  }
  add("HazeOnRows", rows);
  // Must come after both haze objects are made, since it looks them up. The court starts with the
  // wall of haze alone.
  BlendCrowdHaze(court, 0);
}

void AddStands(SceneObject& court, const CourtLook& look) {
  constexpr float Wide = 60;  // victories are seen from the side, too
  const auto upright = [](Solids& solids, float x0, float x1, float y0, float y1, float z, Color top,
                          Color bottom) {
    solids.Quad({{{x0, y0, z}, {x0, y1, z}, {x1, y1, z}, {x1, y0, z}}}, {bottom, top, top, bottom});
  };
  const auto shaded = [](Color color, float share) { return Lerp(color, Hex("0A2358"), share); };
  Solids solids;
  const Vector3 last = RowPlace(Rows);
  const Color zenith = Hex("4FB2FF");
  const float horizon = last.z + 12;
  // The left, back and right sides of the sky. The side behind the near player stays open.
  const std::array<core::Vector2, 4> around{
      {{-Wide * 2, -Wide}, {-Wide * 2, horizon}, {Wide * 2, horizon}, {Wide * 2, -Wide}}};
  const auto sky = [&](float low, float high, Color top, Color bottom) {
    for (size_t i = 0; i + 1 < around.size(); ++i) {
      const auto [x0, z0] = around[i];
      const auto [x1, z1] = around[i + 1];
      solids.Quad({{{x0, low, z0}, {x0, high, z0}, {x1, high, z1}, {x1, low, z1}}},
                  {bottom, top, top, bottom});
    }
  };
  // Begins 4 m below the top of the stands, so that no gap opens between them and the sky.
  sky(last.y - 4, last.y + 25, zenith, Hex("CFEBFF"));
  sky(last.y + 25, last.y + 80, zenith, zenith);
  solids.Quad({{{-Wide, WallHeight, WallZ + 0.9f},
                {-Wide, last.y, last.z},
                {Wide, last.y, last.z},
                {Wide, WallHeight, WallZ + 0.9f}}},
              {shaded(look.Seats, 0.35f), shaded(look.Seats, 0.75f), shaded(look.Seats, 0.75f),
               shaded(look.Seats, 0.35f)});
  // The walkway behind the wall, visible to high cameras.
  solids.Quad({{{-Wide, WallHeight, WallZ},
                {-Wide, WallHeight, WallZ + 0.9f},
                {Wide, WallHeight, WallZ + 0.9f},
                {Wide, WallHeight, WallZ}}},
              shaded(look.Seats, 0.35f));
  for (int row = Rows - 1; row >= 0; --row) {
    const Vector3 p = RowPlace(row);
    const auto seat = [&](float from, float to, Color color) {
      color = shaded(color, 0.6f * float(row) / Rows);
      upright(solids, from, to, p.y - 0.15f, p.y + 0.20f, p.z - 0.36f, color, color);
    };
    if (look.SectorSeats.empty()) seat(-Wide, Wide, look.Seats);
    float from = -Wide;
    for (size_t sector = 0; from < Wide && !look.SectorSeats.empty(); ++sector) {
      // The next multiple of 6.6 above `from`. From -60 that is -59.4, so the first block is just
      // 0.6 m wide and still uses up a colour. The 0.001 matters when `from` is such a multiple
      // already: rounded slightly down, it would give `to` equal to `from`, and the loop would not
      // end.
      const float to = std::min(Wide, (std::floor(from / StairsEvery + 0.001f) + 1) * StairsEvery);
      seat(from, to, look.SectorSeats[sector % look.SectorSeats.size()]);
      from = to;
    }
    const Color steps = Lerp(look.Seats, Color::White, row % 2 ? 0.37f : 0.28f);
    // Stairs stand where the seat blocks meet. They are taller than the seats and 1 cm nearer, so
    // they cover them. SeatCrowd keeps these places free.
    for (float x = -7 * StairsEvery; x < 8 * StairsEvery; x += StairsEvery)
      upright(solids, x - 0.55f, x + 0.55f, p.y - 0.16f, p.y + 0.36f, p.z - 0.37f, steps, steps);
  }
  upright(solids, -Wide, Wide, 0, WallHeight, WallZ, look.Wall, shaded(look.Wall, 0.7f));
  upright(solids, -Wide, Wide, WallHeight, WallHeight + 0.1f, WallZ - 0.01f,
          Lerp(look.Wall, Hex("BFD8FF"), 0.72f), Lerp(look.Wall, Hex("BFD8FF"), 0.72f));
  for (int i = -5; i <= 5; ++i) {
    constexpr float behind = 2.4f * StairsEvery;
    AddLandmark(solids, look.Landmark, {float(i) * behind, last.y - 3.5f, last.z + 3}, behind, i);
  }
  AddWallWords(court, look);
  Place(court, "Stands", solids.Take("Stands"), MakeMaterial("Stands", render::Queue::Solid, 0))
      .Get<render::MeshRenderer>()
      ->castShadows = false;

  AddHaze(court, Wide);
}

// Fills the seats between two places with people who do one of the movements.
void SeatCrowd(SceneObject& court, const CourtLook& look, std::string name, float from, float to,
               std::array<size_t, 2> movements) {
  constexpr std::array Shirts{"FF7F66", "FFC94F", "F4F8FF", "57BBFF", "4C7FE8",
                              "8F7BFF", "DCE8FF", "4FD0C0", "3F67D6"};
  constexpr std::array Skins{"F6C79E", "E2A578", "B57A50", "8A573A", "6B4128"};
  constexpr std::array Hairs{"3A2114", "1D1824", "C98A2C", "6B4128"};
  // The fixed seed gives the same people each time. Each draw shifts all later ones, so adding or
  // moving one below changes the whole crowd.
  core::SeededRandom random(7);
  Color light;
  // Reads `light` by reference, so each row has to set it before it seats anyone.
  const auto any = [&](const auto& colors) {
    return (Hex(colors[size_t(random.NextDouble() * double(colors.size()))]) * light).Bytes();
  };
  std::vector<Crowd::Spectator> spectators;
  for (int row = 0; row < Rows; ++row) {
    light = Lerp(Color::White, look.CrowdLight, float(row + 1) / Rows);
    for (float x = from + float(row % 2) * 0.32f; x < to; x += 0.66f) {
      // The signed distance to the nearest stairs: x = 7 gives 0.4, which is within the 0.62 m
      // kept free. About a tenth of the other seats stay empty.
      const float fromStairs = x - StairsEvery * std::round(x / StairsEvery);
      if (std::abs(fromStairs) < 0.62f || random.NextDouble() < 0.1) continue;
      const auto jitter = [&](float reach) { return float(random.NextDouble() * 2 - 1) * reach; };
      const Vector3 place = RowPlace(row) + Vector3{x + jitter(0.07f), 0.62f + jitter(0.03f), 0};
      const size_t movement = movements[random.NextDouble() < 0.5];
      // Idle movements began up to 12 seconds ago, the length of the longest one, so neighbours
      // are at different moments.
      spectators.push_back({.place = place,
                            .idle = Crowd::Movement(movement, float(random.NextDouble() * -12)),
                            .shirt = any(Shirts),
                            .skin = any(Skins),
                            .hair = any(Hairs)});
    }
  }
  SceneObject::Create(std::move(name), &court.GetTransform()).Add<Crowd>().Seat(std::move(spectators));
}

void AddCrowd(SceneObject& court, const CourtLook& look) {
  // Positions in the table of movements in crowd.cpp, so a change of order there has to be
  // repeated here.
  constexpr size_t Idle = 0, Lively = 1, Clapping = 3;
  SeatCrowd(court, look, "Crowd", -CrowdReach, CrowdReach, {Idle, Lively});
  // Only a winner's camera sees these seats. As separate crowds, they cost nothing until then.
  SeatCrowd(court, look, "LeftCrowd", -OuterCrowdReach, -CrowdReach, {Lively, Clapping});
  SeatCrowd(court, look, "RightCrowd", CrowdReach, OuterCrowdReach, {Lively, Clapping});
}

}  // namespace

SceneObject& CreateCourt(const CourtLook& look, core::Transform* parent) {
  SceneObject& court = SceneObject::Create("Court", parent);
  AddGround(court, look);
  AddLines(court, look);
  AddGroundWords(court, look.Place);
  AddNet(court);
  AddStands(court, look);
  AddCrowd(court, look);
  return court;
}

void BlendCrowdHaze(SceneObject& court, float share) {
  // A share of 0.25 shows the wall at 0.75 and the rows at 0.25. At 0 and 1, one of the two is
  // switched off. Find has to return it even then, since its result is used without a check.
  for (const auto& [name, alpha] : {std::pair("Haze", 1 - share), {"HazeOnRows", share}}) {
    SceneObject& haze = court.GetTransform().Find(name)->GetObject();
    haze.SetActive(alpha > 0);
    haze.Get<render::MeshRenderer>()->OwnMaterial().SetColor("_Color", Color::White.WithAlpha(alpha));
  }
}

}  // namespace assets
