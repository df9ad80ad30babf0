#pragma once

#include "engine/core/object.h"
#include "ui/framework/client_services.h"

namespace metagame {
struct QuestProgressInfo;
}

namespace ui {

// Who completes a quest of the pro pass without having it is offered the pass on his next way home. It lives as long as
// the session: matches, in which most quests are completed, take the hub along.
class BattlePassConversionPopupTrigger final : public core::Object {
 public:
  explicit BattlePassConversionPopupTrigger(const Services& services);

 private:
  void OnQuestsProgressed(const std::vector<metagame::QuestProgressInfo>& quests);

  const Services _services;
};

}  // namespace ui
