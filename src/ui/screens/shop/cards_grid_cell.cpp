/*
 * Builds the parts that shop cells have in common, wires their touches and plays their entrance. A
 * press on the cell's own button and one on the price button both end in OnClick, which hands it
 * to the subclass's Clicked if the price button can be pressed. Build has to run first, because
 * the other methods dereference what it stores; a clone gets its references and handlers through
 * OnCloned.
 */
#include "ui/screens/shop/cards_grid_cell.h"

#include "engine/core/scene_object.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"

namespace ui {

void ShopGoodsView::Build(const theme::GoodsFrame& goods) {
  _picture = &goods.picture;
  _name = &goods.name;
  TextStyle words = goods.name.Style();
  words.leastScale = 0.5f;  // some cards have long names
  goods.name.SetStyle(words);
  _price = &BuyButtonView::CreateOnGoods(*this);
  _price->Clicked.Add<&ShopGoodsView::OnClick>(this);
  GetObject().Add<AnimatedButton>().Clicked.Add<&ShopGoodsView::OnClick>(this);

  // Built once and shared by the players of all cells, so a later change to this effect would show
  // in each of them. The curve peaks at 1.1 before it settles at 1, which is why clamping is off.
  static const auto springUp = [] {
    const auto effect = std::make_shared<FxScaleEffect>();
    effect->StartScale = {0.6f, 0.6f, 1};
    effect->EaseCurve = core::Curve({{0, 0, 0, 3.2f}, {0.6f, 1.1f}, {1, 1}});
    effect->Clamp = false;
    return effect;
  }();
  _transitionEnter = &GetObject().Add<FxActionPlayer>();
  _transitionEnter->AddAction({std::make_shared<FxAlphaEffect>(), &GetObject(), 0.15});
  _transitionEnter->AddAction({springUp, &GetObject(), 0.3});
}

constexpr theme::Tone ShopGoodsView::Light{theme::Rgb(0xF7FAFF), theme::Rgb(0xCFDFF8), theme::Rgb(0x8FA6CC),
                                           theme::Ink};

void ShopGoodsView::DressAsCurrency(const theme::GoodsFrame& goods) {
  goods.frame.surface = theme::CardSurface(Light);
  goods.strip.color = core::Color::Clear;
  theme::Dress(goods.name, theme::Strong(theme::Ink, 60));
  theme::Pin(goods.picture, {0.5f, 0.68f}, {}, {196, 196});  // above the amount
}

void ShopGoodsView::OnCloned(const core::Copies& copies) {
  // The references have to be moved first: the handler below must be added to the copy's price
  // button, not to the original's.
  copies.Follow(_picture);
  copies.Follow(_name);
  copies.Follow(_price);
  copies.Follow(_transitionEnter);
  // Handlers of events aren't cloned.
  _price->Clicked.Add<&ShopGoodsView::OnClick>(this);
  GetObject().Get<AnimatedButton>()->Clicked.Add<&ShopGoodsView::OnClick>(this);
}

void ShopGoodsView::SetDisabled(bool disabled) { _price->ToggleBuyButton(!disabled); }

void ShopGoodsView::OnClick() {
  if (_price->IsInteractable()) Clicked();
}

void ShopGoodsView::TransitionEnter(double delay, std::function<void()> onCompleteCallback) {
  if (GetObject().IsActive()) _transitionEnter->Play(delay, std::move(onCompleteCallback));
}

void ShopGoodsView::OnDisable() {
  if (_transitionEnter->IsPlaying()) _transitionEnter->Stop();
}

}  // namespace ui
