/*
 * Runs one spin on screen and tells through Finished how it ended: true once the reward has been
 * collected, false after leaving or an error. The controller connects the view's texts and
 * buttons, the wheel's animations and the input handler. Present starts the animation, a serve
 * takes the buttons away and requests the spin, and the result goes to the animation so that the
 * wheel can stop. When the animation reports the end of the spin, the reward popup opens over this
 * screen.
 */
#include "ui/screens/wheel/wheel_gameplay.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/wheel_cache.h"
#include "net/metagame/i_metagame_client.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/tutorial/swiping_hand.h"
#include "ui/screens/wheel/ace_wheel_animations.h"
#include "ui/screens/wheel/wheel_collect_reward.h"
#include "ui/screens/wheel/wheel_gameplay_input_handler.h"
#include "ui/screens/wheel/wheel_popups.h"
#include "ui/screens/wheel/wheel_reports.h"
#include "ui/support/connection_ui_handler.h"

namespace ui {

using analytics::RudaraAnalytics;
using core::Vector3;

// The view

WheelGameplayView& WheelGameplayView::Create(bool isLeftHanded) {
  auto& view = Canvas::Create("WheelGameplayView").GetObject().Add<WheelGameplayView>();
  RectTransform& buttons = RectTransform::Create("Buttons", &view.GetTransform());
  buttons.Fill();
  // The group lets DisableButtonsOnServe fade and block whatever stands in it with one change.
  view._buttons = &buttons.GetObject().Add<Group>();
  auto& leave = theme::CreateIconButton<AnimatedButton>(buttons, "back");
  leave.GetObject().name = "Leave";
  leave.SoundType = ButtonSoundType::Back;
  theme::Pin(leave, {0, 1}, {theme::Margin + theme::BackWidth / 2, -150},
             {theme::BackWidth, theme::BackWidth});
  leave.Clicked.Add<&WheelGameplayView::LeaveClicked>(&view);

  view._count = &theme::CreateText(view, "", theme::GoldTitle(420));
  theme::Place(*view._count, {0, -60}, {900, 520});
  // The count, the messages and the hand are built hidden, and the methods below switch them on
  // when their moment comes.
  view._count->GetObject().SetActive(false);
  view._serveMessage = &CreateLocalizedText(view, "wheel_good_luck", theme::GoldTitle(120));
  theme::Pin(*view._serveMessage, {0.5f, 0.35f}, {}, {1040, 170});  // between wheel and button
  view._serveMessage->GetObject().SetActive(false);
  view._tutorial = &theme::CreatePanel(view, {}, theme::DarkPanel);
  theme::Pin(*view._tutorial, {0.5f, 1}, {0, -340}, {960, 200});
  CreateLocalizedText(*view._tutorial, "wheel_tutorial", theme::Title(72).Wrapped())
      .GetRect()
      .Fill(30, 10, 30, 10);
  view._tutorial->GetObject().SetActive(false);
  view._hand = &SwipingHand::Create(view);
  theme::RectOf(*view._hand).SetOffset({isLeftHanded ? -400.f : 270.f, -860});  // beside button and player
  view._hand->GetObject().SetActive(false);
  return view;
}

void WheelGameplayView::Count(int32_t left) {
  _count->GetObject().SetActive(true);
  _count->SetText(std::to_string(left));
  core::Transform& place = _count->GetTransform();
  place.SetLocalScale(Vector3::One * 1.8f);
  // Ends the previous number's sequence. If it were still running, its last steps would shrink and
  // hide the new number.
  core::Tween::KillAll(*_count);
  // A number is visible for 0.3 + 0.45 + 0.2 = 0.95 s: it drops from 1.8 times its size to normal,
  // rests, then shrinks away.
  core::Sequence::Create(*_count)
      .Append(core::TweenLocalScale(place, Vector3::One, 0.3f).Eased(core::Ease::OutBack))
      .Wait(0.45)
      .Append(core::TweenLocalScale(place, {}, 0.2f).Eased(core::Ease::InBack))
      .Call([this] { _count->GetObject().SetActive(false); });
}

void WheelGameplayView::ToggleTutorial(bool active) {
  _hand->GetObject().SetActive(active);
  _tutorial->GetObject().SetActive(active);
}

// Stays for as long as the ball flies and the wheel begins to slow down.
void WheelGameplayView::ShowServeMessage() {
  _serveMessage->GetObject().SetActive(true);
  core::Transform& place = _serveMessage->GetTransform();
  // Starts from nothing, so the text does not flash at full size before the tween's first step.
  // The whole sequence takes 0.4 + 1.6 + 0.3 = 2.3 s.
  place.SetLocalScale({});
  core::Sequence::Create(*_serveMessage)
      .Append(core::TweenLocalScale(place, Vector3::One, 0.4f).Eased(core::Ease::OutBack))
      .Wait(1.6)
      .Append(core::TweenLocalScale(place, {}, 0.3f).Eased(core::Ease::InBack));
}

void WheelGameplayView::DisableButtonsOnServe() {
  // Touches stop at once, while the fade takes a second. The buttons are switched off after it,
  // not before, or there would be no fade to see.
  _buttons->takesTouches = false;
  core::TweenTo(*_buttons, _buttons->alpha, 0, 1).OnEnd([this] { _buttons->GetObject().SetActive(false); });
}

// The screen

WheelGameplayViewController::WheelGameplayViewController(const Services& services,
                                                         std::shared_ptr<const liveops::WheelMetadata> wheel,
                                                         const WheelLook& look, const assets::Look& server)
    : ViewControllerImplementation(WheelGameplayView::Create(server.LeftHanded)),
      _services(services),
      _wheel(std::move(wheel)),
      _wheelAnimations(&AceWheelAnimations::Create(look, server)) {
  using Self = WheelGameplayViewController;
  // The prizes are put on the wheel here, before Present can start the animation.
  _wheelAnimations->Stage().Face->Setup(_services, look, *_wheel);
  _wheelAnimations->Counted.Add<&WheelGameplayView::Count>(&TView());
  _wheelAnimations->IntroRotationCompleted.Add<&Self::ShowTutorial>(this);
  _wheelAnimations->ServeCompleted.Add<&WheelGameplayView::ShowServeMessage>(&TView());
  _wheelAnimations->SpinCompleted.Add<&Self::OnCompleteWheelSpin>(this);
  const configuration::WheelConfiguration& config =
      _services->Configuration->RemoteConfiguration().LiveopsSDKConfiguration.WheelConfiguration;
  auto& input = WheelGameplayInputHandler::Create(*_wheelAnimations, _services->Configuration);
  input.SetSwipeConfigurations(config.MinSwipeAngle, config.MinSwipeUnits);
  input.ServeInput.Add<&Self::OnServe>(this);
  // Tells the input handler when a swipe is not meant for the wheel: this screen is gone, another
  // one lies over it, or the connection handler is asking something. The lambda may outlive the
  // screen, so it holds a reference that it can check.
  input.IsCovered = [self = core::Ref<WheelGameplayViewController>(this)] {
    if (!self || self->Presenting()) return true;
    const auto& connection = self->_services->ConnectionUiHandler;
    return connection && connection->IsAsking();
  };
  _inputHandler = &input;
  TView().LeaveClicked.Add<&Self::Back>(this);
  // The wheel is created apart from this view's canvas, so it has to be removed when the view
  // ends. It may be gone already, hence the check.
  TView().Own(TView().Ending.Add([wheel = _wheelAnimations] {
    if (!wheel) return;
    wheel->GetObject().SetActive(false);  // the next screen already shows in this frame
    wheel->GetObject().Destroy();
  }));
  _services->MetagameClient->Handler()->Disconnected.Add<&Self::OnMetagameDisconnected>(this);
}

void WheelGameplayViewController::Present() {
  // Present can run again, for example after the question whether to leave is closed. The intro
  // must not start over then.
  if (!std::exchange(_hasBegun, true)) _wheelAnimations->Setup();
}

// Goes through the input handler, which was given the animations. OnServe requests the spin but
// does not itself start the serve on the stage.
void WheelGameplayViewController::Serve() { _inputHandler->OnServeInput(); }

void WheelGameplayViewController::OnServe() {
  // From here on Back does nothing, so the player can't walk out on a spin that is under way.
  _canTryLeave = false;
  TView().ToggleTutorial(false);
  TView().DisableButtonsOnServe();
  if (PresentedViewController()) DismissPresentedViewController(true);  // the question whether to leave
  CallSpin().Forget();
}

core::Task<> WheelGameplayViewController::CallSpin() {
  // While this is set, OnMetagameDisconnected keeps quiet. After a failure it stays set, so one
  // broken connection is not reported twice.
  _isSpinning = true;
  const auto spinning = _services->Caches->WheelCache->WheelModule()->Spin(_wheel->Id);
  co_await spinning.Ended();
  if (spinning.HasSucceeded()) {
    _isSpinning = false;
    // Stored before the animation learns the result, because OnCompleteWheelSpin reads _spin
    // without checking it.
    _spin = spinning.Get();
    _wheelAnimations->OnReceiveSpinResultFromBackend(
        _spin->DrawnIndex, _spin->RewardedWedge.Type == liveops::WedgeType::Special);
    co_return;
  }
  spinning.Forget();
  ReportWheel(_services, *_wheel, &RudaraAnalytics::WheelError, "wheel_server_error");
  // After a failed call the wheels known here may differ from the back end's. They are marked as
  // such and fetched again, without making the player wait for it.
  _services->Caches->WheelCache->SetWheelDesync();
  _services->Caches->WheelCache->UpdateWheelsAsync({}).Forget();
  Apologize();
}

void WheelGameplayViewController::Apologize() {
  // The callback holds a copy of _finished and not the screen, so it can complete the task
  // whatever has become of the screen. The false makes WheelController take the player home.
  ShowToast(_services, "generic_request_error", {}, [finished = _finished] { finished.Complete(false); });
}

void WheelGameplayViewController::OnCompleteWheelSpin() {
  // The result is in and the wheel has stopped, so a lost connection is no longer reported as an
  // error of the wheel.
  _services->MetagameClient->Handler()
      ->Disconnected.Remove<&WheelGameplayViewController::OnMetagameDisconnected>(this);
  std::shared_ptr<WheelCollectRewardPopupViewController> popup;
  try {
    // The constructor also builds the prize's card, so a prize that can't be drawn fails here,
    // before anything is presented.
    popup = core::Make<WheelCollectRewardPopupViewController>(_services, _wheel, *_spin);
  } catch (const std::exception& error) {
    logging::Error(error, "The wheel's prize can't be shown");  // a newer back end may give unknown prizes
    return Apologize();
  }
  TView().Own(
      popup->RewardCollectionFinished.Add([finished = _finished, popup = core::Ref<ViewController>(popup)] {
        if (popup) popup->SelfDismiss();
        finished.Complete(true);
      }));
  PresentViewController(popup);
}

void WheelGameplayViewController::Back() {
  // Ignored after the serve, and while another screen is open over this one, so repeated taps
  // don't stack up popups.
  if (!_canTryLeave || Presenting()) return;
  const auto popup = core::Make<WheelLeavePopupViewController>(_services, _wheel);
  TView().Own(popup->OnConfirmLeave.Add([finished = _finished] { finished.Complete(false); }));
  PresentViewController(popup);
}

void WheelGameplayViewController::OnMetagameDisconnected(net::IMetagameClient&, const net::NetworkError*) {
  if (_isSpinning) return;  // CallSpin reports the error
  // _spin is filled once the result has arrived, so it tells whether the connection was lost
  // before or after the spin.
  ReportWheel(_services, *_wheel, &RudaraAnalytics::WheelError,
              _spin ? "player_disconnected_after_spin" : "player_disconnected_before_spin");
}

}  // namespace ui
