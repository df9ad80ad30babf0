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

  // `isLastFreeChange`: further changes will cost gems.
  void Setup(std::string_view playerName, int32_t hardCurrencyCost, bool isLastFreeChange,
             bool allowSameName);
  const std::string& Name() const;
  void SetWaiting(bool isWaiting);  // while the back end hasn't answered
  bool IsWaiting() const { return _isWaiting; }

 protected:
  void Update() override { StayAboveKeyboard(80); }

 private:
  void OnValueChanged(const std::string&) { UpdateConfirmButton(); }
  void UpdateConfirmButton();

  core::Ref<InputField> _nameInputField;
  core::Ref<AnimatedButton> _confirmButton;
  core::Ref<Text> _freeChanges;
  std::string _originalName;
  bool _allowSameName = false, _isWaiting = false;
};

// At the tutorial's end, players may keep the name that they were given, but can't go on without one. Whoever
// has skipped the tutorial is asked at home, and may also close the popup. Both are asked only once.
enum class NameChangeOccasion : uint8_t { Profile, Newcomer, SkippedTutorial };

class ChangePlayerNameViewController : public PopupViewController<ChangePlayerNameView> {
 public:
  ChangePlayerNameViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                 NameChangeOccasion occasion);
  bool IsNamed() const { return _isNamed; }  // valid once closed; false: the name stays as it was

 protected:
  void Present() override;
  void Back() override;

 private:
  int32_t Cost() const;
  std::string SelectName() const;
  void OnConfirm() { ChangeName(TView().Name()).Forget(); }
  core::Task<> ChangeName(std::string name);
  void MarkSeen() const;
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
