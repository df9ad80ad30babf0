#pragma once

#include "engine/core/object.h"
#include "ui/framework/client_services.h"

namespace metagame {
struct QuestProgressInfo;
}

namespace ui {

// Offers the pro pass to players without it who have completed one of its quests, once they are back home.
// Lives as long as the session, because most quests are completed during matches, when there is no hub.
class BattlePassConversionPopupTrigger final : public core::Object {
 public:
  explicit BattlePassConversionPopupTrigger(const Services& services);

 private:
  void OnQuestsProgressed(const std::vector<metagame::QuestProgressInfo>& quests);

  const Services _services;
};

}  // namespace ui
