#include "analytics/reporting.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/utf8.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/player_bags.h"
#include "metagame/model/rewards/reward_config.h"

namespace analytics {

namespace PlayerTotalBagsOpen = metagame::PlayerTotalBagsOpen;

static json::Value BuyOpenBagKeys(const BagToOpenNow& bag, const PlayerFacts& player) {
  return json::Object({{"BagType", bag.BagType},
                       {"Tour", bag.Tour},
                       {"SecondsRemaining", bag.SecondsRemaining},
                       {"InitialSeconds", bag.InitialSeconds},
                       {"PlayerHardOld", player.Gems + bag.Gems},
                       {"PlayerHardNew", player.Gems},
                       {"Price", bag.Gems},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"HasAnyOtherBagBeingOpened", bag.IsAnyOtherBagBeingOpened},
                       {"TotalBagsOpened", PlayerTotalBagsOpen::GetMatchBagsOpened(player.PublicId)},
                       {"PlayerLeague", player.League},
                       {"PlayerLeagueId", player.LeagueId},
                       {"Currency", "hard"}});
}

static json::Value UpgradeKeys(std::string_view itemId, int32_t coins, int32_t gems,
                               const PlayerFacts& player) {
  return json::Object({{"PlayerSoftCurrencyOld", player.Coins + coins},
                       {"PlayerSoftCurrencyNew", player.Coins},
                       {"PlayerHardCurrencyOld", player.Gems + gems},
                       {"PlayerHardCurrencyNew", player.Gems},
                       {"CardName", itemId},
                       {"SoftCurrencyPrice", coins},
                       {"HardCurrencyPrice", gems},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"PlayerLeague", player.League},
                       {"PlayerLeagueId", player.LeagueId}});
}

// `owned` includes the gained cards.
static json::Value CardVariationKeys(const PlayerFacts& player, std::string_view kind,
                                     std::string_view location, const PlayerCollection& owned,
                                     std::span<const metagame::BagItemPrize> gained) {
  return json::Object(
      {{"HighestUnlockedTour", player.HighestTourId},
       {"PlayerTrophies", player.Trophies},
       {"Kind", kind},
       {"Location", NullIfEmpty(location)},
       {"PlayerCards", StringfyInventoryBefore(owned, gained)},
       {"PlayerCardsAfter", StringfyInventory(owned)},
       {"Delta", StringfyCards(gained)},
       {"AllPlayerSignatureMoves",
        kind == "Consumption" ? json::Value(StringfyDictionary(owned.SignatureMoves)) : json::Value()}});
}

void RudaraAnalytics::SendCardVariation(std::string_view kind, std::string_view location,
                                        std::span<const metagame::BagItemPrize> gained,
                                        std::span<const metagame::BagItemPrize> awaited) {
  Log("CardVar", [&](const PlayerFacts& player) {
    return CardVariationKeys(player, kind, location, AddCards(Collection(), awaited), gained);
  });
}

void RudaraAnalytics::SendRewardVariation(std::string_view event, std::string_view location,
                                          std::string_view kind, const std::string& gained) {
  Log(event, [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                         {"PlayerLeague", player.League},
                         {"ClubDivision", NullIfEmpty(player.ClubDivision)},
                         {"Delta", gained},
                         {"Kind", kind},
                         {"Location", location}});
  });
}

int32_t RudaraAnalytics::CountBags(int32_t (*count)(std::string_view playerId)) const {
  return _services.Module ? count(PlayerOrNobody().PublicId) : 0;
}

// Bags are reported before the player has their content.
void RudaraAnalytics::SendOpenedBag(std::string_view event, std::string_view bagType, const OpenedBag& bag,
                                    int32_t totalBagsOpened, const json::Value& more) {
  const PlayerFacts before = PlayerOrNobody();
  const auto balance = [](int64_t amount) { return json::Object({{"BalanceAfter", amount}}); };
  CoinsVariation(bag.Coins, bagType, balance(before.Coins + bag.Coins));
  if (bag.Gems > 0) GemsVariation(bag.Gems, bagType, balance(before.Gems + bag.Gems));
  Log(event, [&](const PlayerFacts& player) {
    return Merge({json::Object({{"Tour", bag.TourId},
                                {"AcquiredHard", bag.Gems},
                                {"AcquiredSoft", bag.Coins},
                                {"PlayerHardNew", player.Gems + bag.Gems},
                                {"PlayerSoftNew", player.Coins + bag.Coins},
                                {"PlayerCardsNew", StringfyInventory(AddCards(Collection(), bag.Cards))},
                                {"AcquiredCards", StringfyCards(bag.Cards)},
                                {"UnlockedCards", StringfyCards(bag.NewCards)},
                                {"HighestUnlockedTour", player.HighestTour},
                                {"TotalBagsOpened", totalBagsOpened},
                                {"PlayerLeague", player.League},
                                {"PlayerLeagueId", player.LeagueId}}),
                  more});
  });
  SendCardVariation(bagType, {}, bag.Cards, bag.Cards);
}

void RudaraAnalytics::OpenFreeBag(const OpenedBag& bag) {
  SendOpenedBag("OpenFreeBag", "FreeBag", bag, CountBags(PlayerTotalBagsOpen::OpenedFreeBag));
}

void RudaraAnalytics::OpenVictoryBag(const OpenedBag& bag) {
  const int32_t count = CountBags(PlayerTotalBagsOpen::OpenedVictoryBag);
  SendOpenedBag("OpenVictoryBag", "VictoryBag", bag, count - 1,
                json::Object({{"TotalVictoryBagsOpened", count}}));
}

void RudaraAnalytics::OpenBag(const OpenedBag& bag, std::string_view bagType, int64_t secondsRemaining,
                              int64_t initialSeconds, bool queuedOpen) {
  SendOpenedBag("OpenBag", "MatchBag", bag, CountBags(PlayerTotalBagsOpen::GetMatchBagsOpened),
                json::Object({{"BagType", bagType},
                              {"SecondsRemaining", secondsRemaining},
                              {"InitialSeconds", initialSeconds},
                              {"OpenedByQueue", queuedOpen}}));
}

void RudaraAnalytics::IncrementVictoryBag(int32_t tour, int32_t remainingVictories) {
  Log("IncrementVictoryBag", [&](const PlayerFacts& player) {
    return json::Object({{"MatchId", StoredText("matchId")},
                         {"MatchCount", player.TotalMatches},
                         {"Tour", tour},
                         {"RemainingNecessaryVictories", remainingVictories},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BuyOpenBagNow(const BagToOpenNow& bag) {
  Log("BuyOpenBagNow", [&](const PlayerFacts& player) {
    return Merge({BuyOpenBagKeys(bag, player), json::Object({{"Successful", true}})});
  });
}

void RudaraAnalytics::CancelBuyOpenBagNow(const BagToOpenNow& bag, std::string_view reason) {
  Log("BuyOpenBagNow", [&](const PlayerFacts& player) {
    return Merge({BuyOpenBagKeys(bag, player), json::Object({{"Successful", false}, {"Reason", reason}})});
  });
}

void RudaraAnalytics::NewBag(std::string_view bagType, std::string_view tour) {
  Log("NewBag", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"HighestUnlockedTour", player.HighestTour},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::StartOpeningBag(std::string_view bagType, std::string_view tour) {
  Log("StartOpeningBag", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"HighestUnlockedTour", player.HighestTour},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::AddBagToQueue(std::string_view bagType, std::string_view tour) {
  Log("AddBagToQueue", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType}, {"Tour", tour}, {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BagSpeedUp(std::string_view bagType, std::string_view tour, int64_t secondsRemaining,
                                 int32_t speedUpMinutes, int32_t chestVideosRemaining,
                                 int32_t dailyVideosRemaining) {
  Log("BagSpeedUp", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"SecondsRemainingBeforeSpeedUp", secondsRemaining},
                         {"SpeedUpMinutes", speedUpMinutes},
                         {"ChestVideosRemaning", chestVideosRemaining},
                         {"DailyVideosRemaining", dailyVideosRemaining},
                         {"PlayerId", player.PublicId},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::BagSpeedUpNoVideo(std::string_view bagType, std::string_view tour,
                                        int64_t secondsRemaining) {
  Log("BagSpeedUpNoVideo", [&](const PlayerFacts& player) {
    return json::Object({{"BagType", bagType},
                         {"Tour", tour},
                         {"SecondsRemaining", secondsRemaining},
                         {"PlayerId", player.PublicId},
                         {"PlayerLeague", player.League},
                         {"PlayerLeagueId", player.LeagueId}});
  });
}

void RudaraAnalytics::ShowSpeedUpButton(std::string_view placement) {
  Log("ShowSpeedUpButton", [&](const PlayerFacts& player) {
    return json::Object({{"Placement", placement}, {"PlayerId", player.PublicId}});
  });
}

void RudaraAnalytics::BagSlotsAreFull() { Log("BagSlotsFull"); }

void RudaraAnalytics::IncrementOpenedMatchBagCount(bool gemsPaid) {
  CountBags(PlayerTotalBagsOpen::OpenedMatchBag);
  if (gemsPaid) CountBags(PlayerTotalBagsOpen::OpenedMatchBagWithGems);
}

void RudaraAnalytics::OpenPendingBag(const metagame::MetagameBagPrize& prize,
                                     std::string_view analyticsPrefix, bool isCredited) {
  const std::string prefix(analyticsPrefix);
  const metagame::MetagameBagPrize awaited = isCredited ? metagame::MetagameBagPrize() : prize;
  const PlayerFacts player = PlayerOrNobody();
  const auto balance = [](int64_t amount) { return json::Object({{"BalanceAfter", amount}}); };
  GemsVariation(prize.HardCurrency, prefix + "RewardOnChest", balance(player.Gems + awaited.HardCurrency));
  CoinsVariation(prize.SoftCurrency(), prefix + "RewardOnChest",
                 balance(player.Coins + awaited.SoftCurrency()));
  SendCardVariation(prefix + "Bag", {}, prize.Items, awaited.Items);
  SendRewardVariation("BoosterVar", prefix + "Bag", "PendingBag", StringfyCards(prize.Boosters));
}

void RudaraAnalytics::OpenPendingBag(const std::vector<std::shared_ptr<metagame::Reward>>& rewards,
                                     std::string_view analyticsPrefix) {
  const std::string bag = std::string(analyticsPrefix) + "Bag", kind = bag + "RewardOnChest";
  using enum metagame::RewardCategory;
  if (const int32_t gems = metagame::RewardExtensions::GetHardCurrencyQuantity(rewards))
    GemsVariation(gems, kind);
  if (const int32_t coins = metagame::RewardExtensions::GetSoftCurrencyQuantity(rewards))
    CoinsVariation(coins, kind);
  if (const Prizes cards = PrizesOf(rewards, ItemRewardCategory); !cards.empty())
    SendCardVariation(bag, {}, cards);
  if (const Prizes boosters = PrizesOf(rewards, BoosterRewardCategory); !boosters.empty())
    SendRewardVariation("BoosterVar", bag, "PendingBag", StringfyCards(boosters));
}

void RudaraAnalytics::UpgradeCard(std::string_view itemId, int32_t coins, int32_t gems) {
  Log("UpgradeCard", [&](const PlayerFacts& player) {
    const int32_t level = Collection().Card(itemId).Level;
    return Merge(
        {UpgradeKeys(itemId, coins, gems, player),
         json::Object({{"Successful", true}, {"CardLevelOld", level - 1}, {"CardLevelNew", level}})});
  });
}

void RudaraAnalytics::CancelUpgradeCard(std::string_view itemId, int32_t coins, int32_t gems,
                                        std::string_view reason) {
  Log("UpgradeCard", [&](const PlayerFacts& player) {
    const int32_t level = Collection().Card(itemId).Level;
    return Merge(
        {UpgradeKeys(itemId, coins, gems, player),
         json::Object(
             {{"Successful", false}, {"Reason", reason}, {"CardLevelOld", level}, {"CardLevelNew", level}})});
  });
}

void RudaraAnalytics::SendCardVar(std::string_view itemId, int32_t amount, std::string_view kind) {
  SendCardVariation(kind, {}, Prizes{{std::string(itemId), amount}});
}

void RudaraAnalytics::ConsumedItem(std::string_view itemId, std::string_view location) {
  SendCardVariation("Consumption", location, Prizes{{std::string(itemId), -1}});
}

void RudaraAnalytics::ConsumeBooster(std::string_view boosterId, std::string_view location) {
  SendRewardVariation("BoosterVar", location, "Consumption", std::string(boosterId) + ":-1");
}

void RudaraAnalytics::ReceivedRewards(const metagame::PackReward& reward, std::string_view offerKind) {
  using metagame::PackReward;
  if (reward.HasSoftCurrency()) CoinsVariation(reward.SoftCurrency, offerKind);
  if (reward.HasHardCurrency()) GemsVariation(reward.HardCurrency, offerKind);
  if (!reward.Items.empty()) SendCardVariation(offerKind, {}, PackReward::AsBagItemPrize(reward.Items));
  if (!reward.Boosters.empty())
    SendRewardVariation("BoosterVar", "OfferReward", offerKind,
                        StringfyCards(PackReward::AsBagItemPrize(reward.Boosters)));
}

void RudaraAnalytics::UnlockedItemEvent(std::string_view itemId) {
  Log("UnlockedItem", [&] { return json::Object({{"Item", itemId}}); });
  if (!_singular) return;
  try {
    const int32_t tour = Player().HighestTour;
    if (tour != 5 && tour != 6) return;
    const PlayerCollection owned = Collection();
    const auto isOwned = [&](const metagame::ItemConfig* character) {
      // A champion's second form comes with the first, but the game hears of it a moment later.
      return character->MetagameInfo.UnlockTourNumber() > tour || owned.Has(character->Id) ||
             owned.Items().IsSecondary(character->Id);
    };
    if (std::ranges::all_of(owned.Items().GetAllItemsOfType(match::ItemType::CHARACTER), isOwned))
      SendAttributionEvent("MaxCharUnlockedTour" + std::to_string(tour));
  } catch (const std::exception& error) {
    logging::Error(error, "The characters of a tour could not be counted");
  }
}

void RudaraAnalytics::AllPlayerCards() {
  Log("AllPlayerCards", [&](const PlayerFacts& player) {
    const PlayerCollection owned = Collection();
    Counts powerUps;
    for (const auto& [id, amount] : owned.Boosters)
      if (owned.Documents->BoostersConfig->IsPowerUp(id)) powerUps[id] = amount;
    json::Value all = json::Object({{"AllCards", StringfyInventory(owned)},
                                    {"PlayerDeck", StringfyDeck(owned.Deck, owned)},
                                    {"PlayerBoosters", StringfyDictionary(owned.Boosters)},
                                    {"PlayerPowerUps", StringfyDictionary(powerUps)},
                                    {"PlayerSkin", FormatEmptyId(owned.DeckSkin)},
                                    {"PlayerLeague", player.League},
                                    {"PlayerLeagueId", player.LeagueId},
                                    {"AvailableBagSlots", owned.EmptyBagSlots},
                                    {"HasAnyBagBeingOpened", owned.IsBagOpening},
                                    {"BagsReadyToBeOpened", 4 - owned.EmptyBagSlots - owned.IsBagOpening},
                                    {"TotalTrophies", player.Trophies},
                                    {"HighestUnlockedTour", player.HighestTour},
                                    {"QuestStatus", StringfyQuests(Season().Quests)},
                                    {"HardBalance", player.Gems},
                                    {"SoftBalance", player.Coins},
                                    {"VipTier", DecodeVipTier(player.VipTier)},
                                    {"ProPassActive", player.IsSubscriber}});
    if (_services.Configuration->RemoteConfiguration().TicketsRefactorConfiguration.TokensEnable) {
      all.Set("AcademyTicketBalance", owned.TokensOf("gacha_academy"));
      all.Set("PopABarrelTicketBalance", owned.TokensOf("pop_a_barrel"));
    }
    const bool isInClub = !player.ClubId.empty();
    return Merge({all, json::Object({{"DaysSinceInstall", player.DaysSinceInstall},
                                     {"Language", player.Language},
                                     {"IsInClub", isInClub ? 1 : 0},
                                     {"Club", NullIfEmpty(player.ClubId)},
                                     {"ClubDivision", NullIfEmpty(player.ClubDivision)},
                                     {"AllPlayerSignatureMoves", StringfyDictionary(owned.SignatureMoves)},
                                     {"AllCharacterTrophies", StringfyTrophies(owned)}})});
  });
}

void RudaraAnalytics::UserInventory() {
  Log("UserInventory", [&](const PlayerFacts& player) {
    using enum match::ItemType;
    const PlayerCollection owned = Collection();
    const json::Value cards = json::Parse(StringfyInventory(owned));
    const auto ofType = [&](match::ItemType type) {
      const json::Value* text = cards.Find(core::utf8::ToLower(core::Name(type)));
      return text ? *text : json::Value("");
    };
    return json::Object({{"userPublicId", player.PublicId},
                         {"strings", ofType(STRING)},
                         {"characters", ofType(CHARACTER)},
                         {"shoes", ofType(SHOES)},
                         {"rackets", ofType(RACKET)},
                         {"grips", ofType(GRIP)},
                         {"armbands", ofType(WRISTBAND)},
                         {"nutritions", ofType(TRAINER)},
                         {"exercises", ofType(WORKOUT)},
                         {"signatureMoves", StringfyDictionary(owned.SignatureMoves)},
                         {"skins", Stringfy(owned.Skins)},
                         {"equippedTitle", owned.EquippedTitle}});
  });
}

}  // namespace analytics
