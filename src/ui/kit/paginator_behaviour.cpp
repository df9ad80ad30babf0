/*
 * Lays out a row of page dots in which a window of full-size dots moves only as far as it must to
 * contain the current page. SetTotalAmount creates the dots, UpdateCurrentActive moves the window,
 * and ShowDots derives each dot's size, colour and visibility from both.
 */
#include "ui/kit/paginator_behaviour.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/theme/colors.h"

namespace ui {

namespace {

constexpr float kPageDot = 28, kGap = 20;
constexpr float kChosenSize = 1.2f;
constexpr std::array kSizes{1.f, 0.5f, 0.2f};  // by a dot's distance from the full-size ones

}  // namespace

PaginatorBehaviour& PaginatorBehaviour::Create(core::Transform& parent, int32_t maxShownBig) {
  core::SceneObject& object = RectTransform::Create("Paginator", &parent).GetObject();
  object.Add<Row>(StackStyle{.spacing = kGap});
  object.Add<Group>();
  auto& paginator = object.Add<PaginatorBehaviour>();
  paginator._maxShownBig = maxShownBig;
  return paginator;
}

void PaginatorBehaviour::SetTotalAmount(int32_t totalAmount, int32_t indexDefaultActive) {
  if (!_markers.empty()) return;
  for (int32_t i = 0; i < totalAmount; ++i) {
    RectTransform& place = RectTransform::Create("Dot", &GetTransform());
    place.SetSize({kPageDot, kPageDot});
    auto& dot = place.GetObject().Add<Image>();
    dot.surface = Surface(core::Color::White, kPageDot / 2);
    dot.takesTouches = false;
    _markers.push_back(&dot);
  }
  UpdateCurrentActive(indexDefaultActive);
  // Still needed when the default index is out of range, because UpdateCurrentActive then returns
  // before it shows anything.
  ShowDots();
}

void PaginatorBehaviour::UpdateCurrentActive(int32_t index) {
  if (index < 0 || index >= int32_t(_markers.size())) return;
  _current = index;
  // With three big dots from 0, page 3 moves the start to 1, and going back to page 2 leaves it
  // there. _maxShownBig must be at least 1, or the bounds would cross.
  _firstBig = std::clamp(_firstBig, index - _maxShownBig + 1, index);
  ShowDots();
}

void PaginatorBehaviour::ShowDots() {
  for (int32_t i = 0; i < int32_t(_markers.size()); ++i) {
    Image& dot = *_markers[size_t(i)];
    // Places outside the window. With dots 1 to 3 big, dot 4 gets 0.5, dot 5 gets 0.2 and dot 6 is
    // hidden.
    const auto outside = size_t(std::max({0, _firstBig - i, i - (_firstBig + _maxShownBig - 1)}));
    dot.GetObject().SetActive(outside < kSizes.size());
    if (outside >= kSizes.size()) continue;
    dot.GetTransform().SetLocalScale(core::Vector3::One * (i == _current ? kChosenSize : kSizes[outside]));
    dot.color = i == _current ? core::Color::White : theme::Pale.WithAlpha(0.5f);
  }
}

void PaginatorBehaviour::Fade(float alpha) {
  core::TweenTo(*this, GetObject().Get<Group>()->alpha, alpha, 0.3f);
}

}  // namespace ui
