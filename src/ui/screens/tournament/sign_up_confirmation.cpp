/*
 * A popup puts the caller's question to the player and unlocks its confirm button only while a
 * switch for accepting the tournament's conditions is on. The view raises events for the link and
 * the confirm button; its controller opens the conditions page, or records the consent and closes.
 * AskToAcceptConditions wraps both in one awaitable question, whose answer is read after the popup
 * has closed.
 */
#include "ui/screens/tournament/sign_up_confirmation.h"

#include "configuration/runtime_configuration.h"
#include "engine/device/address_opener.h"
#include "engine/ui/layout.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/start_up_popups.h"

namespace ui {

TournamentCustomizedSignUpConfirmationPopupView& TournamentCustomizedSignUpConfirmationPopupView::Create(
    const GenericPopupStyle& question) {
  auto& view = PopupView::Create<TournamentCustomizedSignUpConfirmationPopupView>(
      "TournamentConfirmationPopupView", "");
  view.SetTitle(question.Title);
  Localizer::ApplyLocalization(&view.AddText(""), question.Text);

  RectTransform& row = RectTransform::Create("Conditions", &view.Panel());
  row.SetSize({880, theme::LeastTouch});
  row.GetObject().Add<Row>(StackStyle{.spacing = 26});
  Toggle& accepted = theme::CreateSwitch(row);
  accepted.GetObject().name = "Accept";
  accepted.SetOn(false);
  // Added after SetOn(false) because the handler uses `_confirm`, which is still unset here. The
  // call at the end of Create gives the button its first state instead.
  accepted.Changed.Add<&TournamentCustomizedSignUpConfirmationPopupView::UpdateConfirmButtons>(&view);
  Text& words = CreateLocalizedText(row, "tournaments_accept_conditions",
                                    theme::Plain(theme::SoftInk, 38).At(Align::Left));
  words.GetRect().SetHints({.least = {500, -1}, .preferred = {640, -1}});

  AnimatedButton& link = view.AddButton("Link", "tournaments_conditions_link", view.LinkClicked);
  theme::RectOf(link).SetSize({560, theme::LeastTouch});
  view._confirm = &view.AddButton("Yes", "popup_button_yes", view.ConfirmClicked, theme::ButtonStyle::Green);
  view.UpdateConfirmButtons(false);
  return view;
}

// Runs on each change of the switch, so turning it off again locks the button once more.
void TournamentCustomizedSignUpConfirmationPopupView::UpdateConfirmButtons(bool isAccepted) {
  theme::Dress(*_confirm, isAccepted ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
  _confirm->SetInteractable(isAccepted);
}

TournamentCustomizedSignUpConfirmationPopupViewController::
    TournamentCustomizedSignUpConfirmationPopupViewController(const Services& services,
                                                              const GenericPopupStyle& question)
    : PopupViewController(TournamentCustomizedSignUpConfirmationPopupView::Create(question)),
      _services(services) {
  TView().LinkClicked.Add<&TournamentCustomizedSignUpConfirmationPopupViewController::OnLinkClicked>(this);
  TView().ConfirmClicked.Add<&TournamentCustomizedSignUpConfirmationPopupViewController::OnConfirm>(this);
}

// Opens the terms of use if operators have named no other page.
void TournamentCustomizedSignUpConfirmationPopupViewController::OnLinkClicked() {
  const std::string& page =
      _services->Configuration->RemoteConfiguration().TournamentConfiguration.ConditionsUrl;
  const auto opener = device::MakeAddressOpener();
  if (page.empty())
    OpenPage(opener, "terms")();
  else
    opener->Open(page);
}

void TournamentCustomizedSignUpConfirmationPopupViewController::OnConfirm() {
  if (IsLeaving()) return;
  // Set before Close(), so that the answer is in place when the waiting coroutine goes on.
  _isConfirmed = true;
  Close();
}

// Returns true only if the player confirmed; closing the popup in another way leaves the answer
// false. The parameters are taken by value because the coroutine still needs them after it has
// been suspended, and `popup` is held here so that its answer can be read after closing.
core::Task<bool> AskToAcceptConditions(core::Ref<ViewController> over, Services services,
                                       GenericPopupStyle question) {
  const auto popup =
      core::Make<TournamentCustomizedSignUpConfirmationPopupViewController>(services, question);
  const core::Task<> closed = PresentUntilClosed(over, popup);
  co_await closed;
  co_return popup->IsConfirmed();
}

}  // namespace ui
