/*
 * Shows a strip of text that fades in, rests, fades out, then calls back and destroys itself.
 * Create builds it fully transparent, Setup gives it the text and the callback and hides older
 * strips that it would cover, and Start plays the fades. Setup must come before Start, which takes
 * the resting time from the length of the text.
 */
#include "ui/kit/short_lived_message_view.h"

#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/core/utf8.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {
constexpr float kCome = 0.2f, kRest = 2, kGo = 0.4f;
constexpr float kMaxWidth = 860;
constexpr float kDepth = 40000;  // above everything, including operators' pages
}  // namespace

ShortLivedMessageView& ShortLivedMessageView::Create(std::string name, float height, float secondsPerLetter) {
  ui::Canvas& canvas = ui::Canvas::Create(std::move(name), kDepth);
  Image& strip = theme::CreatePanel(canvas, {}, theme::DarkPanel);
  // The strip and the group below both decline touches, so the screen underneath can still be
  // used.
  strip.takesTouches = false;
  strip.GetRect().SetAnchors({0.5f, height}, {0.5f, height});
  strip.GetRect().FitContent(true, true);
  strip.GetObject().Add<Row>(StackStyle{.padding = Padding::Sides(48, 28)});

  auto& view = canvas.GetObject().Add<ShortLivedMessageView>();
  view._secondsPerLetter = secondsPerLetter;
  view._strip = &strip.GetRect();
  view._group = &canvas.GetObject().Add<Group>();
  view._group->takesTouches = false;
  view._group->alpha = 0;
  view._textMessage = &theme::CreateText(strip, "", theme::Strong(core::Color::White, 50).Wrapped());
  view._textMessage->GetRect().SetHints({.most = {kMaxWidth, -1}});
  return view;
}

void ShortLivedMessageView::Start() {
  // Counts letters rather than bytes. At 0.05 seconds per letter, 60 letters rest for 3 seconds,
  // while 20 letters would need only 1 and so get the least time, 2.
  const float reading = _secondsPerLetter * float(core::utf8::Length(_textMessage->GetText()));
  core::Sequence::Create(*this)
      .Append(core::TweenTo(*_group, _group->alpha, 1, kCome))
      .Wait(std::max(kRest, reading))
      .Append(core::TweenTo(*_group, _group->alpha, 0, kGo))
      .OnEnd([this] { OnFadeOut(); });
}

float ShortLivedMessageView::GetFadeAnimationTime() { return kCome + kRest + kGo; }

void ShortLivedMessageView::Setup(const std::string& message, std::function<void()> callback) {
  Localizer::ApplyLocalization(_textMessage.Get(), LocalizedString(message));
  _callback = std::move(callback);
  ReplaceOthers();
}

// Begins as visible as the messages that it replaces, so that nothing blinks when the same text comes again.
// They stay until their time is over, as callers wait for that.
void ShortLivedMessageView::ReplaceOthers() {
  // The strip's size follows its text, which has just changed. Without this, the overlap test
  // would use the old rectangle.
  RectTransform::UpdateLayouts();
  for (const ShortLivedMessageView* other : core::Scene::FindAll<ShortLivedMessageView>()) {
    // A strip that is already hidden was replaced before, so its alpha no longer says what the
    // player sees.
    if (other == this || !other->_strip->GetObject().IsActive() ||
        !other->_strip->WorldRect().Overlaps(_strip->WorldRect()))
      continue;
    _group->alpha = std::max(_group->alpha, other->_group->alpha);
    // Only the strip is switched off. The other view's own object stays active, so its sequence
    // runs on and its callback still comes.
    other->_strip->GetObject().SetActive(false);
  }
}

void ShortLivedMessageView::OnFadeOut() {
  if (_callback) _callback();
  DestroyView();
}

}  // namespace ui
