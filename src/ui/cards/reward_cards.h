#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

// Cards for rewards of all kinds. A WidgetFactory creates them by the reward's id. A card is there at once,
// but its picture may load later.
namespace ui {

// What a card shows of a reward. Some have no picture and no words: their cards are empty frames.
struct RewardCardInfo {
  const char* Pattern = nullptr;
  Fill Background;
  assets::SpritePromise Sprite;
  std::optional<DualCharacterForms> Forms;  // in place of the picture
  LocalizedString Label;                    // "x3 Falcon"
  std::string Quantity;                     // "x3"
  // True for champions and equipment. Their pictures are a little smaller on the wedges of a wheel.
  bool IsItem = false;
};

// A picture, with a loading circle until it is there.
class RewardSpriteView : public core::Behaviour {
 public:
  static RewardSpriteView& Create(theme::Parent parent, float size);
  void SetRewardSprite(assets::SpritePromise sprite);  // null: there is none

 private:
  std::optional<assets::SpritePromiseImageWrapper> _sprite;
};

// A card for lists of prizes, as large as its rectangle allows.
class SquareCardView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{300, 300};
  static SquareCardView& Create(theme::Parent parent) {
    return CreateCard<SquareCardView>(parent, "SquareCardView");
  }

  void Setup(const RewardCardInfo& reward);
  void SetInfoButtonCallback(std::function<void()> onClickAction);  // shows the button

 protected:
  template <class T>
  static T& CreateCard(theme::Parent parent, std::string name) {
    RectTransform& rect = RectTransform::Create(std::move(name), &parent.transform);
    rect.SetSize(Size);
    T& card = rect.GetObject().template Add<T>();
    static_cast<SquareCardView&>(card).Build();
    return card;
  }
  virtual void Build();
  void Awake() override;

  Image& Face() const { return *_face; }

 private:
  void FitToSize();
  void OnInfoClick();

  core::Ref<Image> _face, _pattern, _glow;
  core::Ref<RewardSpriteView> _picture;
  core::Ref<Text> _label;
  core::Ref<Button> _infoButton;
  std::function<void()> _onInfoClick;
};

// The wheel's main prize, which several of its wedges may hold.
class WheelJackpotSquareCardView : public SquareCardView {
 public:
  static WheelJackpotSquareCardView& Create(theme::Parent parent) {
    return CreateCard<WheelJackpotSquareCardView>(parent, "WheelJackpotSquareCardView");
  }

  void Setup(const RewardCardInfo& reward);
  void SetJackpotCountLabel(int32_t numOfJackpots);
  void ApplyJackpotLabel(bool useAsterisk);
  void SetJackpotTagActive(bool value);

 protected:
  void Build() override;

 private:
  core::Ref<Text> _jackpotCountText, _jackpotLabelText;
  core::Ref<Image> _jackpotTag, _jackpotNoTagLight;
};

// One of the 14 prizes on a wheel. Its lower end is at the wheel's hub.
class WheelWedgeCardView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{235, 512};
  static WheelWedgeCardView& Create(theme::Parent parent);

  void Setup(const RewardCardInfo& reward);
  void SetAsJackpot(bool isJackpot);
  void SetWedge(core::Transform& center, float rotation);

 private:
  core::Ref<Image> _goldenWedge;
  core::Ref<RewardSpriteView> _picture;
  core::Ref<Text> _itemQuantity;
};

}  // namespace ui
