/*
 * Changes what a player owns, which is kept as sections of JSON in the player's data. The methods
 * that change a section here copy it, alter the copy and set it back as a whole. Amounts go
 * through Add or AddTrophies to AddToBalance, which pays off debts first and then keeps the
 * balance at zero or above. Grant turns rarities into drawn cards and hands each entry to
 * GrantEntry, which tells by the id what kind of thing to give. All entries of one Grant share an
 * Inventory, which is saved after the last of them.
 */
#include "backend/wallet.h"

#include "backend/characters.h"
#include "backend/draw.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/shop/offers.h"
#include "backend/titles.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/shop/shop_prices.h"

namespace backend {

using metagame::ItemRarity;

// Returns a copy, so a change counts only once the caller has set the section again. A section
// that the player doesn't have yet is an empty object.
json::Value Wallet::Section(std::string_view name) const {
  const json::Value* section = _player.data.Find(name);
  return section ? *section : json::Object();
}

// A currency that the player has never had reads as null and counts as zero.
int64_t Wallet::BalanceOf(const Player& player, std::string_view currency) {
  const json::Value& balance = player.data["balances"][currency];
  return balance.IsNull() ? 0 : balance.Int();
}

// Returns the equipped champion, who wins and loses trophies with the player.
std::string Wallet::ActiveCharacter() const {
  // Stays empty if no deck is equipped. If several were, the last would count.
  std::string id;
  if (const json::Value& decks = _player.data["inventory"]["decks"]; decks.IsArray())
    for (const json::Value& deck : decks.Items())
      if (deck["equipped"].Bool()) id = deck["character"].Text();
  return id;
}

// Without a champion the whole amount counts for the player. Otherwise the result is what the
// champion's trophies really changed by, so that the player's total moves by the same amount.
int64_t Wallet::AddToCharacter(const std::string& id, int64_t trophies) {
  return id.empty() ? trophies : Characters(_player).AddTrophies(id, trophies);
}

// A negative amount pays a debt back, which is how AddToBalance uses it. A debt that is paid in
// full stays in the section as 0, and has no effect on later gains.
void Wallet::AddDebt(std::string_view currency, int64_t amount) {
  if (amount == 0) return;
  json::Value debts = Section("debts");
  debts.Set(currency, amount + (debts.Contains(currency) ? debts[currency].Int() : 0));
  _player.data.Set("debts", std::move(debts));
}

// The change is zero or negative, so adding it to the price gives what is still owed. With a
// balance of 30 and a price of 100, Add returns -30, the debt grows by 70 and the result is -30.
int64_t Wallet::Charge(std::string_view currency, int64_t price) {
  const int64_t change = Add(currency, -price);
  AddDebt(currency, price + change);
  return change;
}

// For trophies the active champion comes first, and its change, not the amount asked for, goes to
// the balance.
int64_t Wallet::Add(std::string_view currency, int64_t amount) {
  return AddToBalance(currency, currency == "trophies" ? AddToCharacter(ActiveCharacter(), amount) : amount);
}

// Calls AddToBalance and not Add, which would count the trophies for the active champion as well.
int64_t Wallet::AddTrophies(int64_t trophies, const Services& services, const std::string& champion) {
  const std::string form = champion.empty() ? ActiveCharacter() : champion;
  const std::string first(services.documents.Configs().ItemsConfig->ResolvePrimary(form));
  return AddToBalance("trophies", AddToCharacter(first, trophies));
}

// Gains pay the debt in the same currency first: with a debt of 70, a gain of 100 adds only 30 to
// the balance, and 30 is the result. Losses leave debts alone, which Charge relies on.
int64_t Wallet::AddToBalance(std::string_view currency, int64_t amount) {
  if (const json::Value& debt = _player.data["debts"][currency]; amount > 0 && !debt.IsNull()) {
    // The amount is worked out before AddDebt replaces the section that `debt` refers to.
    const int64_t paid = std::min(amount, debt.Int());
    AddDebt(currency, -paid);
    amount -= paid;
  }
  const int64_t before = Balance(currency);
  int64_t after = 0;
  // As balances are kept at zero or above, only a gain can overflow, so the highest value is the
  // right limit.
  if (__builtin_add_overflow(before, amount, &after)) after = INT64_MAX;
  after = std::max<int64_t>(after, 0);
  json::Value balances = Section("balances");
  balances.Set(currency, after);
  // Balance still reads the old section here, because the copy is set only afterwards. The peak
  // can rise but never falls.
  if (currency == "trophies") balances.Set("maxTrophies", std::max(after, Balance("maxTrophies")));
  _player.data.Set("balances", std::move(balances));
  return after - before;
}

// Checks before it takes anything, so a Refusal leaves the balance as it was. A negative price is
// refused because Add would turn it into a gain.
void Wallet::Pay(std::string_view currency, int64_t price) {
  if (price < 0 || Balance(currency) < price)
    throw Refusal(foundation::TarrowCodes::UnprocessableEntity, "not enough " + std::string(currency));
  Add(currency, -price);
}

void Wallet::Pay(const metagame::BuyInfo& price, bool useGems, const Services& services) {
  if (price.Currency() == metagame::BuyInfo::CurrencyType::Iap)
    throw Refusal(foundation::TarrowCodes::Forbidden, "that is sold for money");
  // The player's coins are passed in so that gems need to cover only the missing ones, at a rate
  // that depends on the player's tour in the shop.
  const auto payment = metagame::Payment::For(price, useGems, Balance("softCurrency"),
                                              CoinsPerGem(services, ShopTour(services, _player)));
  if (!payment.TokenCurrency.IsEmpty()) Pay(payment.TokenCurrency.Id, payment.TokenCurrency.Cost);
  // Both calls are made whatever the price is: a part of 0 passes the check in Pay with any
  // balance.
  Pay("softCurrency", payment.SoftCurrency);
  Pay("hardCurrency", payment.HardCurrency);
}

bool Wallet::HasClaimed(std::string_view what) const { return Section("claims").Contains(what); }

// Only the key marks a claim. Its value is never looked at here, and the check comes before the
// change.
void Wallet::Claim(std::string_view what) {
  json::Value claims = Section("claims");
  if (claims.Contains(what))
    throw Refusal(foundation::TarrowCodes::AlreadyClaimed, std::string(what) + " has been claimed");
  claims.Set(what, true);
  _player.data.Set("claims", std::move(claims));
}

// The latest claims are those that come last in the section. With five that match and `without` at
// 2, the surplus is 3, so the first three are dropped. Claims with another prefix are all kept, in
// their order.
void Wallet::ForgetClaims(std::string_view prefix, size_t without) {
  const json::Value claims = Section("claims");
  const auto isMeant = [&](const json::Member& claim) { return claim.key.starts_with(prefix); };
  const auto count = static_cast<size_t>(std::ranges::count_if(claims.Members(), isMeant));
  // Also keeps the subtraction below from wrapping round, as both numbers are unsigned.
  if (count <= without) return;
  json::Value left = json::Object();
  for (size_t surplus = count - without; const json::Member& claim : claims.Members())
    if (surplus > 0 && isMeant(claim))
      --surplus;
    else
      left.Set(claim.key, claim.value);
  _player.data.Set("claims", std::move(left));
}

// Both ends of the period count as premium. The times are read only if the section is an object,
// since the test for that comes first.
bool Wallet::HasPremium(const Clock& clock) const {
  const json::Value& premium = _player.data["premium"];
  const auto time = [&](const char* key) {
    return foundation::SecondsSinceStringDateWithMillis(premium.At(key).Text());
  };
  return premium.IsObject() && time("startsAt") <= clock.Now() && clock.Now() <= time("endsAt");
}

// Carries the peak along with the current count, so that the lookups of tours can use either.
metagame::PlayerTrophies Wallet::Trophies() const {
  return {static_cast<int32_t>(Balance("trophies")), static_cast<int32_t>(Balance("maxTrophies"))};
}

const metagame::TourConfig& Wallet::BagTour(const Services& services) const {
  return services.documents.Configs().TourConfig->GetBagTour(Trophies());
}

bool Wallet::HasReached(std::string_view tourId, const Services& services) const {
  const metagame::MetagameTourConfigs& tours = *services.documents.Configs().TourConfig;
  return tours.GetTourById(tourId) <= tours.GetReachedTour(Trophies());
}

// The total of trophies decides only while the grand tour is closed. Both this method and
// HasOpenedGrandTour must ask for the same final tour, or the result wouldn't be the one whose
// limit was checked.
const metagame::TourConfig& Wallet::HighestTour(const Services& services) const {
  const metagame::MetagameTourConfigs& tours = *services.documents.Configs().TourConfig;
  return HasOpenedGrandTour(services) ? tours.GetFinalTour(true) : tours.GetReachedTour(Trophies());
}

// Looks at the peak of each character, so the tour stays open after a loss. False if the final
// tour isn't a grand tour, or if the player has no characters.
bool Wallet::HasOpenedGrandTour(const Services& services) const {
  const metagame::TourConfig& last = services.documents.Configs().TourConfig->GetFinalTour(true);
  const json::Value characters = Characters::Of(_player);
  return last.IsGrandTour() && std::ranges::any_of(characters.Members(), [&](const json::Member& character) {
           return character.value.At("maxTrophies").Int() >= last.MinTrophies;
         });
}

// Takes from the balance what the characters lost. The balance is set directly, because Add would
// take the trophies from the active champion once more. The player's maxTrophies stays as it is.
void Wallet::CapTrophies(int64_t mostOfACharacter) {
  const int64_t lost = Characters(_player).CapTrophies(mostOfACharacter);
  json::Value balances = Section("balances");
  balances.Set("trophies", std::max<int64_t>(Balance("trophies") - lost, 0));
  _player.data.Set("balances", std::move(balances));
}

// Rewards

namespace {

json::Value EntryOf(std::string_view id, int32_t quantity) {
  return json::Object({{"id", id}, {"quantity", quantity}});
}

// An entry without metadata, or without this key in it, gives 0.
int32_t MetadataOf(const json::Value& entry, std::string_view key) {
  const json::Value& value = entry["metadata"][key];
  return value.IsNull() ? 0 : json::Read<int32_t>(value, json::Strict, key);
}

// Returns the card that surplus wildcards become: the one that is closest to its next level. Null if there is
// none.
const metagame::PlayerItemInfo* CardFor(ItemRarity rarity, const Inventory& inventory,
                                        const metagame::ItemConfigCollection& cards) {
  // Points into the inventory, which must outlive it.
  const metagame::PlayerItemInfo* best = nullptr;
  std::pair<bool, int32_t> bestRank;
  for (const auto& [id, card] : inventory.items) {
    // The player may hold ids that the configuration doesn't have, so this test must come before
    // GetItemConfig. Second forms are left out.
    if (!cards.HasItem(id) || cards.IsSecondary(id)) continue;
    const metagame::ItemConfig& config = cards.GetItemConfig(id);
    const metagame::MetagameItemInfo& info = config.MetagameInfo;
    // Wildcards of the rarity UNIQUE become copies of characters only, the others never do. A card
    // at its highest level has no next level to count copies for.
    if (info.Rarity != rarity || config.IsString() || info.IsMaxLevel(card.Level) ||
        config.IsCharacter() != (rarity == ItemRarity::UNIQUE))
      continue;
    const int32_t missing = info.GetCopiesForNextLevel(card.Level) - card.CopiesOwned;
    // The lowest rank wins. Cards that lack 3 and 8 copies rank (false, 3) and (false, 8), and one
    // with 2 more than it needs ranks (true, 2). So the one that lacks 3 is chosen, and cards that
    // have enough come last.
    const std::pair rank(missing <= 0, std::abs(missing));
    if (best && rank >= bestRank) continue;
    best = &card;
    bestRank = rank;
  }
  return best;
}

// Returns how many wildcards are kept and what the others become, or nullopt if the cap isn't reached.
std::optional<metagame::WildcardCapResult> CapWildcards(const std::string& boosterId, int32_t quantity,
                                                        const Inventory& inventory,
                                                        const Services& services) {
  constexpr ItemRarity rarities[] = {ItemRarity::COMMON, ItemRarity::RARE, ItemRarity::EPIC,
                                     ItemRarity::UNIQUE};
  // Compares the id with the wildcard of each rarity. Boosters that aren't wildcards end here and
  // have no cap.
  const auto* const rarity = std::ranges::find(rarities, boosterId, WildcardOf);
  if (rarity == std::end(rarities)) return {};
  const int32_t cap = services.documents.Settings().WildcardsConfiguration.GetCap(core::Name(*rarity));
  const auto held = inventory.boosters.find(boosterId);
  const int32_t before = held == inventory.boosters.end() ? 0 : held->second.Quantity;
  // A cap below 1 means that there is none. Reaching the cap exactly gives a result too, though
  // nothing is converted.
  if (cap < 1 || before + quantity < cap) return {};

  metagame::WildcardCapResult result{.Rarity = metagame::WildcardCapRarity::ToServer(*rarity),
                                     .Granted = quantity,
                                     .Cap = cap,
                                     .WalletBefore = before,
                                     .CapReached = true};
  // With a cap of 10, 8 held and 5 granted, 2 are stored, 10 are held afterwards and 3 are
  // converted. If 12 are held already, the clamp stores none and takes none away.
  result.Stored = std::clamp(cap - before, 0, quantity);
  result.WalletAfter = before + result.Stored;
  result.Converted = quantity - result.Stored;
  if (result.Converted < 1) return result;
  result.Conversion.emplace();
  // All of the surplus goes to a single card, one copy for each wildcard. Without a suitable card,
  // each becomes the number of coins that the economy content sets for its rarity.
  if (const auto* card = CardFor(*rarity, inventory, *services.documents.Configs().ItemsConfig))
    result.Conversion->Card = {card->ItemId, result.Converted};
  else
    result.Conversion->GoldFallback =
        result.Converted *
        json::Read<int32_t>(services.documents.Content("economy")
                                .At("coinsForSurplusWildcard")
                                .At(metagame::MetagameItemRarityExtensions::GetStringId(*rarity)));
  return result;
}

int32_t QuantityIn(const json::Value& entry) {
  return json::Read<int32_t>(entry.At("quantity"), json::Strict, "reward " + entry.At("id").Text());
}

// Gives boosters, and what wildcards above their cap become.
void GrantBoosters(const Services& services, Wallet& wallet, Inventory& inventory, json::Value& entry) {
  const std::string id = entry.At("id").Text();
  const int32_t quantity = QuantityIn(entry);
  // For wildcards from a bag, the cap was already applied when the bag was opened.
  auto cap = metagame::WildcardCapResultParser::TryParse(entry["metadata"]);
  if (!cap && (cap = CapWildcards(id, quantity, inventory, services)))
    entry.Set("metadata", metagame::WildcardCapResultParser::ToMetadata(*cap));
  // From here on it makes no difference whether the cap came with the entry or was worked out just
  // now: what is stored goes to the inventory, and the rest follows as a card or coins.
  inventory.EarnBooster(id, cap ? cap->Stored : quantity);
  if (!cap || !cap->Conversion) return;
  if (const auto& card = cap->Conversion->Card)
    inventory.Earn(card->CardId, card->Qty);
  else
    wallet.Add("softCurrency", cap->Conversion->GoldFallback);
}

// Shards are boosters that upgrade signature moves.
bool HasShards(const json::Value& entries, const metagame::MetagameBoostersConfig& boosters) {
  // The entries can also be cards, currencies or titles, so the lookup has to cope with ids that
  // aren't boosters.
  return std::ranges::any_of(entries.Items(), [&](const json::Value& entry) {
    const metagame::BoosterType type = boosters.GetBoosterTypeSafe(entry.At("id").Text());
    return metagame::MetagameBoostersConfig::IsSMShard(type);
  });
}

// Sends nothing if no move can be upgraded. Grant calls it after the last entry, when the
// inventory holds all the new shards.
void PushUpgradableMoves(const Services& services, const std::string& playerId, const Inventory& inventory) {
  if (const auto moves = inventory.UpgradableSignatureMoves(); !moves.empty())
    services.push(playerId, "metagame.onSignatureMoveUpgradesAvailable",
                  json::Object({{"signatureMoveIDs", json::From(moves)}}));
}

}  // namespace

json::Value Wallet::Grant(Services& services, const metagame::PackReward& reward, std::string_view origin) {
  metagame::PackReward complete = reward;
  // Must come before the entries are made, as they are taken from the completed copy.
  if (core::IsBlank(complete.ChestsTourId())) complete.ChestsTour = BagTour(services).TourId;
  json::Value entries = json::Array();
  for (const auto& entry : complete.Entries()) entries.Add(entry->ToJson());
  return Grant(services, entries, origin);
}

// The entries share one inventory, so each builds on what those before it gave: wildcards from the
// first entry count towards the cap for the second. Entries with a quantity below 1 are skipped
// and don't appear in the result.
json::Value Wallet::Grant(Services& services, const json::Value& entries, std::string_view origin) {
  Inventory inventory(_player, services);
  json::Value granted = json::Array();
  // Takes the entry by value because GrantEntry may write metadata into it. The caller's entries
  // stay as they were.
  const auto grant = [&](json::Value entry) {
    if (QuantityIn(entry) < 1) return;
    if (GrantEntry(services, inventory, entry, origin)) granted.Add(std::move(entry));
  };
  for (const json::Value& entry : entries.Items()) {
    // The id may be a rarity instead of a thing. UNKNOWN means that it isn't one, and the entry is
    // granted as it stands.
    const ItemRarity rarity = metagame::MetagameItemRarityExtensions::GetRarity(entry.At("id").Text());
    if (rarity == ItemRarity::UNKNOWN) {
      grant(entry);
      continue;
    }
    const auto count = json::Read<int32_t>(entry.At("quantity"));
    // Each card drawn becomes an entry of its own, so the result names the cards and not their
    // rarity.
    for (const auto& [id, copies] : DrawCards(services, {{rarity, count}}, HighestTour(services).TourId))
      grant(EntryOf(id, copies));
  }
  inventory.Save();
  if (HasShards(granted, *services.documents.Configs().BoostersConfig))
    PushUpgradableMoves(services, _player.id, inventory);
  return granted;
}

// The first kind that knows the id wins, so the order of the branches matters if two kinds share
// one. An id that no branch knows ends in AddTitle, which throws.
bool Wallet::GrantEntry(Services& services, Inventory& inventory, json::Value& entry,
                        std::string_view origin) {
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  const std::string id = entry.At("id").Text();
  const int32_t quantity = QuantityIn(entry);
  if (id == metagame::RewardIds::kSoftCurrencyRewardId || id == metagame::RewardIds::kHardCurrencyRewardId ||
      id == metagame::RewardIds::kBullseyeTicketRewardId ||
      id == metagame::RewardIds::kTowerOfFortuneTicketRewardId || configs.TokensConfig->HasToken(id)) {
    Add(id, quantity);
  } else if (configs.ItemsConfig->HasItem(id)) {
    inventory.Earn(id, quantity, MetadataOf(entry, "level"));
  } else if (configs.BoostersConfig->IsValidBooster(id)) {
    GrantBoosters(services, *this, inventory, entry);
  } else if (configs.SkinsConfig->HasSkin(id)) {
    // The quantity plays no part for skins.
    inventory.EarnSkin(id);
  } else if (id.starts_with("match::")) {
    AddPendingBag(id, quantity, MetadataOf(entry, "chestRerolls"), origin, services);
  } else if (configs.SignatureMovesConfig->SignatureMoveCollection().contains(id)) {
    const std::string character = AddSignatureMove(id, quantity, services);
    // A move brings its character along: a player who lacks it gets one copy.
    if (!inventory.items.contains(character)) inventory.Earn(character, 1);
  } else {
    // The only branch that can return false. Grant then leaves the entry out of its result.
    return AddTitle(id, services);
  }
  return true;
}

// The amount is the full quantity, even if some of the wildcards were converted. Only the
// metadata, copied if there is any, tells the difference.
json::Value BoostersReward(const Services& services, const json::Value& granted) {
  json::Value boosters = json::Array();
  for (const json::Value& entry : granted.Items()) {
    if (!services.documents.Configs().BoostersConfig->IsValidBooster(entry.At("id").Text())) continue;
    json::Value booster = json::Object({{"boosterId", entry["id"]}, {"boosterAmount", entry["quantity"]}});
    if (!entry["metadata"].IsNull()) booster.Set("metadata", entry["metadata"]);
    boosters.Add(std::move(booster));
  }
  return boosters;
}

void Wallet::AddPendingBag(std::string_view id, int32_t quantity, int32_t rerolls, std::string_view origin,
                           const Services& services) {
  const std::string_view type = metagame::BagRewardConfig::ExtractBagSubtype(id),
                         tour = metagame::BagRewardConfig::ExtractBagTourId(id);
  const metagame::MatchBagConfig* const bag =
      services.documents.Configs().BagsConfig->GetMatchBagConfigWithType(type);
  // The tour is part of the id, so both it and the type must be known. The check comes before any
  // bag is added.
  if (!bag || !bag->PrizePerTour.contains(tour)) throw core::OutOfRange("there is no bag " + std::string(id));
  json::Value chests = Section("chests");
  json::Value pending = chests["pendingChests"].IsArray() ? chests["pendingChests"] : json::Array();
  // Each bag gets an entry of its own, so a quantity of 3 adds three alike.
  for (int32_t i = 0; i < quantity; ++i)
    pending.Add(json::Object({{"occupied", true},
                              {"tour", tour},
                              {"subType", type},
                              {"isNew", true},
                              {"lockedUntil", services.clock.TimestampIn(0)},
                              {"speedUpCount", 0},
                              {"todaySpeedUpCount", 0},
                              {"rewardOrigin", origin},
                              {"rerolls", rerolls}}));
  chests.Set("pendingChests", std::move(pending));
  _player.data.Set("chests", std::move(chests));
}

// Levels begin at 0, so a move that the player lacks counts as -1: a first grant of 1 gives level
// 0, one of 3 gives level 2, unless the move's highest level is lower. The move is stored under
// its primary id.
std::string Wallet::AddSignatureMove(const std::string& id, int32_t levels, const Services& services) {
  const metagame::MetagameSignatureMovesConfig& moves = *services.documents.Configs().SignatureMovesConfig;
  const std::string primary(moves.ResolvePrimary(id));
  const metagame::SignatureMoveConfig& config = moves.GetSignatureMoveConfig(primary);
  json::Value section = Section("signatureMoves");
  json::Value owned = section["signatureMoves"].IsObject() ? section["signatureMoves"] : json::Object();
  const json::Value* const move = owned.Find(primary);
  // Capped, as a match can't begin with a level above the move's highest.
  const int64_t level =
      std::min<int64_t>((move ? move->At("level").Int() : -1) + levels, config.GetMaxLevel());
  // Built before the old entry is replaced, because `move` points into `owned`. A move that the
  // player had already is no longer marked as new.
  const json::Value now = json::Object({{"signatureMoveId", primary}, {"level", level}, {"isNew", !move}});
  owned.Set(primary, now);
  section.Set("signatureMoves", std::move(owned));
  _player.data.Set("signatureMoves", std::move(section));
  return config.CharacterItemId;
}

// Comes last in GrantEntry, so an id that isn't a title either is an error and throws.
bool Wallet::AddTitle(const std::string& id, const Services& services) {
  const json::Value title = services.documents.Content("titles")["titlesConfig"][id];
  if (!title.IsObject()) throw core::OutOfRange("there is no reward " + id);
  Titles titles(_player);
  if (titles.Has(id)) return false;
  titles.Add(id, title);
  return true;
}

void Wallet::Take(Services& services, const std::string& id, int32_t quantity) {
  Inventory inventory(_player, services);
  // `held` refers to a count inside the inventory, so Save must follow the subtraction. A negative
  // quantity is refused because it would add to the count.
  const auto take = [&](int32_t& held) {
    if (quantity < 0 || held < quantity)
      throw Refusal(foundation::TarrowCodes::UnprocessableEntity, "not enough of " + id);
    held -= quantity;
    inventory.Save();
  };
  // A card or booster that the inventory doesn't list falls through to Pay. If there is no balance
  // under its id either, a quantity above zero is refused there.
  if (const auto card = inventory.items.find(id); card != inventory.items.end())
    take(card->second.CopiesOwned);
  else if (const auto booster = inventory.boosters.find(id); booster != inventory.boosters.end())
    take(booster->second.Quantity);
  else
    Pay(id, quantity);
}

}  // namespace backend
