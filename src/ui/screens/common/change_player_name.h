#pragma once

#include "engine/core/task.h"
#include "metagame/model/player/name_limits.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class InputField;
class IWalletViewController;

class ChangePlayerNameView : public PopupView {
 public:
  static constexpr int32_t MinNameLength = metagame::kPlayerNames.Min,
                           MaxNameLength = metagame::kPlayerNames.Max;
  static ChangePlayerNameView& Create();

  core::Event<> ConfirmClicked;

  // A change that costs nothing may be the last such one.
  void Setup(std::string_view playerName, int32_t hardCurrencyCost, bool isLastFreeChange,
             bool allowSameName);
  const std::string& Name() const;
  void SetWaiting(bool isWaiting);  // for the answer

 protected:
  void Update() override { StayAboveKeyboard(); }

 private:
  void OnValueChanged(const std::string&) { UpdateConfirmButton(); }
  void UpdateConfirmButton();

  core::Ref<InputField> _nameInputField;
  core::Ref<AnimatedButton> _confirmButton;
  core::Ref<Text> _freeChanges;
  std::string _originalName;
  bool _allowSameName = false, _isWaiting = false;
};

// A newcomer may keep the name that he was given, but doesn't go on without one. He is asked once only.
enum class NameChangeOccasion : uint8_t { Profile, Newcomer };

class ChangePlayerNameViewController : public PopupViewController<ChangePlayerNameView> {
 public:
  ChangePlayerNameViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                 NameChangeOccasion occasion);
  bool IsNamed() const { return _isNamed; }  // once it has closed; else he left it as it was

 protected:
  void Present() override;
  void Back() override;

 private:
  int32_t Cost() const;
  std::string SelectName() const;
  void OnConfirm() { ChangeName(TView().Name()).Forget(); }
  core::Task<> ChangeName(std::string name);
  void Finish();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const NameChangeOccasion _occasion;
  bool _isNamed = false;
};

std::shared_ptr<ChangePlayerNameViewController> CreateChangePlayerNameViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    NameChangeOccasion occasion = NameChangeOccasion::Profile);

}  // namespace ui
