/*
 * Ties the game loop to the life of a screen: presenting starts the loop and removes the loading
 * screen, dismissing stops the loop and runs the cleanup callback. Performance is measured in
 * between if a marker name was set beforehand. Pauses and the back key are passed on to callbacks
 * and child controllers.
 */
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

GameplayBasicViewController::GameplayBasicViewController(GameplayBasicView& view, Dependencies surroundings)
    : ViewControllerImplementation(view), _surroundings(std::move(surroundings)) {}

void GameplayBasicViewController::Present() {
  if (_surroundings.Arena) ResetVisuals(*_surroundings.Arena, false);
  if (_surroundings.ViewNavigationCache)
    _surroundings.ViewNavigationCache->RegisterVisitedView(TView().GetObject().name);
  // The loop starts before the loading screen goes away, so the player doesn't see a game that
  // hasn't begun.
  _surroundings.GameLoop->Start();
  _surroundings.SceneWireframe->DismissLoading("loading");
  if (!_lumettaMarker.empty()) _surroundings.Analytics->StartMarker(_lumettaMarker);
}

void GameplayBasicViewController::Dismiss() {
  _surroundings.GameLoop->Stop();
  // Runs after the loop has stopped, so the loop no longer works on the objects that are destroyed
  // here.
  if (_destroyObjects) _destroyObjects();
  if (_lumettaMarker.empty()) return;
  // Takes the name out, so a second Dismiss returns above and doesn't stop the marker twice.
  _surroundings.Analytics->StopMarker(std::exchange(_lumettaMarker, {}));
  _surroundings.Analytics->SendTechnicalPerformanceTrackingData();
}

void GameplayBasicViewController::OnApplicationPause(bool pause) {
  // Analytics hears only of the pause itself; the callback hears of the return too.
  if (pause) _surroundings.Analytics->TrainingCampInterruptedOnApplicationPause();
  if (_onPause) _onPause(pause);
}

void GameplayBasicViewController::OnApplicationBackKeyPressed() {
  // The presented controller on top goes first, then the attached ones, and this screen's own Back
  // runs only if there are neither.
  if (Presenting()) return GoBack(TopPresentedViewController());
  const std::vector<Pointer> attached = AttachedViewControllers();
  // A local list, so the loop stays valid if a child is detached while it handles the key.
  if (attached.empty()) return Back();
  for (const Pointer& child : attached)
    if (child->View()) GoBack(*child);
}

}  // namespace presentation
