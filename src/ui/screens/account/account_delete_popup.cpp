/*
 * Lets the player delete their account through a popup with two steps: an explanation with links,
 * then statements to tick. The view raises events and enables its delete button only while each
 * statement is ticked and no deletion runs. The controller handles these events, reports the
 * player's steps to analytics and runs the deletion. Only when the request has succeeded are the
 * account and its traces on the device cleared and the game restarted. View and controller each
 * keep an _isDeleting flag: the view's locks the widgets, the controller's blocks Back and a
 * second start.
 */
#include "ui/screens/account/account_delete_popup.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "engine/device/address_opener.h"
#include "engine/ui/layout.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_clients.h"
#include "platform/notifications/notification_center.h"
#include "platform/orvane_platform.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/feature_clients.h"
#include "ui/support/support_window.h"

namespace ui {

using analytics::AccountDeleteEventSteps;

namespace {

// The row is 730 + 130 = 860 wide, the same as the preferred width of the texts above it in the
// popup.
constexpr float kQuestionHeight = 120, kTextWidth = 730;
constexpr core::Vector2 kTrack{100, 64};
constexpr float kKnob = 55;

// Returns true once the account is deleted. The popup may have closed by then.
core::Task<bool> DeleteAccount(Services services) {
  using enum metagame::MetagameSyncProviderType;
  const auto sync = services->Clients->Sync;
  auto provider = MetagameSyncProviderNull;
  std::string token;
  for (const auto type : {MetagameSyncProviderAppleId, MetagameSyncProviderGooglePlay}) {
    // The first enabled provider wins and the rest are skipped. With both enabled, only Apple ID
    // is asked for a token; with none, the request goes out with the Null provider and no token.
    if (provider != MetagameSyncProviderNull || !sync->GetProviderByType(type).IsEnabled()) continue;
    provider = type;
    const core::Task<std::string> asking = sync->GetTokenByProvider(type);
    // Waiting for the end, not for the value, lets a failed token request be checked below. Such a
    // failure doesn't stop the deletion: the provider stays chosen and the token stays empty.
    co_await asking.Ended();
    if (asking.HasSucceeded()) token = asking.Get();
  }
  // The services may have gone while the token was fetched, and the request below needs them.
  if (!services) co_return false;
  const core::Task<> deleting = CreatePlayerClient(services).DeleteAccountRequest(provider, token);
  co_await deleting.Ended();
  // Leaves before the logout, so that a failed request keeps the player logged in to an account
  // that still exists.
  if (!deleting.HasSucceeded()) co_return false;
  sync->Logout();
  sync->ForgetAccount();
  co_return true;
}

// Deletes what this device would still show of the player: reminders, and the name and address for tickets.
void ForgetOnDevice(const Services& services) {
  support::SupportWindow::ForgetIdentity();
  const auto& platform = services->OrvanePlatform;
  // Either pointer may be null; then there is nothing to cancel.
  if (platform && platform->NotificationCenter)
    platform->NotificationCenter->CancelAllScheduledNotifications();
}

}  // namespace

// A statement that the player must confirm

AccountDeleteQuestionView& AccountDeleteQuestionView::Create(core::Transform& parent,
                                                             std::string_view textKey) {
  Image& row = theme::CreatePanel(parent, {kTextWidth + 130, kQuestionHeight}, theme::Row);
  row.GetObject().name = textKey;
  Text& text = CreateLocalizedText(row, textKey, theme::Plain(theme::Ink, 38).At(Align::Left).Wrapped());
  // The text starts at 100 + 60 = 160. The track covers 28 to 128, so 32 stay free between them.
  text.GetRect().Fill(kTrack.x + 60, 8, 28, 8);
  // The offset is to the middle of the track: 28 of margin plus half of its width of 100 gives 78.
  Image& track = theme::Pin(theme::CreatePanel(row, {}, {}), {0, 0.5f}, {28 + kTrack.x / 2, 0}, kTrack);
  Image& knob = theme::CreatePanel(track, {}, theme::Knob);
  // Leaves touches on the switch to the row, which carries the toggle, so that the whole row
  // reacts and not just the text.
  track.takesTouches = knob.takesTouches = false;
  auto& question = row.GetObject().Add<AccountDeleteQuestionView>();
  question._track = &track;
  question._knob = &knob;
  // The first call that can draw anything, because track and knob have only now been set.
  question.ShowState();
  return question;
}

// Returns early while the track is unset, since the state may be shown before Create has handed
// over both images.
void AccountDeleteQuestionView::ShowState() {
  if (!_track) return;
  _track->surface = IsOn() ? theme::SwitchOn : Surface(theme::FaintInk, 100);
  // Half the track's height is 32, so the knob's middle sits 32 from the left end when off and 32
  // from the right end when on, which is 68 from the left. A knob of 55 then keeps the same gap of
  // 4.5 to the end, the top and the bottom.
  const float inset = kTrack.y / 2;
  theme::Pin(*_knob, {IsOn() ? 1.f : 0.f, 0.5f}, {IsOn() ? -inset : inset, 0}, {kKnob, kKnob});
}

// The popup, with both steps

AccountDeletePopupView& AccountDeletePopupView::Create() {
  auto& view = PopupView::Create<AccountDeletePopupView>("AccountDeletePopupView", "settings_delete_account");
  // Both steps are built at once as columns in the same panel; Show later decides which one is
  // active.
  const auto step = [&](const char* name, float spacing) {
    RectTransform& made = RectTransform::Create(name, &view.Panel());
    made.GetObject().Add<Column>(StackStyle{.spacing = spacing});
    return &made;
  };
  const auto button = [&](core::Transform& parent, const char* name, const char* key,
                          core::Event<>& clicked) {
    AnimatedButton& made = CreateTextButton(parent, name, key, theme::ButtonStyle::Red);
    theme::RectOf(made).SetSize({640, theme::ButtonHeight});
    // The handler refers to an event that belongs to the view, so the view also owns the
    // connection.
    view.Own(made.Clicked.Add([&clicked] { clicked(); }));
    return &made;
  };

  view._disclaimer = step("Disclaimer", 36);
  CreateLocalizedText(*view._disclaimer, "delete_account_disclaimer", theme::PopupText())
      .GetRect()
      .SetHints({.preferred = {860, -1}});
  RectTransform& links = RectTransform::Create("Links", view._disclaimer.Get());
  links.GetObject().Add<Column>(StackStyle{.spacing = 0});
  const auto link = [&](const char* key, core::Event<>& clicked) {
    Text& text = CreateLocalizedText(links, key, theme::Strong(theme::Tone::Blue.dark, 42));
    // A link is just a line of text, so it has to be told to take touches and is given a least
    // height to make it easy to hit.
    text.takesTouches = true;
    text.GetRect().SetHints({.least = {-1, theme::LeastTouch}});
    text.GetObject().name = key;
    view.Own(text.GetObject().Add<AnimatedButton>().Clicked.Add([&clicked] { clicked(); }));
  };
  link("settings_tos_label", view.TermsOfServiceClicked);
  link("settings_pp_label", view.PrivacyPolicyClicked);
  link("settings_cc_label", view.CodeOfConductClicked);
  button(*view._disclaimer, "Proceed", "delete_account_proceed", view.ProceedClicked);

  view._confirmation = step("Confirmation", theme::Gap);
  CreateLocalizedText(*view._confirmation, "delete_account_checklist", theme::PopupText())
      .GetRect()
      .SetHints({.preferred = {860, -1}});
  for (const char* key : {"delete_account_progress", "delete_account_purchases", "delete_account_final"}) {
    auto& question = AccountDeleteQuestionView::Create(*view._confirmation, key);
    question.Changed.Add<&AccountDeletePopupView::OnToggle>(&view);
    // UpdateDeleteButton goes through this list, so a statement missing here would not be required
    // for the deletion.
    view._allQuestions.emplace_back(&question);
  }
  RectTransform& foot = RectTransform::Create("Foot", view._confirmation.Get());
  foot.SetHints({.preferred = {640, theme::ButtonHeight + 24}});
  view._delete = button(foot, "Delete", "button_delete_label", view.DeleteClicked);
  // The foot is 24 higher than the button. Moving a centred button by half of that, 12, puts the
  // whole gap on one side.
  theme::RectOf(*view._delete).SetOffset({0, -12});
  // Has to come after the statements are added: with an empty list the check for agreement would
  // pass and enable the button.
  view.UpdateDeleteButton();
  view.PresentDisclaimer();
  return view;
}

// Just switches which step is active. Nothing is rebuilt, so the widgets of the hidden step stay
// as they are.
void AccountDeletePopupView::Show(bool isConfirmation) {
  _disclaimer->GetObject().SetActive(!isConfirmation);
  _confirmation->GetObject().SetActive(isConfirmation);
}

// The flag is set first because UpdateDeleteButton reads it. The statements are locked too, so
// that the player can't withdraw one while the request runs.
void AccountDeletePopupView::SetDeleting(bool isDeleting) {
  _isDeleting = isDeleting;
  SetupCloseButton(!isDeleting);
  for (const auto& question : _allQuestions) question->SetInteractable(!isDeleting);
  UpdateDeleteButton();
}

// Runs after each toggle and each change of SetDeleting. With two of three statements ticked the
// button is grey and dead; the third turns it red, unless a deletion is running.
void AccountDeletePopupView::UpdateDeleteButton() {
  const bool agrees = std::ranges::all_of(_allQuestions, [](const auto& one) { return one->IsOn(); });
  _delete->SetInteractable(agrees && !_isDeleting);
  theme::Dress(*_delete, agrees && !_isDeleting ? theme::ButtonStyle::Red : theme::ButtonStyle::Grey);
}

// The controller

AccountDeletePopupViewController::AccountDeletePopupViewController(const Services& services)
    : PopupViewController(AccountDeletePopupView::Create()), _services(services) {
  AccountDeletePopupView& view = TView();
  view.ProceedClicked.Add<&AccountDeletePopupViewController::OnProceed>(this);
  view.DeleteClicked.Add<&AccountDeletePopupViewController::OnDelete>(this);
  const auto opener = device::MakeAddressOpener();
  view.Own(view.TermsOfServiceClicked.Add(OpenPage(opener, "terms")));
  view.Own(view.PrivacyPolicyClicked.Add(OpenPage(opener, "privacy")));
  view.Own(view.CodeOfConductClicked.Add(OpenPage(opener, "fair-play")));
}

// Reports two steps in a row: the click that led here, then the popup that it opened.
void AccountDeletePopupViewController::Present() {
  PopupViewController::Present();
  _services->Analytics->AccountDelete(AccountDeleteEventSteps::DeleteAccountButtonClickedOnProfilePage);
  _services->Analytics->AccountDelete(AccountDeleteEventSteps::DeleteAccountFirstConfirmationPopUpShown);
}

void AccountDeletePopupViewController::OnProceed() {
  _services->Analytics->AccountDelete(AccountDeleteEventSteps::DeleteAccountFirstConfirmationButtonClicked);
  // From here on Back reports that the second step was closed, not the first.
  _isConfirming = true;
  TView().PresentConfirmation();
  _services->Analytics->AccountDelete(AccountDeleteEventSteps::DeleteAccountSecondPopUpShown);
}

// Ignored during a deletion, so that the player can't leave before the result is known. The
// closing is reported before the popup closes.
void AccountDeletePopupViewController::Back() {
  if (_isDeleting) return;
  _services->Analytics->AccountDelete(
      _isConfirming ? AccountDeleteEventSteps::DeleteAccountSecondConfirmationPopUpClosed
                    : AccountDeleteEventSteps::DeleteAccountFirstConfirmationPopUpClosed);
  Close();
}

core::Task<> AccountDeletePopupViewController::Delete() {
  // Sets the flag and reads its old value in one go, so a second click during a deletion ends here
  // and sends no second request.
  if (std::exchange(_isDeleting, true)) co_return;
  const Services services = _services;
  services->Analytics->AccountDelete(AccountDeleteEventSteps::DeleteAccountSecondConfirmationButtonClicked);
  TView().SetDeleting(true);
  const core::Task<bool> deleting = DeleteAccount(services);
  const bool isDeleted = co_await deleting;
  if (isDeleted) {
    // What the device remembers goes only after the account is deleted, and before the restart.
    // This path uses the local copy of the services and no member.
    ForgetOnDevice(services);
    co_return services->RestartGame();
  }
  _isDeleting = false;
  TView().SetDeleting(false);
  ShowToast(services, "account_delete_fail");
}

std::shared_ptr<AccountDeletePopupViewController> CreateAccountDeletePopupViewController(
    const Services& services) {
  return core::Make<AccountDeletePopupViewController>(services);
}

}  // namespace ui
