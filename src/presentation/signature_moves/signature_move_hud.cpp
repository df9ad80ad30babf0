/*
 * Keeps the signs beside the scores and the sounds in step with the players' signature moves. The
 * visual system compares whether a player's move is triggered with what that player's sign shows,
 * opens or closes the sign, and passes it a number with a delay. The audio system takes requests
 * that arrive as a component on the player, and leaves them waiting until a screen has loaded. The
 * two share no state, so neither depends on the other having run.
 */
#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"
#include "presentation/audio/signature_moves_audio_collection.h"
#include "presentation/hud/i_gameplay_view_controller.h"
#include "presentation/hud/skills/i_gameplay_signature_move_view_controller.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::moves::IsTriggered;
using match::moves::StacksOf;
using G = match::GameMatcher;

// With TheBastion the number is a percentage of MaxStack; otherwise it is the stacks themselves,
// cut to a whole number. With a MaxStack of 4, 3 stacks give 75, while 6 are capped to 4 first and
// give 100. A MaxStack of zero or less takes the plain way, which keeps it out of the division.
int32_t ShownCount(const GameEntity& player) {
  const float stacks = StacksOf(player);
  if (!player.hasTheBastion() || player.theBastion().MaxStack <= 0) return int32_t(stacks);
  const auto most = float(player.theBastion().MaxStack);
  return int32_t(std::nearbyint(std::min(stacks, most) / most * 100));
}

// Shows both players' signature moves beside their scores.
class SignatureMovesVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit SignatureMovesVisualSystem(match::Contexts& contexts)
      : _huds(contexts.game.GetGroup(G::SignatureMoveViewController)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Agility, G::Team))),
        _repeated(contexts.game.GetGroup(G::FastForward)) {}

  void Execute() override {
    // While an entity with FastForward exists nothing is sent, so the signs and the delays keep
    // their last state.
    if (!_repeated.IsEmpty()) return;
    for (const GameEntity& player : _players)
      for (const GameEntity& hud : _huds) {
        SetPace(player);
        const match::SignatureMoveViewControllerComponent& signs = hud.signatureMoveViewController();
        Show(player, player.isHomeTeam() ? *signs.SignatureMoveViewControllerPlayer
                                         : *signs.SignatureMoveViewControllerOpponent);
      }
  }

 private:
  // Nothing here lowers a delay again, so a move keeps its pace even after its component has gone.
  // Sniper slows only the closing of a sign; the three moves below slow all the steps.
  void SetPace(const GameEntity& player) {
    constexpr float slow = 1.7f;
    if (player.hasSniper()) _stackOutDelay = slow;
    if (!player.hasBackOnMyFeet() && !player.hasPutOnAShow() && !player.hasOneHitOnePoint()) return;
    _firstStackDelay = 1.3f;
    _stackDelay = _stackOutDelay = slow;
  }

  void Show(const GameEntity& player, IGameplaySignatureMoveViewController& sign) const {
    // Must be read before DisplaySignatureMove, because it also decides whether the number waits
    // for a sign that is opening or one already open.
    const bool wasOn = sign.IsSignatureMoveIconActive();
    if (IsTriggered(player)) {
      if (!wasOn) sign.DisplaySignatureMove();
      sign.SetStackCount(ShownCount(player), wasOn ? _stackDelay : _firstStackDelay);
    } else {
      if (wasOn) sign.HideSignatureMove();
      sign.SetStackCount(0, _stackOutDelay);
    }
  }

  const ecs::Group<match::GameEntity> _huds, _players, _repeated;
  // Seconds before a new stack count is shown: as the move's icon appears, while it is visible, and as it
  // disappears. The slowest move of the match sets them for both players.
  float _firstStackDelay = 0, _stackDelay = 0, _stackOutDelay = 0;
};

// Plays the sounds that signature moves ask for, once the match can be seen.
class SignatureMovesAudioSystem : public ecs::IExecuteSystem {
 public:
  explicit SignatureMovesAudioSystem(match::Contexts& contexts)
      : _screens(contexts.game.GetGroup(G::GameplayViewController)),
        _players(contexts.game.GetGroup(G::AllOf(G::SignatureMoveTrigger, G::SignatureMoveAudioTrigger,
                                                 G::RootTransform, G::CharacterVisual))) {}

  void Execute() override {
    for (const GameEntity& screen : _screens) {
      if (!screen.gameplayViewController().View->GameplayLoaded()) continue;
      for (GameEntity& player : _players) {
        const match::SignatureMoveAudioTriggerComponent asked = player.signatureMoveAudioTrigger();
        core::SceneObject* source = &player.rootTransform().Transform->GetObject();
        if (asked.SfxTriggerType == match::SmSfxTriggerType::Start) _sounds.PlayStart(source, asked.SfxType);
        if (asked.SfxTriggerType == match::SmSfxTriggerType::Stack) _sounds.PlayStack(source, asked.SfxType);
        // Uses up the request: if it stayed, the sound would start again on the next run. A
        // trigger type that is neither Start nor Stack is dropped here without a sound.
        player.RemoveSignatureMoveAudioTrigger();
      }
    }
  }

 private:
  const ecs::Group<match::GameEntity> _screens, _players;
  const SignatureMovesAudioCollection _sounds;
};

}  // namespace

void RegisterSignatureMoveHud(match::SystemRegistry& registry) {
  match::AddSystems<SignatureMovesVisualSystem, SignatureMovesAudioSystem>(registry);
}

}  // namespace presentation
