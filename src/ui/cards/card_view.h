#pragma once

#include "assets/factories/asset_promise.h"
#include "ui/cards/card_widgets.h"

namespace ui {

struct DualCharacterForms;

// The base of all cards: a picture in a frame, a name, and a foot with a bar or a text. A card is as large as
// its rectangle allows, and is reused for whatever it shows next.
class CardView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{335, 448};

  // For a champion with two forms: the picture changes between them until the card shows something else.
  void SetupDualCharacterEffect(const DualCharacterForms& forms);
  void SetupClickCallback(std::function<void()> callback);  // lasts until the view shows another card
  CardBadge& Badge() const { return *_face.Badge; }
  CardTag& Tag() const { return *_face.Tag; }
  CardProgressBar& Progress() const { return *_face.Progress; }

 protected:
  CardView() = default;
  CardView(const CardView& other) : Behaviour(other), _face(other._face) {}

  template <class T>
  static T& CreateCard(theme::Parent parent, std::string name, core::Vector2 size) {
    T& card = CreateBody(parent, std::move(name), size).GetObject().template Add<T>();
    CardView& view = card;
    view.Build();
    view.FitToSize();
    return card;
  }
  virtual void Build();  // creates the parts, those at the back first
  void Awake() override;
  void OnCloned(const core::Copies& copies) override;

  core::Transform& Frame() const { return *_face.Body; }
  const Image& Picture() const { return *_face.Picture; }
  void Reset(const assets::SpritePromise& sprite, const Fill& background);  // shows only the picture
  void ShowName(const LocalizedString& name);
  void ShowFoot(const LocalizedString& words);
  void ShowLevel(int32_t level);
  static const Fill LockedFill;
  void ShowLocked(const LocalizedString& why = {}, const Fill& background = LockedFill);
  void GreyOut();
  // Stacks the visible parts from the bottom up: the foot, the name, then `aboveName`, which is `itsHeight`
  // high. The picture gets the rest of the card and is centred there. With `isHead`, it stands on the parts
  // below.
  void Arrange(core::Behaviour* aboveName = nullptr, float itsHeight = 54, bool isHead = false);

 private:
  struct Face {
    core::Ref<core::Transform> Body;
    core::Ref<Image> Picture, NameStrip, LevelPlate, Locked;
    core::Ref<Text> Name, Level, LockedLabel;
    core::Ref<CardTag> Tag;
    core::Ref<CardBadge> Badge;
    core::Ref<CardProgressBar> Progress;
  };
  static RectTransform& CreateBody(theme::Parent parent, std::string name, core::Vector2 size);
  void FitToSize();
  void OnClick();

  Face _face;
  std::function<void()> _buttonCallback;
  core::Connection _loading;
};

}  // namespace ui
