#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "ui/framework/view.h"

namespace ui {

// A screen's logic. Screens form a tree: each presents at most one over itself, and any number beside or
// inside itself. Whoever presents a screen keeps it alive. A dismissed screen is hidden and may be presented
// again; a destroyed one is gone. Create them with core::Make.
//
// Answers and rewards often arrive late. A screen presented on one that has closed by then opens over the
// nearest open screen below, as soon as no other screen is closing there.
class ViewController : public core::Object {
 public:
  using Pointer = std::shared_ptr<ViewController>;

  core::Event<ViewController&> ViewControllerPresented;  // presented over this one
  core::Event<ViewController&> ViewControllerDismissed;  // also raised for attached screens

  ViewController();
  ~ViewController() override;
  const std::string& Id() const { return _id; }
  virtual ui::View* View() const = 0;  // null if the screen has none, or none any more
  bool HasView() const;                // false already while the view is being destroyed

  ViewController* Parent() const { return _parentViewController.Get(); }
  bool Presented() const { return Parent() != nullptr; }
  bool Presenting() const { return _presentedViewController != nullptr; }
  const Pointer& PresentedViewController() const { return _presentedViewController; }
  ViewController& TopPresentedViewController();
  bool IsClosingOrClosed() const;

  virtual void PresentViewController(Pointer viewController);
  void PresentOnTop(Pointer viewController);  // above all screens on this one, once none of them is closing
  void AttachViewController(Pointer viewController, RelativeViewPlacement placement, float depthOffset = 0);
  void DettachViewController(ViewController& viewController);  // also destroys it

  void DismissViewController(ViewController& child, bool shouldDismissAttached);
  void DismissViewController(bool shouldDismissAttached);          // dismisses this screen
  void DismissPresentedViewController(bool forceDestroy = false);  // also all screens on top of it
  void DismissAttachedControllers();
  void SelfDismiss();  // dismisses and destroys itself

  // Called by whoever shows the screen.
  virtual void PresentImplementation() = 0;
  virtual void DismissImplementation(bool shouldDismissAttached) = 0;
  virtual void Destroy() = 0;
  void SetActiveStateTo(bool active);

  // The bottom screen of a wireframe, below all its others. It changes when the wireframe replaces that
  // screen.
  using Ground = std::shared_ptr<core::Ref<ViewController>>;
  void BecomeBottomScreen(const Ground& ground);  // `ground` then refers to this screen

  void OnApplicationFocusInternal(bool focus);
  void OnApplicationPauseInternal(bool pause);
  virtual void OnApplicationBackKeyPressed() { TopPresentedViewController().Back(); }

 protected:
  // Override these to add a screen's own behaviour to each step.
  virtual void Present() {}
  virtual void Dismiss() {}
  virtual void Back() {}
  virtual void OnApplicationFocus(bool /*focus*/) {}
  virtual void OnApplicationPause(bool /*pause*/) {}

  const std::vector<Pointer>& AttachedViewControllers() const { return _attachedViewControllers; }
  static void GoBack(ViewController& other) { other.Back(); }
  // Makes `page` a part of this screen, which shows it without presenting it.
  void AdoptChild(ViewController& page);
  virtual bool IsLeaving() const { return false; }  // still visible, but dismissed soon
  void Open();

 private:
  void PresentInternal(ViewController& child, RelativeViewPlacement placement, float depthOffset);

  const std::string _id;
  core::Ref<ViewController> _parentViewController;
  std::vector<core::Ref<ViewController>> _below;  // what this screen lies on, or last lay on; nearest first
  Ground _ground;
  Pointer _presentedViewController;
  std::vector<Pointer> _attachedViewControllers;
};

// A controller with a view of a known type, which it owns: the view is hidden until it is presented, and
// destroyed with its controller.
template <class T>
class ViewControllerImplementation : public ViewController {
 public:
  explicit ViewControllerImplementation(T& view) : _view(&view) {
    view.MoveToRootScene();
    view.SetActiveStateTo(false);
  }
  // Puts the view among another screen's widgets, where it is visible at once.
  ViewControllerImplementation(T& view, core::Transform& parent) : _view(&view) {
    view.GetTransform().SetParent(&parent, false);
  }
  ~ViewControllerImplementation() override {
    if (!_view) return;
    _view->SetActiveStateTo(false);  // Destroy takes effect at the end of the frame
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

// Shows screens over itself, one after the other, and closes after the last.
template <class T>
class ModalViewController : public ViewControllerImplementation<T> {
 public:
  using ViewControllerImplementation<T>::ViewControllerImplementation;
  using typename ViewController::Pointer;

  // `callback` runs just before `controller` is shown.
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
