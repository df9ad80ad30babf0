#include "ui/screens/endmatch/rematch_button.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "presentation/hud/messages/capitals.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Vector3;
using theme::ButtonStyle;

RematchButton& RematchButton::Create(theme::Parent parent) {
  AnimatedButton& button = CreateTextButton(parent, "Rematch", "", ButtonStyle::Blue);
  auto& view = button.GetObject().Add<RematchButton>();
  view._button = &button;
  Localizer::ApplyLocalization(&theme::CaptionOf(button), presentation::InCapitals("end_match_rematch"));
  button.OverrideOriginalScale(Vector3::One);  // the button grows as it appears
  button.Clicked.Add<&RematchButton::Clicked>(&view);
  button.GetObject().Add<Group>();

  Image& disc = theme::CreatePanel(button, {}, Surface(ButtonStyle::Blue.line, 100));
  disc.takesTouches = false;
  theme::Pin(disc, {1, 0.5f}, {-81, 4}, {96, 96});
  view._clock = &theme::CreateIcon(disc, "ring", 92);
  view._clock->type = Image::Type::Filled;
  view._timerText = &theme::CreateText(disc, "", theme::Strong(core::Color::White, 38));
  view._timerText->GetRect().Fill(14, 0, 14, 0);
  return view;
}

void RematchButton::SetupTimer(float seconds) {
  _time = _timer = seconds;
  ShowTimer();
}

void RematchButton::ShowTimer() {
  _clock->fillAmount = _timer / _time;
  Localizer::ApplyLocalization(_timerText.Get(), "second_abbreviation", {int32_t(std::ceil(_timer))});
}

void RematchButton::StartCountdown() {
  core::Tween::KillAll(*this);
  core::TweenTo(*this, _timer, 0, _timer)
      .Eased(core::Ease::Linear)
      .OnStep([this] { ShowTimer(); })
      .OnEnd([this] { TimerFinished(); });
}

void RematchButton::SetActive(bool isActive, bool saysWhyNot) {
  _timerText->GetTransform().Parent()->GetObject().SetActive(isActive);
  theme::CaptionOf(*_button).GetRect().Fill(24, 8, isActive ? 140 : 24, 8);  // leaves room for the clock
  theme::Dress(*_button, isActive ? ButtonStyle::Blue : ButtonStyle::Grey);
  _button->SetInteractable(isActive || saysWhyNot);
}

void RematchButton::Hide() {
  constexpr float seconds = 0.3f;
  auto& group = *GetObject().Get<Group>();
  core::Tween::KillAll(group);
  core::TweenTo(group, group.alpha, 0, seconds).OnEnd([this] { GetObject().SetActive(false); });
}

void RematchButton::Return() {
  auto& group = *GetObject().Get<Group>();
  core::Tween::KillAll(group);
  group.alpha = 1;
  GetObject().SetActive(true);
  SetupTimer(_time);
}

MessageBalloon& MessageBalloon::Create(theme::Parent parent) {
  Image& balloon = theme::CreatePanel(parent, Size, theme::Tooltip);
  balloon.takesTouches = false;
  theme::Pin(theme::CreateIcon(balloon, "bubble_tip"), {0.5f, 0}, {20, 2}, {76, 76});
  theme::CreateText(balloon, "", theme::Strong(theme::Rgb(0x1558C8), 44)).GetRect().Fill(20, 8, 20, 8);
  balloon.GetObject().SetActive(false);
  return balloon.GetObject().Add<MessageBalloon>();
}

// No-op if the balloon already shows this message.
void MessageBalloon::Show(const LocalizedString& message) {
  constexpr float seconds = 0.2f, punch = 1.1f;
  Text& text = theme::CaptionOf(*this);
  const FormattedLocalizedString prepared = Localizer::Format(&text, message);
  if (text.GetText() == prepared.Text) return;
  Localizer::ApplyLocalization(&text, prepared);
  GetObject().SetActive(true);
  core::Transform& frame = GetTransform();
  frame.SetLocalScale(Vector3::One * 0.1f);
  core::Sequence::Create(*this)
      .Append(core::TweenLocalScale(frame, Vector3::One, seconds).Eased(core::Ease::InCirc))
      .Append(core::TweenLocalScale(frame, Vector3::One * punch, seconds / 2))
      .Append(core::TweenLocalScale(frame, Vector3::One, seconds / 2));
}

}  // namespace ui
