#pragma once

#include "engine/core/task.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class InputField;
class ISceneWireframe;

// Asks for the email address with which the player logs in.
class EmailLoginPopupView : public PopupView {
 public:
  static EmailLoginPopupView& Create();

  core::Event<> LoginClicked;

  std::string Email() const;

 private:
  void OnValueChanged(const std::string&);

  core::Ref<InputField> _field;
  core::Ref<AnimatedButton> _login;
};

class EmailLoginPopupViewController : public PopupViewController<EmailLoginPopupView> {
 public:
  EmailLoginPopupViewController();

  core::Task<std::optional<std::string>> Answer() const { return _answer.GetTask(); }  // none if closed
  void Destroy() override;

 private:
  void OnLogin();

  const core::CompletionSource<std::optional<std::string>> _answer;
};

// Presents the popup and returns the player's answer. For the platform's account manager.
core::Task<std::optional<std::string>> AskForEmail(std::shared_ptr<ISceneWireframe> wireframe);

}  // namespace ui
