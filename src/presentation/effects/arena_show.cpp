/*
 * Builds decoration and celebration effects in code, from meshes and particles. The Add functions
 * hang an effect under any parent, so that arenas use them for lasting decoration and the show
 * uses the lights again for its finale. ArenaShow listens to the events of an
 * ArenaAnimationVisual: a won game starts confetti, fireworks and flashes under the show's own
 * object, and points move the court's mats if it has any.
 */
#include "presentation/effects/arena_show.h"

#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "presentation/effects/arena_animation_visual.h"
#include "presentation/effects/court_mats.h"
#include "presentation/effects/fireworks.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/effects/mesh_particles.h"

namespace presentation {

using core::Color;
using core::SceneObject;
using core::Vector3;

namespace {

// Returns a single rocket template that carries three explosion templates, which differ only in
// size. Trail and sparks share the given material, so one colour runs through the whole firework.
EffectTemplates CreateRockets(const std::shared_ptr<const render::Material>& light) {
  EffectTemplates explosions;
  for (const float size : {4.f, 5.f, 6.5f}) {
    std::shared_ptr<SceneObject> explosion = SceneObject::CreateTemplate("Explosion");
    auto& sparks = explosion->Add<RadialParticles>();
    sparks.material = light;
    sparks.castShadows = false;
    sparks.count = 160;
    sparks.particleSize = 0.24f;
    sparks.size = size;
    sparks.duration = 1.3f;
    sparks.randomizeOnStart = true;
    explosions.push_back(std::move(explosion));
  }
  std::shared_ptr<SceneObject> rocket = SceneObject::CreateTemplate("Rocket");
  auto& flight = rocket->Add<FireworksProjectile>();
  flight.velocity = 6;
  flight.lifetime = 0.9f;
  flight.explosions = explosions;
  auto& trail = rocket->Add<TrailParticles>();
  trail.material = light;
  trail.castShadows = false;
  trail.particleSize = 0.25f;
  trail.lifetime = 0.4f;
  return {std::move(rocket)};
}

}  // namespace

void AddStandLights(core::Transform& arena, int32_t count, float size) {
  // CreateArena looks for this name to attach the operators' id, so both must change together.
  SceneObject& stands = SceneObject::Create("StandLights", &arena);
  stands.GetTransform().SetLocalPosition({0, 7.2f, 28.6f});
  stands.GetTransform().SetLocalRotation(core::Quaternion::Euler(-31, 0, 0));
  stands.GetTransform().SetLocalScale({40, 1, 18});
  // The square gets a mesh but no renderer here. It serves as the area for the particles,
  // stretched by the scale above and tilted to follow the stands.
  stands.Add<render::MeshFilter>(ground::Square(Color::White));
  auto& lights = stands.Add<MeshParticles>();
  lights.material = ProceduralParticles::Sparks();
  lights.castShadows = false;
  lights.count = count;
  lights.particleSize = size;
  lights.samples = 8;
  lights.blinkGroups = 6;
}

// The fog consists of thin sheets one behind the other, so that players who run back there disappear little
// by little.
void AddHeightFog(core::Transform& arena, float factor) {
  constexpr int sheets = 7;
  constexpr float nearest = 12.8f, farthest = 19.9f, wide = 60;
  constexpr Color white{0.86f, 0.92f, 0.97f};
  // Each sheet lets a part of the light through, and the parts multiply. For a factor of 0.5, each
  // sheet gets an opacity of about 0.094, and seven of them let 0.906 to the power of 7 through,
  // which is half. The cap keeps a factor of 1 from making every sheet opaque, and a greater one
  // from giving the power a negative base.
  const float each = 1 - std::pow(1 - std::min(factor, 0.99f), 1.f / sheets);
  // Pairs of a height and the share of the opacity there: nothing at the ground, full at 0.7, gone
  // at 4.5. Each two neighbours span one quad, which makes three per sheet and 21 in all.
  constexpr std::array<std::pair<float, float>, 4> heights{{{0, 0}, {0.7f, 1}, {1.8f, 0.6f}, {4.5f, 0}}};
  render::Solids solids;
  for (int sheet = 0; sheet < sheets; ++sheet) {
    // Starts with the farthest sheet, at 19.9, and ends with the nearest, at 12.8. All sheets are
    // in one mesh and blend in the order in which they are added, so the far ones must come first.
    const float z = core::Lerp(farthest, nearest, float(sheet) / (sheets - 1));
    for (size_t i = 0; i + 1 < heights.size(); ++i) {
      const auto [low, thick] = heights[i];
      const auto [high, thin] = heights[i + 1];
      const Color below = white.WithAlpha(each * thick), above = white.WithAlpha(each * thin);
      solids.Quad({{{-wide, low, z}, {-wide, high, z}, {wide, high, z}, {wide, low, z}}},
                  {below, above, above, below});
    }
  }
  auto material = std::make_shared<render::Material>(render::Toon(), render::Queue::Transparent - 1);
  material->SetFloat("_OutlineWidth", 0);
  SceneObject& fog = SceneObject::Create("HeightFog", &arena);
  fog.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take("HeightFog")));
  auto& renderer = fog.Add<render::MeshRenderer>(std::move(material));
  renderer.castShadows = false;
  renderer.sortingOrder = 1;  // over the stands' haze
}

SceneObject& AddPennants(core::Transform& arena) {
  constexpr int poles = 9, flagsBetween = 9;
  constexpr float every = 6.6f, bottom = 11, top = 14.4f, sag = 1.1f, width = 0.5f, length = 0.85f;
  constexpr std::array colors{"FFC94F", "F4F8FF", "FF7F66", "57BBFF"};
  render::Solids solids;
  for (int pole = 0; pole < poles; ++pole) {
    // The integer division gives 4, so the nine poles stand from -26.4 to 26.4 with the middle one
    // at 0.
    const float x = every * (float(pole) - poles / 2);
    solids.Box({x, (bottom + top) / 2, 0}, {0.14f, top - bottom, 0.14f},
               render::Paint::Hex("BFD8FF", "6F92D8", "0A2358"));
    // No flags follow the last pole, as no line starts there. Eight gaps with nine flags make 72.
    for (int flag = 0; flag < flagsBetween && pole + 1 < poles; ++flag) {
      const float along = (float(flag) + 0.5f) / flagsBetween, middle = x + every * along;
      // A parabola in place of a real hanging curve: the term 4 * at * (1 - at) is 0 at both poles
      // and 1 halfway, so the line drops from 14.4 to 13.3.
      const auto line = [&](float at) { return top - sag * 4 * at * (1 - at); };
      // Half a flag's width as a share of the gap, about 0.038, because the line is measured from
      // 0 to 1. Each upper corner thus lies on the line and the flag tilts with it.
      const float half = width / 2 / every;
      const Vector3 tip{middle, line(along) - length, 0};
      // A quad needs four corners, so the tip is given twice and the result is a triangle.
      solids.Quad({{tip,
                    {middle - width / 2, line(along - half), 0},
                    {middle + width / 2, line(along + half), 0},
                    tip}},
                  Color::ParseHex(colors[size_t(flag) % colors.size()]).value());
    }
  }
  SceneObject& pennants = SceneObject::Create("Pennants", &arena);
  pennants.GetTransform().SetLocalPosition({0, 0, 37.2f});
  pennants.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take("Pennants")));
  pennants.Add<render::MeshRenderer>(std::make_shared<render::Material>()).castShadows = false;
  return pennants;
}

ArenaShow& ArenaShow::Create(ArenaAnimationVisual& arena, std::span<const Color> teams) {
  auto& show = arena.GetObject().Add<ArenaShow>();
  show._teams.assign(teams.begin(), teams.end());
  if (teams.empty()) {
    // The event is chosen at this moment from the local player's team. SetLocalPlayerTeam
    // therefore has to be called before Create, or the show may listen for the wrong side's win.
    arena.OnOwnGame().Add<&ArenaShow::CelebratePlayer>(&show);
  } else {
    arena.OnHomeGame.Add<&ArenaShow::CelebrateHome>(&show);
    arena.OnOpponentGame.Add<&ArenaShow::CelebrateOpponent>(&show);
  }
  // The mats belong to the court and not to this object, so the search starts at the parent. It
  // includes inactive objects, since the props are hidden at the lowest quality.
  const core::Transform* court = arena.GetTransform().Parent();
  if (CourtMats* mats =
          court ? court->GetObject().GetInChildren<CourtMats>(core::Including::Inactive) : nullptr) {
    arena.OnHomePoint.Add<&CourtMats::TriggerNextAnimation>(mats);
    arena.OnOpponentPoint.Add<&CourtMats::TriggerPrevAnimation>(mats);
  }
  return show;
}

// With a colour, confetti and rockets are tinted alike. Without one, the confetti keeps its
// default material and the rockets take the common sparks.
void ArenaShow::Celebrate(std::optional<Color> color) {
  const auto place = [&](std::string name, Vector3 at) -> SceneObject& {
    SceneObject& object = SceneObject::Create(std::move(name), &GetTransform());
    object.GetTransform().SetLocalPosition(at);
    return object;
  };
  auto& confetti = place("Confetti", {0, 5, 3}).Add<VolumeParticles>();
  confetti.volumeBox = {18, 10, 30};
  confetti.count = 900;
  confetti.particleSize = 0.15f;
  confetti.castShadows = false;
  if (color) confetti.material = ProceduralParticles::ConfettiOf(*color);

  // Both launchers use the same templates, so the rockets are built once per celebration.
  const EffectTemplates rockets =
      CreateRockets(color ? ProceduralParticles::SparksOf(*color) : ProceduralParticles::Sparks());
  for (const float x : {-9.f, 8.f}) {
    auto& fireworks = place("Fireworks", {x, 3.5f, 25}).Add<FireworksEmitter>();
    fireworks.projectiles = rockets;
    fireworks.rate = 1.6f;
    fireworks.randomRate = 0.5f;
    fireworks.randomAngle = 16;
  }

  AddStandLights(GetTransform(), 140, 0.45f);  // the flashes of the audience's cameras
}

}  // namespace presentation
