/*
 * Swaps the bottom screen and decides when the loading screen comes and goes. PresentLoadingView
 * adds a task per requester to a shared barrier, and DismissLoading marks it done. After the last
 * one the bar fills up, the loading screen is destroyed, and then the stored completions run.
 * Barrier and progress map belong to one such round and are dropped together at its end. Destroy
 * clears the shared ground, which is how screens learn that the wireframe has ended.
 */
#include "ui/framework/scene_wireframe.h"

#include "engine/core/scene.h"
#include "engine/core/scene_object.h"

namespace ui {

SceneWireframe::SceneWireframe(std::shared_ptr<IBasicViewControllerFactory> basicViewControllerFactory,
                               std::shared_ptr<foundation::ITaskBarrierFactory> barrierFactory)
    : _basicViewControllerFactory(std::move(basicViewControllerFactory)),
      _barrierFactory(std::move(barrierFactory)),
      _view(&_basicViewControllerFactory->CreateWindow()) {}

ViewController* SceneWireframe::CurrentViewController() const {
  return _loadingViewController ? &_loadingViewController->Controller() : _currentViewController.get();
}

ViewController* SceneWireframe::CurrentNonLoadingViewController() const {
  // Falls back to the loading screen when there is no other, so the result is null only if neither
  // exists.
  return _currentViewController ? _currentViewController.get() : CurrentViewController();
}

void SceneWireframe::PresentViewController(ViewController::Pointer viewController,
                                           std::function<void()> completion) {
  const ViewController::Pointer previous = _currentViewController;
  // The ground must move before the old screen is dismissed. The old one then counts as closed,
  // and whatever it presents while closing goes to the new screen instead of vanishing with it.
  viewController->BecomeBottomScreen(_ground);
  if (previous) previous->DismissImplementation(true);
  viewController->PresentImplementation();
  // Destroyed only after the new screen is shown, so there is no moment without either.
  if (previous) previous->Destroy();
  _currentViewController = std::move(viewController);
  if (completion) completion();
}

void SceneWireframe::ShowOnWindow(ViewController& viewController) {
  viewController.View()->AddAsSubview(_view.Get(), RelativeViewPlacement::Above, 0);
  _onWindow = &viewController;
}

bool SceneWireframe::PassBackKeyToWindow() {
  const View* view = _onWindow ? _onWindow->View() : nullptr;
  if (!view || !view->GetObject().IsActive()) return false;
  _onWindow->OnApplicationBackKeyPressed();
  return true;
}

void SceneWireframe::SetActiveScene(std::string_view sceneName) {
  if (core::Scene* scene = core::Scene::Find(sceneName)) scene->MakeActive();
}

// True once the session is over. Requests that fail because of this must not show messages.
bool SceneWireframe::HasEnded() const { return !_view || _view->GetObject().IsLeaving(); }

void SceneWireframe::ShowMessage(const std::string& message, std::function<void()> callback) {
  // The callback is dropped together with the message.
  if (HasEnded()) return;
  _basicViewControllerFactory->CreateShortLivedMessage()->Setup(message, std::move(callback));
}
void SceneWireframe::ShowUIMessage(const std::string& message, std::function<void()> callback) {
  if (HasEnded()) return;
  _basicViewControllerFactory->CreateUIShortLivedMessage()->Setup(message, std::move(callback));
}

void SceneWireframe::Start(std::shared_ptr<ui::LoadProgressMap> progressMap) {
  _loadProgressMap = std::move(progressMap);
  // Two requesters are registered, so the loading screen stays until both names have been passed
  // to DismissLoading.
  PresentLoadingView("starting");
  PresentLoadingView("metagame");
}

void SceneWireframe::PresentLoadingView(const std::string& requesterId) {
  if (!_loadingViewController) {
    _loadingViewController = _basicViewControllerFactory->CreateLoadingViewController();
    _loadingViewController->Controller().PresentImplementation();
    PresentedLoading.Raise();
  }
  // Checked apart from the screen, because a request may come while the bar is filling. It then
  // joins the old barrier, whose stored completions wait for the new load too.
  if (!_taskBarrier) {
    _taskBarrier = _barrierFactory->CreateTaskBarrier();
    _taskBarrier->DestroyCompletionAfterExecution();
    // TaskCompletion runs the completions itself. They must not start as soon as the last task is
    // done, while the loading screen is still up.
    _taskBarrier->ExecuteCompletionManually();
  }
  _taskBarrier->AddTask(requesterId);
}

void SceneWireframe::DismissLoading(const std::string& requesterId, std::function<void()> completion) {
  RequesterDone.Raise(requesterId);
  // A requester without a task has nothing to wait for. If no loading screen shows, its completion
  // runs at once.
  if (!_taskBarrier || !_taskBarrier->HasTask(requesterId)) {
    if (!_loadingViewController && completion) completion();
    return;
  }
  _taskBarrier->TaskDone(requesterId);
  // Stored before the check below, so that the last requester's completion runs with the others.
  // If A and B load and A finishes first, A's completion waits here for B.
  if (completion) _taskBarrier->AddCompletion(std::move(completion));
  if (!_taskBarrier->CompletedTasks()) return;
  if (!_loadingViewController) return TaskCompletion();
  // The callback holds a weak reference, because the wireframe may be gone by the time the bar is
  // full.
  _loadingViewController->ForceCompletion([self = core::Ref<SceneWireframe>(this)] {
    // Another load may have started while the bar filled up.
    if (!self || !self->_taskBarrier || !self->_taskBarrier->CompletedTasks()) return;
    // The screen goes first, so completions run with no loading screen in the way and can ask for
    // a new one.
    self->DismissLoadingViewController();
    self->TaskCompletion();
  });
}

void SceneWireframe::DismissLoadingViewController() {
  // Emptied first: listeners and nested calls find no loading screen, and a second call does
  // nothing.
  const auto loading = std::exchange(_loadingViewController, nullptr);
  if (!loading) return;
  loading->Controller().DismissImplementation(true);
  loading->Controller().Destroy();
  DismissedLoading.Raise();
}

void SceneWireframe::TaskCompletion() {
  // The field is cleared before the completions run, so one that starts another load gets a
  // barrier of its own and not the finished one.
  const auto barrier = std::exchange(_taskBarrier, nullptr);
  _loadProgressMap = nullptr;
  if (barrier) barrier->ExecuteCompletion();
}

void SceneWireframe::ShowProgressMessage(const std::string& message) {
  if (_loadingViewController) _loadingViewController->SetupProgressMessage(message);
}

ui::LoadProgressMap& SceneWireframe::CurrentMap() {
  // TaskCompletion drops the map, so the first progress of a later round creates a fresh one.
  if (!_loadProgressMap) _loadProgressMap = std::make_shared<ui::LoadProgressMap>();
  return *_loadProgressMap;
}

void SceneWireframe::AddLoadProgress(std::shared_ptr<ILoadProgress> loadProgress, int32_t weight) {
  // Without a loading screen nothing would display the progress, and a map created now would leak
  // its entries into the next round.
  if (!_loadingViewController) return;
  CurrentMap().AddLoadProgress(std::move(loadProgress), weight);
  _loadingViewController->SetupLoadProgress(_loadProgressMap);
}

void SceneWireframe::ReplaceLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) {
  if (!_loadingViewController) return;
  CurrentMap().ReplaceLoadProgress(std::move(loadProgress));
  _loadingViewController->SetupLoadProgress(_loadProgressMap);
}

void SceneWireframe::SetAndroidInputHandler(std::shared_ptr<IAndroidKeyInput> inputHandler) {
  // No null check is needed, since the field starts with a handler that stands for none. The new
  // handler must not be null either.
  _inputHandler->Unsubscribe();
  _inputHandler = std::move(inputHandler);
  _inputHandler->Subscribe(
      [self = core::Ref<SceneWireframe>(this)] {
        // A visible screen on the window takes the key first. Otherwise it goes to the bottom
        // screen, which by default hands it to the topmost one presented over it.
        if (!self || self->PassBackKeyToWindow()) return;
        if (self->_currentViewController) self->_currentViewController->OnApplicationBackKeyPressed();
      },
      [] {});
}

void SceneWireframe::OnApplicationFocus(bool focus) {
  // The copy keeps the screen alive if its handler makes the wireframe replace it.
  if (const auto current = _currentViewController) current->OnApplicationFocusInternal(focus);
}
void SceneWireframe::OnApplicationPause(bool pause) {
  if (const auto current = _currentViewController) current->OnApplicationPauseInternal(pause);
}

// Clearing the ground comes first. Screens dismissed below then see that the wireframe has ended,
// and anything they still try to present is destroyed instead of shown.
void SceneWireframe::Destroy() {
  *_ground = nullptr;
  if (const auto current = std::exchange(_currentViewController, nullptr)) {
    current->DismissImplementation(true);
    current->Destroy();
  }
  // Stored completions are dropped without running, and a bar callback still under way finds no
  // barrier and returns.
  _taskBarrier = nullptr;  // nobody waits for these loads any more
  DismissLoadingViewController();
  if (_onWindow) _onWindow->Destroy();
  if (_view) _view->Destroy();
  _inputHandler->Unsubscribe();
}

}  // namespace ui
