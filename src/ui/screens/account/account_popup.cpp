/*
 * Builds the popups that ask about another account of the player, and the one that reports a
 * failed connection. The questions share one view with two buttons: the left one and Back refuse,
 * the right one agrees. The controller keeps the first answer, closes the popup and passes the
 * answer on when it is destroyed. The functions at the end only choose texts, colours and the
 * warning badge, so a new question needs no new class.
 */
#include "ui/screens/account/account_popup.h"

#include "engine/ui/layout.h"
#include "metagame/player/metagame_sync_provider.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/localized_widgets.h"
#include "ui/theme/widgets.h"

namespace ui {

using theme::ButtonStyle;

AccountPopupView& AccountPopupView::Create(std::string name) {
  // Title, message and captions start out empty; Setup has to fill them before the popup is shown.
  auto& view = PopupView::Create<AccountPopupView>(std::move(name), "");
  constexpr float portrait = 260;
  RectTransform& head = RectTransform::Create("account", &view.Panel());
  head.SetHints({.preferred = {portrait, portrait}});
  theme::CreatePortrait(head, "avatar", portrait, theme::Tone::Gold);
  view._warning = &theme::CreateBadge(head, "!");
  view._message = &view.AddText("", theme::Plain(theme::Ink, 48).Wrapped());

  RectTransform& buttons = RectTransform::Create("buttons", &view.Panel());
  buttons.GetObject().Add<Grid>(
      GridStyle{.columns = 2, .cell = {424, theme::ButtonHeight}, .spacing = {theme::Gap, theme::Gap}});
  view._left = &CreateTextButton(buttons, "Left", "");
  view._left->Clicked.Add<&AccountPopupView::LeftClicked>(&view);
  view._right = &CreateTextButton(buttons, "Right", "");
  view._right->Clicked.Add<&AccountPopupView::RightClicked>(&view);
  // Without a close button, the player answers with one of the two buttons or by going back.
  view.SetupCloseButton(false);
  return view;
}

// The sides have fixed meanings, because the controller connects left to refusing and right to
// agreeing. Only caption and colour may vary.
void AccountPopupView::Setup(const LocalizedString& title, const LocalizedString& message, bool isWarning,
                             const Answer& left, const Answer& right) {
  SetTitle(title);
  Localizer::ApplyLocalization(_message.Get(), message);
  _warning->GetObject().SetActive(isWarning);
  const auto dress = [](AnimatedButton& button, const Answer& answer) {
    theme::Dress(button, answer.Style);
    Localizer::ApplyLocalization(&theme::CaptionOf(button), answer.TextKey);
  };
  dress(*_left, left);
  dress(*_right, right);
}

AccountPopupViewController::AccountPopupViewController(std::string viewName)
    : PopupViewController(AccountPopupView::Create(std::move(viewName))) {
  // The left button takes the same path as Back, so both count as a refusal.
  TView().LeftClicked.Add<&AccountPopupViewController::Back>(this);
  TView().RightClicked.Add<&AccountPopupViewController::OnAgree>(this);
}

// Only the first answer counts. If the player agrees and then goes back while the popup is
// closing, the answer stays true.
void AccountPopupViewController::Answer(bool agrees) {
  if (!_answer) _answer = agrees;
  Close();
}

void AccountPopupViewController::Destroy() {
  PopupViewController::Destroy();
  // Raises the event once at most, even if Destroy runs again. A popup that is destroyed without
  // an answer raises nothing, and HasAgreed then returns false.
  if (_answer && !std::exchange(_hasTold, true)) Answered(*_answer);
}

std::shared_ptr<AccountPopupViewController> CreateRestoreBackupPopupViewController(
    RestoreBackupMessage message, const std::string& accountName, int32_t trophies) {
  const auto popup = core::Make<AccountPopupViewController>("RestoreBackupPopupView");
  // Both questions name the account and its trophies, so they share the arguments and differ only
  // in the key.
  const auto about = [&](std::string_view key) {
    return Localizer::Localize(key, {NameInSentence(accountName), trophies});
  };
  // Blue marks the choice that keeps the earlier account: agreeing when asked to recover it,
  // cancelling when warned of its deletion. The sides stay the same, so agreeing to the warning
  // means deleting.
  if (message == RestoreBackupMessage::AskingToRecover)
    popup->TView().Setup(Localizer::Localize("welcome_back"), about("do_you_want_to_load_progress"), false,
                         {"button_cancel_label", ButtonStyle::Red}, {"popup_button_yes", ButtonStyle::Blue});
  else
    popup->TView().Setup(
        Localizer::Localize("confirm_account_deletion"), about("your_account_will_be_deleted"), true,
        {"button_cancel_label", ButtonStyle::Blue}, {"button_delete_label", ButtonStyle::Red});
  return popup;
}

std::shared_ptr<AccountPopupViewController> CreateSyncAccountConfirmationPopup(
    const metagame::IMetagameSyncProvider& provider, const metagame::PlayerRecoveryInfo& account) {
  const auto popup = core::Make<AccountPopupViewController>("AccountSyncPopupView");
  // The provider's name is itself a key, so it is localized before it goes into the title.
  popup->TView().Setup(
      Localizer::Localize("popup_sync_account_title", {Localizer::Localize(provider.Is.Name)}),
      Localizer::Localize("popup_sync_account_message", {NameInSentence(account.Name), account.Trophies}),
      false, {"button_cancel_label", ButtonStyle::Red}, {"popup_button_yes", ButtonStyle::Blue});
  return popup;
}

std::shared_ptr<GenericPopupViewController> CreateSyncAccountErrorPopup(
    const metagame::IMetagameSyncProvider& provider, LocalizedString message) {
  // Callers without a particular explanation pass an empty message and get this general one.
  if (message.Text.empty()) message = Localizer::Localize("popup_sync_account_error_message");
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  // There is nothing to decide here: the confirm button has no action of its own, and a null
  // button fills the second place.
  popup->SetupSingleButton(
      ErrorPopupStyle(
          Localizer::Localize("popup_sync_account_error_title", {Localizer::Localize(provider.Is.Name)}),
          message),
      Make::CreateConfirmButton(Localizer::Localize("popup_button_ok"), nullptr), Make::CreateNullButton());
  return popup;
}

}  // namespace ui
