#include "ui/screens/popabarrel/pop_a_barrel_match.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "match/assembly/client/ball_machine_settings.h"
#include "match/model/match_type.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "metagame/model/metagame_config_collection.h"
#include "modes/pop_a_barrel/pop_a_barrel_presentation.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"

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

PopABarrelMatch::PopABarrelMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                                 match::PopABarrelMatchData record, match::PlayerGameplayProfile player,
                                 int32_t initialXp, Callback track, Callback finish)
    : _frame(std::move(frame)), _built(BuildPopABarrel(services, *_frame, std::move(player))) {
  const configuration::PopABarrelConfiguration& config =
      services->Configuration->RemoteConfiguration().PopABarrelConfiguration;
  const modes::PopABarrelSetup setup{
      .State = std::make_shared<match::PopABarrelGameState>(std::move(record), initialXp,
                                                            config.RejoinBallLaunchSampleRate),
      .LegacyCollisionDetection = config.LegacyCollisionDetection,
      .PendingAutomaticWalkBehaviourEnabled = config.PendingAutomaticWalkBehaviourEnabled,
      .EarlyMissedTimeoutMultiplier = config.EarlyMissedTimeoutMultiplier,
      .TrackMatchProgress = std::move(track),
      .EndMatch = std::move(finish)};
  modes::SetupPopABarrel(*_built.Match, setup,
                         _built.Presentation->Pool(core::SceneObject::Create("PopABarrel")).GetTransform());
  _frame->Present(_built.Screen);
}

PopABarrelMatch::~PopABarrelMatch() { _frame->Close(); }

}  // namespace ui
