/*
 * Draws a vertical bar with layered stretches for the stroke, the swipe and the lost or
 * unreachable speeds, plus a word that rates the swipe. Setters only move or tint parts built in
 * Awake. The last ratio and colour are also kept, because the verdict is made from them when the
 * swipe ends. Show and Hide switch the whole object, with Hide delayed so that the result can
 * still be read.
 */
#include "presentation/input/swipe_speed_bar.h"

#include "engine/core/routine.h"
#include "engine/core/tween.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/swipe_trail.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Color;
using core::Vector2;

namespace {

namespace theme = ui::theme;

constexpr Vector2 kSize{44, 460}, kPlace{70, 120};  // `kPlace`: from the middle of the left edge
constexpr float kHideDelay = 0.5f;

// Lets a part cover a stretch of the bar.
void Span(ui::Image& part, float from, float to) {
  // Anchors are shares of the parent's size, so no pixel heights are needed. Values are clamped,
  // so 1.2 ends at the top, and equal ends give an empty stretch.
  theme::RectOf(part).SetAnchors({0, core::Clamp01(from)}, {1, core::Clamp01(to)});
  theme::RectOf(part).SetOffsets({}, {});
}

}  // namespace

SwipeSpeedBar& GameplayAssetsFactory::CreateSwipeSpeedBar() const {
  return core::SceneObject::Create<ui::RectTransform>("SwipeSpeedBar").Add<SwipeSpeedBar>();
}

void SwipeSpeedBar::Awake() {
  ui::RectTransform& bar = theme::RectOf(*this);
  bar.SetAnchors({0, 0.5f}, {0, 0.5f});
  bar.SetSize(kSize);
  bar.SetOffset(kPlace);
  ui::Image& back = theme::CreatePanel(*this, kSize, ui::Surface(theme::Shade.WithAlpha(0.7f), 12).Border(4));
  const auto part = [&](const char* name, Color color) {
    ui::Image& image = theme::CreatePanel(back, kSize, ui::Surface(color, 8));
    image.GetObject().name = name;
    Span(image, 0, 0);
    return &image;
  };
  _imageBarVazada = part("swipe", Color::White.WithAlpha(0.3f));
  _imageBar = part("stroke", Color::White);
  _hachuratedBar = part("lost", {0.85f, 0.19f, 0.24f, 0.8f});
  _hachuratedBarTop = part("unreachable", {0.85f, 0.19f, 0.24f, 0.45f});
  _textFeedback = &theme::CreateText(*this, "", theme::Title(64));
  theme::Place(*_textFeedback, {150, 0}, {300, 100});
  _textFeedback->GetObject().SetActive(false);
  HideHachurated();
  GetObject().SetActive(false);
}

void SwipeSpeedBar::Show() {
  GetObject().SetActive(true);
  // Cancels a pending hide, which would otherwise switch the bar off shortly after it was shown
  // again.
  StopRoutines();
  SetRatio(0, 0);
  HideHachurated();
}

void SwipeSpeedBar::Hide() {
  // Callers may repeat this in every frame: a running countdown is not started again, and an
  // inactive bar needs none.
  if (_hiding || !GetObject().IsActive()) return;
  _hiding = StartRoutine(core::CallAfter(kHideDelay, [this] {
    HideHachurated();
    GetObject().SetActive(false);
  }));
}

void SwipeSpeedBar::HideHachurated() {
  _hachuratedBar->GetObject().SetActive(false);
  _hachuratedBarTop->GetObject().SetActive(false);
}

void SwipeSpeedBar::SetRatio(float ratio, float vazadoRatio) {
  // Kept as given, without the clamping in Span, for the verdict.
  _ratio = ratio;
  Span(*_imageBar, 0, ratio);
  Span(*_imageBarVazada, 0, vazadoRatio);
}

void SwipeSpeedBar::SetColor(Color color) {
  _color = color;
  _imageBar->SetFill(color);
}

void SwipeSpeedBar::SetHachuratedRatio(float nssUsed, float nssOriginal) {
  _hachuratedBar->GetObject().SetActive(true);
  Span(*_hachuratedBar, nssUsed, nssOriginal);
}
void SwipeSpeedBar::SetHachuratedRatioTop(float topPercentage) {
  _hachuratedBarTop->GetObject().SetActive(true);
  // Measured from the top: 0.2 hatches the stretch from 0.8 to 1, and 0 leaves it empty.
  Span(*_hachuratedBarTop, 1 - topPercentage, 1);
}
void SwipeSpeedBar::HideHachuratedRatioTop() { _hachuratedBarTop->GetObject().SetActive(false); }

const char* SwipeSpeedBar::Verdict(float ratio) {
  // Limits are exclusive and compared as doubles. A float of 0.95 lies just below the limit and
  // gives "Hard!", while a float of 0.8 lies just above its limit and gives "Hard!" too.
  const double exact = ratio;
  return exact > 0.95 ? "Max!" : exact > 0.8 ? "Hard!" : exact > 0.6 ? "Soft!" : "Lob!";
}

void SwipeSpeedBar::TriggerFeedback() {
  constexpr float fade = 0.3f, grow = 0.2f;
  ui::Text& text = *_textFeedback;
  text.SetText(Verdict(_ratio));
  // The colour is captured now, so a later SetColor does not tint a word already on show.
  const auto show = [&text, color = HalfSaturated(_color)](float alpha) {
    text.look.fill = color.WithAlpha(alpha);
    text.look.outlineColor.a = alpha;
  };
  show(0);
  text.GetTransform().SetLocalScale({});
  text.GetObject().SetActive(true);
  // Stops the sequence of an earlier swipe, which could otherwise fade out or deactivate the new
  // word.
  core::Tween::KillAll(text);
  // The word fades in until 0.3 seconds while growing until 0.2, holds until 0.6, fades out until
  // 0.9 and is then deactivated.
  core::Sequence::Create(text)
      .Append(core::Tween::Run(text, fade, show))
      .Join(core::TweenLocalScale(text.GetTransform(), core::Vector3::One, grow).Eased(core::Ease::OutBack))
      .Insert(2 * fade, core::Tween::Run(text, fade, [show](float t) { show(1 - t); }))
      .Call([&text] { text.GetObject().SetActive(false); });
}

}  // namespace presentation
