#pragma once

#include "metagame/model/minigames/free_kick.h"
#include "ui/screens/season/battle_pass_state.h"
#include "ui/screens/season/reward_track_view.h"

namespace metagame {
class MetagameFreeKickPassCache;
}

// Free kick's pass in the terms of a season's battle pass, whose widgets show it.
namespace ui {

SeasonAssetsPromise LoadFreeKickPassAssets(const Services& services);

struct FreeKickPassPackRewardAdapter {
  static metagame::PackReward FromDto(std::span<const metagame::FreeKickPassRewardDto> rewards);
};

// Unlocked is the one prize of a track that can be claimed now, Ready one that waits for it.
struct FreeKickPassRewardTrackBinder {
  static TrackData Build(const metagame::FreeKickPassDto& pass);
};

// From what the player has seen to what he has reached.
struct FreeKickPassStateBuilder {
  using TierBadges = std::function<std::shared_ptr<Sprite>(int32_t tier)>;  // null: none
  static BattlePassState Build(const metagame::MetagameFreeKickPassCache& cache,
                               const TierBadges& getTierBadge);
};

// Cards that only have a rarity show as such.
class FreeKickTrackPrizeDataFactory final : public TrackPrizeDataFactory {
 public:
  explicit FreeKickTrackPrizeDataFactory(const Services& services)
      : TrackPrizeDataFactory(services), _services(services) {}

 protected:
  TrackPrizeType ResolveItemPrizeType(const std::string& itemId) const override;
  assets::SpritePromise ResolveItemSprite(const std::string& itemId, TrackPrizeType type) const override;

 private:
  metagame::ItemRarity RarityOf(const std::string& itemId) const;  // UNKNOWN: it shows as itself
  const Services _services;
};

}  // namespace ui
