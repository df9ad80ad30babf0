#pragma once

#include "match/assembly/data/player_title.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// The title that a player wears below his name, on the ground and with the sign that its record names. Those won in
// tournaments shine in the metal of the place.
class PlayerTitleView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{420, 78};
  static PlayerTitleView& Create(theme::Parent parent);

  core::Event<const std::string&> Selected;  // the title's id, while titles are chosen

  // The tooltip says what it was given for.
  void Setup(const match::PlayerTitle& title, bool enableTooltip);
  void SetupSelectable(const match::PlayerTitle& title, bool isSelected);
  void SetupEmpty();
  void LoadGround(const Services& services);  // of the tournament's look that it names, if it names one

  static LocalizedString Describe(const match::PlayerTitle& title);

 private:
  void Show(const match::PlayerTitle& title, bool answersTouches);
  void OnClick();

  core::Ref<Image> _pattern, _medal, _selectedImage;
  match::PlayerTitle _title;
  core::Connection _loading;
  bool _isSelectable = false;
};

// The colours of a subscriber's badge and of the frame around his portrait. Null: he is none.
const theme::Tone* VipTone(int32_t vipTier);

// A name, and the badge beside it.
class PlayerNameWithBadgeView : public core::Behaviour {
 public:
  CLONEABLE(PlayerNameWithBadgeView)
  static PlayerNameWithBadgeView& Create(theme::Parent parent, const theme::Lettering& lettering);

  void Setup(std::string_view name, int32_t vipTier);
  void SetLettering(const theme::Lettering& lettering) { theme::Dress(*_name, lettering); }

 protected:
  void OnCloned(const core::Copies& copies) override {
    copies.Follow(_name);
    copies.Follow(_badge);
  }

 private:
  core::Ref<Text> _name;
  core::Ref<Image> _badge;
};

}  // namespace ui
