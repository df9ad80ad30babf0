/*
 * Builds the serve countdown and shows it as a single text. The text itself stores the number, so
 * reading the countdown means parsing what is on the screen.
 */
#include "presentation/hud/messages/countdown_timer_view.h"

#include "engine/core/text.h"
#include "engine/core/tween.h"
#include "presentation/gameplay_assets_factory.h"
#include "ui/theme/widgets.h"

namespace presentation {

CountdownTimerView& GameplayAssetsFactory::CreateCountdownView() const {
  ui::RectTransform& place = ui::RectTransform::Create("CountdownView", nullptr);
  auto& view = place.GetObject().Add<CountdownTimerView>();
  // The first text must be a number too, because SetCountdown parses it before its first change.
  view._countdownText = &ui::theme::CreateText(place, "0", ui::theme::GoldTitle(110));
  view.SetVisible(false);
  return view;
}

int32_t CountdownTimerView::Countdown() const {
  return core::ParseNumber<int32_t>(_countdownText->GetText()).value();
}

void CountdownTimerView::SetCountdown(int32_t seconds) {
  // Setting the same second again must not restart the animation.
  if (seconds == Countdown()) return;
  _countdownText->SetText(std::to_string(seconds));
  core::Transform& number = _countdownText->GetTransform();
  // The new number starts at 1.6 times its size and shrinks to normal in 0.3 seconds.
  number.SetLocalScale(core::Vector3::One * 1.6f);
  core::TweenLocalScale(number, core::Vector3::One, 0.3f);
}

bool CountdownTimerView::Visible() const { return _countdownText->GetObject().IsActiveSelf(); }
void CountdownTimerView::SetVisible(bool visible) { _countdownText->GetObject().SetActive(visible); }

}  // namespace presentation
