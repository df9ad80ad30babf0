#pragma once

#include "ui/framework/view_controller.h"

namespace ui {

class LoadingCircle;

// The background of the popups about a change of league, while the hub is hidden.
class LeagueTransitionView : public CanvasView {
 public:
  static LeagueTransitionView& Create();
  void SetLoading(bool loading);

 private:
  core::Ref<LoadingCircle> _loading;
};

// The back key is left to the screens on top of it.
class LeagueTransitionViewController final : public ViewControllerImplementation<LeagueTransitionView> {
 public:
  LeagueTransitionViewController() : ViewControllerImplementation(LeagueTransitionView::Create()) {}
};

}  // namespace ui
