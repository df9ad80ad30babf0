/*
 * Keeps the tree of screens and finds a place for screens that arrive late. Presenting or
 * attaching shows a child and then links it to its parent, to the screens below and to the ground
 * shared by the wireframe's screens. Dismissal cuts just the parent link; the others stay, so a
 * closed screen can still pass a newcomer on to an open one. Where the topmost screen is still
 * closing, the newcomer waits on the dispatch queue.
 */
#include "ui/framework/view_controller.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "foundation/values/generators.h"

namespace ui {

namespace {

std::string TypeOf(const ViewController* controller) {
  return controller ? core::TypeName(typeid(*controller)) : std::string();
}

}  // namespace

ViewController::ViewController() : _id(foundation::GuidGenerator().GenerateId()) {}

ViewController::~ViewController() = default;

void ViewController::SetActiveStateTo(bool active) {
  if (ui::View* view = View()) view->SetActiveStateTo(active);
}

void ViewController::PresentInternal(ViewController& child, RelativeViewPlacement placement,
                                     float depthOffset) {
  // The view gets its place and depth before it becomes visible.
  if (ui::View* view = child.View()) view->AddAsSubview(View(), placement, depthOffset);
  child.PresentImplementation();
  // The links are set after the child was shown, so its Present can't rely on Parent yet.
  AdoptChild(child);
}

void ViewController::BecomeBottomScreen(const Ground& ground) {
  _ground = ground;
  *_ground = this;
}

void ViewController::AdoptChild(ViewController& page) {
  page._parentViewController = this;
  page._ground = _ground;
  // Nearest first: if B lies on A and C is presented on B, C gets {B, A}. This is a snapshot of
  // weak references, which doesn't keep those screens alive.
  page._below = {this};
  page._below.insert(page._below.end(), _below.begin(), _below.end());
}

void ViewController::Open() {
  // A presented or attached screen that is merely shown again keeps its links.
  if (Parent()) return;
  _below.clear();  // forgets the screens that this one was presented on before
  // A ground that refers to this screen was just set by BecomeBottomScreen and must stay. Another
  // one is left from an earlier presentation and would make this screen count as closed.
  if (_ground && _ground->Get() != this) _ground = nullptr;
}

// A screen that was never presented on another one counts as open until a wireframe replaces it.
bool ViewController::IsClosingOrClosed() const {
  if (IsLeaving()) return true;
  // A screen closes along with its parent, however deep it lies.
  if (const ViewController* parent = Parent()) return parent->IsClosingOrClosed();
  // Without a parent, a screen that once lay on others has been dismissed. A bottom screen is
  // closed once its ground refers to another screen or to none.
  return !_below.empty() || (_ground && _ground->Get() != this);
}

// True once the wireframe has ended. A screen that closes after that may still present another one, which
// nobody would close. Such a screen is destroyed at once.
static bool HasEnded(const ViewController::Ground& ground) { return ground && !*ground; }

bool ViewController::HasView() const {
  const ui::View* const view = View();
  return view && !view->GetObject().IsLeaving();
}

void ViewController::PresentOnTop(Pointer viewController) {
  ViewController& top = TopPresentedViewController();
  // With nothing on top, PresentViewController itself deals with this screen being closed. After
  // the wireframe's end it destroys the newcomer, so waiting would be pointless.
  if (&top == this || !top.IsClosingOrClosed() || HasEnded(_ground))
    return top.PresentViewController(std::move(viewController));
  const bool hadView = viewController->View();  // the chat's emoticons, for example, never have one
  // The topmost screen is still closing. Each try that finds it so posts another, until it has
  // gone.
  core::DispatchQueue::Post(
      [self = core::Ref<ViewController>(this), next = std::move(viewController), hadView] {
        // Nobody is left to show the waiting screen, so it is destroyed rather than left hidden.
        if (!self) return next->Destroy();
        // A screen that had a view and lost it while waiting was destroyed meanwhile and must not
        // be shown.
        const bool isDestroyed = hadView && !next->HasView();
        if (!isDestroyed) self->PresentOnTop(next);
      });
}

void ViewController::PresentViewController(Pointer viewController) {
  if (HasEnded(_ground)) return viewController->Destroy();
  if (IsClosingOrClosed()) {
    // If C lay on B and B on A, and both B and C have closed, the newcomer opens over A.
    for (const auto& below : _below)
      if (below && !below->IsClosingOrClosed()) return below->PresentOnTop(std::move(viewController));
    // Reached when the screens below have closed too, for example because the wireframe replaced
    // the bottom one. The ground then leads to its successor.
    if (const core::Ref<ViewController> ground = _ground ? *_ground : nullptr;
        ground && !ground->IsClosingOrClosed())
      return ground->PresentOnTop(std::move(viewController));
  }
  // The presented screen will go soon, so the newcomer waits for that instead of failing below.
  if (Presenting() && _presentedViewController->IsLeaving()) return PresentOnTop(std::move(viewController));
  if (Presenting())
    throw core::InvalidOperation(
        "ViewController (" + TypeOf(this) + "): trying to present " + TypeOf(viewController.get()) +
        " without dismissing presented view controller: " + TypeOf(_presentedViewController.get()));
  // Stored before it is shown, so that this screen already owns it and counts as presenting while
  // its Present runs.
  _presentedViewController = viewController;
  PresentInternal(*viewController, RelativeViewPlacement::Above, 0);
  ViewControllerPresented.Raise(*viewController);
}

void ViewController::SelfDismiss() {
  // Keeps this screen alive until Destroy, because the parent may hold the only reference to it.
  const Pointer presented = Parent() ? Parent()->PresentedViewController() : nullptr;
  // Does nothing for a screen without a parent, which is then just destroyed.
  DismissViewController(true);
  Destroy();
}

void ViewController::AttachViewController(Pointer viewController, RelativeViewPlacement placement,
                                          float depthOffset) {
  PresentInternal(*viewController, placement, depthOffset);
  _attachedViewControllers.push_back(std::move(viewController));
}

void ViewController::DettachViewController(ViewController& viewController) {
  const auto found = std::ranges::find(_attachedViewControllers, &viewController, &Pointer::get);
  if (found == _attachedViewControllers.end()) return;
  // Erasing may drop the last other reference, and the child is still needed below.
  const Pointer child = *found;
  _attachedViewControllers.erase(found);
  child->DismissViewController(true);
  child->Destroy();
}

void ViewController::DismissViewController(ViewController& child, bool shouldDismissAttached) {
  const Pointer presented = _presentedViewController;  // keeps the child alive until the end
  child.DismissImplementation(shouldDismissAttached);
  // Cut after DismissImplementation, so that the child's Dismiss can still reach its parent.
  child._parentViewController = nullptr;
  if (ui::View* view = child.View()) view->AddAsSubview(nullptr, RelativeViewPlacement::Above, 0);
  // An attached child leaves the presented one in place. Clearing comes before the event, so a
  // listener can present the next screen at once.
  if (presented.get() == &child) _presentedViewController = nullptr;
  ViewControllerDismissed.Raise(child);
}

void ViewController::DismissViewController(bool shouldDismissAttached) {
  if (ViewController* parent = Parent()) parent->DismissViewController(*this, shouldDismissAttached);
}

void ViewController::DismissPresentedViewController(bool forceDestroy) {
  const Pointer child = _presentedViewController;
  if (!child) return;
  // Works from the top down: with B on this screen and C on B, C is dismissed first, then B.
  child->DismissPresentedViewController(forceDestroy);
  DismissViewController(*child, true);
  if (forceDestroy) child->Destroy();
}

void ViewController::DismissAttachedControllers() {
  // Iterates over a copy, because each call erases from the original.
  for (const Pointer& child : std::vector(_attachedViewControllers)) DettachViewController(*child);
}

ViewController& ViewController::TopPresentedViewController() {
  ViewController* top = this;
  while (top->_presentedViewController) top = top->_presentedViewController.get();
  return *top;
}

void ViewController::OnApplicationFocusInternal(bool focus) {
  OnApplicationFocus(focus);
  if (const Pointer child = _presentedViewController) child->OnApplicationFocus(focus);
  // The copy keeps the loop valid if a handler attaches or detaches screens.
  for (const Pointer& child : std::vector(_attachedViewControllers)) child->OnApplicationFocus(focus);
}

void ViewController::OnApplicationPauseInternal(bool pause) {
  OnApplicationPause(pause);
  if (const Pointer child = _presentedViewController) child->OnApplicationPause(pause);
  for (const Pointer& child : std::vector(_attachedViewControllers)) child->OnApplicationPause(pause);
}

}  // namespace ui
