#pragma once

#include "ui/framework/view_controller.h"

namespace ui {

class LoadingCircle;

// The ground on which a change of league shows while the hub is hidden.
class LeagueTransitionView : public CanvasView {
 public:
  static LeagueTransitionView& Create();
  void SetLoading(bool loading);

 private:
  core::Ref<LoadingCircle> _loading;
};

// The back key means what lies on it.
class LeagueTransitionViewController final : public ViewControllerImplementation<LeagueTransitionView> {
 public:
  LeagueTransitionViewController() : ViewControllerImplementation(LeagueTransitionView::Create()) {}
};

}  // namespace ui
