/*
 * Builds a bubble with an arrow, which grows on Show and shrinks on Hide. Create leaves it
 * inactive but already listening for presses, which count only once Show has activated it. A press
 * outside the ignored transforms leads to Hide, which raises Hidden and then destroys the object,
 * so each tooltip serves once. `_isMoving` is shared by both animations.
 */
#include "ui/kit/tooltip_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointers.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Vector3;

TooltipView& TooltipView::Create(theme::Parent explained, float width) {
  RectTransform& tip = RectTransform::Create("Tooltip", &explained.transform);
  // An empty rectangle at the widget's top centre. The arrow and the bubble are placed relative to
  // it, and the scaling in Show and Hide acts on it.
  tip.SetAnchors({0.5f, 1}, {0.5f, 1});
  tip.SetSize({0, 0});
  tip.SetHints({.ignored = true});
  auto& view = tip.GetObject().Add<TooltipView>();

  // A square turned by 45 degrees stands on its corner. The part outside the bubble serves as the
  // arrow.
  Image& arrow =
      theme::Pin(theme::CreatePanel(tip, {}, Surface(theme::Tooltip).Round(8)), {0.5f, 0}, {0, 34}, {44, 44});
  arrow.GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, 45}));
  view._arrow = &arrow;
  Image& bubble = theme::CreatePanel(tip, {width, 100}, theme::Tooltip);
  bubble.GetRect().SetPivot({0.5f, 0});
  bubble.GetRect().SetOffset({0, 32});
  bubble.GetRect().FitContent(false, true);
  bubble.GetObject().Add<Column>(
      StackStyle{.spacing = 12, .padding = Padding::Sides(32, 26), .stretch = true});
  view._tooltip = &bubble;
  view.AddIgnoreTouch(bubble.GetTransform());

  view._header = &theme::CreatePanel(bubble, {}, {});
  view._header->GetObject().Add<Row>(StackStyle{.spacing = 16, .align = 0});
  theme::CreateIcon(theme::CreatePanel(*view._header, {64, 64}, {}), "info", 48);
  theme::CreateText(*view._header, "", theme::Strong(theme::Ink, 42));
  // Stays hidden until SetupHeader fills it, so a plain tooltip has no empty row.
  view._header->GetObject().SetActive(false);
  view._tooltipText = &theme::CreateText(bubble, "", theme::Plain(theme::SoftInk, 36).Wrapped());

  tip.GetObject().SetActive(false);
  Pointers::Pressed.Add<&TooltipView::OnPressed>(&view);
  return view;
}

TooltipView& TooltipView::CreateOutside(theme::Parent screen, const core::Transform& explained, float width) {
  RectTransform& place = RectTransform::Create("TooltipPlace", &screen.transform);
  place.SetSize({0, 40});
  place.SetPosition(explained.Position());
  TooltipView& tooltip = Create(place, width);
  // The tooltip is a child of `place`, which would otherwise stay behind on the screen.
  tooltip.Own(
      tooltip.Hidden.Add([place = core::Ref<core::Transform>(&place)] { place->GetObject().Destroy(); }));
  return tooltip;
}

void TooltipView::OpenDownwards() {
  // Mirrors the values from Create: the anchors go to the lower edge, the offsets change sign, and
  // the pivot at the top lets the bubble grow downwards.
  theme::RectOf(*this).SetAnchors({0.5f, 0}, {0.5f, 0});
  _arrow->GetRect().SetOffset({0, -34});
  RectTransform& bubble = _tooltip->GetRect();
  bubble.SetPivot({0.5f, 1});
  bubble.SetOffset({0, -32});
}

void TooltipView::AddChoices(std::span<const Choice> choices) {
  for (const Choice& choice : choices) {
    AnimatedButton& button = CreateTextButton(*_tooltip, choice.TextKey, choice.TextKey);
    button.Own(button.Clicked.Add([this, choose = choice.Choose] {
      Hide();
      choose();
    }));
  }
}

void TooltipView::Setup(const LocalizedString& text) {
  Localizer::ApplyLocalization(_tooltipText.Get(), text);
}

void TooltipView::SetupHeader(std::shared_ptr<Sprite> icon, const theme::Tone& tone,
                              const LocalizedString& name) {
  // Relies on the order in which Create adds them: first the icon's disc, then the text.
  const core::Siblings& parts = _header->GetTransform().Children();
  Image& disc = *parts[0].GetObject().Get<Image>();
  disc.surface = Surface(tone.Fill(), 32);
  theme::IconOf(disc).sprite = std::move(icon);
  Localizer::ApplyLocalization(parts[1].GetObject().Get<Text>(), name);
  _header->GetObject().SetActive(true);
}

void TooltipView::Show(std::function<void()> callback) {
  GetObject().SetActive(true);
  // A call while the tooltip opens or closes ends here, and its callback is dropped.
  if (std::exchange(_isMoving, true)) return;
  // Must come before the scale is set to zero, because it measures the bubble's extent in the
  // world.
  KeepOnScreen();
  GetTransform().SetLocalScale(Vector3::Zero);
  TweenLocalScale(GetTransform(), Vector3::One, 0.2f)
      .Eased(core::Ease::OutBack)
      .InRealTime()
      .OnEnd([=, this] {
        _isMoving = false;
        if (callback) callback();
      });
}

// The explained widget may be at the screen's edge. The bubble then moves inwards, and only the arrow stays
// in place.
void TooltipView::KeepOnScreen() {
  constexpr float margin = 24;
  core::Transform* root = &GetTransform();
  while (root->Parent()) root = root->Parent();
  RectTransform::UpdateLayouts();
  RectTransform& bubble = _tooltip->GetRect();
  const core::Rect screen = RectTransform::Of(root)->WorldRect(), area = bubble.WorldRect();
  const float left = screen.x + margin - area.x, right = screen.XMax() - margin - area.XMax();
  // With a screen from 0 to 1000, a bubble from -50 to 510 has left = 74 and moves by 74; one from
  // 600 to 1160 has right = -184 and moves by -184. If neither edge is crossed, it stays at 0. If
  // both are, the left one wins.
  const float way = left > 0 ? left : std::min(right, 0.f);
  bubble.SetOffset({RectTransform::Of(bubble.Parent())->IsMirrored() ? -way : way, bubble.Offset().y});
}

void TooltipView::Hide() {
  if (!GetObject().IsActive()) return;
  _isMoving = true;
  core::Tween::KillAll(GetTransform());  // the tooltip may still be opening
  TweenLocalScale(GetTransform(), Vector3::Zero, 0.12f).InRealTime().OnEnd([this] {
    // A listener of Hidden may destroy the tooltip, as the one from CreateOutside does through the
    // parent, so this is checked before the object is used again.
    const core::Ref<TooltipView> self(this);
    Hidden();
    if (self) GetObject().Destroy();
  });
}

void TooltipView::OnPressed(const Pointer& pointer) {
  if (!GetObject().IsActive()) return;
  std::vector<Graphic*> hit;
  Pointers::AllAt(pointer.place, hit);
  for (const Graphic* graphic : hit)
    for (const auto& ignored : _ignoreTouch)
      if (ignored && graphic->GetTransform().IsChildOf(*ignored)) return;
  Hide();
}

}  // namespace ui
