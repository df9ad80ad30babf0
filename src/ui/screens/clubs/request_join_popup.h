/*
 * Declares the popup for a join request and its controller. The view holds the widgets and knows
 * nothing of the caches; the controller feeds it and turns its events into Confirmed.
 */
#pragma once

#include "metagame/model/clubs/club.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class ClubInfoBarView;
class InputField;

// Asks a player who wants to join a club for a message. Clubs that accept everybody need none.
class ClubRequestJoinPopupView : public PopupView {
 public:
  static ClubRequestJoinPopupView& Create();

  core::Event<> Updated, ConfirmClicked;

  void Setup(const metagame::Club& club, int32_t memberCapacity, int32_t charactersLimit);
  // The field's text without white space at its ends; empty if nothing was written.
  std::string Message() const;
  void SetActiveIneligibilityRewardInfo(bool active);

 protected:
  void Update() override;

 private:
  void InputFieldTextChanged(const std::string& text);

  core::Ref<ClubInfoBarView> _clubInfo;
  core::Ref<InputField> _inputField;
  // _joinInfo is visible while the player is not eligible for the reward.
  core::Ref<Text> _charactersLeft, _joinInfo;
  int32_t _charactersLimit = 0;
};

class ClubRequestJoinPopupViewController final : public PopupViewController<ClubRequestJoinPopupView> {
 public:
  ClubRequestJoinPopupViewController(const Services& services, const metagame::Club& club);

  core::Event<const std::string&> Confirmed;  // with the player's message

 private:
  void OnUpdate();
  void OnConfirm();

  // Held by value, because OnUpdate needs it long after the constructor's argument may be gone.
  const Services _services;
};

std::shared_ptr<ClubRequestJoinPopupViewController> CreateClubRequestJoinPopupViewController(
    const Services& services, const metagame::Club& club);

}  // namespace ui
