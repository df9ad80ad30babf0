/*
 * Takes the player from a quest's card to a place where the quest can be played, and equips what
 * it asks for on the way. A table maps template ids either to a fixed destination or to a method
 * that checks the inventory, equips something if needed and picks the destination. CanRedirect
 * decides whether a card is a link, and Redirect repeats that check. An empty destination means
 * that a toast has told the player why and the screen stays open; otherwise the click is reported,
 * the screen closed and the navigation started, in that order.
 */
#include "ui/screens/season/quest_redirect_handler.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "liveops/api/i_automated_navigation.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/seasons/quest.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/feature_clients.h"

namespace ui {

using metagame::Deck;
using metagame::NavigationData;
using metagame::Quest;
using Redirects = QuestRedirectHandler;

namespace {

// Sent with analytics and equip requests to name where the change came from.
constexpr const char* kLocation = "QuestsView";

std::string ParameterOf(const Quest& quest, std::string_view name) {
  const auto parameter = quest.Parameters.find(name);
  return parameter == quest.Parameters.end() ? "" : parameter->second;
}

NavigationData Home() { return {"features", "home"}; }
NavigationData StringsStore() { return {"store", "strings"}; }

}  // namespace

// Says where quests of a template lead. Destinations that are events may be closed.
struct Redirects::Row {
  std::string_view TemplateId, Category, Target;
  bool IsEvent = false;
  Redirection Prepare = nullptr;  // if set, chooses the destination in place of Category and Target
};
// For rows marked as events, Target is also the name that EventAvailabilityReader looks up. It
// answers false for names it doesn't know, so a new event needs an entry there as well, or its
// quests end in the toast.
const Redirects::Row Redirects::kRedirects[] = {
    {"PlayMatches", "features", "home"},
    {"WinMatches", "features", "home"},
    {"WinMatchesInTour", "features", "home"},
    {"UpgradeItems", "features", "champions"},
    {"EquipNonStarterItem", "features", "lineup"},
    {"BuyItems", "store", "dailydeals"},
    {"CollectCards", "store", "dailydeals"},
    {"PlayFriendlyMatches", "features", "friends"},
    {"PlayClubSlamMatches", "features", "clubslam", true},
    {"PlayTowerOfFortuneMatches", "features", "luckycanmachine", true},
    {"PlayTournamentMatches", "features", "tournament", true},
    {"WinTournamentMatches", "features", "tournament", true},
    {"PlayGachaMatches", "features", "gacha", true},
    {"PlayPopABarrelMatches", "features", "popabarrel", true},
    {"PlayFreeKickMatches", "features", "freekick", true},
    {.TemplateId = "ForceOpenChests", .Prepare = &Redirects::ToChests},
    {.TemplateId = "SpeedUpChests", .Prepare = &Redirects::ToChests},
    {.TemplateId = "OpenChests", .Prepare = &Redirects::ToChests},
    {.TemplateId = "PlayMatchesWithCharacter", .Prepare = &Redirects::WithCharacter},
    {.TemplateId = "WinMatchesWithCharacter", .Prepare = &Redirects::WithCharacter},
    {.TemplateId = "PlayMatchesWithSkin", .Prepare = &Redirects::WithSkin},
    {.TemplateId = "WinMatchesWithSkin", .Prepare = &Redirects::WithSkin},
    {.TemplateId = "ScorePointsWithStrokes", .Prepare = &Redirects::WithStroke},
    {.TemplateId = "PlayMatchesWithString", .Prepare = &Redirects::WithString},
    {.TemplateId = "WinMatchesWithString", .Prepare = &Redirects::WithString},
    {.TemplateId = "WinRalliesWithStringSkill", .Prepare = &Redirects::WithStringSkill},
    {.TemplateId = "UseEnergyDrinkInMatches", .Prepare = &Redirects::WithEnergyDrink},
};

// Matches the whole base template id and returns null for templates without a row. The pointer
// refers to the static table, so it doesn't depend on the handler's lifetime.
const Redirects::Row* Redirects::FindRow(const Quest& quest) {
  const auto row = std::ranges::find(kRedirects, quest.BaseTemplateId(), &Row::TemplateId);
  return row == std::end(kRedirects) ? nullptr : &*row;
}

// An event's availability is left out here, so such a card stays a link while the event is closed;
// Redirect then shows a toast.
bool Redirects::CanRedirect(const Quest& quest) const {
  return _services->Configuration->RemoteConfiguration().EnableQuestNavigation && !quest.Claimed &&
         !quest.Completed() && !quest.Rerolled && !quest.Expired(*_services->Clock) && FindRow(quest);
}

void Redirects::Redirect(const Quest& quest, const std::function<void()>& closeSeasonScreen) {
  // This check also guarantees that FindRow finds a row on the next line.
  if (!CanRedirect(quest)) return;
  const Row& row = *FindRow(quest);
  // Stays empty if the event is closed or Prepare refuses. In both cases a toast has been shown
  // and the screen stays open.
  Destination destination;
  if (row.Prepare)
    destination = (this->*row.Prepare)(quest);
  else if (row.IsEvent && !EventAvailabilityReader(_services).IsAvailable(row.Target))
    ShowToast(_services, "quest_redirect_event_unavailable");
  else
    destination = {std::string(row.Category), std::string(row.Target)};
  if (!destination) return;
  const Services services = _services;  // this handler is destroyed with the season's screen
  services->Analytics->QuestNavigationClicked(quest, destination->Category, destination->Target);
  // From here on members must not be touched, just the local services and destination. The quest
  // is reported before this, while its screen is still open.
  closeSeasonScreen();
  services->AutomatedNavigation->Execute(*destination);
}

bool Redirects::CanRedirectPointsBag(const metagame::MetagameVictoryBag& bag) const {
  return _services->Configuration->RemoteConfiguration().EnableQuestNavigation &&
         bag.Points < bag.PointsToUnlock;
}

void Redirects::RedirectPointsBag(const metagame::MetagameVictoryBag& bag,
                                  const std::function<void()>& closeSeasonScreen) {
  if (!CanRedirectPointsBag(bag)) return;
  // Copied for the same reason as in Redirect: closing the screen destroys the handler.
  const Services services = _services;
  const NavigationData home = Home();
  services->Analytics->PointsBagNavigationClicked(bag.Points, bag.PointsToUnlock, home.Category, home.Target);
  closeSeasonScreen();
  services->AutomatedNavigation->Execute(home);
}

// Bags

Redirects::Destination Redirects::ToChests(const Quest&) {
  const metagame::MetagameBagCache& bags = *_services->Caches->BagCache;
  // All slots are empty, for example 4 of 4, so there is nothing to open and the player stays on
  // the season's screen.
  if (bags.EmptyMatchBagSlots() == std::ssize(bags.MatchBags())) {
    ShowToast(_services, "overlay_empty_match_bag");
    return {};
  }
  // Just a hint: if no bag is being opened, the player is still taken to the chests to start one.
  if (!bags.HasAnyBagOpening()) ShowToast(_services, "quest_redirect_start_opening_bag");
  return NavigationData{"features", "chests"};
}

// Characters

// Returns the form that the player prefers, if it has decks.
std::string Redirects::FormOf(const std::string& characterId) const {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const std::string form = inventory.GetPreferredForm(characterId);
  // The fallback is the character's own id, which may have no decks either; callers then find no
  // deck.
  return form.empty() || inventory.GetDecksByCharacter(form).empty() ? characterId : form;
}

// Returns a deck with this form, or null if there is no unlocked one to switch to. The active deck
// comes first if it already has the form, then the selected deck, then the first unlocked one.
const Deck* Redirects::TryEquipForm(const std::string& formId) {
  const Deck& active = _services->Caches->PlayerInventoryCache->ActiveDeck();
  if (active.CharacterItemId() == formId) return &active;
  auto deck = _services->Caches->PlayerInventoryCache->GetSelectedDeckAndTabIndex(formId).first;
  if (deck && deck->Locked) {
    const auto decks = _services->Caches->PlayerInventoryCache->GetDecksByCharacter(formId);
    const auto open = std::ranges::find(decks, false, [](const auto& other) { return other->Locked; });
    deck = open == decks.end() ? nullptr : *open;
  }
  if (!deck) return nullptr;
  // Reported before the request, since active refers to the deck in the cache and must still name
  // the character being replaced.
  _services->Analytics->EquippedNewCard(formId, std::string(active.CharacterItemId()), kLocation, false,
                                        deck->Id);
  // Nothing waits for the answer; the caller goes on to navigate while the request runs.
  CreateItemClient(_services)->EquipDeck(deck->Id).Forget();
  return deck.get();
}

bool Redirects::EquipCharacter(const std::string& characterId) {
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const std::string primary(items.ResolvePrimary(characterId));
  if (!inventory.HasItem(primary)) return false;
  // Comparing primary ids means that any form of the character counts as equipped, so a player who
  // already uses another form keeps it. The result is true in that case too, and the callers then
  // show their toast.
  return items.ResolvePrimary(inventory.ActiveDeck().CharacterItemId()) == primary ||
         TryEquipForm(FormOf(primary));
}

Redirects::Destination Redirects::WithCharacter(const Quest& quest) {
  const std::string character = ParameterOf(quest, "playerCharacter");
  // Without a named character there is nothing to equip, so the quest leads straight home.
  if (character.empty()) return Home();
  const std::string_view primary = _services->Configs->ItemsConfig->ResolvePrimary(character);
  // Ownership is checked here as well as in EquipCharacter to tell two failures apart: a missing
  // champion stops with a toast, while an owned one without an unlocked deck still leads home,
  // just without a toast.
  if (!_services->Caches->PlayerInventoryCache->HasItem(std::string(primary))) {
    ShowToast(_services, "quest_redirect_champion_not_owned");
    return {};
  }
  if (EquipCharacter(character)) ShowToast(_services, "quest_redirect_lineup_updated");
  return Home();
}

Redirects::Destination Redirects::WithSkin(const Quest& quest) {
  const std::string skin = ParameterOf(quest, "playerSkin");
  const metagame::SkinConfigCollection& skins = *_services->Configs->SkinsConfig;
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // The config check comes before GetSkinConfig below, so a skin that is unknown leads to the
  // outfits store, as does one that isn't owned.
  if (!skins.HasSkin(skin) || !inventory.HasSkin(skin)) return NavigationData{"store", "outfits"};
  const std::string form = skins.GetSkinConfig(skin).EquippableItemId;
  if (form.empty()) return Home();
  if (!inventory.HasItem(std::string(_services->Configs->ItemsConfig->ResolvePrimary(form)))) {
    ShowToast(_services, "quest_redirect_champion_not_owned");
    return {};
  }
  if (const Deck* deck = TryEquipForm(form)) {
    // The skin goes to the deck that TryEquipForm returned, by its id, because the request to
    // equip that deck may still be running.
    if (deck->Skin != skin) CreateItemClient(_services)->EquipSkin(skin, kLocation, deck->Id).Forget();
    ShowToast(_services, "quest_redirect_lineup_updated");
  }
  return Home();
}

// Returns the attribute's value with the deck's cards.
static float GetStat(Deck deck, AttributeIdentifierType type,
                     const metagame::MetagameAttributesConfig& config) {
  // Works on the by-value copy of the deck, so dropping the empty slots leaves the cached deck as
  // it is.
  std::erase_if(deck.Items, [](const auto& card) { return card.second->ItemId.empty(); });
  const auto& types = metagame::ItemAttributeHelper::RelevantAttributes;
  // The values come in the order of RelevantAttributes, so the position of type in that list is
  // the index. The type has to be in the list.
  return deck.GetDeckAttributesValues(config)[size_t(std::ranges::find(types, type) - types.begin())];
}

// Prefers the current champion over equally good ones.
std::string Redirects::GetBestCharacterFor(std::string_view stroke) const {
  using enum AttributeIdentifierType;
  constexpr std::pair<std::string_view, AttributeIdentifierType> strokes[] = {
      {"serve", SERVE}, {"forehand", FOREHAND}, {"backhand", BACKHAND}, {"volley", VOLLEY}};
  const auto known =
      std::ranges::find(strokes, stroke, &std::pair<std::string_view, AttributeIdentifierType>::first);
  // An unknown stroke gives no champion, and WithStroke then goes home without equipping anything.
  if (known == std::end(strokes)) return "";
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const std::string_view playing = items.ResolvePrimary(inventory.ActiveDeck().CharacterItemId());
  std::string best;
  float highest = std::numeric_limits<float>::lowest();
  for (const metagame::ItemConfig* character : inventory.GetAllCharacters()) {
    // Rates the form that FormOf picks, since EquipCharacter picks the form to switch to in the
    // same way.
    const auto deck = inventory.GetSelectedDeckAndTabIndex(FormOf(character->Id)).first;
    if (!deck) continue;
    const float value = GetStat(*deck, known->second, *_services->Configs->AttributesConfig);
    // On a tie the earlier character stays unless the later one is the current champion: with
    // values 70, 70 and 65, the second wins just when it is the one being played.
    if (value < highest || (value == highest && character->Id != playing)) continue;
    highest = value;
    best = character->Id;
  }
  return best;
}

Redirects::Destination Redirects::WithStroke(const Quest& quest) {
  const std::string best = GetBestCharacterFor(ParameterOf(quest, "playerStrokeType"));
  if (!best.empty() && EquipCharacter(best)) ShowToast(_services, "quest_redirect_lineup_updated");
  return Home();
}

// Strings and drinks

bool Redirects::HasString(const std::string& itemId) const {
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  // The config has to know the id before GetItemConfig is asked for it. An unlimited string counts
  // as owned even with 0 copies.
  return items.HasItem(itemId) && items.GetItemConfig(itemId).IsString() &&
         (inventory.GetCopiesOwned(itemId) > 0 || inventory.IsUnlimited(itemId));
}

void Redirects::EquipString(const std::string& itemId) {
  const auto* equipped =
      _services->Caches->PlayerInventoryCache->ActiveDeck().TryGetItemInfo(metagame::ItemType::STRING);
  // Sends a request unless this string is already in the deck; the toast appears in both cases.
  if (!equipped || equipped->ItemId != itemId)
    CreateItemClient(_services)->EquipItem(itemId, kLocation).Forget();
  ShowToast(_services, "quest_redirect_lineup_updated");
}

Redirects::Destination Redirects::WithString(const Quest& quest) {
  const std::string string = ParameterOf(quest, "playerString");
  if (HasString(string)) {
    EquipString(string);
    return Home();
  }
  ShowToast(_services, "get_more_strings");
  return StringsStore();
}

Redirects::Destination Redirects::WithStringSkill(const Quest& quest) {
  using enum AttributeIdentifierType;
  constexpr std::pair<std::string_view, AttributeIdentifierType> skills[] = {
      {"critical", CRITICAL_BUFF}, {"long_catch", LONG_CATCH}, {"quick_catch", QUICK_CATCH}};
  const std::string wanted = ParameterOf(quest, "playerStringSkill");
  const auto skill =
      std::ranges::find(skills, wanted, &std::pair<std::string_view, AttributeIdentifierType>::first);
  // A skill that isn't in the table makes each string unusable, which ends in the strings store.
  const auto isUsable = [&](const std::string& id) {
    if (skill == std::end(skills) || !HasString(id)) return false;
    const ItemAttributes attributes = _services->ItemAttributeFactory->GetConsumableRelevantAttributes(
        _services->Configs->ItemsConfig->GetItemConfig(id));
    return std::ranges::any_of(attributes,
                               [&](const ItemAttributeData& data) { return data.Type() == skill->second; });
  };
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const auto* equipped = inventory.ActiveDeck().TryGetItemInfo(metagame::ItemType::STRING);
  // A suitable string that is already equipped wins, even if the player has more copies of
  // another.
  std::string best = equipped && isUsable(equipped->ItemId) ? equipped->ItemId : "";
  // Otherwise the one with the most copies is taken, and the earlier one on a tie: with 3, 5 and 5
  // copies it is the second.
  if (best.empty())
    for (const auto& card : inventory.GetStrings())
      if (isUsable(card->ItemId) && (best.empty() || card->CopiesOwned > inventory.GetCopiesOwned(best)))
        best = card->ItemId;
  if (!best.empty()) {
    EquipString(best);
    return Home();
  }
  ShowToast(_services, "get_more_strings");
  return StringsStore();
}

Redirects::Destination Redirects::WithEnergyDrink(const Quest&) {
  const std::string id(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
  const metagame::BoosterInfo drink = (*_services->Caches->PlayerBoosterInventoryCache)[id];
  // Checked before the equipped flag, since an equipped drink with no stock can't be used; the
  // player stays on the season's screen.
  if (drink.Quantity < 1) {
    ShowToast(_services, "quest_redirect_out_of_energy_drinks");
    return {};
  }
  if (!drink.IsEquipped) CreateItemClient(_services)->EquipBooster(id, true).Forget();
  ShowToast(_services, "quest_redirect_lineup_updated");
  return Home();
}

// Events

bool EventAvailabilityReader::IsAvailable(std::string_view target) const {
  using metagame::MetagameEventType;
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  // The names compared here are the Target values of the table's event rows, so both have to
  // change together.
  if (target == "clubslam") return caches.ClubCache->IsInAClub() && caches.ClubCache->IsClubSlamVisible();
  if (target == "luckycanmachine")
    return _services->Configuration->RemoteConfiguration().TowerOfFortuneConfiguration.Enabled &&
           _services->Providers->TowerOfFortune->HasActiveInstance(_services->Clock->Now());
  const metagame::MetagameEventsCache& events = *caches.EventsCache;
  const metagame::MetagameTournamentCache& tournament = *events.TournamentCache();
  // The whole list is evaluated for each lookup that gets here, so all of these caches are read
  // whichever event is asked for.
  const std::tuple<std::string_view, MetagameEventType, bool> kinds[] = {
      {"tournament", MetagameEventType::Tournament,
       tournament.UnlockedTournaments() && tournament.IsAvailable()},
      {"gacha", MetagameEventType::Gacha, events.GachaCache()->IsAvailable()},
      {"popabarrel", MetagameEventType::PopABarrel, events.PopABarrelCache()->IsAvailable()},
      {"freekick", MetagameEventType::FreeKick, events.FreeKickCache()->IsAvailable()}};
  // The flag in the list isn't enough: events must also be unlocked for the player and one of this
  // type must be going on.
  for (const auto& [name, type, isAvailable] : kinds)
    if (name == target)
      return events.UnlockedEvents() && isAvailable &&
             std::ranges::any_of(events.AllOnGoing(), [&](const auto& event) { return event->Type == type; });
  return false;
}

}  // namespace ui
