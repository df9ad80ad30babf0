#pragma once

#include "ui/kit/popup/popup.h"
#include "ui/screens/clubs/club_form.h"

namespace ui {

class ClubEditPopupView : public PopupView {
 public:
  static ClubEditPopupView& Create();
  ClubFormView& Form() const { return *_clubFormView; }

 protected:
  void Update() override { StayAboveKeyboard(); }

 private:
  core::Ref<ClubFormView> _clubFormView;
};

// Edits the player's club. If the back end refuses, the form keeps what the player has entered.
class ClubEditPopupViewController final : public PopupViewController<ClubEditPopupView> {
 public:
  explicit ClubEditPopupViewController(const Services& services);

 private:
  void OnSend() { EditClub().Forget(); }
  core::Task<> EditClub();

  const Services _services;
};

std::shared_ptr<ClubEditPopupViewController> CreateClubEditPopupViewController(const Services& services);

}  // namespace ui
