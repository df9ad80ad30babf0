#pragma once

#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

// On the card of an event that takes tickets: how many the player has.
class EventTicketCountView : public core::Behaviour {
 public:
  static EventTicketCountView& Create(RectTransform& place, const Services& services, const std::string& kind,
                                      std::string_view icon);

 private:
  core::Ref<Text> _totalPlayerTickets;
  core::Connection _tokensChanged;
};

}  // namespace ui
