#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/common/guide_popup.h"

namespace metagame {
struct Tournament;
}

namespace ui {

// Explains what is different in a football tournament. Only the last page has a button that closes the popup.
std::shared_ptr<GuidePopupViewController> CreateFootballTournamentRulesViewController(
    const Services& services, const metagame::Tournament& tournament);

}  // namespace ui
