/*
 * Sets up what the local player sees and touches during a match: skill and signature move views,
 * the energy drink button and the button to give up. CreateMatchControls runs the parts in order
 * and stops early for replays, which take no input. The two buttons share Sender, which turns a
 * tap into an entity in the input context, so that the simulation and not the UI carries out the
 * wish. The button callbacks outlive the calls that create them and therefore test references to
 * the camera or screen before they act.
 */
#include "presentation/assembly/match_controls.h"

#include "configuration/runtime_configuration.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/matchmaking/booster_util.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/match_type.h"
#include "match/simulation/config/gameplay_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "presentation/hud/skills/character_skills_hud_view_controller.h"
#include "presentation/hud/skills/energy_drink_button_view.h"
#include "presentation/hud/skills/signature_move_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"

namespace presentation {

using match::GameEntity;
using match::MatchBuildContext;
using match::PlayerGameplayProfile;

namespace {

// Sends the local player's wishes to the match, as inputs for the next tick.
struct Sender {
  // Contexts and player are plain references, so they must stay valid as long as the match does.
  // Send reads them after its check of the camera and not before.
  match::Contexts& contexts;
  const GameEntity& player;
  // Holds the camera, but serves as the sign that the match still runs: it tests false once the
  // camera is destroyed.
  core::Ref<GameplayCamera> match;

  template <class F>
  void Send(F&& add) const {
    // The input is stamped with the tick after the player's current one: at tick 120 it bears 121.
    // The current tick may already have been simulated. After the match nothing is created and
    // `add` is not called.
    if (match) add(contexts.input.CreateEntity(), player.clock().Tick + 1, player.player().Id);
  }
};

void CreateSkills(GameplayScoresView& scores, MatchBuildContext& context) {
  // Remote configuration switches signature moves off for both players at once, whatever their
  // profiles hold.
  const bool showsMoves =
      context.Build.Config->Configuration.RemoteConfiguration().SignatureMovesConfiguration.Enabled;
  const auto skills = [&](bool isHome, const PlayerGameplayProfile& profile) {
    auto hud =
        std::make_shared<GameplayCharacterSkillsHUDViewController>(scores.CharacterSkillsViewOf(isHome));
    hud->Setup(profile.AttributesWrapper);
    return hud;
  };
  const auto signatureMove = [&](bool isHome, const PlayerGameplayProfile& profile) {
    GameplaySignatureMoveView& view = scores.SignatureMoveViewOf(isHome);
    // With the feature off the view is hidden, yet a controller is still returned, because the
    // component below takes one for either player.
    view.GetObject().SetActive(showsMoves);
    // A player without a move keeps a visible view that gets no attribute setup. Looking up a
    // config needs a real move id, so the null check comes first.
    if (showsMoves && !profile.SignatureMove.IsNull()) {
      const metagame::SignatureMoveConfig& move =
          context.Configs.SignatureMovesConfig->GetSignatureMoveConfig(profile.SignatureMove.SignatureMoveId);
      view.SetupAttribute(true, move.GetIsStackable(), move.GetIsPercentageBased());
    }
    return std::make_shared<GameplaySignatureMoveViewController>(view);
  };
  // One entity carries the controllers of both players, the local player's first and the
  // opponent's second.
  GameEntity& hud = context.Build.Contexts.game.CreateEntity();
  hud.AddCharacterSkillsHUDViewController(skills(true, context.LocalPlayer), skills(false, context.Opponent));
  hud.AddSignatureMoveViewController(signatureMove(true, context.LocalPlayer),
                                     signatureMove(false, context.Opponent));
}

// Asks whether the player really wants to give the match up.
std::shared_ptr<ui::ViewController> CreateForfeitPopup(const std::function<void()>& forfeit) {
  using Make = ui::GenericPopupFactory;
  const auto text = [](std::string_view key) { return ui::Localizer::Localize(key); };
  const auto popup = core::Make<ui::GenericPopupViewController>();
  // The confirm button alone receives `forfeit`, so the other two buttons cannot end the match.
  popup->SetupTwoButtons({text("popup_forfeit_title"), text("popup_forfeit_message")},
                         Make::CreateCancelButton(text("popup_button_no")),
                         Make::CreateConfirmButton(text("popup_button_yes"), forfeit),
                         Make::CreateCloseButton());
  return popup;
}

}  // namespace

bool AreEnergyDrinksAllowed(const MatchBuildContext& context) {
  const bool enabled =
      context.Build.Config->Configuration.RemoteConfiguration().BoostersConfiguration.Enabled;
  // The order of the tests matters: the switch overrules everything, and a local match is accepted
  // without asking BoosterUtil about tours.
  return enabled && (context.Match.LocalMatchOnly || match::BoosterUtil::ShouldDisplayEnergyDrink(
                                                         context.Match, *context.Configs.BoostersConfig,
                                                         *context.Configs.TourConfig, enabled));
}

void CreateEnergyDrinkButton(core::Transform& screen, GameplayCamera& camera, MatchBuildContext& context,
                             const GameEntity& player) {
  // A gameplay config may come without boosters, in which case there is no button.
  const match::IMetagameBoostersConfig* boosters = context.Build.Config->BoostersConfig.get();
  if (!boosters || !AreEnergyDrinksAllowed(context)) return;
  for (const match::PlayerBooster& drink : context.LocalPlayer.Boosters) {
    const match::BoosterConfig* config = boosters->GetEnergyDrinkConfig(drink.BoosterId);
    // Boosters that are not energy drinks, or are unknown to this config, have no entry and are
    // passed over.
    if (!config) continue;
    // The first drink with a config decides. With 2 at the start and 2 consumed there is no
    // button, and later drinks are not considered.
    if (drink.InitialAmount <= drink.ConsumedAmount) return;
    const auto button = core::Make<GameplayEnergyDrinkButtonViewController>(
        GameplayEnergyDrinkButtonView::Create(screen), screen, *config);
    const Sender sender{context.Build.Contexts, player, &camera};
    // The id is copied because this callback runs long after the loop. The inner lambda may
    // capture by reference, since Send calls it before returning.
    button->Setup(drink, [sender, id = drink.BoosterId] {
      sender.Send([&](match::InputEntity& input, int32_t tick, int32_t owner) {
        input.AddBoosterInput(tick, id, owner);
      });
    });
    context.Build.Contexts.game.CreateEntity().AddEnergyDrinkViewController(button);
    return;
  }
}

void CreateMatchControls(GameplayViewController& screen, GameplayCamera& camera, MatchBuildContext& context,
                         const GameEntity& player) {
  CreateSkills(screen.TView().ScoresView(), context);
  // Replays show the skills created above but get neither button, as their inputs are already
  // fixed.
  if (context.IsReplay) return;
  CreateEnergyDrinkButton(screen.TView().GetTransform(), camera, context, player);
  // Friends may always give up, if the match can end that way at all. Matches against giants offer no way to
  // give up, though a player who disconnects loses them.
  const match::MatchData& match = context.Match;
  // For friend matches ForfeitAllowed is not consulted: one with ForfeitAllowed false still gets
  // the button if some forfeit type is allowed.
  const bool canGiveUp = match::MatchType::IsFriendMatch(match.MatchType) ? match.IsAnyForfeitTypeAllowed()
                                                                          : match.ForfeitAllowed;
  if (!canGiveUp || match.MatchType == match::MatchType::MatchTypeBossMode) return;
  const Sender sender{context.Build.Contexts, player, &camera};
  const auto forfeit = [sender] {
    sender.Send(
        [](match::InputEntity& input, int32_t tick, int32_t owner) { input.AddForfeitInput(tick, owner); });
  };
  // The screen would be called back by its own button, so the callback keeps a reference that it
  // can test. The check of Presenting keeps a second tap from putting another popup over the
  // first.
  screen.SetupForfeitButton([screen = core::Ref<GameplayViewController>(&screen), forfeit] {
    if (screen && !screen->Presenting()) screen->PresentViewController(CreateForfeitPopup(forfeit));
  });
}

}  // namespace presentation
