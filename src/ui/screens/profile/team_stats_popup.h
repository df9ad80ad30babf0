/*
 * Declares a popup that Create makes empty and Setup fills from a profile; the free function does
 * both and returns the controller that owns the next steps.
 */
#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace metagame {
struct MetagamePlayerProfile;
}

namespace ui {

class ProfileTeamStatsView : public PopupView {
 public:
  static ProfileTeamStatsView& Create();

  void Setup(const Services& services, const metagame::MetagamePlayerProfile& profile);
};

// What somebody's lineup is worth, attribute by attribute.
std::shared_ptr<PopupViewController<ProfileTeamStatsView>> CreateProfileTeamStatsViewController(
    const Services& services, const metagame::MetagamePlayerProfile& profile);

}  // namespace ui
