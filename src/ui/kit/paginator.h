#pragma once

#include "engine/ui/image.h"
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
  void RefreshPaginator(int maxLength);  // other pages: the first one shows
  void MoveNext();
  void MovePrevious();
  void MoveToPosition(int position, bool wrapped = false);
  int GetCurrentPosition() const { return _activeIndex; }
  bool LastMoveWrapped() const { return _lastMoveWrapped; }
  void ToggleSwipePagination(bool enabled) { _enableSwipePagination = enabled; }

 protected:
  void OnEnable() override { MoveToPosition(0); }  // a screen that comes back begins anew

 private:
  void OnSwipe(SwipeDirection direction);
  void ShowMarker(int index);
  int Count() const { return static_cast<int>(_pageMarkers.size()); }  // none for a single page

  std::vector<core::Ref<Image>> _pageMarkers;
  int _activeIndex = 0;
  bool _isCircular = false, _enableSwipePagination = true, _lastMoveWrapped = false;
};

}  // namespace ui
