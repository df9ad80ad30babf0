#include "ui/screens/account/email_login_popup.h"

#include "engine/core/text.h"
#include "engine/ui/input_field.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

EmailLoginPopupView& EmailLoginPopupView::Create() {
  auto& view = PopupView::Create<EmailLoginPopupView>("EmailLoginPopupView", "email_login_title");
  Text& hint = theme::CreateText(view.Panel(), "", theme::Plain(theme::SoftInk, 42).Wrapped());
  hint.GetRect().SetHints({.flexible = {1, -1}});
  Localizer::ApplyLocalization(&hint, "email_login_hint");
  InputField& field = theme::CreateInputField(view.Panel(), Localizer::Localize("email_login_placeholder").Text);
  field.GetObject().name = "Field";
  field.Changed.Add<&EmailLoginPopupView::OnValueChanged>(&view);
  view._field = &field;
  auto& login = theme::CreateButton<AnimatedButton>(view.Panel(), Localizer::Localize("email_login_button").Text,
                                                    theme::ButtonStyle::Green);
  login.GetObject().name = "Login";
  login.Clicked.Add<&EmailLoginPopupView::LoginClicked>(&view);
  login.SetInteractable(false);
  view._login = &login;
  return view;
}

std::string EmailLoginPopupView::Email() const { return std::string(core::Trim(_field->Value())); }

void EmailLoginPopupView::OnValueChanged(const std::string&) {
  const std::string email = Email();
  const size_t at = email.find('@');
  _login->SetInteractable(at != std::string::npos && at > 0 && at + 1 < email.size());
}

EmailLoginPopupViewController::EmailLoginPopupViewController()
    : PopupViewController(EmailLoginPopupView::Create()) {
  TView().LoginClicked.Add<&EmailLoginPopupViewController::OnLogin>(this);
}

void EmailLoginPopupViewController::OnLogin() {
  _answer.Complete(TView().Email());
  Close();
}

void EmailLoginPopupViewController::Destroy() {
  _answer.Complete(std::nullopt);
  PopupViewController::Destroy();
}

core::Task<std::optional<std::string>> AskForEmail(std::shared_ptr<ISceneWireframe> wireframe) {
  const auto popup = core::Make<EmailLoginPopupViewController>();
  wireframe->ShowOnWindow(*popup);
  popup->PresentImplementation();
  co_return co_await popup->Answer();
}

}  // namespace ui
