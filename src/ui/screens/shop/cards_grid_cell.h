#pragma once

#include "assets/factories/asset_promise.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

class FxActionPlayer;

// What all goods on the shop's shelves look like: a picture, its name and a price. A touch anywhere on them counts.
class ShopGoodsView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{321, 448};
  static const theme::Tone Light;

  // Nothing happens, and `onCompleteCallback` isn't called, while it doesn't show.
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
  static void DressAsMoney(const theme::GoodsFrame& goods);  // light, with a large amount
  virtual void Clicked() = 0;                                // while it can be bought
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

// Goods with a record of their own, T, which a click reports together with the place where it happened:
// a purchase flies from there.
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
    const CellAction callback = _clickCallback;  // which may replace itself, and the record
    callback(T(_cellInfo), {place.x, place.y});
  }

 private:
  T _cellInfo;
  CellAction _clickCallback;
};

}  // namespace ui
