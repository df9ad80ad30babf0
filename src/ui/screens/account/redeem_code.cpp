/*
 * Lets the player enter a code, sends it to the server and shows either the reward or the reason
 * for refusal. The view passes on the cleaned-up code through RedeemClicked, and the controller's
 * Redeem runs the request behind a loading modal. On success, ShowReward presents a second popup,
 * waits until it is closed, has the wallet show the gains and finally closes the code popup. On
 * failure, an error popup appears and the code popup stays open for another try.
 */
#include "ui/screens/account/redeem_code.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/feature_assets.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/ui/input_field.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_redeem_code_client.h"
#include "net/metagame/failure.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/common/wallet.h"

namespace ui {

// Returns the text key that explains why a code was refused.
static std::string_view GetErrorStringWithCode(std::string_view code) {
  using foundation::TarrowCodes;
  // Two different codes share this text.
  if (code == TarrowCodes::NotFound || code == "DOZ-422") return "redeem_code_not_found";
  if (code == TarrowCodes::AlreadyClaimed) return "redeem_code_already_claimed";
  if (code == TarrowCodes::Forbidden) return "redeem_code_expired";
  // Any code without a text of its own ends up here.
  return "unknown_error";
}

RedeemCodeView& RedeemCodeView::Create() {
  auto& view = PopupView::Create<RedeemCodeView>("RedeemCodeView", "redeem_code_title");
  view.AddText("redeem_code_description");
  InputField& field = CreateTextField(view.Panel(), "Field", "redeem_code_placeholder");
  TextStyle capitals = field.text->Style();
  // This changes only the text style. The value of the field keeps the case in which it was typed,
  // until OnRedeemCodeClick converts it.
  capitals.capitals = true;
  field.text->SetStyle(capitals);
  field.Changed.Add<&RedeemCodeView::OnRedeemCodeValueChanged>(&view);
  view._redeemCodeInputField = &field;
  AnimatedButton& apply = CreateTextButton(view.Panel(), "Apply", "button_apply");
  theme::RectOf(apply).SetSize({640, theme::ButtonHeight});
  apply.Clicked.Add<&RedeemCodeView::OnRedeemCodeClick>(&view);
  view._redeemCodeButton = &apply;
  view._loading = &PurchaseLoadingModal::Create(view);
  view._loading->GetObject().Get<Image>()->surface.Round(0);
  // Called by hand with an empty value, so that the button starts out grey and disabled before the
  // first edit.
  view.OnRedeemCodeValueChanged("");
  return view;
}

void RedeemCodeView::OnRedeemCodeValueChanged(const std::string& value) {
  const bool isBlank = core::IsBlank(value);
  _redeemCodeButton->SetInteractable(!isBlank);
  theme::Dress(*_redeemCodeButton, isBlank ? theme::ButtonStyle::Grey : theme::ButtonStyle::Green);
}

void RedeemCodeView::OnRedeemCodeClick() {
  // Trims before converting, so " abc1 " is sent as "ABC1".
  RedeemClicked(core::utf8::ToUpper(core::Trim(_redeemCodeInputField->Value())));
}

// The popup stays up when the keyboard closes: the button must not move away from under the finger.
void RedeemCodeView::Update() {
  if (InputField::KeyboardArea().height > 0) StayAboveKeyboard();
}

void RedeemCodeView::ShowLoading() { _loading->ShowLoading(); }
void RedeemCodeView::HideLoading() { _loading->HideLoading(); }

RedeemCodeViewController::RedeemCodeViewController(const Services& services,
                                                   std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(RedeemCodeView::Create()), _services(services), _wallet(std::move(wallet)) {
  TView().RedeemClicked.Add<&RedeemCodeViewController::OnRedeemCodeClicked>(this);
}

void RedeemCodeViewController::Present() {
  PopupViewController::Present();
  _wallet->AddStaticOnView(TView());
}

// The code is taken by value because the coroutine still needs it after the event that delivered
// it has returned.
core::Task<> RedeemCodeViewController::Redeem(std::string code) {
  const Services services = _services;
  // Shared with the request's callback, so the amounts stay valid whichever of the two lives
  // longer. Both start at zero.
  const auto given = std::make_shared<std::pair<int32_t, int32_t>>();
  TView().ShowLoading();
  metagame::MetagameRedeemCodeClient client(services->ClientQueue, services->Caches->PlayerCache);
  const core::Task<> redeeming = client.RedeemCode(code, [given](int32_t coins, int32_t gems) {
    *given = {coins, gems};
  });
  // Waits for the end rather than for the result, so that a failed request also gets to the lines
  // below, which hide the loading modal and report the error.
  co_await redeeming.Ended();
  TView().HideLoading();
  if (redeeming.HasSucceeded()) {
    // A success is reported with a fixed string, a failure with the code taken from the task.
    services->Analytics->RedeemCode(code, "DOZ-200");
    co_return ShowReward(given->first, given->second).Forget();
  }
  const std::string error = net::CodeOf(redeeming);
  services->Analytics->RedeemCode(code, error);
  PopupUtil::PresentPopup(*this,
                          ErrorPopupStyle(Localizer::Localize("redeem_code_fail_title"),
                                          Localizer::Localize(GetErrorStringWithCode(error))),
                          Localizer::Localize("tournaments_try_again"));
}

// If the code gave both coins and gems, only the gems are shown.
core::Task<> RedeemCodeViewController::ShowReward(int32_t coins, int32_t gems) {
  const core::Ref<ViewController> self(this);
  // The task is held in a local and awaited afterwards, so the wallet shows nothing until the
  // reward popup has closed.
  const core::Task<> collected =
      PresentUntilClosed(self, core::Make<RedeemCodeRewardViewController>(coins, gems));
  co_await collected;
  // Runs once the wallet is done with the gains. The reference is checked because this popup may
  // be gone by then.
  const core::Completion arrived([self = core::Ref<RedeemCodeViewController>(this)] {
    if (self) self->Close();
  });
  // For 500 coins and 10 gems this passes 0 and 10, which matches what the reward popup showed.
  // For 500 coins and no gems it passes 500 and 0.
  _wallet->ShowGains(gems > 0 ? 0 : coins, gems, {}, arrived);
}

RedeemCodeRewardView& RedeemCodeRewardView::Create() {
  auto& view = PopupView::Create<RedeemCodeRewardView>("RedeemCodeRewardView", "redeem_code_reward_title");
  Image& stage =
      theme::CreateStage(view.Panel(), {860, 460}, Surface(theme::Tone::Player.Fill(), 36).Border(6));
  theme::Place(theme::CreateIcon(stage, "rays"), {}, {900, 900}).color = core::Color::White.WithAlpha(0.16f);
  view._image = &theme::Place(theme::CreateIcon(stage, "coin_pile"), {0, 40}, {300, 300});
  view._amount = &theme::CreateText(stage, "", theme::Number(96));
  theme::Pin(*view._amount, {0.5f, 0}, {0, 66}, {800, 110});
  view.AddButton("Collect", "redeem_code_collect", view.CollectClicked, theme::ButtonStyle::Green);
  // The controller ignores the back key as well, which leaves the Collect button as the player's
  // way out.
  view.SetupCloseButton(false);
  return view;
}

void RedeemCodeRewardView::SetupForCoins(int32_t coins) {
  _image->sprite = assets::FeatureAssets::GetCoinsSprite(coins);
  _amount->SetText("+" + core::FormatNumber(coins, "N0"));
}
void RedeemCodeRewardView::SetupForGems(int32_t gems) {
  _image->sprite = assets::FeatureAssets::GetGemsSprite(gems);
  _amount->SetText("+" + core::FormatNumber(gems, "N0"));
}

RedeemCodeRewardViewController::RedeemCodeRewardViewController(int32_t coins, int32_t gems)
    : PopupViewController(RedeemCodeRewardView::Create()) {
  TView().CollectClicked.Add<&RedeemCodeRewardViewController::OnCollect>(this);
  // Gems take precedence. ShowReward must make the same choice, or the popup and the wallet would
  // show different rewards.
  gems > 0 ? TView().SetupForGems(gems) : TView().SetupForCoins(coins);
}

std::shared_ptr<RedeemCodeViewController> CreateRedeemCodeViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<RedeemCodeViewController>(services, std::move(wallet));
}

}  // namespace ui
