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

// Changes the player's club. What he has chosen stays when it is refused.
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
