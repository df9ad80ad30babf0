#pragma once

#include "engine/core/task.h"
#include "metagame/model/shop/buy_info.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace ui {

struct LocalizedString;

// A button that buys something and shows its price: in coins, gems, tokens or money, or "free".
class BuyButtonView : public AnimatedButton {
 public:
  using CurrencyType = metagame::BuyInfo::CurrencyType;
  CLONEABLE(BuyButtonView)
  static BuyButtonView& Create(theme::Parent parent);        // for popups and screens
  static BuyButtonView& CreateOnGoods(theme::Parent goods);  // along the lower edge of `goods`

  // `iapPrice` is the price as the store formats it: "4,99 €".
  void SetupBuyInfo(const metagame::BuyInfo& buyInfo, std::string_view iapPrice = {},
                    std::shared_ptr<Sprite> tokenAsset = nullptr);
  void SetupBuyInfo(CurrencyType type, int32_t cost) { Show(type, cost, {}, nullptr); }
  void SetupDeal(int32_t gems, int32_t quantity);  // `gems` buys `quantity` pieces; 0: shows no quantity
  // The button can't be clicked until the store has returned its price.
  void SetupIapBuyInfo(core::Task<std::string> iapPrice);

  void ShowWords(const LocalizedString& words, const theme::ButtonStyle& style);  // instead of a price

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
  int32_t _shown = 0;  // counts setups, so that a price that arrives too late is ignored
};

}  // namespace ui
