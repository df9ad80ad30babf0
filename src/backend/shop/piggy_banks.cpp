/*
 * Runs two separate banks. The first fills with points from bags, is opened for gems or bought as
 * a product, and is stored under "piggyBank"; the second gathers coins from matches under
 * "coinsPiggyBank". For the first, Load works out what the stored bank has become by now, and its
 * callers save the outcome. OpenPiggyBank and ClaimPiggyBank both pay out through TakeContents,
 * which also puts the next level's bank in place. The coins bank has no levels and never expires
 * here.
 */
#include "backend/shop/piggy_banks.h"

#include "backend/events/event_calendar.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/shop/piggy_bank_contents.h"

namespace {

// A bank belongs to a level and to the tour in which it began. `resets` counts how often it
// expired unopened at this level.
struct Bank {
  int32_t points = 0, level = 1, resets = 0;
  // Time 0 means that the bank hasn't been full yet. Filling it sets a time ahead, and once that
  // has passed the bank is lost.
  std::string tourID, startedAt, expiresAt = backend::Clock::ToText(0);
};

}  // namespace

// These names are the keys in the player's document and in the answers to clients, so renaming one
// would cut off banks already stored.
FIELDS(Bank, {"points", &R::points}, {"level", &R::level}, {"resets", &R::resets}, {"tourID", &R::tourID},
       {"startedAt", &R::startedAt}, {"expiresAt", &R::expiresAt})

namespace backend {

using foundation::TarrowCodes;
using metagame::PiggyBankRewardType;

namespace {

int64_t SecondsOf(const std::string& time) { return foundation::SecondsSinceStringDateWithMillis(time); }

// Returns exactly what was stored, which the callers hand on to clients.
json::Value Save(Player& player, const Bank& bank) {
  json::Value saved = json::From(bank);
  player.data.Set("piggyBank", saved);
  return saved;
}

// Points and the expiry keep their defaults, so the bank is empty and has no end yet. The tour is
// fixed here and stays the same while the bank fills.
Bank EmptyBank(Services& services, Player& player, int32_t level, int32_t resets) {
  return {.level = level,
          .resets = resets,
          .tourID = Wallet(player).BagTour(services).TourId,
          .startedAt = Clock::ToText(services.clock.Now())};
}

// Only calculates and stores nothing: callers must save the result, or a reset would be worked out
// anew each time with a later start.
Bank Load(Services& services, Player& player) {
  Bank bank = json::Read<Bank>(player.data["piggyBank"], json::Complete, "piggy bank");
  if (!services.documents.Content("piggy_bank")["piggyBanks"].Contains(bank.tourID))  // operators removed it
    bank.tourID = Wallet(player).BagTour(services).TourId;
  const int64_t now = services.clock.Now(), expiresAt = SecondsOf(bank.expiresAt);
  if (expiresAt > now) return bank;  // a full bank stays until it expires, even if the season ends
  // Tested before the expiry, so a new season takes the player back to level 1 even if the bank
  // has also expired.
  if (SecondsOf(bank.startedAt) < FindEvent(services, "season").start)
    return EmptyBank(services, player, 1, 0);
  // Within the season an expired bank loses its points but keeps its level: level 3 with 1 reset
  // becomes an empty level 3 with 2.
  if (expiresAt > 0) return EmptyBank(services, player, bank.level, bank.resets + 1);
  return bank;
}

}  // namespace

// Saves even though it only answers a question, so that a bank that has just been replaced keeps
// its start time.
json::Value CurrentPiggyBank(Services& services, Player& player) {
  return Save(player, Load(services, player));
}

json::Value FillPiggyBank(Services& services, Player& player, const std::string& bagType) {
  const metagame::MetagamePiggyBankConfig& config = *services.documents.Configs().PiggyBankConfig;
  Bank bank = Load(services, player);
  // The level has to be checked before GetConfig, because opening the last bank leaves a level
  // above the maximum. If a condition fails, the bank is still saved and returned without new
  // points.
  if (Wallet(player).HasReached(config.MinTourID, services) && config.IsValidChest(bagType) &&
      bank.level <= config.GetMaxLevel()) {
    const int32_t full = config.GetConfig(bank.tourID, bank.level).MaxPoints;
    // The expiry is set only at the moment the bank becomes full. Further bags leave a full bank
    // as it is and don't prolong it.
    const bool wasFull = bank.points >= full;
    // Points beyond the maximum are dropped: 90 and 20 more of at most 100 give 100.
    bank.points = std::min(full, bank.points + config.GetChestPoints(bagType));
    if (!wasFull && bank.points == full)
      bank.expiresAt =
          services.clock.TimestampIn(std::chrono::floor<std::chrono::seconds>(config.TimeToExpire).count());
  }
  return Save(player, bank);
}

// Gives the contents and begins the next level. Returns the entries that clients read under "rewardContent".
static json::Value TakeContents(Services& services, Player& player, const Bank& bank,
                                const std::vector<metagame::PiggyBankReward>& contents,
                                metagame::PackReward& prizes) {
  // Sorts the rewards into `prizes`, which belongs to the caller, so that it can still report the
  // currencies afterwards.
  for (const metagame::PiggyBankReward& reward : contents) {
    if (reward.Type == PiggyBankRewardType::Soft)
      prizes.SoftCurrency += reward.Amount;
    else if (reward.Type == PiggyBankRewardType::Hard)
      prizes.HardCurrency += reward.Amount;
    else if (reward.Type == PiggyBankRewardType::String)
      prizes.Items[reward.SubType] += reward.Amount;
    else
      prizes.Items[reward.Type] += reward.Amount;  // the type is a rarity, which stands for random cards
  }
  // Replaces the stored bank, whatever its level. After the last level this stores one above the
  // maximum, which Fill and Open recognize as the end.
  Save(player, EmptyBank(services, player, bank.level + 1, 0));
  return Wallet(player).Grant(services, prizes, "piggyBank");
}

// Reads the cards from what was granted and not from the prizes, since a rarity turns into
// particular cards only when it is granted. Entries that aren't configured items, such as
// currencies, are left out.
static std::vector<std::pair<std::string, json::Value>> CardsIn(const Services& services,
                                                                const json::Value& granted) {
  std::vector<std::pair<std::string, json::Value>> cards;
  for (const json::Value& entry : granted.Items())
    if (services.documents.Configs().ItemsConfig->HasItem(entry["id"].Text()))
      cards.emplace_back(entry["id"].Text(), entry["quantity"]);
  return cards;
}

json::Value OpenPiggyBank(Services& services, Player& player) {
  const metagame::MetagamePiggyBankConfig& config = *services.documents.Configs().PiggyBankConfig;
  const Bank bank = Load(services, player);
  if (bank.level > config.GetMaxLevel()) throw Refusal(TarrowCodes::Forbidden, "all piggy banks were opened");
  const metagame::PiggyBank& level = config.GetConfig(bank.tourID, bank.level);
  // The bank needn't be full: the configuration decides which points suffice, and
  // GetCurrentRewards below gives the contents for the points reached.
  if (!metagame::CanBeBought(config, level, bank.points))
    throw Refusal(TarrowCodes::Forbidden, "there is too little in the piggy bank");
  Wallet(player).Pay("hardCurrency", level.CostToOpen);

  metagame::PackReward prizes;
  const json::Value granted =
      TakeContents(services, player, bank, metagame::GetCurrentRewards(level, bank.points), prizes);
  json::Value items = json::Array();
  for (const auto& [id, quantity] : CardsIn(services, granted))
    items.Add(json::Object({{"itemId", id}, {"quantity", quantity}}));
  // The bank is read from the player again, because `bank` still holds the opened one and clients
  // need the next.
  return json::Object({{"openingChestId", ""},
                       {"rewardContent", granted},
                       {"reward", json::Object({{"softCurrency", prizes.SoftCurrency},
                                                {"hardCurrency", prizes.HardCurrency},
                                                {"items", items}})},
                       {"piggyBank", player.data["piggyBank"]}});
}

json::Value ClaimPiggyBank(Services& services, Player& player, const std::string& sku) {
  const metagame::MetagamePiggyBankConfig& config = *services.documents.Configs().PiggyBankConfig;
  if (!services.documents.Content("piggy_bank")["iapToPiggyBankLevel"].Contains(sku))
    throw Refusal(TarrowCodes::NotFound, "no piggy bank is sold as that");
  const Bank current = Load(services, player);
  // The player has paid, so it doesn't matter whether the bank has ended meanwhile.
  Bank bank = current;
  // The product decides the level, not the bank the player has now. The contents are also the full
  // rewards of that level, whatever the points.
  bank.level = config.GetPiggyBankLevelByIAP(sku);
  metagame::PackReward prizes;
  const json::Value granted =
      TakeContents(services, player, bank, config.GetConfig(bank.tourID, bank.level).Rewards, prizes);
  // TakeContents has just overwritten the stored bank. If a player at level 2 pays for level 1,
  // this puts the level 2 bank back with its points; if the levels agree, the new level 3 bank
  // stays.
  if (current.level != bank.level) Save(player, current);  // another bank was paid for, and this one stays
  json::Value items = json::Object();
  for (const auto& [id, quantity] : CardsIn(services, granted)) items.Set(id, quantity);
  return json::Object(
      {{"softCurrency", prizes.SoftCurrency}, {"hardCurrency", prizes.HardCurrency}, {"items", items}});
}

void FillCoinsPiggyBank(Services& services, Player& player, const std::string& tourId, int32_t points) {
  const metagame::MetagameCoinsPiggyBankConfiguration& config =
      *services.documents.Configs().CoinsPiggyBankConfig;
  const bool isEnabled = services.documents.Settings().CoinsPiggyBank.Enabled;
  // The count must already include the match that is being added, or the bank would unlock one win
  // late.
  const int64_t wins = player.data["numberOfWins"].Int();
  if (!isEnabled || wins < config.WinsToEnable) return;
  json::Value bank = player.data["coinsPiggyBank"];
  const auto coins = json::Read<int32_t>(bank["softCurrency"]);
  // With 3 wins to enable, the third win puts in the initial coins. A defeat after it still finds
  // 3 wins, but the mark is set by then, so that match adds coins as usual.
  if (wins == config.WinsToEnable && bank["isUnlocked"].IsNull()) {  // this match only unlocks it
    bank.Set("isUnlocked", true);
    bank.Set("softCurrency", config.InitialCoins);
  } else {
    bank.Set("softCurrency", coins + metagame::GetCoinsOfMatch(config, tourId, points, coins));
  }
  player.data.Set("coinsPiggyBank", bank);
}

// Doesn't check any payment, so call it only once the bank is paid for.
int32_t ClaimCoinsPiggyBank(Services& services, Player& player) {
  json::Value bank = player.data["coinsPiggyBank"];
  const auto coins = json::Read<int32_t>(bank["softCurrency"]);
  Wallet(player).Add("softCurrency", coins);
  // The next bank starts with the initial coins and not at 0: with 900 in the bank and 100 to
  // begin with, the player gets 900 and the new bank holds 100.
  bank.Set("softCurrency", services.documents.Configs().CoinsPiggyBankConfig->InitialCoins);
  bank.Set("timesBought", bank["timesBought"].Int() + 1);
  player.data.Set("coinsPiggyBank", bank);
  return coins;
}

}  // namespace backend
