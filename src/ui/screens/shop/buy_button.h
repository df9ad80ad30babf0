#pragma once

#include "engine/core/task.h"
#include "metagame/model/shop/buy_info.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace ui {

struct LocalizedString;

// What something costs, on the button that buys it: in coins, gems, tokens or money, or nothing.
class BuyButtonView : public AnimatedButton {
 public:
  using CurrencyType = metagame::BuyInfo::CurrencyType;
  CLONEABLE(BuyButtonView)
  static BuyButtonView& Create(theme::Parent parent);        // of a popup or a screen
  static BuyButtonView& CreateOnGoods(theme::Parent goods);  // across their foot

  // The store names its price itself: "4,99 €".
  void SetupBuyInfo(const metagame::BuyInfo& buyInfo, std::string_view iapPrice = {},
                    std::shared_ptr<Sprite> tokenAsset = nullptr);
  void SetupBuyInfo(CurrencyType type, int32_t cost) { Show(type, cost, {}, nullptr); }
  void SetupDeal(int32_t gems, int32_t quantity);  // so many at once
  // Can't be clicked until the store has said its price.
  void SetupIapBuyInfo(core::Task<std::string> iapPrice);

  void ShowWords(const LocalizedString& words, const theme::ButtonStyle& style);  // in place of a price

  void ToggleBuyButton(bool enable);

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  static BuyButtonView& Complete(BuyButtonView& button, float iconSize);
  void Show(CurrencyType type, int32_t cost, std::string_view iapPrice, std::shared_ptr<Sprite> tokenAsset);
  void ShowText(const LocalizedString& text);
  void Refresh();
  core::Task<> AwaitPrice(core::Task<std::string> price);

  core::Ref<Image> _icon;
  CurrencyType _type = CurrencyType::None;
  bool _isEnabled = true, _awaitsPrice = false;
  int32_t _shown = 0;  // counts what it was set up for
};

}  // namespace ui
