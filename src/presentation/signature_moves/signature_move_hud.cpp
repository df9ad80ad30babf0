#include "presentation/signature_moves/signature_move_hud.h"

#include "engine/core/transform.h"
#include "match/model/components/gameplay_view_controller_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/signature_move_audio_trigger_component.h"
#include "match/model/components/signature_move_view_controller_component.h"
#include "match/model/components/the_bastion_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/sm_sfx_trigger_type.h"
#include "match/simulation/signature_moves/signature_move.h"
#include "presentation/hud/i_gameplay_view_controller.h"
#include "presentation/hud/skills/i_gameplay_signature_move_view_controller.h"

namespace presentation {

using match::GameEntity;
using match::moves::IsTriggered;
using match::moves::StacksOf;
using G = match::GameMatcher;

static int32_t ShownCount(const GameEntity& player) {
  const float stacks = StacksOf(player);
  if (!player.hasTheBastion() || player.theBastion().MaxStack <= 0) return int32_t(stacks);
  const auto most = float(player.theBastion().MaxStack);
  return int32_t(std::nearbyint(std::min(stacks, most) / most * 100));
}

SignatureMovesVisualSystem::SignatureMovesVisualSystem(match::Contexts& contexts)
    : _huds(contexts.game.GetGroup(G::SignatureMoveViewController)),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Agility, G::Team))),
      _repeated(contexts.game.GetGroup(G::FastForward)) {}

void SignatureMovesVisualSystem::Execute() {
  if (!_repeated.IsEmpty()) return;
  for (const GameEntity& player : _players)
    for (const GameEntity& hud : _huds) {
      SetPace(player);
      const match::SignatureMoveViewControllerComponent& signs = hud.signatureMoveViewController();
      Show(player, player.isHomeTeam() ? *signs.SignatureMoveViewControllerPlayer
                                       : *signs.SignatureMoveViewControllerOpponent);
    }
}

void SignatureMovesVisualSystem::SetPace(const GameEntity& player) {
  constexpr float slow = 1.7f;
  if (player.hasSniper()) _stackOutDelay = slow;
  if (!player.hasBackOnMyFeet() && !player.hasPutOnAShow() && !player.hasOneHitOnePoint()) return;
  _firstStackDelay = 1.3f;
  _stackDelay = _stackOutDelay = slow;
}

void SignatureMovesVisualSystem::Show(const GameEntity& player,
                                      IGameplaySignatureMoveViewController& sign) const {
  const bool wasOn = sign.IsSignatureMoveIconActive();
  if (IsTriggered(player)) {
    if (!wasOn) sign.DisplaySignatureMove();
    sign.SetStackCount(ShownCount(player), wasOn ? _stackDelay : _firstStackDelay);
  } else {
    if (wasOn) sign.HideSignatureMove();
    sign.SetStackCount(0, _stackOutDelay);
  }
}

SignatureMovesAudioSystem::SignatureMovesAudioSystem(match::Contexts& contexts)
    : _screens(contexts.game.GetGroup(G::GameplayViewController)),
      _players(contexts.game.GetGroup(G::AllOf(G::SignatureMoveTrigger, G::SignatureMoveAudioTrigger,
                                               G::RootTransform, G::CharacterVisual))) {}

void SignatureMovesAudioSystem::Execute() {
  for (const GameEntity& screen : _screens) {
    if (!screen.gameplayViewController().View->GameplayLoaded()) continue;
    for (GameEntity& player : _players) {
      const match::SignatureMoveAudioTriggerComponent asked = player.signatureMoveAudioTrigger();
      core::SceneObject* source = &player.rootTransform().Transform->GetObject();
      if (asked.SfxTriggerType == match::SmSfxTriggerType::Start) _sounds.PlayStart(source, asked.SfxType);
      if (asked.SfxTriggerType == match::SmSfxTriggerType::Stack) _sounds.PlayStack(source, asked.SfxType);
      player.RemoveSignatureMoveAudioTrigger();
    }
  }
}

}  // namespace presentation
