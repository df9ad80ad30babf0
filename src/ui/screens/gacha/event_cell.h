#pragma once

#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

// What the list of events shows of the academy: whose shards it promises, and how many tickets the player has.
class GachaEventCellView : public core::Behaviour {
 public:
  static GachaEventCellView& Create(RectTransform& place, const Services& services);

 private:
  void SetTickets(int32_t tickets);

  core::Ref<Text> _totalTickets;
  core::Connection _tokensChanged;
};

}  // namespace ui
