#pragma once

#include "engine/core/gradient.h"
#include "engine/core/task.h"
#include "match/assembly/data/player_title.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// How the titles for the first three places of a league's tournament look. The records are named by league
// and place, such as "TitleGT-Gold" for the grand tour.
struct PlayerTitleBorder {
  std::string Medal;      // a picture
  core::Gradient Colors;  // of the ribbon
  core::Color Line = core::Color::White;
};
// The picture of a title, by its id.
struct PlayerTitleAsset {
  std::string TitleID, SpriteName;
};

// The title that a player wears below the name, with the background and the sign that the title's record
// names. Titles from tournaments are gold, silver or bronze, by the place.
class PlayerTitleView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{420, 78};
  static PlayerTitleView& Create(theme::Parent parent);

  core::Event<const std::string&> Selected;  // the title's id, while titles are chosen

  // A tooltip can say what the title was given for.
  void Setup(const match::PlayerTitle& title, bool enableTooltip);
  void SetupSelectable(const match::PlayerTitle& title, bool isSelected);
  void SetupEmpty();
  // Loads the title's border or picture from bundles, unless the title's record names a border.
  void LoadArt(const Services& services);

  static LocalizedString Describe(const match::PlayerTitle& title);

 private:
  void Show(const match::PlayerTitle& title, bool answersTouches);
  static core::Task<> LoadBorder(core::Ref<PlayerTitleView> self, Services services);
  void OnClick();

  core::Ref<Image> _pattern, _medal, _selectedImage;
  match::PlayerTitle _title;
  core::Connection _loading;
  bool _isSelectable = false;
};

// How subscribers of a tier look: the badge beside their names, and the frame around their pictures.
struct VipVisuals {
  int32_t Tier = 0;
  std::string BadgeIcon = "crown";
  core::Gradient Badge, PortraitBorder;
};
using VipVisualsTask = core::Task<std::shared_ptr<const VipVisuals>>;
// Null if the player is no subscriber, or if there are no visuals for this tier.
VipVisualsTask LoadVipVisuals(Services services, int32_t vipTier);
const VipVisuals* FindVisuals(const VipVisualsTask& ended);       // null also if loading has failed
core::Task<std::vector<int32_t>> GetVipTiers(Services services);  // tiers that have visuals

// A name, and the badge beside it.
class PlayerNameWithBadgeView : public core::Behaviour {
 public:
  CLONEABLE(PlayerNameWithBadgeView)
  static PlayerNameWithBadgeView& Create(theme::Parent parent, const theme::Lettering& lettering);

  void Setup(std::string_view name, VipVisualsTask vip = {});
  void SetLettering(const theme::Lettering& lettering) { theme::Dress(*_name, lettering); }

 protected:
  void OnCloned(const core::Copies& copies) override {
    copies.Follow(_name);
    copies.Follow(_badge);
    copies.Follow(_badgeIcon);
  }

 private:
  core::Ref<Text> _name;
  core::Ref<Image> _badge, _badgeIcon;
  int32_t _shown = 0;  // counts players, to ignore a previous player's badge
};

}  // namespace ui
