#pragma once

#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

// Two champions, with a few words between them that invite the player to a club.
class ClubCreateBanner : public core::Behaviour {
 public:
  static constexpr float Height = 220;
  static ClubCreateBanner& Create(theme::Parent parent, std::string_view textKey);

  void Setup(const Services& services);

 private:
  core::Ref<Image> _leftImage, _rightImage;
};

}  // namespace ui
