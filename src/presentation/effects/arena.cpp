#include "presentation/effects/arena.h"

#include "assets/procedural/court.h"
#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/render/light.h"
#include "presentation/characters/character_light_toggle.h"
#include "presentation/effects/color_corrector.h"

FIELDS(assets::CourtLook, {"Place", &R::Place}, {"Stage", &R::Stage})

namespace presentation {

namespace {

// The words on the walls of each tour.
const std::map<std::string, assets::CourtLook, std::less<>>& Looks() {
  static const auto looks = json::Read<std::map<std::string, assets::CourtLook, std::less<>>>(
      json::ParseFile(core::Folders::Content() / "arenas.json"));
  return looks;
}

assets::Surface SurfaceOf(match::TerrainType terrain) {
  switch (terrain) {
    case match::TerrainType::Grass: return assets::Surface::Grass;
    case match::TerrainType::Clay: return assets::Surface::Clay;
    case match::TerrainType::Hard: break;
  }
  return assets::Surface::Hard;
}

}  // namespace

core::SceneObject& CreateArena(std::string_view tourId, match::TerrainType terrain,
                               match::HalfCourtSide nearEnd) {
  const auto known = Looks().find(tourId);
  assets::CourtLook look = known != Looks().end() ? known->second : assets::CourtLook();
  look.Surface = SurfaceOf(terrain);
  core::SceneObject& arena = assets::CreateCourt(look);
  arena.tag = "GameplayArena";
  auto& sun = core::SceneObject::Create("Sun", &arena.GetTransform()).Add<render::Light>();
  sun.SetTowards(render::Light::StandardDirection);
  auto& front = core::SceneObject::Create("MenuLight", &arena.GetTransform()).Add<render::Light>();
  front.SetTowards({-0.3f, 0.55f, -0.78f});
  arena.Add<CharacterLightToggle>(front, sun);
  ColorCorrector::Create(arena, sun);
  TurnArena(arena, nearEnd);
  return arena;
}

void TurnArena(core::SceneObject& arena, match::HalfCourtSide nearEnd) {
  const float angle = nearEnd == match::HalfCourtSide::Positive ? 180 : 0;
  arena.GetTransform().SetRotation(core::Quaternion::Euler(0, angle, 0));
}

}  // namespace presentation
