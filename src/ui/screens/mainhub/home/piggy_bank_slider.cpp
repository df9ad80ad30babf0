/*
 * Watches how full the piggy bank is and, after a rise, slides a panel in from the right edge,
 * counts its bar up and slides it out. Present and Update share one check, which compares the bank
 * with _seen; _isAnimating blocks that check while a sequence runs. OnFinished ends a run normally
 * and asks for the popups of the PiggyBank trigger, while Dismiss cuts it short without them.
 */
#include "ui/screens/mainhub/home/piggy_bank_slider.h"

#include "engine/core/tween.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/offers/piggy_bank_widgets.h"

namespace ui {

namespace {

constexpr core::Vector2 kSize{460, 96};
// kStaySeconds includes the count, so the wait after it is 1.6 - 1 = 0.6 s and a full run takes
// 0.3 + 1 + 0.6 + 0.3 = 2.2 s.
constexpr float kTop = 560, kInSeconds = 0.3f, kCountSeconds = 1, kStaySeconds = 1.6f, kOutSeconds = 0.3f;
constexpr int32_t kIncrementSteps = 20;

}  // namespace

PiggyBankSlider::PiggyBankSlider(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _seen(CurrentFilling()) {
  Image& slider =
      theme::CreatePanel(home, {}, Surface({theme::Rgb(0xFFA9C0), theme::Rgb(0xE0527F)}).Border(6));
  slider.GetObject().name = "PiggyBankSlider";
  slider.surface.radii = {48, 0, 48, 0};
  slider.takesTouches = false;
  theme::Pin(slider, {1, 1}, {kSize.x / 2, -kTop - kSize.y / 2}, kSize);
  theme::Pin(theme::CreateIcon(slider, "piggy_bank"), {0, 0.5f}, {66, 6}, {116, 116});
  _progressBar = &theme::Pin(ProgressBarView::Create(slider, {300, 46}), {0, 0.5f}, {290, 0}, {300, 46});
  _slider = &slider.GetRect();
  slider.GetObject().SetActive(false);
}

// A bank that isn't to be displayed counts as 0, so one that appears at 30 percent is a rise from
// 0.
PiggyBankSlider::Filling PiggyBankSlider::CurrentFilling() const {
  const metagame::MetagamePiggyBankCache& bank = *_hub->Services->Caches->PiggyBankCache;
  return {bank.ShouldDisplayPiggyBank() ? bank.GetPercentageFull() : 0, bank.GetState()};
}

// Nothing is recorded during a run or while the hub presents something, so rises add up: 40 to 50
// to 60 behind a popup later plays as 40 to 60. A fall is recorded without a run.
void PiggyBankSlider::Update() {
  if (_isAnimating || _hub->Hub->Presenting()) return;
  const Filling seen = std::exchange(_seen, CurrentFilling());
  if (_seen.Percentage > seen.Percentage) AnimateFill(seen, _seen.Percentage);
}

// The bar keeps the colours that it had before.
void PiggyBankSlider::AnimateFill(const Filling& before, int32_t to) {
  _isAnimating = true;
  _slider->GetObject().SetActive(true);
  _progressBar->Customize(PiggyBankAssets::Load(_hub->Services)->GetAssets(before.State));
  const int32_t from = before.Percentage;
  _progressBar->SetPercentage(from);
  const float y = _slider->Offset().y, out = kSize.x / 2;
  const auto move = [&](float start, float end, float seconds) -> core::Tween& {
    return core::Tween::Run(*_slider, seconds,
                            [slider = _slider, y, start, end](float progress) {
                              slider->SetOffset({core::LerpUnclamped(start, end, progress), y});
                            })
        .Eased(core::Ease::InOutSine);
  };
  // Rounds the progress down to twentieths: from 40 to 60, progress 0.52 gives floor(10.4) / 20 =
  // 0.5 and shows 50. At 1 it lands on `to`.
  const auto count = [bar = _progressBar, from, to](float progress) {
    const float step = std::floor(progress * kIncrementSteps) / kIncrementSteps;
    bar->SetPercentage(from + int32_t(float(to - from) * step));
  };
  core::Sequence::Create(*_slider)
      .Append(move(out, -out, kInSeconds))
      .Append(core::Tween::Run(*_slider, kCountSeconds, count).Eased(core::Ease::Linear))
      .Wait(kStaySeconds - kCountSeconds)
      .Append(move(-out, out, kOutSeconds))
      .Call([self = core::Ref<PiggyBankSlider>(this)] {
        if (self) self->OnFinished();
      });
}

void PiggyBankSlider::OnFinished() {
  _isAnimating = false;
  _slider->GetObject().SetActive(false);
  if (!_hub->Hub->Presenting()) _hub->Popups->PresentAny({MainHubTrigger::PiggyBank});
}

// The slider appears again once there is more in the bank.
void PiggyBankSlider::Dismiss() {
  // _seen moved on when the run began, which is why the rise cut off here isn't played again.
  if (!std::exchange(_isAnimating, false)) return;
  core::Tween::KillAll(*_slider);
  _slider->GetObject().SetActive(false);
}

}  // namespace ui
