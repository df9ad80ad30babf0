#pragma once

#include "ui/kit/bullet_group_view.h"
#include "ui/kit/swipe_handler.h"

namespace ui {

// Turns pages by swipes and shows a dot for each page. The owner of the pages shows the right one when Moved
// is raised. With fewer than two pages there are no dots and no moves.
class Paginator : public core::Behaviour {
 public:
  // `pages` is the object on which the player swipes.
  static Paginator& Create(core::Transform& parent, core::SceneObject& pages);

  core::Event<int> Moved;  // with the new page's index

  void Setup(int maxLength, bool isCircular);
  void MoveNext();
  void MovePrevious();
  void MoveToPosition(int position, bool wrapped = false);
  int GetCurrentPosition() const { return Bullets().Selected(); }
  bool LastMoveWrapped() const { return _lastMoveWrapped; }
  void ToggleSwipePagination(bool enabled) { _enableSwipePagination = enabled; }

 protected:
  void OnEnable() override { MoveToPosition(0); }  // a screen that reappears starts at the first page

 private:
  void OnSwipe(SwipeDirection direction);
  BulletGroupView& Bullets() const { return *GetObject().Get<BulletGroupView>(); }
  int Count() const { return Bullets().PagesNumber(); }  // 0 for a single page

  bool _isCircular = false, _enableSwipePagination = true, _lastMoveWrapped = false;
};

}  // namespace ui
