#pragma once

#include "engine/core/task.h"
#include "engine/ui/toggle.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class Image;
class RectTransform;

// A statement that the player has to tick before they can delete their account.
class AccountDeleteQuestionView : public Toggle {
 public:
  static AccountDeleteQuestionView& Create(core::Transform& parent, std::string_view textKey);

 protected:
  void ShowState() override;

 private:
  core::Ref<Image> _track, _knob;
};

// First explains what deleting the account means, then has the player tick each consequence.
class AccountDeletePopupView : public PopupView {
 public:
  static AccountDeletePopupView& Create();

  core::Event<> ProceedClicked, DeleteClicked;
  core::Event<> TermsOfServiceClicked, PrivacyPolicyClicked, CodeOfConductClicked;

  void PresentDisclaimer() { Show(false); }
  void PresentConfirmation() { Show(true); }
  void SetDeleting(bool isDeleting);  // meanwhile the popup can't be closed

 private:
  void Show(bool isConfirmation);
  void UpdateDeleteButton();
  void OnToggle(bool) { UpdateDeleteButton(); }

  core::Ref<RectTransform> _disclaimer, _confirmation;
  core::Ref<AnimatedButton> _delete;
  std::vector<core::Ref<AccountDeleteQuestionView>> _allQuestions;
  bool _isDeleting = false;
};

class AccountDeletePopupViewController final : public PopupViewController<AccountDeletePopupView> {
 public:
  explicit AccountDeletePopupViewController(const Services& services);

 protected:
  void Present() override;
  void Back() override;

 private:
  void OnProceed();
  void OnDelete() { Delete().Forget(); }
  core::Task<> Delete();

  const Services _services;
  bool _isConfirming = false, _isDeleting = false;
};

std::shared_ptr<AccountDeletePopupViewController> CreateAccountDeletePopupViewController(
    const Services& services);

}  // namespace ui
