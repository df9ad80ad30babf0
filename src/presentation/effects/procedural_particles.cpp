/*
 * Draws particles without vertex buffers: the shader works out each corner from its number, the
 * values in `_block` and, for trails and meshes, a texture of points. Generate() fills the block
 * with what stays the same, so it must run before the first drawing and again after a change to
 * those fields. Each LateUpdate() then calls the subclass's Advance(), which updates time, place
 * or points and returns the bounds, or nothing to skip the drawing.
 */
#include "presentation/effects/procedural_particles.h"

#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"

namespace presentation {

using core::Bounds;
using core::Color;
using core::Vector2;
using core::Vector3;
using core::Vector4;

namespace {

// The longest corner list in GetParticleGeometry(). A longer shape needs a higher number here, as
// both the shader's array and the one in Generate() take their length from it.
constexpr size_t kMaxCorners = 18;

// Built once. `_VertexCount` splits the running vertex number: with 6 corners, vertex 20 is corner
// 2 of particle 3. `_Placement` picks the branch: 0 wraps particles round the eye, 1 lets them
// fall through the object's box, 2 bursts them outwards, 3 reads trail points and other values
// read a mesh's points and normals. The numbers of the placement enum must therefore match these
// branches, and the names and lengths listed here must match what the blocks and materials set.
const render::Look& Particles() {
  static const render::Look look("Particles", {}, {}, {"_Points", "_ShadowTex"},
                                 {{"_Offsets", {}, int(kMaxCorners)},
                                  {"_VertexCount", {}},
                                  {"_Placement", {}},
                                  {"_ParticleSize", {}},
                                  {"_World", {}, 3},
                                  {"_Colors", {1, 1, 1, 1}, 6},
                                  {"_Glows", {}},
                                  {"_BoxMin", {}},
                                  {"_BoxMax", {}},
                                  {"_Size", {}},
                                  {"_AnimTime", {}},
                                  {"_AnimLoop", {}},
                                  {"_RandomSeed", {}},
                                  {"_Lifetime", {}},
                                  {"_Shadowed", {}},
                                  {"_BlinkGroups", {}},
                                  {"_BlinkPattern", {}, 16}},
                                 R"(
VARYING vec4 color;
VARYING vec2 inShape;
#ifdef VERTEX
vec4 Random(float seed) { return fract(sin(seed * vec4(12.9898, 78.233, 37.719, 4.581) + 1.7) * 43758.5453); }
vec3 InWorld(vec4 p) { return vec3(dot(_World[0], p), dot(_World[1], p), dot(_World[2], p)); }
// Lets particles fall through a box. Those that leave it below enter again from above.
vec3 Falling(vec3 low, vec3 size, vec4 random) {
  float sway = 0.3 * sin(time.x * (1.0 + random.w) + random.x * 40.0);
  vec3 share = random.xyz - vec3(0.0, time.x * (0.8 + 0.5 * random.w) / max(size.y, 0.001), 0.0);
  return low + fract(share) * size + vec3(sway, 0.0, sway * 0.5);
}
void main() {
  int corners = int(_VertexCount.x), particle = gl_VertexID / corners, placement = int(_Placement.x);
  vec4 random = Random(float(particle) * 0.618 + _RandomSeed.x);
  vec3 at, normal = vec3(0.0);
  float shown = 1.0;
  if (placement == 0) {
    vec3 size = vec3(24.0, 12.0, 24.0), low = eye.xyz - size * 0.5;
    at = low + mod(Falling(vec3(0.0), size, random) - low, size);
  } else if (placement == 1) {
    at = InWorld(vec4(Falling(_BoxMin.xyz, _BoxMax.xyz - _BoxMin.xyz, random), 1.0));
  } else if (placement == 2) {
    float t = _AnimLoop.x > 0.5 ? min(_AnimTime.x, 1.0) : fract(_AnimTime.x);
    float up = random.x * 2.0 - 1.0, around = random.y * 6.2831853;
    vec3 away = vec3(sqrt(1.0 - up * up) * vec2(cos(around), sin(around)), up).xzy;
    float reach = (1.0 - pow(1.0 - t, 3.0)) * (0.55 + 0.45 * random.z);
    at = InWorld(vec4(away * reach * _Size.x * 0.5, 1.0)) - vec3(0.0, 0.12 * _Size.x * t * t, 0.0);
    shown = (1.0 - t) * smoothstep(0.0, 0.05, t);
  } else if (placement == 3) {
    vec4 point = Fetch(_Points, particle * 2);
    random = Random(Fetch(_Points, particle * 2 + 1).x);
    at = point.xyz + (random.xyz - 0.5) * 0.2;
    shown = point.w / _Lifetime.x;
  } else {
    normal = Fetch(_Points, particle * 2 + 1).xyz;
    normal = InWorld(vec4(normal, 0.0));
    at = InWorld(vec4(Fetch(_Points, particle * 2).xyz, 1.0)) + normal * 0.05;
    shown = pow(0.5 + 0.5 * sin(time.x * (2.0 + 3.0 * random.x) + random.y * 40.0), 12.0);
    if (_BlinkGroups.x > 0.0) {
      float group = floor(random.z * _BlinkGroups.x);
      int blink = int(mod(time.x * 5.0 + group * 64.0 / _BlinkGroups.x, 64.0));
      shown = _BlinkPattern[blink / 4][blink % 4];
    }
  }

  // Paper tumbles; glowing particles always face the camera.
  inShape = _Offsets[gl_VertexID % corners].xy;
  vec2 offset = inShape * _ParticleSize.x * (0.7 + 0.6 * random.w);
  float turn = time.x * (2.0 + 4.0 * random.x) + random.y * 40.0, spin = random.z * 6.2831853;
  vec3 side = vec3(cos(spin), 0.0, sin(spin));
  vec3 above = vec3(-sin(spin) * cos(turn), sin(turn), cos(spin) * cos(turn));
  if (_Glows.x > 0.0) { side = right.xyz; above = up.xyz; }
  offset.x *= mix(0.6, 1.0, _Glows.x);
  // Paper near the camera shrinks; otherwise it would cover the picture.
  if (_Glows.x == 0.0) offset *= min(1.0, distance(at, eye.xyz) / 10.0);
  gl_Position = viewProjection * vec4(at + side * offset.x + above * offset.y, 1.0);
  float light = _Glows.x > 0.0 ? 1.0 : 0.72 + 0.28 * abs(sin(turn));
  color = vec4(_Colors[int(fract(random.y * 61.0) * 5.99)].rgb * light, _Glows.x > 0.0 ? shown : step(0.001, shown));
  if (_Shadowed.x > 0.0 && _Glows.x == 0.0) {
    vec2 ground = (at.xz - sun.xz * (at.y / sun.y) - shadowArea.xy) * shadowArea.zw;
    color.rgb = mix(color.rgb, shadowColor.rgb, textureLod(_ShadowTex, ground, 0.0).g * shadowColor.w);
  }
}
#else
void main() {
  float light = _Glows.x > 0.0 ? color.a * smoothstep(0.5, 0.1, length(inShape)) : color.a;
  if (light <= 0.0) discard;
  // In the shadow map, particles write red and read green, so they don't darken each other.
  result = time.y > 0.0 ? vec4(1.0, 0.0, 0.0, 1.0) : vec4(color.rgb * light, 1.0 - _Glows.x);
}
#endif
)");
  return look;
}

std::shared_ptr<const render::Material> MakeMaterial(std::string name, bool glows,
                                                     const std::array<Color, 6>& colors) {
  auto material = std::make_shared<render::Material>(
      Particles(), glows ? render::Queue::Transparent : render::Queue::Solid);
  material->name = std::move(name);
  material->SetInt("_Glows", glows);
  std::vector<Vector4> all;
  // The shader reads just red, green and blue from the palette, so the colour's own alpha is
  // dropped.
  for (const Color& color : colors) all.push_back({color.r, color.g, color.b, 1});
  material->SetVectors("_Colors", all);
  return material;
}

std::array<Color, 6> Named(const std::array<std::string_view, 6>& hex) {
  std::array<Color, 6> colors;
  std::ranges::transform(hex, colors.begin(), [](auto name) { return Color::ParseHex(name).value(); });
  return colors;
}

// The shader picks one of the six entries at random for each particle, so listing the colour twice
// gives it about a third of them.
std::array<Color, 6> ShadesOf(Color color) {
  const auto towards = [color](Color other, float share) { return Lerp(color, other, share); };
  return {color,
          color,
          towards(Color::Black, 0.25f),
          towards(Color::White, 0.35f),
          towards(Color::White, 0.7f),
          Color::White};
}

}  // namespace

// Each three corners form a triangle, within -0.5 to 0.5 on both axes. The type's number is the
// index into the list, so the order of the shapes must follow the enum. The span points into
// static storage and stays valid after the call.
std::span<const Vector2> ParticleGeometry::GetParticleGeometry(GeometryType type) {
  constexpr float a = 0.5f, c = 1 / 6.f;
  static const std::array<std::vector<Vector2>, 6> shapes{{
      {{-a, -a}, {a, -a}, {0, a}},
      {{-a, -a}, {a, -a}, {-a, a}, {-a, a}, {a, -a}, {a, a}},
      {{-a, -a},
       {0, -a},
       {-a, a},
       {-a, a},
       {0, -a},
       {0, a},
       {0, -a},
       {a, -a},
       {0, a},
       {0, a},
       {a, -a},
       {a, a}},
      {{-a, -a},
       {a, -a},
       {-a, -c},
       {-a, -c},
       {a, -a},
       {a, -c},
       {-a, -c},
       {a, -c},
       {-a, c},
       {-a, c},
       {a, -c},
       {a, c},
       {-a, c},
       {a, c},
       {-a, a},
       {-a, a},
       {a, c},
       {a, a}},
      {{-a, -a}, {a, -a}, {-a, -c}, {-a, -c}, {a, -a}, {a, c}, {a, c}, {0, a}, {-a, -c}},
      {{0, -a},
       {0.1f, -0.25f},
       {-0.1f, -0.25f},
       {-0.1f, -0.25f},
       {0.1f, -0.25f},
       {-a, 0},
       {-a, 0},
       {0.1f, -0.25f},
       {a, 0},
       {-a, 0},
       {a, 0},
       {-a, 0.25f},
       {-a, 0.25f},
       {a, 0},
       {a, 0.25f},
       {-a, 0.25f},
       {a, 0.25f},
       {0, a}},
  }};
  // Throws for a type beyond the list instead of reading past it.
  return shapes.at(size_t(type));
}

const std::shared_ptr<const render::Material>& ProceduralParticles::Confetti() {
  // Made on the first call and shared from then on, whereas ConfettiOf() and SparksOf() build a
  // new material each time.
  static const auto material =
      MakeMaterial("Confetti", false, Named({"7BF03C", "57BBFF", "FFC94F", "FF7F66", "B98CFF", "FFFFFF"}));
  return material;
}
const std::shared_ptr<const render::Material>& ProceduralParticles::Sparks() {
  static const auto material =
      MakeMaterial("Sparks", true, Named({"FFF2A8", "FFD23A", "FF9A4A", "FFFFFF", "8FE0FF", "FFB0D0"}));
  return material;
}
std::shared_ptr<const render::Material> ProceduralParticles::ConfettiOf(Color color) {
  return MakeMaterial("Confetti", false, ShadesOf(color));
}
std::shared_ptr<const render::Material> ProceduralParticles::SparksOf(Color color) {
  return MakeMaterial("Sparks", true, ShadesOf(color));
}

void ProceduralParticles::Generate() {
  // Limited before anything else, because subclasses size their point data by `count` after
  // calling this method.
  count = core::Clamp(count, 1, kMaxParticles);
  // Shorter shapes leave the rest at zero. The shader takes the corner number modulo
  // `_VertexCount`, so it doesn't reach those entries.
  std::array<Vector4, kMaxCorners> offsets{};
  const auto corners = ParticleGeometry::GetParticleGeometry(geometryType);
  std::ranges::transform(corners, offsets.begin(), [](Vector2 c) { return Vector4{c.x, c.y, 0, 0}; });
  _block.SetVectors("_Offsets", offsets);
  _block.SetInt("_VertexCount", int32_t(corners.size()));
  _block.SetInt("_Placement", int32_t(_placement));
  _block.SetFloat("_ParticleSize", particleSize);
}

// Passes the upper three rows of the matrix, one for each coordinate. The shader forms a dot
// product with each row, with 1 as the fourth component for points and 0 for normals, which leaves
// the translation out.
void ProceduralParticles::PlaceInWorld() {
  const core::Matrix4x4& world = GetTransform().LocalToWorld();
  std::array<Vector4, 3> rows;
  for (int i = 0; i < 3; ++i) rows[size_t(i)] = {world(i, 0), world(i, 1), world(i, 2), world(i, 3)};
  _block.SetVectors("_World", rows);
}

void ProceduralParticles::LateUpdate() {
  // Runs before the other checks, so time and trails go on even while there is no material. An
  // empty result must end the method at once, as RadialParticles::Advance() may have destroyed the
  // object.
  const std::optional<Bounds> bounds = Advance();
  if (!bounds || !material || DrawnCount() == 0) return;
  // Has to equal the `_VertexCount` stored by Generate(), so a new `geometryType` takes effect
  // properly only after another Generate(). 100 particles of 6 corners make 600 vertices.
  const auto corners = uint32_t(ParticleGeometry::GetParticleGeometry(geometryType).size());
  render::DrawProcedural({.material = material,
                          .block = _block,
                          .bounds = *bounds,
                          .vertexCount = uint32_t(DrawnCount()) * corners,
                          .castShadows = castShadows,
                          .receiveShadows = receiveShadows,
                          .layer = GetObject().layer});
}

// The shader places these particles around the eye, wherever the object is. The bounds are just
// made large, 500 to each side, so that the drawing isn't culled while the camera is near.
std::optional<Bounds> CameraParticles::Advance() {
  return Bounds{GetTransform().Position(), Vector3::One * 500};
}

void VolumeParticles::Generate() {
  ProceduralParticles::Generate();
  // The box is centred on the object: a volume of 4, 2, 4 runs from -2, -1, -2 to 2, 1, 2 in local
  // space.
  const Vector3 half = volumeBox / 2;
  _block.SetVector("_BoxMin", {-half.x, -half.y, -half.z, 0});
  _block.SetVector("_BoxMax", {half.x, half.y, half.z, 0});
}

std::optional<Bounds> VolumeParticles::Advance() {
  PlaceInWorld();
  // Turns the local box into world bounds, so that they follow the object's rotation and scale.
  return render::Transformed({{}, volumeBox / 2}, GetTransform().LocalToWorld());
}

// Also restarts the burst, as the time goes back to 0.
void RadialParticles::Generate() {
  _currentTime = 0;
  size = std::max(size, 0.001f);
  ProceduralParticles::Generate();
  // The value is the reverse of `loop`: at 1 the shader holds the time at the end of the run, at 0
  // it keeps the fraction, so that 1.25 runs show as 0.25.
  _block.SetFloat("_AnimLoop", loop ? 0 : 1);
}

void RadialParticles::Start() {
  Generate();
  // Shifts the shader's random numbers. Without it, bursts with the same settings would scatter
  // alike.
  if (randomizeOnStart) _block.SetFloat("_RandomSeed", core::SharedRandom::Range(0.f, 2 * core::kPi));
}

std::optional<Bounds> RadialParticles::Advance() {
  _currentTime += core::Time::Delta();
  // A burst that doesn't loop removes its whole object when its time is up, and the empty result
  // keeps LateUpdate() from touching it again.
  if (!loop && _currentTime > duration) {
    GetObject().Destroy();
    return std::nullopt;
  }
  // Passed as a share of the run: 0.5 s of 2 s gives 0.25, at which the shader has moved each
  // particle 1 - 0.75³, or about 58 percent, of its way.
  _block.SetFloat("_AnimTime", _currentTime / duration);
  _block.SetFloat("_Size", size);
  PlaceInWorld();
  return Bounds{GetTransform().Position(), Vector3::One * (size / 2)};
}

void TrailParticles::Generate() {
  _trailPoints.clear();
  _trailSeeds.clear();
  ProceduralParticles::Generate();
  // Room for `count` particles with two vectors each, made once so that Advance() can overwrite
  // the bytes in place. It needs the limited `count`, hence the call to the base class before it.
  _points = render::PackVectors(std::vector<Vector4>(size_t(count) * 2));
  _block.SetTexture("_Points", _points);
  _block.SetFloat("_Lifetime", lifetime);
}

// Keeps points in world space, so the trail stays behind when the object moves and no matrix is
// passed on. Points age first, then a new one may be added, and at last the list is written to the
// texture.
std::optional<Bounds> TrailParticles::Advance() {
  for (Vector4& point : _trailPoints) point.w = std::max(0.f, point.w - core::Time::Delta());
  // The limit above makes spent points exactly 0, which this comparison relies on. New points join
  // at the back with the full `lifetime`, so while that field stays the same the spent ones are
  // all in front: lives of 0.01 and 0.5 after a step of 0.02 become 0 and 0.48, and one point
  // goes.
  const auto dead = std::ranges::count(_trailPoints, 0.f, &Vector4::w);
  _trailPoints.erase(_trailPoints.begin(), _trailPoints.begin() + dead);
  _trailSeeds.erase(_trailSeeds.begin(), _trailSeeds.begin() + dead);

  const Vector3 place = GetTransform().Position();
  // The texture holds no more than `count` points, so a full trail waits until an old one ends.
  // `_lastPoint` changes only when a point is added, so slow movement adds up until it exceeds
  // `minDist`.
  if (int32_t(_trailPoints.size()) < count && (place - _lastPoint).SqrMagnitude() > minDist * minDist) {
    _trailPoints.push_back({place.x, place.y, place.z, lifetime});
    // Each point keeps its own seed, because its index drops whenever older ones are erased.
    // Seeded by the index, its colour, size and spin would jump.
    _trailSeeds.push_back(_seed++);
    _lastPoint = place;
  }
  if (_trailPoints.empty()) return std::nullopt;

  const auto at = [](const Vector4& point) { return Vector3{point.x, point.y, point.z}; };
  // Starts from a real point, since bounds grown from the origin would stretch all the way there.
  Bounds bounds{at(_trailPoints.front()), {}};
  std::span<std::byte> into = _points->Bytes();
  for (size_t i = 0; i < _trailPoints.size(); ++i) {
    bounds.Encapsulate(at(_trailPoints[i]));
    // Position and remaining life, then the seed: the shader reads this pair at twice the
    // particle's number and divides the life by `_Lifetime`.
    const std::array both{_trailPoints[i], Vector4{_trailSeeds[i], 0, 0, 0}};
    std::ranges::copy(std::as_bytes(std::span(both)), into.begin());
    into = into.subspan(sizeof(both));
  }
  _points->Changed();
  // Leaves a margin for the particles' size and for the shader's scatter of up to 0.1 on each
  // axis.
  bounds.extents += Vector3::One * 0.5f;
  return bounds;
}

}  // namespace presentation
