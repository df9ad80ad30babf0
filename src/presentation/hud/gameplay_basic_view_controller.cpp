#include "presentation/hud/gameplay_basic_view_controller.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "match/assembly/client/gameplay_handler.h"
#include "match/assembly/client/match_analytics.h"
#include "match/assembly/loops/abstract_game_loop.h"
#include "presentation/hud/energy_drink_button_view.h"
#include "ui/framework/scene_wireframe.h"

namespace presentation {

GameplayBasicView& GameplayBasicView::Create() {
  auto& view = ui::Canvas::Create("GameplayBasicView").GetObject().Add<GameplayBasicView>();
  view._energyDrinkButtonView = &GameplayEnergyDrinkButtonView::Create(view.GetTransform());
  view._energyDrinkButtonView->GetObject().SetActive(false);
  return view;
}

GameplayBasicViewController::GameplayBasicViewController(std::shared_ptr<match::AbstractGameLoop> gameLoop,
                                                         std::shared_ptr<ui::ISceneWireframe> sceneWireframe,
                                                         std::shared_ptr<match::IMatchAnalytics> analytics)
    : ViewControllerImplementation(GameplayBasicView::Create()),
      _gameLoop(std::move(gameLoop)),
      _sceneWireframe(std::move(sceneWireframe)),
      _analytics(std::move(analytics)) {}

void GameplayBasicViewController::Present() {
  _gameLoop->Start();
  _sceneWireframe->DismissLoading("loading");
  if (!_lumettaMarker.empty()) _analytics->StartMarker(_lumettaMarker);
}

void GameplayBasicViewController::Dismiss() {
  _gameLoop->Stop();
  if (_destroyObjects) _destroyObjects();
  if (_lumettaMarker.empty()) return;
  _analytics->StopMarker(std::exchange(_lumettaMarker, {}));
  _analytics->SendTechnicalPerformanceTrackingData();
}

void GameplayBasicViewController::OnApplicationPause(bool pause) {
  if (pause) _analytics->TrainingCampInterruptedOnApplicationPause();
  if (_onPause) _onPause(pause);
}

void GameplayBasicViewController::OnApplicationBackKeyPressed() {
  if (const Pointer child = PresentedViewController()) return GoBack(*child);
  const std::vector<Pointer> attached = AttachedViewControllers();
  if (attached.empty()) return Back();
  for (const Pointer& child : attached)
    if (child->View()) GoBack(*child);
}

GameplayEmptyViewController::GameplayEmptyViewController(
    std::shared_ptr<match::IGameplayHandler> gameplayHandler)
    : ViewControllerImplementation(GameplayBasicView::Create()),
      _gameplayHandler(std::move(gameplayHandler)) {}

void GameplayEmptyViewController::Dismiss() { _gameplayHandler->Destroy(); }
void GameplayEmptyViewController::OnApplicationPause(bool pause) {
  _gameplayHandler->OnApplicationPause(pause);
}

}  // namespace presentation
