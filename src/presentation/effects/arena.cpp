/*
 * Assembles an arena from its assets and later switches it between menu and match. CreateArena
 * builds the court first, then attaches lights, crowd, visuals and props to it. TurnArena and
 * ResetVisuals get nothing but the arena's root and find the parts again by component type or by
 * name, so a name such as "Props" or "Pennants" has to stay the same wherever it is used.
 */
#include "presentation/effects/arena.h"

#include "assets/factories/tour_assets.h"
#include "assets/procedural/crowd.h"
#include "engine/render/light.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/shadow_probe.h"
#include "foundation/client/scene/scene_visibility.h"
#include "foundation/client/scene/static_batching.h"
#include "presentation/aim/net_visual.h"
#include "presentation/boards/in_game_court_ads_handler.h"
#include "presentation/characters/character_light_toggle.h"
#include "presentation/effects/arena_show.h"
#include "presentation/effects/arena_video_player_controller.h"
#include "presentation/effects/audience_manager.h"
#include "presentation/effects/color_corrector.h"
#include "presentation/effects/court_lines_visual.h"
#include "presentation/effects/court_mats.h"
#include "presentation/effects/scene_behaviours.h"
#include "presentation/effects/score_visual.h"

namespace presentation {

namespace {

// Shows the net's shadow even at the lowest graphics quality, where the net would seem to float otherwise.
void AddShadowProbe(core::SceneObject& arena, const render::Light& sun) {
  constexpr int layer = 28;
  constexpr core::Vector3 aroundTheNet{14.5f, 1.2f, 2.4f};
  auto& probe = core::SceneObject::Create("ShadowProbe", &arena.GetTransform()).Add<render::ShadowProbe>();
  // Lifted by half its height, 0.6 of 1.2, the box reaches from the ground to just above the net
  // instead of sinking halfway into the court.
  probe.GetTransform().SetLocalPosition({0, aroundTheNet.y / 2, 0});
  probe.GetTransform().SetLocalScale(aroundTheNet);
  probe.sun = &sun;
  probe.cullingMask = 1u << layer;
  // The probe's mask contains this one layer, so the parts have to be moved onto it to be seen.
  // The court must contain both parts, as the result of Find is used at once.
  for (const char* part : {"Net", "Posts"}) arena.GetTransform().Find(part)->GetObject().layer = layer;
}

}  // namespace

// A football arena has grass whatever the terrain says. Hard leaves the switch and shares the last
// return with values that the switch does not list.
assets::Surface SurfaceOf(const assets::ArenaSceneCollection& arenaAssets, match::TerrainType terrain) {
  if (arenaAssets.Football) return assets::Surface::Grass;
  switch (terrain) {
    case match::TerrainType::Grass: return assets::Surface::Grass;
    case match::TerrainType::Clay: return assets::Surface::Clay;
    case match::TerrainType::Hard: break;
  }
  return assets::Surface::Hard;
}

core::SceneObject& CreateArena(const assets::ArenaSceneCollection& arenaAssets, match::TerrainType terrain) {
  // Copies just the court's share of the assets, so that the surface can be replaced while the
  // assets stay as they are.
  assets::CourtLook look = arenaAssets;
  look.Surface = SurfaceOf(arenaAssets, terrain);
  core::SceneObject& arena = assets::CreateCourt(look);
  arena.tag = foundation::ArenaStaticBatching::kArenaTag;
  auto& sun = core::SceneObject::Create("Sun", &arena.GetTransform()).Add<render::Light>();
  sun.SetTowards(render::Light::StandardDirection);
  auto& front = core::SceneObject::Create("MenuLight", &arena.GetTransform()).Add<render::Light>();
  front.SetTowards({-0.3f, 0.55f, -0.78f});
  arena.Add<CharacterLightToggle>(front, sun);
  ColorCorrector::Create(arena, sun, arenaAssets.ShadowColor);
  AddShadowProbe(arena, sun);
  core::SceneObject& people = arena.GetInChildren<assets::Crowd>()->GetObject();
  people.Add<AudienceManager>();
  CourtLinesVisual::Create(arena);
  NetVisual::Create(arena);
  // Names that this court does not have are skipped, but a part that is found must have a mesh
  // renderer.
  for (const auto& [name, color] : arenaAssets.Parts)
    if (const core::Transform* part = arena.GetTransform().Find(name))
      part->GetObject().Get<render::MeshRenderer>()->OwnMaterial().SetColor("_Color", color);
  arena.Add<SkinMaterialOverrideEventListener>();
  core::SceneObject& screens = ArenaVideoPlayerController::Create(arena).GetObject();

  InGameCourtAdsHandler::Create(arena, {&arena.GetTransform().Find("WallWords")->GetObject()});

  core::SceneObject& props = core::SceneObject::Create("Props", &arena.GetTransform());
  // Lights and fog are left out at 0, and mats when there are fewer than two. Code that looks for
  // these props later must expect them to be missing.
  if (arenaAssets.StandLights > 0) AddStandLights(props.GetTransform(), arenaAssets.StandLights, 0.3f);
  if (arenaAssets.HeightFogFactor > 0) AddHeightFog(props.GetTransform(), arenaAssets.HeightFogFactor);
  if (arenaAssets.Mats.size() > 1) CourtMats::Create(props.GetTransform(), arenaAssets);
  // Every arena gets pennants, because ResetVisuals looks them up without a null check. They stay
  // hidden until it shows the arena behind a menu.
  AddPennants(props.GetTransform()).SetActive(false);
  arena.Add<foundation::ArenaStaticBatching>();

  // Operators use these ids to switch parts off.
  people.Add<foundation::RemoteConfigObjectDisabler>(1);
  screens.Add<foundation::RemoteConfigObjectDisabler>(2);
  // These two props are optional, so an id has no effect in an arena that was built without its
  // part.
  for (const auto& [name, id] : {std::pair("StandLights", 3), std::pair("Mats", 4)})
    if (const core::Transform* part = props.GetTransform().Find(name))
      part->GetObject().Add<foundation::RemoteConfigObjectDisabler>(id);
  return arena;
}

void TurnArena(core::SceneObject& arena, match::HalfCourtSide nearEnd) {
  // The flip is set from the side and not toggled, so a repeated call with the same side does not
  // turn the arena back.
  arena.Get<foundation::ArenaStaticBatching>()->SetFlip(nearEnd == match::HalfCourtSide::Positive);
  arena.GetInChildren<render::ShadowProbe>()->DisableShadowProbe();
}

void ResetVisuals(core::SceneObject& arena, bool inMenu) {
  // The scoreboard may be missing, unlike the lines, the crowd and the light toggle, which are
  // used below without a check.
  if (ScoreVisual* board = arena.GetInChildren<ScoreVisual>()) board->ResetDisplays();
  // The last match may have been left during a line review, or while it celebrated the winner.
  arena.Get<CourtLinesVisual>()->SetGameplayVisual();
  assets::BlendCrowdHaze(arena, 0);
  // The crowd may have been switched off by its operator id. The search has to include inactive
  // objects, or it could return null here.
  auto& people = *arena.GetInChildren<AudienceManager>(core::Including::Inactive);
  people.TriggerAnimation(inMenu ? people.menuIdleTracks : people.gameplayIdleTracks, 1, inMenu, true);
  auto& light = *arena.Get<CharacterLightToggle>();
  inMenu ? light.ToggleToMenuLight() : light.ToggleToGameplayLight();
  arena.GetTransform().Find("GroundWords")->GetObject().SetActive(!inMenu);  // menu buttons cover them
  core::Transform& props = *arena.GetTransform().Find("Props");
  // At quality level 0 this hides the whole group, so the pennants stay invisible there even when
  // they are activated below.
  props.GetObject().SetActive(foundation::QualityWrapper::Level() > 0);
  if (const core::Transform* mats = props.Find("Mats"))
    mats->GetObject().Get<CourtMats>()->TriggerAnimation(0);
  props.Find("Pennants")->GetObject().SetActive(inMenu);  // in a match nothing may draw the eyes off the ball
}

}  // namespace presentation
