/*
 * Shows one button for each enabled login provider and logs the player in with the one they tap.
 * The controller fills the view from ProvidersOf, and a tap travels from the button through
 * ConnectClicked to Connect. Connect locks the buttons, awaits ConnectAccount and then, depending
 * on the outcome, unlocks them, restarts the game or leaves things as they are.
 */
#include "ui/screens/account/login_screen.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "metagame/session_clients.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/account/connect_account.h"
#include "ui/screens/account/provider_mark.h"

namespace ui {

using enum metagame::MetagameSyncProviderType;
using metagame::MetagameSyncProviderType;

LoginScreenView& LoginScreenView::Create() {
  auto& view = ScreenView::Create<LoginScreenView>("LoginScreenView");
  view.SetTitle(Localizer::Localize("login_screen_title"));
  RectTransform& middle = RectTransform::Create("Middle", &view.Content());
  middle.Fill(theme::Margin + 40, 200, theme::Margin + 40, 0);
  middle.GetObject().Add<Column>(StackStyle{.spacing = 64});
  Image& glow = theme::CreateIcon(middle, "glow", 620);
  glow.GetRect().SetHints({.least = {460, 460}, .preferred = {460, 460}});
  theme::CreateIcon(glow, "trophy", 380);
  CreateLocalizedText(middle, "login_screen_description", theme::Strong(core::Color::White, 50).Wrapped())
      .GetRect()
      .SetHints({.preferred = {760, -1}});
  view._buttons = &RectTransform::Create("Providers", &middle);
  view._buttons->GetObject().Add<Column>(StackStyle{.spacing = 32});
  return view;
}

// The name key serves both as the button's object name and as its text key. The button goes into
// the column that SetAllButtonsEnabled walks through later.
void LoginScreenView::AddProvider(MetagameSyncProviderType type, const std::string& nameKey) {
  AnimatedButton& button = CreateTextButton(*_buttons, nameKey, nameKey);
  theme::RectOf(button).SetSize({820, theme::ButtonHeight});
  theme::CaptionOf(button).GetRect().Fill(150, 8, 60, 8);
  theme::Pin(CreateProviderMark(button, type, 84), {0, 0.5f}, {86, 2}, {84, 84});
  // The type is captured, so one ConnectClicked event can serve every provider button.
  button.Own(button.Clicked.Add([this, type] { ConnectClicked(type); }));
}

void LoginScreenView::SetAllButtonsEnabled(bool enabled) {
  // The column's children are the list of buttons, so nothing without an AnimatedButton may be
  // added to it: the component is dereferenced without a check.
  for (core::Transform& child : _buttons->Children()) {
    auto& button = *child.GetObject().Get<AnimatedButton>();
    button.SetInteractable(enabled);
    theme::Dress(button, enabled ? theme::ButtonStyle::Blue : theme::ButtonStyle::Grey);
  }
}

// The back key does nothing here.
LoginScreenViewController::LoginScreenViewController(const Services& services)
    : ViewControllerImplementation(LoginScreenView::Create()), _services(services) {
  LoginScreenView& view = TView();
  view.BackClicked.Add<&LoginScreenViewController::OnBack>(this);
  view.ConnectClicked.Add<&LoginScreenViewController::OnConnect>(this);
  // ProvidersOf returns an empty list when the sync client is missing, so the loop body can
  // dereference it without another check.
  for (const auto type : ProvidersOf(services))
    view.AddProvider(type, services->Clients->Sync->GetProviderByType(type).Is.Name);
}

std::vector<MetagameSyncProviderType> LoginScreenViewController::ProvidersOf(const Services& services) {
  std::vector types{MetagameSyncProviderFacebook, MetagameSyncProviderGooglePlay,
                    MetagameSyncProviderGoogleSignIn};
  if (!services->Clients || !services->Clients->Sync) return {};
  // The remaining types keep their order, so with Google Play disabled the buttons are Facebook
  // and then Google Sign-In.
  std::erase_if(types,
                [&](auto type) { return !services->Clients->Sync->GetProviderByType(type).IsEnabled(); });
  return types;
}

void LoginScreenViewController::Present() { _services->Analytics->LoginScreenShow(true); }

void LoginScreenViewController::OnBack() {
  _services->Analytics->LoginScreenBackClicked();
  SelfDismiss();
}

core::Task<> LoginScreenViewController::Connect(MetagameSyncProviderType type) {
  using enum AccountOutcome;
  // A local copy in the coroutine, so the restart after the await doesn't depend on a member of
  // this controller.
  const Services services = _services;
  // Locked before the await, so that a second tap can't start another login while this one is
  // running.
  TView().SetAllButtonsEnabled(false);
  services->Analytics->LoginScreenSignInClicked(type);
  const auto connecting = ConnectAccount(
      services, core::Ref<ViewController>(this), type,
      {.LinksNew = false, .AsksBeforeSwitching = false, .WantsPrize = type == MetagameSyncProviderFacebook});
  const AccountOutcome outcome = co_await connecting;
  // With these outcomes the player stays on this screen and may try again or pick another
  // provider.
  if (outcome == Declined || outcome == Refused || outcome == Failed)
    co_return TView().SetAllButtonsEnabled(true);
  // After Switched this method does nothing more, and the buttons stay grey. The other remaining
  // outcomes restart the game, provided that a restart callback is set.
  if (outcome != Switched && services->RestartGame) services->RestartGame();
}

std::shared_ptr<LoginScreenViewController> CreateLoginScreenViewController(const Services& services) {
  return core::Make<LoginScreenViewController>(services);
}

}  // namespace ui
