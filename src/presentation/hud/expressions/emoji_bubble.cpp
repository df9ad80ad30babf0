/*
 * Builds and drives the bubble that shows one sprite, for an emoji or a forfeit. Create makes the
 * objects once; ApplySetup then lays them out for a side and SetScale sizes them. Both public ways
 * to show a sprite end in Show, which dresses the image before ShowAnew.
 */
#include "presentation/hud/expressions/emoji_bubble.h"

#include "engine/ui/image.h"
#include "presentation/hud/expressions/bubble_position_calculator.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Color;
using ui::RectTransform;

EmojiBubble& EmojiBubble::Create() {
  constexpr core::Vector2 size{152, 142};
  RectTransform& root = RectTransform::Create("EmojiBubble", nullptr);
  root.SetSize(size);
  root.GetObject().SetActive(false);
  auto& bubble = root.GetObject().Add<EmojiBubble>();

  ui::Image& body = ui::theme::CreatePanel(root, size, ui::theme::Tooltip);
  body.takesTouches = false;
  bubble._background = &body.GetRect();
  bubble._triangle = &ui::theme::CreateIcon(body, "bubble_tip", 84).GetRect();
  bubble._emoji = &ui::theme::CreateIcon(body, "", 116);
  return bubble;
}

// Scales the background rather than the root. The triangle and the emoji are created inside the
// background, so they grow with it.
void EmojiBubble::SetScale(float scale) { _background->SetLocalScale({scale, scale, 1}); }

void EmojiBubble::ShowEmoji(std::shared_ptr<ui::Sprite> sprite) { Show(std::move(sprite), 1, Color::White); }
void EmojiBubble::ShowForfeit(std::shared_ptr<ui::Sprite> sprite) {
  Show(std::move(sprite), 0.75f, ui::theme::Navy);
}

// The one image is reused, so each call sets all three values. After a forfeit at 0.75 in navy, an
// emoji must return to 1 and white.
void EmojiBubble::Show(std::shared_ptr<ui::Sprite> sprite, float scale, Color color) {
  _emoji->sprite = std::move(sprite);
  _emoji->color = color;
  _emoji->GetTransform().SetLocalScale({scale, scale, 1});
  ShowAnew();
}

void EmojiBubble::ApplySetup(const EmojiBubbleSetup& setup) {
  Root().SetPivot(setup.rootPivot);
  Root().SetAnchors(setup.rootAnchorMin, setup.rootAnchorMax);
  Root().SetOffset(setup.rootAnchoredPosition);
  _background->SetPivot(setup.backgroundPivot);
  _background->SetAnchors(setup.backgroundAnchorMin, setup.backgroundAnchorMax);
  _background->SetOffset(setup.backgroundAnchoredPosition);
  _triangle->SetRotation(setup.triangleRotation);
  _triangle->SetOffset({setup.triangleAnchoredPosition.x, setup.triangleAnchoredPosition.y});
}

}  // namespace presentation
