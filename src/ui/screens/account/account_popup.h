#pragma once

#include "ui/kit/popup/generic_popup.h"

namespace metagame {
class IMetagameSyncProvider;
struct PlayerRecoveryInfo;
}  // namespace metagame

namespace ui {

class Image;

// Asks something about another account of the player.
class AccountPopupView : public PopupView {
 public:
  struct Answer {
    std::string_view TextKey;
    theme::ButtonStyle Style;
  };

  static AccountPopupView& Create(std::string name);

  core::Event<> LeftClicked, RightClicked;

  void Setup(const LocalizedString& title, const LocalizedString& message, bool isWarning, const Answer& left,
             const Answer& right);

 private:
  core::Ref<Image> _warning;
  core::Ref<Text> _message;
  core::Ref<AnimatedButton> _left, _right;
};

class AccountPopupViewController : public PopupViewController<AccountPopupView> {
 public:
  core::Event<bool> Answered;  // raised once the popup is gone; true: agreed; false: refused or went back

  explicit AccountPopupViewController(std::string viewName);
  void Then(std::function<void(bool agrees)> act) { _acting = Answered.Add(std::move(act)); }
  bool HasAgreed() const { return _answer.value_or(false); }
  void Destroy() override;

 protected:
  void Back() override { Answer(false); }

 private:
  void OnAgree() { Answer(true); }
  void Answer(bool agrees);

  std::optional<bool> _answer;
  bool _hasTold = false;
  core::Connection _acting;
};

// A new installation has found an earlier account in the device's backup. Asks whether to recover it and, if
// not, whether it may really be deleted.
enum class RestoreBackupMessage : uint8_t { AskingToRecover, WarningAboutAccountDeletion };
std::shared_ptr<AccountPopupViewController> CreateRestoreBackupPopupViewController(
    RestoreBackupMessage message, const std::string& accountName, int32_t trophies);

// A login provider knows another account of the player. Asks whether this installation takes it over.
std::shared_ptr<AccountPopupViewController> CreateSyncAccountConfirmationPopup(
    const metagame::IMetagameSyncProvider& provider, const metagame::PlayerRecoveryInfo& account);

// If `message` is empty, the popup suggests trying again.
std::shared_ptr<GenericPopupViewController> CreateSyncAccountErrorPopup(
    const metagame::IMetagameSyncProvider& provider, LocalizedString message = {});

}  // namespace ui
