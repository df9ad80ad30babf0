#pragma once

#include "metagame/model/minigames/free_kick.h"
#include "ui/screens/season/battle_pass_state.h"
#include "ui/screens/season/reward_track_view.h"

namespace metagame {
class MetagameFreeKickPassCache;
}

// Converts free kick's pass to the data of a season's battle pass, whose widgets show it.
namespace ui {

SeasonAssetsPromise LoadFreeKickPassAssets(const Services& services);

struct FreeKickPassPackRewardAdapter {
  static metagame::PackReward FromDto(std::span<const metagame::FreeKickPassRewardDto> rewards);
};

// Prizes that the player has reached are claimed one after the other: the next one is Unlocked, those after
// it are Ready.
struct FreeKickPassRewardTrackBinder {
  static TrackData Build(const metagame::FreeKickPassDto& pass);
};

// Describes the bar's way from the score that the player has seen to the one that they have reached.
struct FreeKickPassStateBuilder {
  using TierBadges = std::function<std::shared_ptr<Sprite>(int32_t tier)>;  // null: no badge is shown
  static BattlePassState Build(const metagame::MetagameFreeKickPassCache& cache,
                               const TierBadges& getTierBadge);
};

// Items that stand for any card of a rarity are shown as that rarity.
class FreeKickTrackPrizeDataFactory final : public TrackPrizeDataFactory {
 public:
  explicit FreeKickTrackPrizeDataFactory(const Services& services)
      : TrackPrizeDataFactory(services), _services(services) {}

 protected:
  TrackPrizeType ResolveItemPrizeType(const std::string& itemId) const override;
  assets::SpritePromise ResolveItemSprite(const std::string& itemId, TrackPrizeType type) const override;

 private:
  metagame::ItemRarity RarityOf(const std::string& itemId) const;  // UNKNOWN: shown as the item itself
  const Services _services;
};

}  // namespace ui
