#pragma once

#include "assets/factories/asset_promise.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

class FxActionPlayer;

// The common look of all goods in the shop: a picture, a name and a price. The whole cell can be pressed.
class ShopGoodsView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{321, 448};
  static const theme::Tone Light;

  // While the goods aren't visible, does nothing and never calls `onCompleteCallback`.
  void TransitionEnter(double delay, std::function<void()> onCompleteCallback = nullptr);
  virtual void SetDisabled(bool disabled);

  // What flies to the player after a purchase.
  virtual assets::SpritePromise CardIcon() const { return nullptr; }
  virtual int32_t CardQuantity() const { return 0; }

 protected:
  template <class T>
  static T& CreateCell(theme::Parent parent, std::string name, const theme::Tone& tone) {
    const theme::GoodsFrame goods = theme::CreateGoods(parent, "", "", tone);
    goods.frame.GetObject().name = std::move(name);
    T& cell = goods.frame.GetObject().template Add<T>();
    static_cast<ShopGoodsView&>(cell).Build(goods);
    return cell;
  }
  virtual void Build(const theme::GoodsFrame& goods);
  // For coins and gems: light, with a large amount.
  static void DressAsCurrency(const theme::GoodsFrame& goods);
  virtual void Clicked() = 0;  // only called if the goods can be bought
  void OnDisable() override;
  void OnCloned(const core::Copies& copies) override;

  Image& Picture() const { return *_picture; }
  Text& Name() const { return *_name; }
  BuyButtonView& Price() const { return *_price; }

 private:
  void OnClick();

  core::Ref<Image> _picture;
  core::Ref<Text> _name;
  core::Ref<BuyButtonView> _price;
  core::Ref<FxActionPlayer> _transitionEnter;
};

// Goods with a record of type T. A click passes the record and the place from which purchases start to fly.
template <class T>
class ShopCardsGridViewCell : public ShopGoodsView {
 public:
  using Info = T;
  using CellAction = std::function<void(const T& cellInfo, core::Vector2 position)>;

  virtual void SetupCell(T cellData, bool disabled) {
    _cellInfo = std::move(cellData);
    SetDisabled(disabled);
  }
  void SetupCallback(CellAction callback) { _clickCallback = std::move(callback); }

 protected:
  const T& CellInfo() const { return _cellInfo; }

  void Clicked() override {
    if (!_clickCallback) return;
    const core::Vector3 place = GetTransform().Position();
    const CellAction callback = _clickCallback;  // a copy, as it may replace itself and the record
    callback(T(_cellInfo), {place.x, place.y});
  }

 private:
  T _cellInfo;
  CellAction _clickCallback;
};

}  // namespace ui
