/*
 * Builds a popup with an email field and turns its outcome into a task that yields an address or
 * nothing. Each edit decides whether the Login button can be pressed. Login closes the popup and
 * completes the answer with the trimmed address, and Destroy completes it with none, so code
 * awaiting AskForEmail also resumes when the popup goes away without a login.
 */
#include "ui/screens/account/email_login_popup.h"

#include "engine/core/text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/theme/widgets.h"

namespace ui {

EmailLoginPopupView& EmailLoginPopupView::Create() {
  auto& view = PopupView::Create<EmailLoginPopupView>("EmailLoginPopupView", "email_login_title");
  view.AddText("email_login_hint");
  InputField& field = CreateTextField(view.Panel(), "Field", "email_login_placeholder");
  field.Changed.Add<&EmailLoginPopupView::OnValueChanged>(&view);
  view._field = &field;
  RectTransform& buttons = RectTransform::Create("buttons", &view.Panel());
  buttons.GetObject().Add<Grid>(
      GridStyle{.columns = 2, .cell = {424, theme::ButtonHeight}, .spacing = {theme::Gap, theme::Gap}});
  CreateTextButton(buttons, "Cancel", "button_cancel_label", theme::ButtonStyle::Red)
      .Clicked.Add<&EmailLoginPopupView::CloseClicked>(&view);
  view._login = &CreateTextButton(buttons, "Login", "email_login_button", theme::ButtonStyle::Green);
  view._login->Clicked.Add<&EmailLoginPopupView::LoginClicked>(&view);
  // The field starts out empty and no change has been raised yet, so the first state is set by
  // hand.
  view._login->SetInteractable(false);
  return view;
}

std::string EmailLoginPopupView::Email() const { return std::string(core::Trim(_field->Value())); }

void EmailLoginPopupView::OnValueChanged(const std::string&) {
  const std::string email = Email();
  const size_t at = email.find('@');
  // There must be text on both sides of the first @. "a@b" passes, since 1 > 0 and 2 < 3, but "a@"
  // fails on 2 < 2 and "@b" on 0 > 0.
  _login->SetInteractable(at != std::string::npos && at > 0 && at + 1 < email.size());
}

EmailLoginPopupViewController::EmailLoginPopupViewController()
    : PopupViewController(EmailLoginPopupView::Create()) {
  TView().LoginClicked.Add<&EmailLoginPopupViewController::OnLogin>(this);
}

void EmailLoginPopupViewController::OnLogin() {
  // The callback holds its own copies, so it needs neither the view nor this controller when it
  // runs.
  Close([answer = _answer, email = TView().Email()] { answer.Complete(email); });
}

void EmailLoginPopupViewController::Destroy() {
  const auto answer = _answer;  // code that awaits the answer may destroy this popup
  PopupViewController::Destroy();
  answer.Complete(std::nullopt);
}

core::Task<std::optional<std::string>> AskForEmail(std::shared_ptr<ISceneWireframe> wireframe) {
  // This local keeps the controller alive in the coroutine while the answer is awaited.
  const auto popup = core::Make<EmailLoginPopupViewController>();
  wireframe->ShowOnWindow(*popup);
  popup->PresentImplementation();
  co_return co_await popup->Answer();
}

}  // namespace ui
