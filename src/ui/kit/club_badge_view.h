#pragma once

#include "ui/theme/widgets.h"

namespace ui {

// A club's badge and name, or a placeholder for players without a club.
class ClubBadgeAndNameView : public core::Behaviour {
 public:
  CLONEABLE(ClubBadgeAndNameView)
  static ClubBadgeAndNameView& Create(theme::Parent parent, const Surface& ground = theme::Chip);

  void SetupClubInfo(std::string_view clubName, std::string_view badge);  // see metagame::ClubBadge
  void SetupNoClub();

  static std::shared_ptr<Sprite> FindSprite(std::string_view badge);
  using Badges = std::function<std::shared_ptr<Sprite>(std::string_view badge)>;
  static void ProvideBadges(Badges badges);  // the lookup behind FindSprite; operators may add badges

 protected:
  void OnCloned(const core::Copies& copies) override {
    copies.Follow(_badge);
    copies.Follow(_name);
  }

 private:
  core::Ref<Image> _badge;
  core::Ref<Text> _name;
};

}  // namespace ui
