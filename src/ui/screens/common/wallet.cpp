#include "ui/screens/common/wallet.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/currency_animation_behaviour.h"
#include "ui/kit/increment_behaviour.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/common/notification_banners.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/theme/widgets.h"

namespace ui {

using core::Lerp;
using core::Vector3;

namespace {

constexpr float kTop = 96, kPillHeight = 64;  // kTop: below the safe area's upper edge
constexpr float kWidth = 1125;                // as on phones; on tablets, the bar stays in the corner
constexpr float kStagger = 0.05f, kScaling = 0.3f;

}  // namespace

WalletView& WalletView::Create() {
  auto& canvas = ui::Canvas::Create("WalletView");
  auto& view = canvas.GetObject().Add<WalletView>();
  RectTransform& free = RectTransform::Create("free", &canvas.GetTransform());
  free.Fill();
  free.GetObject().Add<foundation::SafeArea>().top.enabled = true;
  RectTransform& bar = RectTransform::Create("bar", &free);
  bar.SetAnchors({1, 1}, {1, 1});
  bar.SetOffsets({theme::Margin - kWidth, -kTop - kPillHeight}, {0, -kTop});
  view._row = &bar.GetObject().Add<Row>();

  const auto counter = [&](Counter which, const char* icon, core::SceneObject& pill) -> AnimatedButton& {
    pill.name = icon;
    view._pills[which] = pill.Get<Image>();
    view._pills[which]->touchMargin = (theme::LeastTouch - kPillHeight) / 2;
    auto* button = pill.Get<AnimatedButton>();
    return button ? *button : pill.Add<AnimatedButton>();
  };
  const auto plain = [&](const char* icon) -> core::SceneObject& {
    Image& label = theme::CreateLabel(bar, icon, "0");
    label.takesTouches = true;
    return label.GetObject();
  };
  const auto withPlus = [&](const char* icon) -> core::SceneObject& {
    return theme::CreateWallet<AnimatedButton>(bar, icon, "0").GetObject();
  };
  counter(Trophies, "trophy", plain("trophy")).Clicked.Add<&WalletView::OpenRanking>(&view);
  counter(Tokens, "token", plain("token")).SetInteractable(false);
  counter(Coins, "coin", withPlus("coin")).Clicked.Add<&WalletView::OpenShopCoins>(&view);
  counter(Gems, "gem", withPlus("gem")).Clicked.Add<&WalletView::OpenShopGems>(&view);
  view.ShareWidth();
  return view;
}

// Narrows the trophies and the spacing to make room for the tokens while these are shown.
void WalletView::ShareWidth() {
  _row->SetStyle(
      {.spacing = Lerp(44.f, 30.f, _labels), .padding = {.right = Lerp(40.f, 24.f, _labels)}, .align = 1});
  const auto place = [&](Counter counter, float scale, float least, float flexible) {
    RectTransform& rect = Pill(counter).GetRect();
    rect.SetLocalScale(Vector3::One * scale);
    rect.SetHints({.least = {least, -1}, .preferred = {least, kPillHeight}, .flexible = {flexible, -1}});
  };
  place(Tokens, _labels, 200 * _widths, _widths);
  place(Trophies, 1, Lerp(220.f, 200.f, _widths), 1);
  Pill(Tokens).GetObject().SetActive(_widths > 0);
  for (const Counter money : {Coins, Gems})
    Pill(money).GetRect().SetHints(
        {.least = {270, -1}, .preferred = {318, kPillHeight}, .shrinksFirst = true});
}

void WalletView::ShowTokens(bool shown) {
  core::Tween::KillAll(*this);
  const float to = shown ? 1 : 0;
  core::TweenTo(*this, _labels, to, shown ? 0.2f : 0.25f);
  core::TweenTo(*this, _widths, to, shown ? 0.5f : 0.25f).OnStep([this] { ShareWidth(); });
}

float WalletView::Height() const {
  return Canvas().GetRect().WorldRect().YMax() - _row->GetTransform().Position().y + kPillHeight / 2;
}

void WalletView::SetAmount(Counter counter, int64_t amount) {
  theme::CaptionOf(Pill(counter)).SetText(core::FormatNumber(amount, "N0"));
}

void WalletView::SetInteractable(Counter counter, bool interactable) {
  Pill(counter).GetObject().Get<AnimatedButton>()->SetInteractable(interactable);
}

void WalletView::SetTokenIcon(std::shared_ptr<Sprite> sprite) { IconOf(Tokens).sprite = std::move(sprite); }

Image& WalletView::IconOf(Counter counter) const { return theme::IconOf(Pill(counter)); }

void WalletView::SetBackgroundAlpha(float alpha) {
  for (const auto& pill : _pills) pill->surface.fill = core::Color::Black.WithAlpha(alpha);
}

void WalletView::SetTrophyCountVisibility(bool visible) { Pill(Trophies).GetObject().SetActive(visible); }

void WalletView::PlayEnterAnimation() {
  ScalePills([](core::Transform& pill) -> core::Tween& {
    pill.SetLocalScale(Vector3::Zero);
    return TweenLocalScale(pill, Vector3::One, kScaling).Eased(core::Ease::OutBack, 1.8f);
  });
}
void WalletView::PlayLeaveAnimation() {
  ScalePills([](core::Transform& pill) -> core::Tween& {
    return TweenLocalScale(pill, Vector3::Zero, kScaling).Eased(core::Ease::InBack);
  });
}
void WalletView::ScalePills(core::Tween& (*scale)(core::Transform& pill)) {
  for (size_t i = 0; i < _pills.size(); ++i) {
    core::Transform& pill = _pills[i]->GetTransform();
    core::Tween::KillAll(pill);
    if (i != Tokens || _labels > 0) scale(pill).Delayed(float(i) * kStagger);
  }
}

void WalletView::Fly(Counter counter, int64_t amount, int32_t delta, core::Vector2 origin,
                     std::function<void()> landed, core::Completion finished) {
  float timeLeft = 0;
  std::erase_if(_animators, [](const auto& ended) { return !ended; });
  for (const auto& other : _animators) timeLeft = std::max(timeLeft, other->GetAnimationTimeLeft());

  auto& icons = CurrencyAnimationBehaviour::Create(GetDepth() + 0.5f);
  _animators.emplace_back(&icons);
  SetAmount(counter, amount);
  const core::Ref<WalletView> self(this);
  icons.SetupWithTargetTransform(
      delta, origin, IconOf(counter).GetTransform(),
      [=, shown = amount](int32_t share, core::Vector2) mutable {
        if (self) {
          self->SetAmount(counter, shown += share);
          IncrementBehaviour::Of(theme::CaptionOf(self->Pill(counter))).StartPlaying();
        }
        landed();
      });
  icons.SetCompletionCallback([self, counter, amount, delta, &icons, finished = std::move(finished)] {
    if (self) {
      self->SetAmount(counter, amount + delta);
      IncrementBehaviour::Of(theme::CaptionOf(self->Pill(counter))).StopPlaying();
    }
    icons.GetObject().Destroy();
  });
  icons.SetDelay(timeLeft / 2);
  counter == Gems ? icons.RunGems() : icons.RunCoins();
}

bool WalletView::IsCounting() const {
  return std::ranges::any_of(_animators, [](const auto& icons) { return bool(icons); });
}

void WalletView::AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) {
  _parentView = parentView;
  // The wallet is drawn above its screen, but below whatever that screen presents.
  if (parentView)
    Canvas().depth = parentView->GetDepth() + float(PlacementDepthDelta(placement)) * 0.5f + depthOffset;
}

void WalletView::OnDestroy() {
  for (const auto& icons : _animators)
    if (icons) icons->GetObject().Destroy();
}

WalletViewController::WalletViewController(const Services& services, std::string tokenKind)
    : ViewControllerImplementation(WalletView::Create()),
      _services(services),
      _tokenKind(std::move(tokenKind)) {
  TView().OpenShopCoins.Add<&WalletViewController::OnOpenShopCoins>(this);
  TView().OpenShopGems.Add<&WalletViewController::OnOpenShopGems>(this);
  TView().OpenRanking.Add<&WalletViewController::OnOpenRanking>(this);
  SetInteractable(false);
}

void WalletViewController::Present() {
  _observing.clear();
  _observing.push_back(_services->Caches->PlayerCache->AddCacheObserverCallback(
      [this](const metagame::IMetagamePlayerCacheReadonly&) { ForceUpdateView(); }));
  _observing.push_back(_services->Caches->PlayerTokensCache->AddCacheObserverCallback(
      [this](const metagame::IPlayerTokensCache& tokens) {
        if (View()) TView().SetAmount(WalletView::Tokens, tokens.GetAmountOf(_tokenKind));
      }));
  if (const auto icon = _services->ItemAssets->GetItemSprite(_tokenKind))
    _observing.push_back(icon->ApplyToCallback([this](const std::shared_ptr<Sprite>& sprite) {
      if (sprite && View()) TView().SetTokenIcon(sprite);
    }));
}

void WalletViewController::ForceUpdateView() {
  if (!View()) return;
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  TView().SetAmount(WalletView::Coins, player.SoftCurrency());
  TView().SetAmount(WalletView::Gems, player.HardCurrency());
  TView().SetAmount(WalletView::Trophies, player.Trophies());
}

float WalletViewController::Height() const { return TView().Height(); }

void WalletViewController::SetupCallbacks(Action openShopCoins, Action openShopGems, Action openRanking) {
  _openShopCoins = std::move(openShopCoins);
  _openShopGems = std::move(openShopGems);
  _openRanking = std::move(openRanking);
  SetInteractable(true);
}
void WalletViewController::SetInteractable(bool interactable) {
  TView().SetInteractable(WalletView::Coins, interactable && _openShopCoins);
  TView().SetInteractable(WalletView::Gems, interactable && _openShopGems);
  TView().SetInteractable(WalletView::Trophies, interactable && _openRanking);
}
static void Run(const std::function<void()>& action) {
  if (const auto kept = action) kept();  // a copy, because the action may replace itself
}
void WalletViewController::OnOpenShopCoins() { Run(_openShopCoins); }
void WalletViewController::OnOpenShopGems() { Run(_openShopGems); }
void WalletViewController::OnOpenRanking() { Run(_openRanking); }

void WalletViewController::Add(WalletUsage usage) {
  ui::View& view = *usage.View;
  const auto known = std::ranges::find(_walletUsages, usage.View, &WalletUsage::View);
  if (known != _walletUsages.end()) {  // presented again, after another screen closed
    *known = usage;
  } else {
    // Over a popup, the trophies would lie on the title of the screen behind it.
    if (_walletUsages.empty() && dynamic_cast<const PopupView*>(&view)) SetTrophyCountVisibility(false);
    _walletUsages.push_back(usage);
    view.Own(view.Ending.Add([self = core::Ref<WalletViewController>(this), &view] {
      if (self) self->RemoveFromView(view);
    }));
  }
  Apply(_walletUsages.back());
}

void WalletViewController::Apply(const WalletUsage& usage) {
  SetVisible(!usage.IsHidden);
  SetInteractable(usage.IsInteractable);
  TView().AddAsSubview(usage.View.Get(), RelativeViewPlacement::Above, 0);
}

void WalletViewController::RemoveFromView(const ui::View& view) {
  const auto found =
      std::ranges::find_if(_walletUsages, [&](const auto& usage) { return usage.View.Get() == &view; });
  if (found == _walletUsages.end()) return;
  const bool wasFirst = found == _walletUsages.begin();
  _walletUsages.erase(found);
  if (wasFirst) return SelfDismiss();
  Apply(_walletUsages.back());
}

void WalletViewController::SetVisible(bool visible) { SetActiveStateTo(visible); }
void WalletViewController::PlayEnterAnimation() { TView().PlayEnterAnimation(); }
void WalletViewController::PlayLeaveAnimation() { TView().PlayLeaveAnimation(); }
void WalletViewController::SetLightBackground() { TView().SetBackgroundAlpha(0.4f); }
void WalletViewController::SetDarkBackground() { TView().SetBackgroundAlpha(0.7f); }
void WalletViewController::SetTrophyCountVisibility(bool visible) {
  TView().SetTrophyCountVisibility(visible);
}

void WalletViewController::TryShowTokensBalance() {
  if (_services->Configuration->RemoteConfiguration().SeasonTokensEnabled &&
      _services->Caches->PlayerTokensCache->ShouldPresentTokens(_tokenKind))
    TView().ShowTokens(true);
}
void WalletViewController::TryHideTokensBalance() { TView().ShowTokens(false); }

void WalletViewController::ShowGains(int32_t coins, int32_t gems, core::Vector2 place,
                                     core::Completion finished) {
  if (!View()) return;
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  const auto audio = _services->MetagameAudio;
  const auto& banners = _services->NotificationBanners;
  // When the counters stop, shows the true balance: the player may have spent some of the gains meanwhile, or
  // the back end may have taken them back.
  const core::Completion counted([self = core::Ref<WalletViewController>(this),
                                  finished = std::move(finished),
                                  uncovered = banners ? banners->HoldBack() : core::Completion()] {
    if (self && self->View() && !self->TView().IsCounting()) self->ForceUpdateView();
  });
  if (coins != 0)
    TView().Fly(
        WalletView::Coins, player.SoftCurrency() - coins, coins, place, [audio] { audio->PlayGoldEarn(); },
        counted);
  if (gems != 0)
    TView().Fly(
        WalletView::Gems, player.HardCurrency() - gems, gems, place, [audio] { audio->PlayGemEarn(); },
        counted);
}

std::shared_ptr<WalletViewController> CreateWalletViewController(const Services& services,
                                                                 std::string tokenKind) {
  return core::Make<WalletViewController>(services, std::move(tokenKind));
}

}  // namespace ui
