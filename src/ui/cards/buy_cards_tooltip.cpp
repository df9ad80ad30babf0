/*
 * Builds and drives a bubble that offers two ways to pay for a card's missing copies, or a short
 * text instead. Create makes all the parts once and leaves the bubble hidden; Setup fills in the
 * amounts, and Show picks one of the two contents and scales the bubble in. Show and Hide share
 * _isMoving, which is set while either animation runs and makes further calls return at once. The
 * two use buttons close the bubble and pass the click on as an event, so paying is left to the
 * listeners.
 */
#include "ui/cards/buy_cards_tooltip.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tooltip_view.h"

namespace ui {

using core::Vector3;
using theme::ButtonStyle;

// The row goes into _available, so that part must exist before the first call. The amount and name
// stay empty for the caller to fill.
BuyCardsToolTipView::Line BuyCardsToolTipView::CreateLine(const char* icon, const char* name) {
  Image& row = theme::CreatePanel(_available->GetTransform(), {760, 130}, theme::Row);
  row.takesTouches = false;
  row.GetObject().name = name;
  Line line;
  line.icon = &theme::Pin(theme::CreateIcon(row, icon), {0, 0.5f}, {70, 0}, {96, 96});
  line.amount = &theme::CreateText(row, "", theme::Strong(theme::Ink, 44).At(Align::Left));
  // The 270 left free on the right hold the button, which reaches 138 + 236 / 2 = 256 inwards from
  // the edge.
  line.amount->GetRect().Fill(140, 60, 270, 8);
  line.name = &theme::CreateText(row, "", theme::Plain(theme::SoftInk, 32).At(Align::Left));
  line.name->GetRect().Fill(140, 12, 270, 70);
  AnimatedButton& button = CreateTextButton(row, "Use", "buy_cards_use_button", ButtonStyle::Green);
  line.button = &theme::Pin(button, {1, 0.5f}, {-138, 4}, {236, 100});
  return line;
}

BuyCardsToolTipView& BuyCardsToolTipView::Create(theme::Parent parent) {
  Image& bubble = theme::CreatePanel(parent, {820, 100}, theme::Tooltip);
  bubble.GetObject().name = "BuyCardsToolTipView";
  // With the pivot at the bottom, the bubble grows upwards when its content gets higher and when
  // Show scales it.
  bubble.GetRect().SetPivot({0.5f, 0});
  bubble.GetRect().FitContent(false, true);
  bubble.GetObject().Add<Column>(StackStyle{.padding = Padding::All(30), .stretch = true});
  auto& view = bubble.GetObject().Add<BuyCardsToolTipView>();
  const auto part = [&](const char* name) -> core::SceneObject& {
    RectTransform& rect = RectTransform::Create(name, &bubble.GetTransform());
    rect.GetObject().Add<Column>(StackStyle{.spacing = 16, .stretch = true});
    return rect.GetObject();
  };
  view._available = &part("available");
  view._unavailable = &part("unavailable");
  Text& nothing =
      theme::CreateText(view._unavailable->GetTransform(), "", theme::Plain(theme::SoftInk, 38).Wrapped());
  Localizer::ApplyLocalization(&nothing, "buy_cards_unavailable");

  view._wildcards = view.CreateLine("wildcard", "Wildcards");
  view._wildcards.button->Clicked.Add<&BuyCardsToolTipView::OnUseWildcards>(&view);
  view._wildcardIcon.emplace(*view._wildcards.icon);
  view._gems = view.CreateLine("gem", "Gems");
  view._gems.button->Clicked.Add<&BuyCardsToolTipView::OnUseGems>(&view);
  Localizer::ApplyLocalization(view._gems.name.Get(), "buy_cards_gems");
  view._gemsRow = &view._gems.icon->GetTransform().Parent()->GetObject();

  AnimatedButton& full = CreateTextButton(view._available->GetTransform(), "InventoryFull",
                                          "wildcard_cap_inventory_full", ButtonStyle::Orange);
  theme::CaptionOf(full).SetSize(36);
  theme::RectOf(full).SetSize({760, 96});
  full.Clicked.Add<&BuyCardsToolTipView::OnInventoryFull>(&view);
  view._inventoryFull = &full.GetObject();
  bubble.GetObject().SetActive(false);
  return view;
}

// With 3 owned and a cost of 10 the text is "3/10". The wildcard button is green from the first
// wildcard on, even if the cost isn't covered, and grey at 0.
void BuyCardsToolTipView::Setup(const UpgradeCurrencyViewData& data) {
  const auto amount = [](const CurrencyInfo& info) {
    return std::to_string(info.Amount) + "/" + std::to_string(info.MissingCost);
  };
  _wildcardIcon->SetSprite(data.WildcardSprite);
  Localizer::ApplyLocalization(_wildcards.name.Get(), data.WildcardName);
  _wildcards.amount->SetText(amount(data.WildCardInfo));
  _gems.amount->SetText(amount(data.GemsInfo));
  theme::Dress(*_wildcards.button, data.WildCardInfo.Amount > 0 ? ButtonStyle::Green : ButtonStyle::Grey);
  _inventoryFull->SetActive(data.IsWildcardInventoryFull());
}

void BuyCardsToolTipView::SetGemsRowVisible(bool visible) { _gemsRow->SetActive(visible); }

void BuyCardsToolTipView::Show(bool isAvailable) {
  if (_isMoving) return;
  if (GetObject().IsActive()) return Hide();
  _available->SetActive(isAvailable);
  _unavailable->SetActive(!isAvailable);
  GetObject().SetActive(true);
  GetTransform().SetLocalScale(Vector3::Zero);
  _isMoving = true;
  TweenLocalScale(GetTransform(), Vector3::One, 0.2f).Eased(core::Ease::OutBack).OnEnd([this] {
    _isMoving = false;
  });
}

void BuyCardsToolTipView::Hide() {
  // The order matters: for a hidden tooltip the exchange is skipped. Otherwise _isMoving would
  // stay set with no animation to clear it, and Show would be blocked.
  if (!GetObject().IsActive() || std::exchange(_isMoving, true)) return;
  TweenLocalScale(GetTransform(), Vector3::Zero, 0.12f).OnEnd([this] {
    _isMoving = false;
    GetObject().SetActive(false);
  });
}

RectTransform& BuyCardsToolTipView::UseWildcardsButton() const { return theme::RectOf(*_wildcards.button); }

void BuyCardsToolTipView::OnUseWildcards() {
  // Hide only starts the closing animation, so listeners run while the tooltip is still active,
  // and a call to Show from them is ignored.
  Hide();
  UseWildcardsClicked();
}
void BuyCardsToolTipView::OnUseGems() {
  Hide();
  UseGemsClicked();
}
// Explains the full inventory in a second tooltip on the button and, unlike the other two
// handlers, leaves this one open.
void BuyCardsToolTipView::OnInventoryFull() {
  TooltipView& tooltip = TooltipView::Create(_inventoryFull->GetTransform());
  tooltip.Setup(Localizer::Localize("wildcard_cap_inventory_full_info"));
  tooltip.Show();
}

}  // namespace ui
