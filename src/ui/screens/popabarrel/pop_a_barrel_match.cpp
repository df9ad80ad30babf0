#include "ui/screens/popabarrel/pop_a_barrel_match.h"

#include "assets/factories/item_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "match/assembly/client/ball_machine_settings.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/match_type.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "metagame/model/metagame_config_collection.h"
#include "modes/pop_a_barrel/pop_a_barrel_presentation.h"
#include "presentation/assembly/match_art.h"
#include "presentation/audio/mode_audio_collections.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "presentation/hud/skills/energy_drink_button_view.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/popabarrel/hud.h"
#include "ui/screens/popabarrel/in_game_rewards.h"

namespace ui {

static BallMachineMatch BuildPopABarrel(const Services& services, const MatchFrame& frame,
                                        match::PlayerGameplayProfile player) {
  auto settings = match::BallMachineSettings(match::ClientMatchKind::PopABarrel, std::move(player), "Tour4",
                                             *services->Configs);
  settings.BallMachine = modes::kPopABarrelMachine;
  settings.Match.MatchType = match::MatchType::MatchTypePopABarrel;
  settings.Match.TourId = kPopABarrelTour;
  return BallMachineMatch::Build(
      std::move(settings), services, frame.Wireframe(),
      std::make_shared<modes::PopABarrelPresentation>(std::make_shared<presentation::GameplayAssetsFactory>(),
                                                      services->MatchArt));
}

// Shows the local player's name, string and stamina.
static std::shared_ptr<PopABarrelGameplayHUDViewController> CreateHud(const Services& services,
                                                                      const BallMachineMatch& built) {
  const auto hud = core::Make<PopABarrelGameplayHUDViewController>(built.Screen->TView().GetTransform());
  const match::PlayerGameplayProfile& player = built.Match->LocalPlayer();
  hud->TView().SetupName(player.Name);
  const assets::ItemAssetRepository& items = services->MatchArt->Items->Items();
  const bool hasString =
      services->Configuration->RemoteConfiguration().PopABarrelConfiguration.StringsEnabled;
  for (const match::PlayerItem& item : player.EquippedItems)
    if (hasString && items.Is<assets::StringsItemAsset>(item.Id))
      hud->TView().SetupString(*items.GetAssetById<assets::StringsItemAsset>(item.Id));
  built.Match->Contexts().game.CreateEntity().AddStaminaVisual(&hud->TView());
  return hud;
}

// Shows rewards over the player's head.
static std::shared_ptr<modes::IPopABarrelRewards> CreateRewards(
    const BallMachineMatch& built, const match::PopABarrelMissedRewardConfiguration& missed) {
  constexpr core::Vector3 above{0, 520, 0};
  RectTransform& screen = built.Screen->TView().Canvas().GetRect();
  const auto rewards = core::Make<PopABarrelPlayerBarrelRewardViewController>(screen, missed);
  built.Match->Contexts().game.CreateEntity().AddFollowPlayer(built.Match->LocalPlayer().Id, above,
                                                              &rewards->TView().GetObject(), &screen, false);
  return rewards;
}

PopABarrelMatch::PopABarrelMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                                 match::PopABarrelMatchData record, match::PlayerGameplayProfile player,
                                 int32_t initialXp, Callback track, Callback finish)
    : _frame(std::move(frame)), _built(BuildPopABarrel(services, *_frame, std::move(player))) {
  const configuration::PopABarrelConfiguration& config =
      services->Configuration->RemoteConfiguration().PopABarrelConfiguration;
  const auto rewards = CreateRewards(_built, record.MissedRewardConfiguration);
  const auto hud = CreateHud(services, _built);
  _hud = &hud->TView();
  const modes::PopABarrelSetup setup{
      .State = std::make_shared<match::PopABarrelGameState>(std::move(record), initialXp,
                                                            config.RejoinBallLaunchSampleRate),
      .LegacyCollisionDetection = config.LegacyCollisionDetection,
      .PendingAutomaticWalkBehaviourEnabled = config.PendingAutomaticWalkBehaviourEnabled,
      .EarlyMissedTimeoutMultiplier = config.EarlyMissedTimeoutMultiplier,
      .TrackMatchProgress = std::move(track),
      .EndMatch = std::move(finish),
      .HUD = hud,
      .Rewards = rewards};
  modes::SetupPopABarrel(*_built.Match, setup,
                         _built.Presentation->Pool(core::SceneObject::Create("PopABarrel")).GetTransform());
  _built.Screen->SetLumettaMarker("PopABarrel");
  _frame->Present(_built.Screen);
}

PopABarrelMatch::~PopABarrelMatch() {
  presentation::PopABarrelAudioCollection().StopSoundtrackAndAmbience();
  _frame->Close();
}

ViewController& PopABarrelMatch::Screen() const { return *_built.Screen; }
void PopABarrelMatch::HideHud() {
  if (_hud) _hud->GetObject().SetActive(false);
  if (auto* drink =
          _built.Screen->TView().GetObject().GetInChildren<presentation::GameplayEnergyDrinkButtonView>())
    drink->GetObject().SetActive(false);
}

}  // namespace ui
