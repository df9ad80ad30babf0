/*
 * Builds the exclamation mark and keeps it up to date while its two systems run.
 * CreateExclamationMarkVisual assembles one hidden object with a mesh, a pulse and colours. The
 * visibility system then decides from the ball's score and the player's skills whether the mark
 * shows, and the position system puts it above the receiver's head. Both systems match a mark to
 * its player by the owner's id in the mark's component.
 */
#include "presentation/aim/exclamation_mark.h"

#include "engine/animation/clip_player.h"
#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/exclamation_mark_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/visibility_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/skills_attributes.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/scene_behaviours.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

namespace {

// True if the player's skills make up for a ball that is far away or comes too early.
bool HasCatchSkill(const GameEntity& player) {
  const auto& contact = player.strokeContact();
  // LongCatch alone is enough. Otherwise QuickCatch has to take effect for this contact's
  // HandicapTime, and a player without gameplay attributes counts as having no such skill.
  return contact.LongCatch ||
         (player.hasGameplayAttributes() &&
          player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes().QuickCatch.HasEffect(
              contact.ScoreVariables.HandicapTime));
}

std::shared_ptr<const animation::Clip> Pulse() {
  static const auto pulse = [] {
    constexpr float seconds = 0.5f, most = 0.15f;
    auto clip = std::make_shared<animation::Clip>("Pulse", seconds, true);
    clip->Record({""}, [](float time, std::span<animation::JointPose> pose) {
      // Half a sine wave: the scale is 1 at 0 s, 1.15 at 0.25 s and 1 again at 0.5 s, so repeats
      // join without a jump.
      pose[0].scale = Vector3::One * (1 + most * std::sin(core::kPi * time / seconds));
    });
    return std::shared_ptr<const animation::Clip>(std::move(clip));
  }();
  return pulse;
}

}  // namespace

ExclamationMark& GameplayAssetsFactory::CreateExclamationMarkVisual() const {
  using render::Knob;
  // Built on the first call and used again for later marks. The bar tapers from radius 0.09 at
  // height 0.5 to 0.05 at height 0.24, so it ends at 0.19. The dot reaches from 0.005 to 0.135,
  // which leaves a gap of 0.055.
  static const auto mesh = [] {
    render::Solids solids;
    solids.Hull({Knob::Ball({0, 0.5f, 0}, 0.09f), Knob::Ball({0, 0.24f, 0}, 0.05f)}, {});
    solids.Hull({Knob::Ball({0, 0.07f, 0}, 0.065f)}, {});
    return std::make_shared<render::Mesh>(solids.Take("ExclamationMark"));
  }();
  core::SceneObject& object = core::SceneObject::Create("ExclamationMark");
  object.Add<render::MeshFilter>(mesh);
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>()).castShadows = false;
  object.Add<animation::ClipPlayer>(std::vector{Pulse()});
  object.Add<Billboard>();
  // The mesh filter has to be on the object by now, because the colours are written into its mesh.
  object.Add<ExclamationVisual>().SetInsideColor({1, 0.6f, 0.1f});
  auto& mark = object.Add<ExclamationMark>();
  mark.SetVisible(false);
  return mark;
}

void ExclamationMark::SetVisible(bool visible) { GetObject().SetActive(visible); }

void ExclamationVisual::SetSpeed(float speed) { GetObject().Get<animation::Animator>()->speed = speed; }

// Rewrites the colours of the whole mesh, so the two setters don't add up: SetInsideColor turns
// the border white again, and SetBorderColor the inside.
void ExclamationVisual::Paint(core::Color inside, core::Color border) {
  constexpr float darker = 0.25f;
  render::Mesh& mesh = GetObject().Get<render::MeshFilter>()->OwnMesh();
  mesh.colors.assign(mesh.vertices.size(), inside);
  // Shades lie a quarter of the way to black: an inside of {1, 0.6, 0.1} gives {0.75, 0.45,
  // 0.075}.
  mesh.shades.assign(mesh.vertices.size(), core::Lerp(inside, core::Color::Black, darker));
  mesh.lines.assign(mesh.vertices.size(), border);
  mesh.Changed();
}

ExclamationMarkVisibilitySystem::ExclamationMarkVisibilitySystem(match::Contexts& contexts)
    : _contexts(contexts),
      _marks(contexts.game.GetGroup(G::AllOf(G::ExclamationMark, G::Visibility))),
      _balls(contexts.game.GetGroup(G::BallScore)) {}

void ExclamationMarkVisibilitySystem::Execute() {
  // The owner is looked up by id and not through a group of receivers, so that a player who stops
  // receiving still gets here and has the mark hidden. The limit is inclusive: with the default of
  // 70, a score of 70 shows the mark and 71 doesn't. Without a ball or an owner nothing is set,
  // and the mark keeps its last state.
  for (GameEntity& mark : _marks) {
    const auto& [ownerId, visual] = mark.exclamationMark();
    for (const GameEntity& ball : _balls)
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(ownerId))
        mark.visibility().SetVisible(player.hasReceiver() && player.hasStrokeContact() &&
                                     !HasCatchSkill(player) &&
                                     ball.ballScore().Score <= visual->MinScoreToShow());
  }
}

ExclamationMarkPositionSystem::ExclamationMarkPositionSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _receivers(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Player, G::Receiver))) {}

void ExclamationMarkPositionSystem::Execute() {
  constexpr Vector3 above{0, 0.5f, 0};
  // Starts from the receivers, so the mark of a player who isn't receiving stays where it was last
  // put.
  for (const GameEntity& receiver : _receivers)
    for (GameEntity& mark : _contexts.game.GetEntitiesWithExclamationMark(receiver.player().Id))
      mark.rootTransform().Transform->SetPosition(receiver.characterVisual().Visual->HeadSpine().Position() +
                                                  above);
}

void RegisterExclamationMark(match::SystemRegistry& registry) {
  match::AddSystems<ExclamationMarkVisibilitySystem, ExclamationMarkPositionSystem>(registry);
}

}  // namespace presentation
