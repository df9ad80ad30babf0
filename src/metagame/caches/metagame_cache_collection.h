/*
 * Gathers shared pointers to the player's caches in one struct, so that code can be handed the
 * whole set at once. The classes can stay incomplete here because a shared pointer may be held,
 * copied and destroyed without the full type: the deleter was stored when the pointer first took
 * ownership. Copying the struct copies pointers, not caches, so all copies see the same objects.
 * Calling into a cache, or converting its pointer to one of its interfaces, does need the full
 * class.
 */
#pragma once

namespace foundation {
// Declared in its own namespace, because a declaration inside metagame would introduce a different
// class of the same name.
class CurrentScreen;
class ISessionCache;
}  // namespace foundation
namespace match {
class ReplayCache;
}

namespace metagame {

class CharacterTrophyCache;
class CoinsPiggyBankCache;
class MetagameBagCache;
class MetagameBattleLogCache;
class MetagameBattlesRequestCache;
class MetagameChampionBadgeCache;
class MetagameCheerUpBagCache;
class MetagameClubCache;
class MetagameClubLeagueCache;
class MetagameClubSlamCache;
class MetagameClubSlamLineupCache;
class MetagameEventsCache;
class MetagameFeaturedStringsCache;
class MetagameFreeKickPassCache;
class MetagameFriendsCache;
class MetagameMaxedCardTradeCache;
class MetagameOneTimeOfferCache;
class MetagamePiggyBankCache;
class MetagamePlayerCache;
class MetagamePlayerLeagueCache;
class MetagamePlayerShopCache;
class MetagamePlayerTitlesCache;
class MetagamePremiumCache;
class MetagameQuestsCache;
class MetagameRegionCache;
class MetagameRollingOfferCache;
class MetagameSeasonCache;
class MetagameSignatureMoveCache;
class MetagameStringsTradeCache;
class MetagameVIPStatusCache;
class MetagameViewNavigationCache;
class MetagameWheelCache;
class PictureCache;
class PlayerBoosterInventoryCache;
class PlayerInventoryCache;
class PlayerTokensCache;
class PlayerTutorialCache;
class TrophyRoadCache;

// All that this program knows about its player. The caches are only declared here: include the header of each
// one that you use.
struct MetagameCacheCollection {
  // Null until assigned, like the other members. Members are released in reverse order, so this
  // one goes last, and a cache lives on while another owner still holds it.
  std::shared_ptr<MetagamePlayerCache> PlayerCache;
  // Qualified because the member is named like its class: with the bare name, that name would
  // change its meaning within the struct, which C++ forbids. The other members that share their
  // class's name are qualified for the same reason.
  std::shared_ptr<metagame::PlayerInventoryCache> PlayerInventoryCache;
  std::shared_ptr<metagame::PlayerBoosterInventoryCache> PlayerBoosterInventoryCache;
  std::shared_ptr<MetagameBagCache> BagCache;
  std::shared_ptr<PlayerTutorialCache> TutorialCache;
  std::shared_ptr<MetagamePlayerLeagueCache> LeagueCache;
  std::shared_ptr<MetagamePlayerShopCache> PlayerShopCache;
  std::shared_ptr<MetagameOneTimeOfferCache> OneTimeOfferCache;
  std::shared_ptr<MetagameBattleLogCache> BattleLogCache;
  std::shared_ptr<match::ReplayCache> ReplayCache;
  std::shared_ptr<metagame::PictureCache> PictureCache;
  std::shared_ptr<MetagameBattlesRequestCache> BattleRequestsCache;
  std::shared_ptr<MetagameEventsCache> EventsCache;  // contains a cache for each kind of event
  std::shared_ptr<metagame::CoinsPiggyBankCache> CoinsPiggyBankCache;
  std::shared_ptr<foundation::CurrentScreen> CurrentScreen;
  std::shared_ptr<MetagameRegionCache> RegionCache;
  std::shared_ptr<MetagameFriendsCache> FriendsCache;
  std::shared_ptr<MetagameQuestsCache> QuestsCache;
  std::shared_ptr<MetagamePiggyBankCache> PiggyBankCache;
  std::shared_ptr<MetagamePremiumCache> PremiumCache;
  std::shared_ptr<MetagameSeasonCache> SeasonCache;
  std::shared_ptr<MetagameChampionBadgeCache> ChampionBadgeCache;
  std::shared_ptr<MetagameMaxedCardTradeCache> MaxedCardTradeCache;
  std::shared_ptr<MetagameStringsTradeCache> StringsTradeCache;
  std::shared_ptr<MetagameClubCache> ClubCache;
  std::shared_ptr<MetagameCheerUpBagCache> CheerUpBagCache;
  std::shared_ptr<MetagameClubLeagueCache> ClubLeagueCache;
  std::shared_ptr<MetagameClubSlamCache> ClubSlamCache;
  std::shared_ptr<MetagameClubSlamLineupCache> ClubSlamLineupCache;
  std::shared_ptr<MetagameFeaturedStringsCache> FeaturedStringsCache;
  std::shared_ptr<MetagameVIPStatusCache> VipStatusCache;
  std::shared_ptr<MetagameSignatureMoveCache> SignatureMoveCache;
  std::shared_ptr<metagame::TrophyRoadCache> TrophyRoadCache;
  std::shared_ptr<MetagamePlayerTitlesCache> PlayerTitlesCache;
  std::shared_ptr<metagame::PlayerTokensCache> PlayerTokensCache;
  std::shared_ptr<MetagameWheelCache> WheelCache;
  std::shared_ptr<MetagameViewNavigationCache> NavigationCache;
  std::shared_ptr<foundation::ISessionCache> SessionCache;
  std::shared_ptr<MetagameRollingOfferCache> RollingOfferCache;
  std::shared_ptr<metagame::CharacterTrophyCache> CharacterTrophyCache;
  // The struct is an aggregate, so positional initialisers depend on this order; a member inserted
  // further up would shift the ones after it.
  std::shared_ptr<MetagameFreeKickPassCache> FreeKickPassCache;
};

}  // namespace metagame
