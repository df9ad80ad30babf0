#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/generic_popup.h"

namespace ui {

class Toggle;

// Asks whether to sign up. The player must first accept the tournament's conditions, to which a link leads.
class TournamentCustomizedSignUpConfirmationPopupView : public PopupView {
 public:
  static TournamentCustomizedSignUpConfirmationPopupView& Create(const GenericPopupStyle& question);

  core::Event<> LinkClicked, ConfirmClicked;

 private:
  void UpdateConfirmButtons(bool isAccepted);

  core::Ref<AnimatedButton> _confirm;
};

class TournamentCustomizedSignUpConfirmationPopupViewController final
    : public PopupViewController<TournamentCustomizedSignUpConfirmationPopupView> {
 public:
  TournamentCustomizedSignUpConfirmationPopupViewController(const Services& services,
                                                            const GenericPopupStyle& question);
  bool IsConfirmed() const { return _isConfirmed; }  // valid once the popup has closed

 private:
  void OnLinkClicked();
  void OnConfirm();

  const Services _services;
  bool _isConfirmed = false;
};

core::Task<bool> AskToAcceptConditions(core::Ref<ViewController> over, Services services,
                                       GenericPopupStyle question);

}  // namespace ui
