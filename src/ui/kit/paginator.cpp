#include "ui/kit/paginator.h"

#include "engine/ui/layout.h"
#include "ui/theme/colors.h"

namespace ui {

namespace {
constexpr float kDot = 24, kActiveDot = 32;
}

Paginator& Paginator::Create(core::Transform& parent, core::SceneObject& pages) {
  RectTransform& rect = RectTransform::Create("Paginator", &parent);
  rect.SetSize({600, kActiveDot});
  rect.GetObject().Add<Row>(StackStyle{.spacing = 20});
  auto& paginator = rect.GetObject().Add<Paginator>();
  auto* swipes = pages.Get<SwipeHandler>();
  (swipes ? *swipes : pages.Add<SwipeHandler>()).OnSwipe.Add<&Paginator::OnSwipe>(&paginator);
  return paginator;
}

void Paginator::Setup(int maxLength, bool isCircular) {
  for (const auto& marker : std::exchange(_pageMarkers, {}))
    if (marker) marker->GetObject().Destroy();
  _isCircular = isCircular;
  _activeIndex = 0;
  if (maxLength < 2) return;
  for (int i = 0; i < maxLength; ++i) {
    auto& marker = RectTransform::Create("dot", &GetTransform()).GetObject().Add<Image>();
    marker.takesTouches = false;
    _pageMarkers.push_back(&marker);
    ShowMarker(i);
  }
}

void Paginator::ShowMarker(int index) {
  const bool isActive = index == _activeIndex;
  const float size = isActive ? kActiveDot : kDot;
  Image& marker = *_pageMarkers[size_t(index)];
  marker.surface = Surface(isActive ? core::Color::White : theme::Pale.WithAlpha(0.5f), size / 2);
  marker.GetRect().SetSize({size, size});
}

void Paginator::RefreshPaginator(int maxLength) {
  Setup(maxLength, _isCircular);
  _lastMoveWrapped = false;
  Moved.Raise(0);
}

void Paginator::MoveNext() {
  if (_activeIndex + 1 < Count())
    MoveToPosition(_activeIndex + 1);
  else if (_isCircular)
    MoveToPosition(0, true);
}

void Paginator::MovePrevious() {
  if (_activeIndex > 0)
    MoveToPosition(_activeIndex - 1);
  else if (_isCircular)
    MoveToPosition(Count() - 1, true);
}

void Paginator::MoveToPosition(int position, bool wrapped) {
  if (position < 0 || position >= Count()) return;
  _lastMoveWrapped = wrapped;
  const int previous = std::exchange(_activeIndex, position);
  ShowMarker(previous);
  ShowMarker(position);
  Moved.Raise(position);
}

void Paginator::OnSwipe(SwipeDirection direction) {
  if (!_enableSwipePagination || !IsRunning()) return;
  if (direction == SwipeDirection::Right) MoveNext();
  if (direction == SwipeDirection::Left) MovePrevious();
}

}  // namespace ui
