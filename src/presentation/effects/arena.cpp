#include "presentation/effects/arena.h"

#include "assets/procedural/court.h"
#include "assets/procedural/crowd.h"
#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/render/light.h"
#include "presentation/characters/character_light_toggle.h"
#include "presentation/effects/arena_show.h"
#include "presentation/effects/audience_manager.h"
#include "presentation/effects/color_corrector.h"
#include "presentation/effects/court_mats.h"
#include "presentation/effects/score_visual.h"

namespace presentation {

namespace {

struct ArenaLook : assets::CourtLook {
  int32_t StandLights = 0;
  std::vector<core::Color> Mats;
  float SignatureMoveIndicatorTintIntensity = 0.7f;
};

}  // namespace

}  // namespace presentation

FIELDS(assets::CourtLook, {"Place", &R::Place}, {"Stage", &R::Stage}, {"Wall", &R::Wall},
       {"Seats", &R::Seats}, {"CrowdLight", &R::CrowdLight})
FIELDS(presentation::ArenaLook, {json::BaseFields<assets::CourtLook>()}, {"StandLights", &R::StandLights},
       {"Mats", &R::Mats}, {"SignatureMoveIndicatorTintIntensity", &R::SignatureMoveIndicatorTintIntensity})

namespace presentation {

namespace {

// The skin and the decoration of each tour's arena.
const std::map<std::string, ArenaLook, std::less<>>& Looks() {
  static const auto looks = json::Read<std::map<std::string, ArenaLook, std::less<>>>(
      json::ParseFile(core::Folders::Content() / "arenas.json"));
  return looks;
}

ArenaLook LookOf(std::string_view tourId) {
  const auto known = Looks().find(tourId);
  return known != Looks().end() ? known->second : ArenaLook();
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
  ArenaLook look = LookOf(tourId);
  look.Surface = SurfaceOf(terrain);
  core::SceneObject& arena = assets::CreateCourt(look);
  arena.tag = "GameplayArena";
  auto& sun = core::SceneObject::Create("Sun", &arena.GetTransform()).Add<render::Light>();
  sun.SetTowards(render::Light::StandardDirection);
  auto& front = core::SceneObject::Create("MenuLight", &arena.GetTransform()).Add<render::Light>();
  front.SetTowards({-0.3f, 0.55f, -0.78f});
  arena.Add<CharacterLightToggle>(front, sun);
  ColorCorrector::Create(arena, sun);
  if (look.StandLights > 0) AddStandLights(arena.GetTransform(), look.StandLights, 0.3f);
  AddPennants(arena.GetTransform()).SetActive(false);
  arena.GetInChildren<assets::Crowd>()->GetObject().Add<AudienceManager>();
  if (look.Mats.size() > 1) CourtMats::Create(arena.GetTransform(), look.Mats);
  TurnArena(arena, nearEnd);
  return arena;
}

void TurnArena(core::SceneObject& arena, match::HalfCourtSide nearEnd) {
  const float angle = nearEnd == match::HalfCourtSide::Positive ? 180 : 0;
  arena.GetTransform().SetRotation(core::Quaternion::Euler(0, angle, 0));
}

float SignatureMoveIndicatorTintIntensity(std::string_view tourId) {
  return LookOf(tourId).SignatureMoveIndicatorTintIntensity;
}

void ResetVisuals(core::SceneObject& arena, bool inMenu) {
  if (ScoreVisual* board = arena.GetInChildren<ScoreVisual>()) board->ResetDisplays();
  auto& people = *arena.GetInChildren<AudienceManager>();
  people.TriggerAnimation(inMenu ? people.menuIdleTracks : people.gameplayIdleTracks, 1, inMenu, true);
  auto& light = *arena.Get<CharacterLightToggle>();
  inMenu ? light.ToggleToMenuLight() : light.ToggleToGameplayLight();
  // In a match nothing may draw the eyes off the ball.
  arena.GetTransform().Find("Pennants")->GetObject().SetActive(inMenu);
  arena.GetTransform().Find("Haze")->GetObject().SetActive(!inMenu);
}

}  // namespace presentation
