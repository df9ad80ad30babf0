#include "ui/screens/mainhub/hub_links.h"

#include "ui/framework/to_come.h"
#include "ui/screens/mainhub/main_hub.h"

namespace ui {

void ShowClub(const HubContext& hub, const std::string&, std::string_view, std::string_view) {
  hub.Hub->Show(MainHubTab::Social, [] { ToCome("CreateClubInfoPopupViewController"); });
}

}  // namespace ui
