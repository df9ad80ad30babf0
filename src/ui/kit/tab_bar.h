#pragma once

#include "engine/core/scene_object.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/animated_button.h"

namespace ui {

struct LocalizedString;
class Toggle;

class ITabBarViewController;

// A page of a tabbed screen. Its view is a RegularView.
class ITabBarItemViewController {
 public:
  virtual ~ITabBarItemViewController() = default;

  core::Ref<ITabBarViewController> TabBarViewController;
  core::Ref<ViewController> RootViewController;  // the screen over which the page presents others
  bool HasFocus = false;

  virtual ViewController& Controller() = 0;
  virtual void TransitionExit(std::function<void()> onCompleteCallback) { onCompleteCallback(); }
  virtual void SkipNextPresentAnimation() {}
  virtual void GotFocus() {}  // called after the page was presented
};

template <class T>
class TabBarItemViewController : public ViewControllerImplementation<T>, public ITabBarItemViewController {
 public:
  using ViewControllerImplementation<T>::ViewControllerImplementation;
  ViewController& Controller() override { return *this; }
};

class ITabBarViewController {
 public:
  using Tab = std::shared_ptr<ITabBarItemViewController>;

  virtual ~ITabBarViewController() = default;
  virtual ViewController& Controller() = 0;
  virtual void AddViewController(Tab viewController) = 0;
  virtual void Show(int32_t index) = 0;
  virtual void ShowInitial(int32_t index) = 0;
  virtual int32_t ShownIndex() const = 0;
};

// What the view of a tabbed screen provides: its tab buttons, and the place for its pages.
class ITabBarSelector {
 public:
  virtual ~ITabBarSelector() = default;
  virtual void SelectTab(int32_t index) = 0;
  virtual void SelectTabInitial(int32_t index) { SelectTab(index); }
  virtual void DeselectTab(int32_t index) = 0;
  virtual core::SceneObject& GetTabObject() = 0;
};

// Shows one of its pages at a time. The back key leads to the page that was shown first, and from there out
// of the screen.
template <std::derived_from<ITabBarSelector> T>
class TabBarViewController : public ViewControllerImplementation<T>, public ITabBarViewController {
  using Base = ViewControllerImplementation<T>;

 public:
  static constexpr int32_t TAB_INDEX_NOT_INITIALIZED = -1;
  using Base::Base;

  ViewController& Controller() override { return *this; }
  int32_t ShownIndex() const override { return _selectedIndex; }

  void AddViewController(Tab tab) override {
    View& page = *tab->Controller().View();
    page.AddAsSubview(&this->TView(), RelativeViewPlacement::SameLevel, 0);
    page.GetTransform().SetParent(&this->TView().GetTabObject().GetTransform(), false);
    page.SetActiveStateTo(false);
    this->AdoptChild(tab->Controller());
    tab->TabBarViewController = this;
    if (!tab->RootViewController) tab->RootViewController = this;
    tab->HasFocus = false;
    _viewControllers.push_back(std::move(tab));
  }

  void ShowInitial(int32_t index) override {
    const Tab tab = ViewControllerAtIndex(index);
    this->TView().SelectTabInitial(index);
    _selectedIndex = _initialIndex = index;
    Present(*tab);
  }

  // Dismisses whatever lies over the tabs.
  void Show(int32_t index) override {
    const Tab next = ViewControllerAtIndex(index), shown = ShownViewController();
    this->DismissPresentedViewController(/*forceDestroy=*/true);  // callers may await the screen's end
    shown->Controller().DismissPresentedViewController(/*forceDestroy=*/true);
    if (next != shown) {
      shown->Controller().DismissImplementation(true);
      shown->HasFocus = false;
      this->TView().DeselectTab(_selectedIndex);
    }
    this->TView().SelectTab(index);
    _selectedIndex = index;
    if (next != shown) Present(*next);
  }

  void Refresh() { Present(*ShownViewController()); }
  void TriggerTabPresent(bool animate) {
    const Tab shown = ShownViewController();
    if (!animate) shown->SkipNextPresentAnimation();
    shown->Controller().DismissImplementation(true);
    shown->Controller().PresentImplementation();
  }

  const Tab& ViewControllerAtIndex(int32_t index) const {
    return _viewControllers.at(static_cast<size_t>(index));
  }
  const Tab& ShownViewController() const { return ViewControllerAtIndex(_selectedIndex); }
  template <class U>
  int32_t GetViewControllerIndex() const {  // −1: there is none
    const auto found = std::ranges::find_if(_viewControllers,
                                            [](const Tab& tab) { return dynamic_cast<const U*>(tab.get()); });
    return found == _viewControllers.end() ? -1 : static_cast<int32_t>(found - _viewControllers.begin());
  }
  template <class U>
  std::shared_ptr<U> GetViewControllerByType() const {
    const int32_t index = GetViewControllerIndex<U>();
    return index < 0 ? nullptr : std::dynamic_pointer_cast<U>(ViewControllerAtIndex(index));
  }

  bool IsTabNotInitialized() const { return _selectedIndex == TAB_INDEX_NOT_INITIALIZED; }
  void CleanupViewControllers() {  // keeps ShownIndex() for the pages added next
    Dismiss();
    for (const Tab& tab : std::exchange(_viewControllers, {})) tab->Controller().Destroy();
  }
  virtual void TransitionExit(std::function<void()> onCompletionCallback) { onCompletionCallback(); }

  // Releases the pages, too. Otherwise they would react to changes for as long as somebody holds this screen.
  void Destroy() override {
    for (const Tab& tab : std::exchange(_viewControllers, {})) tab->Controller().Destroy();
    Base::Destroy();
  }
  void OnApplicationBackKeyPressed() override {
    if (const auto child = this->PresentedViewController()) return child->OnApplicationBackKeyPressed();
    const Tab shown = ShownViewController();
    if (!shown->Controller().Presenting() && _selectedIndex != _initialIndex) return Show(_initialIndex);
    shown->Controller().OnApplicationBackKeyPressed();
  }

 protected:
  void Dismiss() override {
    if (static_cast<size_t>(_selectedIndex) < _viewControllers.size())
      ShownViewController()->Controller().DismissImplementation(true);
  }
  void OnApplicationFocus(bool focus) override {
    for (const Tab& tab : std::vector(_viewControllers)) tab->Controller().OnApplicationFocusInternal(focus);
  }
  void OnApplicationPause(bool pause) override {
    for (const Tab& tab : std::vector(_viewControllers)) tab->Controller().OnApplicationPauseInternal(pause);
  }

 private:
  using Base::Present;
  static void Present(ITabBarItemViewController& tab) {
    tab.Controller().PresentImplementation();
    if (!std::exchange(tab.HasFocus, true)) tab.GotFocus();
  }

  std::vector<Tab> _viewControllers;
  int32_t _selectedIndex = TAB_INDEX_NOT_INITIALIZED, _initialIndex = 0;
};

// The button of one page.
class TabBarItemView : public AnimatedButton {
 public:
  static TabBarItemView& Create(core::Transform& parent, const LocalizedString& name);
  // Creates the button of page `index`, which raises `clicked` with that index. Such buttons share the width
  // of their bar.
  static TabBarItemView& Create(core::Transform& bar, const LocalizedString& name, int32_t index,
                                core::Event<int32_t>& clicked);
  void SetSelected(bool selected);
  void SetDisabled();  // permanent: greyed out, takes no clicks and is never selected

 protected:
  void OnEnable() override;

 private:
  core::Ref<Toggle> _look;
  bool _disabled = false;
};

}  // namespace ui
