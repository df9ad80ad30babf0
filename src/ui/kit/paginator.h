#pragma once

#include "ui/kit/bullet_group_view.h"
#include "ui/kit/swipe_handler.h"

namespace ui {

// A dot for each page, and swipes that turn them. Whoever shows the pages listens; where there are fewer than
// two, nothing shows and nothing moves.
class Paginator : public core::Behaviour {
 public:
  // Swipes are made over `pages`.
  static Paginator& Create(core::Transform& parent, core::SceneObject& pages);

  core::Event<int> Moved;  // to this page

  void Setup(int maxLength, bool isCircular);
  void MoveNext();
  void MovePrevious();
  void MoveToPosition(int position, bool wrapped = false);
  int GetCurrentPosition() const { return Bullets().Selected(); }
  bool LastMoveWrapped() const { return _lastMoveWrapped; }
  void ToggleSwipePagination(bool enabled) { _enableSwipePagination = enabled; }

 protected:
  void OnEnable() override { MoveToPosition(0); }  // a screen that comes back begins anew

 private:
  void OnSwipe(SwipeDirection direction);
  BulletGroupView& Bullets() const { return *GetObject().Get<BulletGroupView>(); }
  int Count() const { return Bullets().PagesNumber(); }  // none for a single page

  bool _isCircular = false, _enableSwipePagination = true, _lastMoveWrapped = false;
};

}  // namespace ui
