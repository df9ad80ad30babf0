/*
 * Builds the shop's panel for one kind of trade and switches it between its states. Create makes
 * all the buttons at once, several of them in the same spot, and UpdateButtonView then shows those
 * that fit the state, so it must be called before the panel is seen. Clicks are passed on as
 * events. The picture of the two cards is a function of its own because the trade popups use it
 * too.
 */
#include "ui/screens/shop/trade_view.h"

#include "engine/core/scene_object.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/shop_section.h"
#include "ui/screens/shop/trade_kind.h"

namespace ui {

// Positions count from the panel's top left corner to the middle of the element, so y is negative.
// The button's left edge is at 288 - 480 / 2 = 48, in line with the title (348 - 600 / 2) and the
// description (278 - 460 / 2).
constexpr core::Vector2 kButton{480, 104}, kButtonAt{288, -262}, kPictureAt{769, -230};

// The caller places and scales the result. The cards are 140 wide with their middles 130 apart, so
// they overlap by 10 even before they are tilted.
RectTransform& CreateTradePicture(theme::Parent parent, const TradeKind& kind) {
  RectTransform& picture = RectTransform::Create("Picture", &parent.transform);
  picture.SetSize({290, 210});
  const auto addCard = [&](float x, float angle, const theme::Tone& tone, const char* icon) {
    Image& card =
        theme::Place(theme::CreatePanel(picture, {}, Surface(tone.Fill(), 20).Border(5).Shadow(10, 6)),
                     {x, 0}, {140, 188});
    // The picture is only decoration and must not catch touches meant for what lies behind it.
    card.takesTouches = false;
    card.GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, angle}));
    theme::Place(theme::CreateIcon(card, "glow"), {0, 4}, {170, 170});
    theme::Place(theme::CreateIcon(card, icon), {0, 4}, {112, 112});
  };
  addCard(-65, 8, theme::Tone::Common, kind.GivenIcon);
  addCard(65, -8, theme::Tone::Rare, kind.TakenIcon);
  return picture;
}

ShopMaxedCardTradeView& ShopMaxedCardTradeView::Create(const TradeKind& kind) {
  RectTransform& rect = RectTransform::Create("ShopMaxedCardTradeView", nullptr);
  rect.SetSize({ShopSection::Width, Height});
  auto& view = rect.GetObject().Add<ShopMaxedCardTradeView>();
  Image& border = theme::CreatePanel(rect, {}, Surface(theme::Tone::Teal.Fill(), 52).Shadow(0, 12));
  border.GetRect().Fill();
  Image& panel = theme::CreatePanel(border, {}, Surface({theme::Rgb(0x2A1440), theme::Rgb(0x180526)}, 46));
  // The inset of 8 on each side leaves the teal panel visible as a frame, and the smaller corner
  // radius follows its curve.
  panel.GetRect().Fill(8, 8, 8, 8);

  view._picture = &CreateTradePicture(border, kind);
  theme::Lettering title = theme::Title(60).At(Align::Left), text = theme::Plain(theme::Rgb(0xBFFCEB), 36);
  title.style.leastScale = 0.6f;
  text.style.leastScale = 0.8f;
  theme::Pin(CreateLocalizedText(border, kind.TitleKey, title), {0, 1}, {348, -70}, {600, 80});
  theme::Pin(CreateLocalizedText(border, kind.DescriptionKey, text.At(Align::Left).Wrapped()), {0, 1},
             {278, -154}, {460, 94});

  // Puts three buttons of different types in the same place, which works because UpdateButtonView
  // shows only the one for the current state.
  const auto place = [](auto& button) { return &theme::Pin(button, {0, 1}, kButtonAt, kButton); };
  view._tradeButton = place(CreateTextButton(border, "Trade", kind.ButtonKey, theme::ButtonStyle::Green));
  view._tradeButton->Clicked.Add<&ShopMaxedCardTradeView::TradeClicked>(&view);
  view._refreshTradeButton = place(BuyButtonView::Create(border));
  view._refreshTradeButton->Clicked.Add<&ShopMaxedCardTradeView::RefreshClicked>(&view);
  view._unavailableTradeButton =
      place(CreateTextButton(border, "Unavailable", "card_trade_unavailable", theme::ButtonStyle::Grey));
  view._unavailableTradeButton->SetInteractable(false);
  // Stands beside the shared spot: that one ends at 288 + 240 = 528, and this button starts at 761
  // - 209 = 552.
  view._getFasterRefreshesButton =
      &theme::Pin(CreateTextButton(border, "Faster", "card_trade_faster", theme::ButtonStyle::Violet), {0, 1},
                  {761, kButtonAt.y}, {418, kButton.y});
  view._getFasterRefreshesButton->Clicked.Add<&ShopMaxedCardTradeView::FasterRefreshesClicked>(&view);
  auto& info =
      theme::Pin(theme::CreateIconButton<AnimatedButton>(border, "info"), {0, 1}, {922, -78}, {96, 96});
  info.GetObject().name = "Info";
  info.Clicked.Add<&ShopMaxedCardTradeView::InfoClicked>(&view);
  return view;
}

void ShopMaxedCardTradeView::UpdateButtonView(ButtonActionState state, int32_t refreshTradeCost,
                                              bool enableFasterRefreshButton) {
  using enum ButtonActionState;
  // While a trade can be made, the pass isn't offered, even if the caller enables its button. The
  // cost matters only in the Refresh state.
  const bool offersPass = enableFasterRefreshButton && state != Trade;
  _tradeButton->GetObject().SetActive(state == Trade);
  _refreshTradeButton->GetObject().SetActive(state == Refresh);
  _unavailableTradeButton->GetObject().SetActive(state == TradeUnavailable);
  _getFasterRefreshesButton->GetObject().SetActive(offersPass);
  if (state == Refresh)
    _refreshTradeButton->SetupBuyInfo(BuyButtonView::CurrencyType::Hard, refreshTradeCost);
  // The picture makes room for the button of the pro pass.
  _picture->SetAnchors({0, 1}, {0, 1});
  // With the pass button shown, whose top edge is at -262 + 52 = -210, the picture shrinks to 210
  // * 0.72 = 151 high and ends at about -182, just above it. At full size around -230 it would
  // reach down to -335 and cover the button.
  _picture->SetOffset(offersPass ? core::Vector2{742, -106} : kPictureAt);
  _picture->SetLocalScale(core::Vector3::One * (offersPass ? 0.72f : 1));
}

}  // namespace ui
