#pragma once

#include "ui/framework/view.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class BuyButtonView;
struct TradeKind;

// A picture of two cards that are exchanged, one leaning on the other.
RectTransform& CreateTradePicture(theme::Parent parent, const TradeKind& kind);

// A trade's section in the shop. One of three buttons shows whether a trade is available now.
class ShopMaxedCardTradeView : public RegularView {
 public:
  enum class ButtonActionState : uint8_t { Trade, Refresh, TradeUnavailable };
  static constexpr float Height = 360;
  static ShopMaxedCardTradeView& Create(const TradeKind& kind);

  core::Event<> TradeClicked, RefreshClicked, InfoClicked, FasterRefreshesClicked;

  // `enableFasterRefreshButton` offers the pro pass, which brings trades sooner, to players who have to wait.
  void UpdateButtonView(ButtonActionState state, int32_t refreshTradeCost, bool enableFasterRefreshButton);

 private:
  core::Ref<AnimatedButton> _tradeButton, _unavailableTradeButton, _getFasterRefreshesButton;
  core::Ref<BuyButtonView> _refreshTradeButton;
  core::Ref<RectTransform> _picture;
};

}  // namespace ui
