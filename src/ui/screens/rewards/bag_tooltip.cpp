/*
 * Looks up a reward's bag in the configuration and shows its content, with the number of rerolls,
 * in a tooltip.
 */
#include "ui/screens/rewards/bag_tooltip.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/metagame_bags_config.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/kit/tooltip_view.h"
#include "ui/screens/rewards/bag_content.h"

namespace ui {

int32_t GetBagRerolls(const Services& services, const metagame::PackReward& reward) {
  // A reward without chests has no rerolls, and the configuration isn't asked.
  return reward.Chests.empty() ? 0 : services->Configs->BagsConfig->GetChestsRerolls(reward);
}

void ShowBagTooltip(RectTransform* over, const Services& services, const metagame::PackReward& reward) {
  const auto* bag = services->Configs->BagsConfig->GetMatchBagConfigWithType(reward.ChestReward().Id);
  // The configuration may know no match bag of this type; then there is nothing to show.
  if (!over || !bag) return;
  CreateTooltipBagContentView(*over, *bag, reward.ChestsTourId(), GetBagRerolls(services, reward),
                              *services->ItemAssets, *services->Caches->PlayerTokensCache)
      .Show();
}

}  // namespace ui
