#include "backend/characters.h"
#include "backend/draw.h"
#include "backend/events/daily_quests.h"
#include "backend/events/grand_tour.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/shop/store.h"
#include "backend/titles.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/player/name_limits.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::DeckRecord;
using metagame::DeckRules;
using metagame::PlayerItemInfo;

namespace {

PlayerItemInfo& CardOf(Inventory& inventory, const std::string& id) {
  const auto card = inventory.items.find(id);
  if (card == inventory.items.end()) throw Refusal(TarrowCodes::NotFound, "the player has no card " + id);
  return card->second;
}

// Finds the deck that a client names, by its position among all decks.
DeckRecord& DeckOf(Inventory& inventory, const Request& request) {
  const auto deck = std::ranges::find_if(inventory.decks, [&](const DeckRecord& deck) {
    return request.parameters["deck"] == json::Value(deck.position);
  });
  if (deck == inventory.decks.end()) throw Refusal(TarrowCodes::NotFound, "there is no such deck");
  return *deck;
}

// Returns true if the card is new to the deck, and one that the player has collected.
bool Equip(Inventory& inventory, DeckRecord& deck, const std::string& itemId, const Services& services) {
  CardOf(inventory, itemId);
  const metagame::ItemConfig& card = services.documents.Configs().ItemsConfig->GetItemConfig(itemId);
  if (!DeckRules::CanHold(deck.character, card))
    throw Refusal(TarrowCodes::Forbidden, "this champion has decks of their own");
  std::string& place = deck[card.MetagameInfo.Type];
  const bool isNew = place != itemId;
  if (const auto former = inventory.items.find(place); former != inventory.items.end() && isNew)
    former->second.Unequip();
  place = itemId;
  if (card.IsCharacter()) deck.skin = inventory.lastSkins[itemId];
  return isNew && !card.IsStarterItem();
}

// Selects a deck, and for the champion's other form the deck in the same tab.
void Select(Inventory& inventory, const DeckRecord& selected, const Services& services) {
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  const auto tab = std::ranges::count_if(inventory.decks, [&](const DeckRecord& deck) {
    return deck.character == selected.character && deck.position < selected.position;
  });
  const std::string champion(cards.ResolvePrimary(selected.character));
  std::map<std::string, ptrdiff_t> tabs;
  for (DeckRecord& deck : inventory.decks)
    if (cards.ResolvePrimary(deck.character) == champion) deck.selected = tabs[deck.character]++ == tab;
}
void Activate(Inventory& inventory, const DeckRecord& active) {
  for (DeckRecord& deck : inventory.decks) deck.equipped = deck.position == active.position;
}

void AddDecks(Routes& routes, Services& services) {
  // Adds a route that changes a deck, unless the deck is locked.
  const auto edit = [&](const char* route, const auto& change) {
    routes.Add(route, [&services, change](const Request& request) {
      Inventory inventory(request.Asker(), services);
      DeckRecord& deck = DeckOf(inventory, request);
      if (deck.locked) throw Refusal(TarrowCodes::Forbidden, "only for subscribers");
      change(inventory, deck, request);
      inventory.Save();
      return json::Object();
    });
  };
  edit("metagame.itemHandler.equipItem", [&](Inventory& inventory, DeckRecord& deck, const Request& request) {
    if (Equip(inventory, deck, request.parameters.Text("itemId"), services))
      DailyQuests(request.Asker(), services).Count({{"EquipNonStarterItem"}});
  });
  edit("metagame.itemHandler.copyCharacterDeck",
       [&](Inventory& inventory, DeckRecord& deck, const Request& request) {
         int32_t added = 0;
         for (const std::string& id : request.parameters.Texts("itemIds"))
           added += Equip(inventory, deck, id, services);
         DailyQuests(request.Asker(), services).Count({{"EquipNonStarterItem", "", added}});
       });
  edit("metagame.itemHandler.equipSkin", [&](Inventory& inventory, DeckRecord& deck, const Request& request) {
    const std::string& skin = request.parameters.Text("skinId");
    const bool isOwnLook = skin.empty() || foundation::IsEmptyUuid(skin);
    if (!isOwnLook && !inventory.skins.contains(skin))
      throw Refusal(TarrowCodes::NotFound, "the player has no such skin");
    if (!isOwnLook &&
        !DeckRules::CanWear(deck.character, services.documents.Configs().SkinsConfig->GetSkinConfig(skin)))
      throw Refusal(TarrowCodes::Forbidden, "the outfit is somebody else's");
    inventory.lastSkins[deck.character] = deck.skin = skin;
  });
  edit("metagame.itemHandler.equipCharacterDeck",
       [&](Inventory& inventory, DeckRecord& deck, const Request&) {
         Activate(inventory, deck);
         Select(inventory, deck, services);
       });
  edit("metagame.itemHandler.selectCharacterDeck",
       [&](Inventory& inventory, DeckRecord& deck, const Request&) {
         if (const DeckRecord* active = inventory.ActiveDeck(); active && active->character == deck.character)
           Activate(inventory, deck);
         Select(inventory, deck, services);
       });

  routes.Add("metagame.itemHandler.changeCharacterDeckName", [&](const Request& request) {
    Inventory inventory(request.Asker(), services);
    const std::string& name = request.parameters.Text("name");
    const bool isValid = !core::IsBlank(name) && metagame::kDeckNames.Allow(name) &&
                         std::ranges::none_of(name, [](uint8_t c) { return c < ' ' || c == 0x7F; });
    if (isValid) DeckOf(inventory, request).name = name;
    inventory.Save();
    return json::Object({{"isvalid", isValid}});
  });
  // Nothing to do: a new character's decks are made with the character.
  routes.Add("metagame.itemHandler.persistCharacterDecks", [&](const Request& request) {
    Inventory inventory(request.Asker(), services);
    CardOf(inventory, request.parameters.Text("characterId"));
    return json::Object();
  });
  routes.Add("metagame.itemHandler.selectCharacterForm", [&](const Request& request) {
    Inventory inventory(request.Asker(), services);
    const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
    const std::string character(cards.ResolvePrimary(request.parameters.Text("characterId"))),
        &form = request.parameters.Text("formId");
    CardOf(inventory, character);
    if (cards.ResolvePrimary(form) != character)
      throw Refusal(TarrowCodes::NotFound, "the character has no such form");
    Characters(request.Asker()).SetPreferredForm(character, form);
    return json::Object();
  });
}

void AddStar(Routes& routes, Services& services) {
  routes.Add("metagame.starChampionHandler.changeStarChampion", [&](const Request& request) {
    const std::string& champion = request.parameters.Text("championID");
    const std::string_view star = services.documents.Configs().ItemsConfig->ResolvePrimary(champion);
    const Characters characters(request.Asker());
    if (characters[star].IsNull()) throw Refusal(TarrowCodes::NotFound, "the player has no such champion");
    if (characters.IsStar(star)) return json::Object();  // repeated: the answer was lost
    if (!GrandTourSeason::IsOn(services)) throw Refusal(TarrowCodes::Forbidden, "no season is running");
    GrandTour(request.Asker(), services).CountStarChampionChange();
    Inventory inventory(request.Asker(), services);  // read after GrandTour, which may have changed it
    inventory.SetStar(star);
    inventory.Save();
    return json::Object();
  });
}

void AddCards(Routes& routes, Services& services) {
  const auto edit = [&](const char* route, const auto& change) {
    routes.Add(route, [&services, change](const Request& request) {
      Inventory inventory(request.Asker(), services);
      change(inventory, CardOf(inventory, request.parameters.Text("itemId")));
      inventory.Save();
      return json::Object();
    });
  };
  edit("metagame.itemHandler.itemSeen", [](Inventory&, PlayerItemInfo& card) { card.IsNew = false; });
  edit("metagame.itemHandler.purchaseWithGemsBadgeDismissed",
       [](Inventory&, PlayerItemInfo& card) { card.DismissGemBadge(); });
  edit("metagame.itemHandler.unfavoriteItem",
       [](Inventory&, PlayerItemInfo& card) { card.FavoritedAt.reset(); });
  edit("metagame.itemHandler.favoriteItem", [&](Inventory& inventory, PlayerItemInfo& card) {
    card.FavoritedAt = core::DateTime::FromUnixMilliseconds(services.clock.NowInMilliseconds());
    std::vector<PlayerItemInfo*> favorites;
    for (auto& [id, other] : inventory.items)
      if (other.IsFavorite()) favorites.push_back(&other);
    std::ranges::stable_sort(favorites, std::greater(),
                             [](const auto* favorite) { return favorite->FavoritedAt; });
    const size_t most = std::max(services.documents.Configs().PlayerConfig->MaxFavoriteItems, 0);
    for (size_t i = most; i < favorites.size(); ++i) favorites[i]->FavoritedAt.reset();
  });

  routes.Add("metagame.itemHandler.upgradeItem", [&](const Request& request) {
    UpgradeCard(services, request.Asker(), request.parameters.Text("itemId"),
                request.parameters["useGem"] == json::Value(true));
    return json::Object();
  });

  routes.Add("metagame.itemHandler.getInventory", [&](const Request& request) {
    Inventory inventory(request.Asker(), services);
    inventory.Save();  // stores which decks are unlocked now
    json::Value answer = request.Asker().data["inventory"];
    if (answer.Contains("titles")) answer.Set("titles", TitlesOf(request.Asker(), services));
    answer.Set("smUpgradesAvailable", json::From(inventory.UpgradableSignatureMoves()));
    return json::Object({{"inventory", answer}});
  });
}

void AddBoosters(Routes& routes, Services& services) {
  // Only one booster of each type can be equipped.
  routes.Add("metagame.boosterHandler.equipBooster", [&](const Request& request) {
    Inventory inventory(request.Asker(), services);
    const std::string& id = request.parameters.Text("boosterID");
    const metagame::MetagameBoostersConfig& boosters = *services.documents.Configs().BoostersConfig;
    const bool isForSlam = id == metagame::MetagameBoostersConfig::kDoubleSPBoosterId;
    if (!inventory.boosters.contains(id) || !(boosters.IsEquipable(id) || isForSlam))
      throw Refusal(TarrowCodes::NotFound, "the player has no such booster");
    for (auto& [other, booster] : inventory.boosters)
      if (boosters.GetBoosterTypeSafe(other) == boosters.GetBoosterType(id))
        booster.IsEquipped = other == id && request.parameters["equippedStatus"] == json::Value(true);
    inventory.Save();
    return json::Object();
  });

  // Wildcards stand in for copies of cards that the player has, and for strings.
  routes.Add("metagame.wildcardsHandler.buyItem", [&](const Request& request) {
    Player& player = request.Asker();
    const std::string& id = request.parameters.Text("itemId");
    const auto amount = request.parameters.Int("amount");
    const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
    const auto& settings = services.documents.Settings().WildcardsConfiguration;
    const metagame::ItemConfig* const card = cards.HasItem(id) ? &cards.GetItemConfig(id) : nullptr;
    const bool isForSale =
        card && (card->IsString() ? settings.IsAllowedString(id)
                                  : !card->IsStarterItem() && Inventory(player, services).items.contains(id));
    if (!isForSale || amount < 1) throw Refusal(TarrowCodes::Forbidden, "wildcards don't buy this");
    const std::string wildcard(card->IsString() ? metagame::MetagameBoostersConfig::kWildcardStringId
                                                : WildcardOf(card->MetagameInfo.Rarity));
    Wallet wallet(player);
    wallet.Take(services, wildcard, amount);
    wallet.Grant(services, json::Array({json::Object({{"id", id}, {"quantity", amount}})}));
    const Inventory now(player, services);
    return json::Object({{"wildcardID", wildcard},
                         {"wildcardAmount", now.boosters.at(wildcard).Quantity},
                         {"itemID", id},
                         {"itemAmount", now.items.at(id).CopiesOwned}});
  });
}

}  // namespace

// What players do with their cards, decks and boosters.
void AddItemHandler(Routes& routes, Services& services) {
  AddDecks(routes, services);
  AddStar(routes, services);
  AddCards(routes, services);
  AddBoosters(routes, services);
}

}  // namespace backend
