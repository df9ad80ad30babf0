#include "presentation/hud/gameplay_basic_view_controller.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "match/assembly/client/match_analytics.h"
#include "match/assembly/loops/abstract_game_loop.h"
#include "metagame/caches/view_navigation_cache.h"
#include "presentation/effects/arena.h"
#include "ui/framework/scene_wireframe.h"

namespace presentation {

GameplayBasicView& GameplayBasicView::Create() {
  return ui::Canvas::Create("GameplayBasicView").GetObject().Add<GameplayBasicView>();
}

GameplayBasicViewController::GameplayBasicViewController(GameplayBasicView& view, Surroundings surroundings)
    : ViewControllerImplementation(view), _around(std::move(surroundings)) {}

void GameplayBasicViewController::Present() {
  if (_around.Arena) ResetVisuals(*_around.Arena, false);
  if (_around.ViewNavigationCache) _around.ViewNavigationCache->RegisterVisitedView(TView().GetObject().name);
  _around.GameLoop->Start();
  _around.SceneWireframe->DismissLoading("loading");
  if (!_lumettaMarker.empty()) _around.Analytics->StartMarker(_lumettaMarker);
}

void GameplayBasicViewController::Dismiss() {
  _around.GameLoop->Stop();
  if (_destroyObjects) _destroyObjects();
  if (_lumettaMarker.empty()) return;
  _around.Analytics->StopMarker(std::exchange(_lumettaMarker, {}));
  _around.Analytics->SendTechnicalPerformanceTrackingData();
}

void GameplayBasicViewController::OnApplicationPause(bool pause) {
  if (pause) _around.Analytics->TrainingCampInterruptedOnApplicationPause();
  if (_onPause) _onPause(pause);
}

void GameplayBasicViewController::OnApplicationBackKeyPressed() {
  if (Presenting()) return GoBack(TopPresentedViewController());
  const std::vector<Pointer> attached = AttachedViewControllers();
  if (attached.empty()) return Back();
  for (const Pointer& child : attached)
    if (child->View()) GoBack(*child);
}

}  // namespace presentation
