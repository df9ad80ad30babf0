#pragma once

#include "foundation/client/key_input_handler.h"
#include "foundation/tasks/task_barrier.h"
#include "ui/framework/load_progress.h"
#include "ui/framework/view_controller.h"

namespace ui {

class CanvasView;
struct LocalizedString;

using foundation::IAndroidKeyInput;
using foundation::NullAndroidKeyInput;

// The loading screen. It is a ViewController.
class ILoadingViewController {
 public:
  virtual ~ILoadingViewController() = default;
  virtual ViewController& Controller() = 0;
  virtual void SetupLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) = 0;
  virtual void SetupProgressMessage(const std::string& message) = 0;
  virtual void ForceCompletion(std::function<void()> callback) = 0;  // fills its bar, then calls back
};

// A text that fades by itself.
class IShortLivedMessageViewController {
 public:
  virtual ~IShortLivedMessageViewController() = default;
  virtual void Setup(const std::string& message, std::function<void()> callback) = 0;
};

// Creates the few screens that are available before anything is loaded.
class IBasicViewControllerFactory {
 public:
  virtual ~IBasicViewControllerFactory() = default;
  virtual CanvasView& CreateWindow() = 0;
  virtual std::shared_ptr<ILoadingViewController> CreateLoadingViewController() = 0;
  virtual std::shared_ptr<IShortLivedMessageViewController> CreateShortLivedMessage() = 0;
  virtual std::shared_ptr<IShortLivedMessageViewController> CreateUIShortLivedMessage() = 0;
};

// Holds the screen on which all others lie, and the loading screen above it, which stays until all who asked
// for it are done.
class ISceneWireframe {
 public:
  virtual ~ISceneWireframe() = default;

  core::Event<> PresentedLoading, DismissedLoading;
  core::Event<const std::string&> RequesterDone;  // done with loading, whether or not others still load

  virtual ViewController* CurrentViewController() const = 0;  // the loading screen while that shows
  virtual ViewController* CurrentNonLoadingViewController() const = 0;
  virtual std::shared_ptr<ui::LoadProgressMap> LoadProgressMap() const = 0;  // null: nothing is loading
  virtual CanvasView& Window() const = 0;

  // Replaces the current screen, which is destroyed.
  virtual void PresentViewController(ViewController::Pointer viewController,
                                     std::function<void()> completion = nullptr) = 0;
  virtual void ShowOnWindow(ViewController& viewController) = 0;
  virtual void SetActiveScene(std::string_view sceneName) = 0;  // new objects go there; no-op if not loaded
  virtual void ShowMessage(const std::string& message, std::function<void()> callback = nullptr) = 0;
  virtual void ShowUIMessage(const std::string& message, std::function<void()> callback = nullptr) = 0;

  virtual void Start(std::shared_ptr<ui::LoadProgressMap> progressMap) = 0;
  virtual void PresentLoadingView(const std::string& requesterId) = 0;
  virtual void DismissLoading(const std::string& requesterId, std::function<void()> completion = nullptr) = 0;
  virtual void ShowProgressMessage(const std::string& message) = 0;
  virtual void AddLoadProgress(std::shared_ptr<ILoadProgress> loadProgress, int32_t weight) = 0;
  virtual void ReplaceLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) = 0;

  virtual void SetAndroidInputHandler(std::shared_ptr<IAndroidKeyInput> inputHandler) = 0;
  virtual void OnApplicationFocus(bool focus) = 0;
  virtual void OnApplicationPause(bool pause) = 0;
  virtual void Destroy() = 0;
};

class SceneWireframe : public core::Object, public ISceneWireframe {
 public:
  SceneWireframe(std::shared_ptr<IBasicViewControllerFactory> basicViewControllerFactory,
                 std::shared_ptr<foundation::ITaskBarrierFactory> barrierFactory);

  ViewController* CurrentViewController() const override;
  ViewController* CurrentNonLoadingViewController() const override;
  std::shared_ptr<ui::LoadProgressMap> LoadProgressMap() const override { return _loadProgressMap; }
  CanvasView& Window() const override { return *_view; }

  void PresentViewController(ViewController::Pointer viewController,
                             std::function<void()> completion = nullptr) override;
  void ShowOnWindow(ViewController& viewController) override;
  void SetActiveScene(std::string_view sceneName) override;
  void ShowMessage(const std::string& message, std::function<void()> callback = nullptr) override;
  void ShowUIMessage(const std::string& message, std::function<void()> callback = nullptr) override;

  void Start(std::shared_ptr<ui::LoadProgressMap> progressMap) override;
  void PresentLoadingView(const std::string& requesterId) override;
  void DismissLoading(const std::string& requesterId, std::function<void()> completion = nullptr) override;
  void ShowProgressMessage(const std::string& message) override;
  void AddLoadProgress(std::shared_ptr<ILoadProgress> loadProgress, int32_t weight) override;
  void ReplaceLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) override;

  void SetAndroidInputHandler(std::shared_ptr<IAndroidKeyInput> inputHandler) override;
  void OnApplicationFocus(bool focus) override;
  void OnApplicationPause(bool pause) override;
  void Destroy() override;

  // Passes the back key to the screen last shown on the window. Returns false if none is visible there: the
  // key is then for the screens below.
  bool PassBackKeyToWindow();

 private:
  bool HasEnded() const;
  void DismissLoadingViewController();
  void TaskCompletion();
  ui::LoadProgressMap& CurrentMap();

  const std::shared_ptr<IBasicViewControllerFactory> _basicViewControllerFactory;
  const std::shared_ptr<foundation::ITaskBarrierFactory> _barrierFactory;
  ViewController::Pointer _currentViewController;
  const ViewController::Ground _ground = std::make_shared<core::Ref<ViewController>>();
  std::shared_ptr<ILoadingViewController> _loadingViewController;
  core::Ref<CanvasView> _view;
  core::Ref<ViewController> _onWindow;                     // last shown on the window
  std::shared_ptr<foundation::ITaskBarrier> _taskBarrier;  // knows what still loads; null if nothing does
  std::shared_ptr<ui::LoadProgressMap> _loadProgressMap;
  std::shared_ptr<IAndroidKeyInput> _inputHandler = std::make_shared<NullAndroidKeyInput>();
};

}  // namespace ui
