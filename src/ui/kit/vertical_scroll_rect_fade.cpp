/*
 * Lays two gradient strips over the scroll view's parent and updates their opacity in each
 * LateUpdate from the distance hidden above and below. Both begin transparent.
 */
#include "ui/kit/vertical_scroll_rect_fade.h"

#include "ui/theme/widgets.h"

namespace ui {

VerticalScrollRectFade& VerticalScrollRectFade::Create(const ScrollView& scroll, core::Color shade,
                                                       float height) {
  RectTransform& rect = RectTransform::Create("Fades", scroll.GetTransform().Parent());
  rect.Fill();
  auto& fade = rect.GetObject().Add<VerticalScrollRectFade>();
  fade._scroll = &scroll;
  // `edge` is 1 for the top and 0 for the bottom. As both anchor and pivot, it keeps the strip
  // inside the parent, along that edge.
  const auto add = [&](float edge, const Fill& fill) {
    Image& image = theme::CreatePanel(rect, {}, Surface(fill));
    image.takesTouches = false;
    image.color.a = 0;
    image.GetRect().SetAnchors({0, edge}, {1, edge});
    image.GetRect().SetPivot({0.5f, edge});
    image.GetRect().SetSizeDelta({0, height});
    return &image;
  };
  fade._topScrollFade = add(1, {shade, shade.WithAlpha(0)});
  fade._bottomScrollFade = add(0, {shade.WithAlpha(0), shade});
  return fade;
}

void VerticalScrollRectFade::CreateForPage(const ScrollView& scroll) {
  theme::RectOf(Create(scroll, theme::Navy)).Fill(-theme::BeyondWindow, 0, -theme::BeyondWindow, 0);
}

void VerticalScrollRectFade::LateUpdate() {
  if (!_scroll) return;
  const float position = _scroll->Position().y, end = _scroll->End().y;
  const auto opacity = [this](float hidden) {
    // By default, 20 hidden units give 0.4, and 50 or more give 1. Negative distances, from
    // pulling past an end, give 0. A setting of 0 avoids the division and switches at once.
    const float share = ScrolledDistanceToSetShadowToMaxOpacity > 0
                            ? hidden / ScrolledDistanceToSetShadowToMaxOpacity
                            : float(hidden > 0);
    return std::clamp(MaxOpacity * share, 0.f, 1.f);
  };
  _topScrollFade->color.a = opacity(position);
  _bottomScrollFade->color.a = opacity(end - position);
}

}  // namespace ui
