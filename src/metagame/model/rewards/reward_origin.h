#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

// What a reward was given for.
ENUM(RewardOrigin, int32_t, Unknown, League, Purchase, ClubLeague, Quest, ProPass, PlayerSupport, AccountLink,
     Cheats, TowerOfFortune, Gacha, LiveopsOffer, PopABarrelMatch, PopABarrelMilestone, Wheel, TrophyRoad,
     RollingOffer, OutOfCurrencyOffer, ReengagementWelcomeBack, FreeKickPassFreeMilestone,
     FreeKickPassPaidMilestone, SignatureMoveAutoUpgrade, WildShards, WildCards, PurchaseAnyCardWithGems,
     BossModeMatch, WidgetFreeReward)

}  // namespace metagame
