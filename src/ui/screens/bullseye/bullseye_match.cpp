/*
 * Assembles a bullseye court from the game's settings, adds its HUD and camera, and presents it in
 * the frame. The settings are built first and turned into a ball machine match, to which the
 * bullseye systems are then added. One timing object is shared by the match and the court's users,
 * so values written to it later reach both.
 */
#include "ui/screens/bullseye/bullseye_match.h"

#include "engine/core/scene_object.h"
#include "match/assembly/client/match_factory.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "modes/bullseye/bullseye_gameplay_camera.h"
#include "modes/bullseye/bullseye_match.h"
#include "modes/practice/ball_machine_presentation.h"
#include "presentation/assembly/match_art.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/match_frame.h"

namespace ui {

// Fills `timing` with the configured values as a side effect, so the caller has to pass an
// existing object. `result` may be null, and then no such service is provided.
static BallMachineMatch BuildBullseye(const Services& services, const MatchFrame& frame,
                                      match::PlayerGameplayProfile player,
                                      const std::shared_ptr<match::GameplayRemoteConfig>& timing,
                                      std::shared_ptr<match::IBullseyeResult> result) {
  auto settings = modes::BullseyeSettings(services->MatchFactory->Gameplay().Bullseye, std::move(player),
                                          *services->Configs);
  *timing = settings.RemoteConfig;
  // Provides the caller's object itself rather than a copy; BullseyeConnection relies on this when
  // it overwrites the values with a server's.
  settings.Services.Provide(timing);
  if (result) settings.Services.Provide(std::move(result));
  return BallMachineMatch::Build(
      std::move(settings), services, frame.Wireframe(),
      std::make_shared<modes::BallOutcomePresentation>(
          std::make_shared<presentation::GameplayAssetsFactory>(), services->MatchArt));
}

// The members are initialized in the order of their declaration, which matters here: building the
// match reads _frame and fills _timing, so both have to be declared before _built.
BullseyeMatch::BullseyeMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                             match::PlayerGameplayProfile player,
                             std::vector<modes::BullseyeHUDRewardInfo> rewards, Views views, bool isRejoined)
    : _frame(std::move(frame)),
      _timing(std::make_shared<match::GameplayRemoteConfig>()),
      _built(BuildBullseye(services, *_frame, std::move(player), _timing, std::move(views.Result))) {
  const auto& stage = _built.Presentation;
  _hud = &modes::BullseyeHUDView::Create(_built.Screen->TView().GetTransform());
  _hud->Setup(std::move(rewards));
  _camera = &stage->Pool(modes::BullseyeGameplayCamera::Create(stage->Camera()));
  modes::SetupBullseye(
      *_built.Match, services->MatchFactory->Gameplay().Bullseye,
      {.HUD = _hud, .Camera = _camera, .SetupView = std::move(views.Setup), .IsRejoined = isRejoined},
      stage->Pool(core::SceneObject::Create("Bullseye")).GetTransform());
  _built.Screen->SetLumettaMarker("Bullseye");
  // Presented last, when the HUD, the camera and the systems are in place.
  _frame->Present(_built.Screen);
}

BullseyeMatch::~BullseyeMatch() { _frame->Close(); }

}  // namespace ui
