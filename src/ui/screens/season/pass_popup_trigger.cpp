/*
 * Turns quest progress into a request for the hub and opens no popup itself. The flag is only set
 * here, not counted, so several completed quests lead to one request.
 */
#include "ui/screens/season/pass_popup_trigger.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"

namespace ui {

using metagame::QuestProgressInfo;

BattlePassConversionPopupTrigger::BattlePassConversionPopupTrigger(const Services& services)
    : _services(services) {
  services->Caches->QuestsCache->QuestsProgressed.Add<&BattlePassConversionPopupTrigger::OnQuestsProgressed>(
      this);
}

void BattlePassConversionPopupTrigger::OnQuestsProgressed(const std::vector<QuestProgressInfo>& quests) {
  // The score must have risen in this very report. Otherwise a quest that is complete but not yet
  // claimed would renew the request at each report.
  if (std::ranges::any_of(quests, [](const QuestProgressInfo& info) {
        return info.Quest->IsPremium() && info.Quest->Claimable() && info.DiffScore() > 0;
      }))
    _services->HubRequests->PremiumSubscriptionOnQuestCompletion = true;
}

}  // namespace ui
