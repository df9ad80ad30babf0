/*
 * Keeps one dot for each page and redraws dots through ShowBullet, which compares an index with
 * the selected page to choose size and color.
 */
#include "ui/kit/bullet_group_view.h"

#include "engine/ui/layout.h"
#include "ui/theme/colors.h"

namespace ui {

constexpr float kDot = 24, kActiveDot = 32;

BulletGroupView& BulletGroupView::Create(core::Transform& parent, std::string name) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent);
  rect.SetSize({600, kActiveDot});
  rect.GetObject().Add<Row>(StackStyle{.spacing = 20});
  return rect.GetObject().Add<BulletGroupView>();
}

void BulletGroupView::SetPagesNumber(int pages) {
  // The list is emptied first, and dots that are already gone are skipped.
  for (const auto& bullet : std::exchange(_bullets, {}))
    if (bullet) bullet->GetObject().Destroy();
  // Reset before the loop, so that ShowBullet draws dot 0 as the active one.
  _selectedPage = 0;
  for (int i = 0; i < pages; ++i) {
    auto& bullet = RectTransform::Create("dot", &GetTransform()).GetObject().Add<Image>();
    bullet.takesTouches = false;
    _bullets.push_back(&bullet);
    ShowBullet(i);
  }
}

void BulletGroupView::SetSelected(int index) {
  // An index out of range leaves the selection as it was; with no pages, every index is out of
  // range.
  if (index < 0 || index >= PagesNumber()) return;
  // The selection changes before either dot is redrawn, or the previous one would still be drawn
  // as active.
  const int previous = std::exchange(_selectedPage, index);
  ShowBullet(previous);
  ShowBullet(index);
}

void BulletGroupView::ShowBullet(int index) {
  const bool isActive = index == _selectedPage;
  const float size = isActive ? kActiveDot : kDot;
  Image& bullet = *_bullets[size_t(index)];
  bullet.surface = Surface(isActive ? core::Color::White : theme::Pale.WithAlpha(0.5f), size / 2);
  bullet.GetRect().SetSize({size, size});
}

}  // namespace ui
