#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "ui/framework/view.h"

namespace ui {

// A screen's brain. Screens form a tree: each shows at most one over itself, and any number beside or inside
// itself. Who presents a screen keeps it; a dismissed one is hidden and may be presented again, a destroyed
// one is gone. Make them with core::Make.
//
// Answers and rewards often come late: what is presented on a screen that has closed meanwhile shows over the
// nearest one below that is still there, and waits for the one that is just leaving its place.
class ViewController : public core::Object {
 public:
  using Pointer = std::shared_ptr<ViewController>;

  core::Event<ViewController&> ViewControllerPresented;  // over this one
  core::Event<ViewController&> ViewControllerDismissed;  // also attached ones

  ViewController();
  ~ViewController() override;
  const std::string& Id() const { return _id; }
  virtual ui::View* View() const = 0;  // null: it has none, or no more

  ViewController* Parent() const { return _parentViewController.Get(); }
  bool Presented() const { return Parent() != nullptr; }
  bool Presenting() const { return _presentedViewController != nullptr; }
  const Pointer& PresentedViewController() const { return _presentedViewController; }
  ViewController& TopPresentedViewController();

  virtual void PresentViewController(Pointer viewController);
  void PresentOnTop(Pointer viewController);  // over all that lies on this one, once nothing there is closing
  void AttachViewController(Pointer viewController, RelativeViewPlacement placement, float depthOffset = 0);
  void DettachViewController(ViewController& viewController);  // destroys it

  void DismissViewController(ViewController& child, bool shouldDismissAttached);
  void DismissViewController(bool shouldDismissAttached);          // itself, from its parent
  void DismissPresentedViewController(bool forceDestroy = false);  // with all that it presents
  void DismissAttachedControllers();
  void SelfDismiss();  // and ends

  // Whoever shows it calls these.
  virtual void PresentImplementation() = 0;
  virtual void DismissImplementation(bool shouldDismissAttached) = 0;
  virtual void Destroy() = 0;
  void SetActiveStateTo(bool active);

  // The screen that a wireframe's others lie on, whichever it is by now.
  using Ground = std::shared_ptr<core::Ref<ViewController>>;
  void LieOnGround(const Ground& ground);  // in place of the one before

  void OnApplicationFocusInternal(bool focus);
  void OnApplicationPauseInternal(bool pause);
  virtual void OnApplicationBackKeyPressed() { TopPresentedViewController().Back(); }

 protected:
  // The screen's own part.
  virtual void Present() {}
  virtual void Dismiss() {}
  virtual void Back() {}
  virtual void OnApplicationFocus(bool /*focus*/) {}
  virtual void OnApplicationPause(bool /*pause*/) {}

  const std::vector<Pointer>& AttachedViewControllers() const { return _attachedViewControllers; }
  static void GoBack(ViewController& other) { other.Back(); }
  // As a part of itself, which it shows without presenting it.
  void TakeIn(ViewController& page);
  virtual bool IsLeaving() const { return false; }  // still seen, but dismissed soon
  void Open();

 private:
  void PresentInternal(ViewController& child, RelativeViewPlacement placement, float depthOffset);
  bool HasClosed() const;

  const std::string _id;
  core::Ref<ViewController> _parentViewController;
  std::vector<core::Ref<ViewController>> _below;  // all that it lies on, or lay on last: the nearest first
  Ground _ground;
  Pointer _presentedViewController;
  std::vector<Pointer> _attachedViewControllers;
};

// With a view of a known kind, which it takes over: it is hidden until it is presented, and ends with its
// controller.
template <class T>
class ViewControllerImplementation : public ViewController {
 public:
  explicit ViewControllerImplementation(T& view) : _view(&view) {
    view.MoveToRootScene();
    view.SetActiveStateTo(false);
  }
  // Inside another screen's widgets, where it shows at once.
  ViewControllerImplementation(T& view, core::Transform& parent) : _view(&view) {
    view.GetTransform().SetParent(&parent, false);
  }
  ~ViewControllerImplementation() override {
    if (!_view) return;
    _view->SetActiveStateTo(false);  // it is there until the end of a frame
    _view->Destroy();
  }

  T& TView() const { return *_view; }
  ui::View* View() const override { return _view.Get(); }

  void PresentImplementation() override {
    Open();
    SetActiveStateTo(true);
    Present();
  }
  void DismissImplementation(bool shouldDismissAttached) override {
    if (const Pointer child = PresentedViewController()) child->DismissImplementation(shouldDismissAttached);
    SetActiveStateTo(false);
    if (shouldDismissAttached) DismissAttachedControllers();
    Dismiss();
  }
  void Destroy() override {
    if (const Pointer child = PresentedViewController()) child->Destroy();
    if (ui::View* view = View()) view->Destroy();
  }

 private:
  const core::Ref<T> _view;
};

// Shows others over itself, one after the other, and goes with the last.
template <class T>
class ModalViewController : public ViewControllerImplementation<T> {
 public:
  using ViewControllerImplementation<T>::ViewControllerImplementation;
  using typename ViewController::Pointer;

  // `callback` runs as it is shown.
  void EnqueueViewController(Pointer controller, std::function<void()> callback = nullptr) {
    controller->View()->AddAsSubview(this->View(), RelativeViewPlacement::Above, 0);
    controller->SetActiveStateTo(false);
    _views.push_back({std::move(controller), std::move(callback)});
  }

  void DisplayNext() {
    if (_views.empty()) {
      this->SelfDismiss();
      FinishedDisplaying();
      return;
    }
    if (_current) {
      this->DismissViewController(*_current, true);
      _current->Destroy();
    }
    Queued next = std::move(_views.front());
    _views.pop_front();
    _current = std::move(next.controller);
    DeactivateOthers();
    if (next.callback) next.callback();
    this->PresentViewController(_current);
  }

  void DequeueViewController(ViewController& controller) {
    if (&controller == _current.get()) return DisplayNext();
    const auto found =
        std::ranges::find(_views, &controller, [](const Queued& q) { return q.controller.get(); });
    const Pointer removed = found == _views.end() ? nullptr : found->controller;
    if (removed) _views.erase(found);
    controller.Destroy();
  }

  void DeactivateOthers() {
    for (const Queued& queued : _views) queued.controller->SetActiveStateTo(false);
  }

 protected:
  virtual void FinishedDisplaying() {}

 private:
  struct Queued {
    Pointer controller;
    std::function<void()> callback;
  };
  std::deque<Queued> _views;
  Pointer _current;
};

}  // namespace ui
