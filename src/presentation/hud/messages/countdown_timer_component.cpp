/*
 * Forwards the match's countdown component to its Visual, which must be set before the first call,
 * since it is used without a check.
 */
#include "match/model/components/countdown_timer_component.h"

#include "presentation/hud/messages/countdown_timer.h"

namespace match {

int32_t CountdownTimerComponent::Countdown() const { return Visual->Countdown(); }
void CountdownTimerComponent::SetCountdown(int32_t seconds) { Visual->SetCountdown(seconds); }
bool CountdownTimerComponent::Visible() const { return Visual->Visible(); }
void CountdownTimerComponent::SetVisible(bool visible) { Visual->SetVisible(visible); }

}  // namespace match
