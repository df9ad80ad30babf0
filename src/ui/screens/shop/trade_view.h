#pragma once

#include "ui/framework/view.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class BuyButtonView;
struct TradeKind;

// Cards that change hands, one leaning on the other.
RectTransform& CreateTradePicture(theme::Parent parent, const TradeKind& kind);

// A trade as the shop has it. One of its three buttons says whether there is one now.
class ShopMaxedCardTradeView : public RegularView {
 public:
  enum class ButtonActionState : uint8_t { Trade, Refresh, TradeUnavailable };
  static constexpr float Height = 360;
  static ShopMaxedCardTradeView& Create(const TradeKind& kind);

  core::Event<> TradeClicked, RefreshClicked, InfoClicked, FasterRefreshesClicked;

  // The pro pass, which brings trades sooner, is offered to who has to wait.
  void UpdateButtonView(ButtonActionState state, int32_t refreshTradeCost, bool enableFasterRefreshButton);

 private:
  core::Ref<AnimatedButton> _tradeButton, _unavailableTradeButton, _getFasterRefreshesButton;
  core::Ref<BuyButtonView> _refreshTradeButton;
  core::Ref<RectTransform> _picture;
};

}  // namespace ui
