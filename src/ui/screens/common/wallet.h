#pragma once

#include "engine/core/completion.h"
#include "engine/core/vector.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace core {
class Tween;
}

namespace ui {

class CurrencyAnimationBehaviour;
class Image;
class Row;
class Sprite;

// Makes coins and gems that the player has just got fly to their counters. `place` is in the canvases' world
// space.
class ICurrencyAnimator {
 public:
  virtual ~ICurrencyAnimator() = default;
  virtual void ShowGains(int32_t coins, int32_t gems, core::Vector2 place,
                         core::Completion finished = {}) = 0;
};

// The bar with the player's coins, gems, trophies and tokens. Screens and popups that use the wallet add it
// to their view in Present(). It lies above the view that was added last, and closes when the view that was
// added first leaves.
//
//   const auto wallet = CreateWalletViewController(services);
//   screen.AttachViewController(wallet, RelativeViewPlacement::Above);
//   wallet->AddOnView(view);
class IWalletViewController : public ICurrencyAnimator {
 public:
  using Action = std::function<void()>;

  virtual float Height() const = 0;  // from the screen's upper edge
  // What the buttons do. A button without an action is disabled.
  virtual void SetupCallbacks(Action openShopCoins, Action openShopGems, Action openRanking) = 0;

  virtual void AddOnView(View& view) = 0;
  virtual void AddStaticOnView(View& view) = 0;  // without its buttons
  virtual void AddHiddenOnView(View& view) = 0;
  virtual void RemoveFromView(const View& view) = 0;  // happens by itself when the view is destroyed

  virtual void PlayEnterAnimation() = 0;
  virtual void PlayLeaveAnimation() = 0;
  virtual void SetLightBackground() = 0;
  virtual void SetDarkBackground() = 0;
  virtual void SetVisible(bool visible) = 0;
  virtual void SetInteractable(bool interactable) = 0;
  virtual void SetTrophyCountVisibility(bool visible) = 0;
  virtual void ForceUpdateView() = 0;
  virtual void TryShowTokensBalance() = 0;  // if a season uses tokens
  virtual void TryHideTokensBalance() = 0;
};

// For screens without a wallet.
class NullWalletViewController final : public IWalletViewController {
 public:
  void ShowGains(int32_t, int32_t, core::Vector2, core::Completion) override {}
  float Height() const override { return 0; }
  void SetupCallbacks(Action, Action, Action) override {}
  void AddOnView(View&) override {}
  void AddStaticOnView(View&) override {}
  void AddHiddenOnView(View&) override {}
  void RemoveFromView(const View&) override {}
  void PlayEnterAnimation() override {}
  void PlayLeaveAnimation() override {}
  void SetLightBackground() override {}
  void SetDarkBackground() override {}
  void SetVisible(bool) override {}
  void SetInteractable(bool) override {}
  void SetTrophyCountVisibility(bool) override {}
  void ForceUpdateView() override {}
  void TryShowTokensBalance() override {}
  void TryHideTokensBalance() override {}
};

class WalletView : public CanvasView {
 public:
  enum Counter : uint8_t { Trophies, Tokens, Coins, Gems, CounterCount };
  static WalletView& Create();

  core::Event<> OpenShopCoins, OpenShopGems, OpenRanking;

  float Height() const;
  void SetAmount(Counter counter, int64_t amount);
  void SetInteractable(Counter counter, bool interactable);
  void SetTokenIcon(std::shared_ptr<Sprite> sprite);
  void SetBackgroundAlpha(float alpha);
  void SetTrophyCountVisibility(bool visible);
  void ShowTokens(bool shown);
  void PlayEnterAnimation();
  void PlayLeaveAnimation();
  // Icons fly to a counter, which goes up from `amount` by `delta`. `landed` is called for every icon that
  // arrives.
  void Fly(Counter counter, int64_t amount, int32_t delta, core::Vector2 origin, std::function<void()> landed,
           core::Completion finished);
  bool IsCounting() const;  // true while icons still fly to a counter

  void AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) override;

 protected:
  void OnDestroy() override;

 private:
  Image& Pill(Counter counter) const { return *_pills[counter]; }
  Image& IconOf(Counter counter) const;
  void ShareWidth();
  void ScalePills(core::Tween& (*scale)(core::Transform& pill));

  core::Ref<Row> _row;
  std::array<core::Ref<Image>, CounterCount> _pills;
  std::vector<core::Ref<CurrencyAnimationBehaviour>> _animators;
  float _labels = 0, _widths = 0;  // of the tokens' counter: 0 is hidden, 1 is visible
};

class WalletViewController : public ViewControllerImplementation<WalletView>, public IWalletViewController {
 public:
  WalletViewController(const Services& services, std::string tokenKind);

  void ShowGains(int32_t coins, int32_t gems, core::Vector2 place, core::Completion finished = {}) override;
  float Height() const override;
  void SetupCallbacks(Action openShopCoins, Action openShopGems, Action openRanking) override;
  void AddOnView(ui::View& view) override { Add({&view, false, true}); }
  void AddStaticOnView(ui::View& view) override { Add({&view, false, false}); }
  void AddHiddenOnView(ui::View& view) override { Add({&view, true, false}); }
  void RemoveFromView(const ui::View& view) override;
  void PlayEnterAnimation() override;
  void PlayLeaveAnimation() override;
  void SetLightBackground() override;
  void SetDarkBackground() override;
  void SetVisible(bool visible) override;
  void SetInteractable(bool interactable) override;
  void SetTrophyCountVisibility(bool visible) override;
  void ForceUpdateView() override;
  void TryShowTokensBalance() override;
  void TryHideTokensBalance() override;

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }

 private:
  struct WalletUsage {
    core::Ref<ui::View> View;
    bool IsHidden, IsInteractable;
  };
  void OnOpenShopCoins();
  void OnOpenShopGems();
  void OnOpenRanking();
  void Add(WalletUsage usage);
  void Apply(const WalletUsage& usage);

  const Services _services;
  const std::string _tokenKind;
  std::vector<WalletUsage> _walletUsages;  // the last one counts
  Action _openShopCoins, _openShopGems, _openRanking;
  std::vector<core::Connection> _observing;
};

std::shared_ptr<WalletViewController> CreateWalletViewController(const Services& services,
                                                                 std::string tokenKind = "season_token");

}  // namespace ui
