#include "ui/screens/consumables/consumable_choice.h"

#include "engine/core/scene_object.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"

namespace ui {

using Action = MatchmakingConsumableCardView::CardClickAction;

Action MatchmakingConsumableCardView::ViewData::Action() const {
  if (Confirm) return CardClickAction::Confirm;
  if (Card.Unlimited || Card.Quantity > 0)
    return Card.IsEquipped ? CardClickAction::None : CardClickAction::Equip;
  return BuyQuantity > 0 ? CardClickAction::Buy : CardClickAction::None;
}

MatchmakingConsumableCardView& MatchmakingConsumableCardView::Create(theme::Parent parent) {
  constexpr float buttonHeight = 96, cardHeight = Size.y - buttonHeight - 12;
  RectTransform& rect = RectTransform::Create("Choice", &parent.transform);
  rect.SetSize(Size);
  rect.SetHints({.preferred = Size});
  auto& view = rect.GetObject().Add<MatchmakingConsumableCardView>();
  view._cardView = &ConsumableCardView::Create(rect, {Size.x, cardHeight});
  theme::Pin(*view._cardView, {0.5f, 1}, {0, -cardHeight / 2}, {Size.x, cardHeight});
  view._loadingModal = &PurchaseLoadingModal::Create(*view._cardView);
  auto& button = theme::CreateButton<AnimatedButton>(rect, "");
  theme::Pin(button, {0.5f, 0}, {0, buttonHeight / 2}, {Size.x, buttonHeight});
  button.Clicked.Add<&MatchmakingConsumableCardView::OnClicked>(&view);
  view._actionButton = &button;
  return view;
}

void MatchmakingConsumableCardView::Setup(const ViewData& data) {
  _itemId = data.Card.Id;
  _action = data.Action();
  _cardView->Setup(data.ShowAttributes ? ConsumableCardKind::Attributes : ConsumableCardKind::MatchMaking,
                   data.Card);
  SetLoadingModal(false);

  const bool isInUse = _action == CardClickAction::None && data.Card.IsEquipped && data.Card.Quantity > 0;
  _actionButton->GetObject().SetActive(_action != CardClickAction::None || isInUse);
  const auto show = [this](const char* name, const theme::ButtonStyle& style, const LocalizedString& text) {
    _actionButton->GetObject().name = name;
    theme::Dress(*_actionButton, style);
    theme::Dress(theme::CaptionOf(*_actionButton), theme::Caption(style, 40));
    Localizer::ApplyLocalization(&theme::CaptionOf(*_actionButton), text);
  };
  using theme::ButtonStyle;
  switch (_action) {
    case CardClickAction::None:
      return show("Equipped", ButtonStyle::Grey, Localizer::Localize("equipped_label"));
    case CardClickAction::Equip:
      return show("Equip", ButtonStyle::Green, Localizer::Localize("button_equip"));
    case CardClickAction::Buy:
      return show("Buy", ButtonStyle::Blue,
                  Localizer::Localize("consumable_matchmaking_buy_icon", {data.BuyQuantity, data.BuyPrice}));
    case CardClickAction::Confirm:
      return show("Confirm", ButtonStyle::Orange, Localizer::Localize("consumable_matchmaking_confirm"));
  }
}

void MatchmakingConsumableCardView::SetLoadingModal(bool isActive) {
  _loadingModal->SetActive(isActive);
  _actionButton->SetInteractable(!isActive && _action != CardClickAction::None);
}

void MatchmakingConsumableCardView::OnClicked() { Clicked(std::string(_itemId), _action); }

}  // namespace ui
