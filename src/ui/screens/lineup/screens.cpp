/*
 * Builds the lineup's screens, popups and loose widgets from the services alone and lists them by
 * name, so that one can be opened without playing through the game to reach it. A name in kScreens
 * leads to a small factory, which reads the player's inventory or the item configs as needed,
 * fills in sample values and returns a view controller. Where a factory needs a wallet, it passes
 * a NullWalletViewController. Some factories take fixed positions from the configs and so rely on
 * enough entries being there. MakeCompareChampions also changes the inventory.
 */
#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/deck_orders.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/lineup/cap_level_popup.h"
#include "ui/screens/lineup/change_deck_name.h"
#include "ui/screens/lineup/character_compare.h"
#include "ui/screens/lineup/character_deck.h"
#include "ui/screens/lineup/compare_player_popup.h"
#include "ui/screens/lineup/deck_recommendation_popup.h"
#include "ui/screens/lineup/deck_stats_view.h"
#include "ui/screens/lineup/equip_card.h"
#include "ui/screens/lineup/legend_bio_popup.h"
#include "ui/screens/lineup/lineup_popup.h"
#include "ui/screens/lineup/profile_deck_view.h"
#include "ui/screens/lineup/skin_selection.h"
#include "ui/screens/lineup/string_filter.h"
#include "ui/screens/lineup/upgrade_card.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

using metagame::Deck;
using metagame::ItemType;

// Hands out a const reference, so factories that go through it can read the inventory but not
// change it. MakeCompareChampions has to add champions and therefore takes the cache from the
// services itself.
const metagame::PlayerInventoryCache& InventoryOf(const Services& services) {
  return *services->Caches->PlayerInventoryCache;
}

ViewController::Pointer MakeParts(const Services& services) {
  const core::Ref<Canvas> canvas = &Canvas::Create("LineupParts", 10);
  // The canvas stays inactive while it is being filled, until the first callback at the end
  // switches it on. The second callback destroys it. Both lambdas hold their own copy of the Ref,
  // because the local one is gone by the time they run.
  canvas->GetObject().SetActive(false);
  Image& ground = theme::CreateBackground(*canvas);
  auto& own = ProfileDeckView::Create(ground);
  // The vertical offsets go from 540 through -190 and -670 to -880, which stacks the four pieces
  // from top to bottom. A further piece needs an offset that keeps clear of these.
  theme::RectOf(own).SetOffset({0, 540});
  own.SetupBoosterConfig(true, true);
  own.SetDeckOrder(metagame::DeckNewOrder);
  own.Setup(services, InventoryOf(services).ActiveDeck(), ItemCardKind::DeckHome);
  own.SetupInventoryTile(3);
  own.ApplyDeckCap(2);
  auto& other = ProfileDeckView::Create(ground);
  theme::RectOf(other).SetOffset({0, -190});
  // Shows the same deck a second time, as another kind of card and without the booster, order,
  // tile and cap settings of the first view, so that both can be compared on one canvas.
  other.Setup(services, InventoryOf(services).ActiveDeck(), ItemCardKind::Profile);
  theme::Pin(MatchmakingStringFilterBar::Create(ground), {0.5f, 0.5f}, {0, -670},
             MatchmakingStringFilterBar::Size);
  auto& strings = DeckTileView::Create(ground, "ManyStrings", theme::Tone::Blue);
  // Only the quantity is given; the tile's other values keep their defaults.
  strings.Setup({.Quantity = 1234});
  theme::RectOf(strings).SetOffset({0, -880});
  return ShownBy([canvas] { canvas->GetObject().SetActive(true); },
                 [canvas] { canvas->GetObject().Destroy(); });
}

// Shows the stats in other colours than the lineup's own.
ViewController::Pointer MakeStats(const Services& services) {
  // The CanvasView component is what the view controller at the end is built around, so this
  // factory needs no callbacks for showing and destroying as MakeParts does.
  auto& ground = Canvas::Create("DeckStats").GetObject().Add<CanvasView>();
  theme::CreateBackground(ground);
  auto& stats = DeckStatsView::Create(ground);
  theme::RectOf(stats).SetOffset({-220, 0});
  stats.SetupAttributes(
      GetDeckAttributes(InventoryOf(services).ActiveDeck(), services->Configs->AttributesConfig,
                        metagame::AttributeSelect::Regular),
      1);
  stats.SetColors(theme::Tone::Gold.light, theme::Tone::Violet.line, theme::Tone::Violet.dark);
  auto& caps = LevelCapMenu::Create(ground);
  theme::RectOf(caps).SetOffset({220, 0});
  caps.Setup(std::array{3, 5, 7, 9, 11}, 1240);
  caps.SetColors(theme::Tone::Green.light, theme::Navy, theme::Tone::Green.dark);
  return core::Make<ViewControllerImplementation<CanvasView>>(ground);
}

ViewController::Pointer MakeComparison(const Services& services) {
  // Both players start from copies of the active deck, so the opponent has a complete deck even
  // though only two of its items are replaced below.
  const auto own = std::make_shared<Deck>(InventoryOf(services).ActiveDeck());
  const auto other = std::make_shared<Deck>(*own);
  // Puts a new item into the opponent's deck instead of changing the level of the one that is
  // there. Items are held by shared pointers, so writing through one could also change the card in
  // the player's own deck. Index 3 is the fourth item of a type, so the config must list at least
  // four characters and four rackets.
  for (const ItemType type : {ItemType::CHARACTER, ItemType::RACKET})
    other->Items[type] = std::make_shared<metagame::PlayerItemInfo>(metagame::PlayerItemInfo{
        .ItemId = services->Configs->ItemsConfig->GetAllItemsOfType(type)[3]->Id, .Level = 2});
  return CreateComparePlayerViewController(
      services, {.Player = {.Name = "Robin", .Trophies = 412, .Deck = own},
                 .Opponent = {.Name = "player4711", .Trophies = 398, .Deck = other, .SignatureMoveLevel = 3},
                 .HasWon = true,
                 .Score = {{6, 4}},
                 .HasTournamentCap = true});
}

ViewController::Pointer MakeCap(const Services& services) {
  return CreateCapLevelViewController(services, InventoryOf(services).ActiveDeck(), 2, 0, true);
}

ViewController::Pointer MakeBio(const Services& services) {
  const auto& all = services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER);
  // Takes the first legendary character in config order. The result is dereferenced without a
  // check, so this factory requires the configs to contain one.
  const auto legend = std::ranges::find_if(all, [&](const auto* item) {
    return services->ItemAssets->GetCharacterItemAsset(item->Id).IsLegendary;
  });
  return CreateLegendChampionBioPopupViewController(
      services, services->ItemAssets->GetCharacterItemAsset((*legend)->Id));
}

// The item type is a template argument, so that each instantiation is a plain function that fits
// into kScreens. The grid lists all configured items of that type, whether owned or not, and marks
// the one in the active deck as selected.
template <ItemType type>
ViewController::Pointer MakeGrid(const Services& services) {
  return CreateEquipCardViewController(services, std::make_shared<NullWalletViewController>(),
                                       {.Items = services->Configs->ItemsConfig->GetAllItemsOfType(type),
                                        .Selected = InventoryOf(services).ActiveDeck()[type]->ItemId});
}

template <ItemType type>
ViewController::Pointer MakeCardPopup(const Services& services) {
  const metagame::PlayerInventoryCache& inventory = InventoryOf(services);
  // The popup takes the deck as a shared pointer, which ActiveDeck() doesn't provide, so the deck
  // is fetched from the list. The active deck's id serves as its index there.
  const auto deck = inventory.GetDecks().at(size_t(inventory.ActiveDeckId()));
  return CreateUpgradeCardViewController(services, std::make_shared<NullWalletViewController>(),
                                         {.ItemId = (*deck)[type]->ItemId, .Deck = deck});
}

// Passes a single deck, whereas MakeChampions passes a list of champion states to the overload of
// the same name.
ViewController::Pointer MakeChampion(const Services& services) {
  const metagame::PlayerInventoryCache& inventory = InventoryOf(services);
  return CreateCharacterDeckViewController(services, std::make_shared<NullWalletViewController>(),
                                           inventory.GetDecks().at(size_t(inventory.ActiveDeckId())));
}

// The player doesn't have one of these champions, and another one plays in another lineup.
ViewController::Pointer MakeChampions(const Services& services) {
  const metagame::PlayerInventoryCache& inventory = InventoryOf(services);
  std::vector<metagame::CharacterItemState> champions;
  // Keeps the first five champions and also any equipped one that comes later. If the equipped one
  // is seventh of eight, the list holds the first five and the seventh, six in all. The entries
  // are copies, so the statuses set below don't reach the map they came from.
  for (const auto& [id, champion] : inventory.BuildCharacterItemStateMap(inventory.ActiveDeck()))
    if (champion.Equipped() || champions.size() < 5) champions.push_back(champion);
  using enum metagame::CharacterItemState::Availability;
  // The first champion that isn't equipped becomes Blocked, and the search goes on right behind it
  // for the one to become InUse. The list therefore has to contain at least two champions that
  // aren't equipped. With the equipped one in front, these are the second and third entries.
  const auto closed =
      std::ranges::find_if(champions, [](const auto& champion) { return !champion.Equipped(); });
  closed->AvailabilityStatus = Blocked;
  std::ranges::find_if(closed + 1, champions.end(), [](const auto& champion) {
    return !champion.Equipped();
  })->AvailabilityStatus = InUse;
  return CreateCharacterDeckViewController(services, std::make_shared<NullWalletViewController>(),
                                           std::move(champions));
}

// The inner MakeCardInfo also receives a card, so it resolves to a different overload and this
// function doesn't call itself.
ViewController::Pointer MakeCardInfo(const Services& services) {
  const metagame::PlayerItemInfo& card = *InventoryOf(services).ActiveDeck()[ItemType::TRAINER];
  return CreateCardInfoViewController(services, MakeCardInfo(services, card),
                                      services->Configs->ItemsConfig->GetItemConfig(card.ItemId));
}

ViewController::Pointer MakeBestDeck(const Services& services) {
  const Deck& deck = InventoryOf(services).ActiveDeck();
  return CreateDeckRecommendationViewController(services, std::make_shared<NullWalletViewController>(),
                                                std::string(deck.CharacterItemId()), deck.Id, "Lineup");
}

// Champions that the player lacks are earned first, so that the comparison finds both in the
// inventory. The check beforehand keeps a second opening from granting them again. The config must
// list at least two characters.
ViewController::Pointer MakeCompareChampions(const Services& services) {
  const auto characters = services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER);
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  for (const metagame::ItemConfig* champion : {characters[0], characters[1]})
    if (!inventory.GetPlayerItemInfo(champion->Id)) inventory.EarnItem(champion->Id, 1);
  return CreateCharacterCompareViewController(services, characters[0]->Id, characters[1]->Id);
}

ViewController::Pointer MakeOutfits(const Services& services) {
  return CreateSkinSelectionViewController(services, std::make_shared<NullWalletViewController>(),
                                           InventoryOf(services).ActiveDeck());
}
// AtIndex(5) is the sixth skin, and its key is the id to preview. Since buying is turned off and a
// preview has no deck, the screen ends up in the PreviewOnly state and shows no action button.
ViewController::Pointer MakeOutfit(const Services& services) {
  const auto& skins = services->Configs->SkinsConfig->GetConfigs();
  return CreateSkinPreviewViewController(services, std::make_shared<NullWalletViewController>(),
                                         skins.AtIndex(5).first, /*canBuySkin=*/false);
}
ViewController::Pointer MakeDeckName(const Services& services) {
  return CreateChangeDeckNameViewController(services, InventoryOf(services).ActiveDeck());
}

ViewController::Pointer MakePopup(const Services& services) {
  return CreateLineupPopupViewController(services, std::make_shared<NullWalletViewController>());
}

// A new screen needs only a factory that takes the services and a line here. Templates appear once
// for each item type that is worth opening, under separate names.
constexpr ListedScreen kScreens[] = {
    {"CharacterDeckView", MakeChampion},
    {"CharacterDeckViewOfSeveral", MakeChampions},
    {"EquipCardView", MakeGrid<ItemType::RACKET>},
    {"EquipShoes", MakeGrid<ItemType::SHOES>},
    {"UpgradeCardView", MakeCardPopup<ItemType::RACKET>},
    {"UpgradeCharacterView", MakeCardPopup<ItemType::CHARACTER>},
    {"CardInfoView", MakeCardInfo},
    {"DeckRecommendationView", MakeBestDeck},
    {"CharacterCompareView", MakeCompareChampions},
    {"SkinSelectionView", MakeOutfits},
    {"SkinPreviewView", MakeOutfit},
    {"ChangeDeckNameView", MakeDeckName},
    {"LineupPopupView", MakePopup},
    {"LineupParts", MakeParts},
    {"DeckStatsView", MakeStats},
    {"ComparePlayerView", MakeComparison},
    {"CapLevelView", MakeCap},
    {"LegendChampionBioPopupView", MakeBio},
};

}  // namespace

// With constinit the compiler rejects an initializer that would have to run at startup, so other
// static objects can use the folder regardless of the order in which files are initialized.
constinit const ScreenFolder LineupScreens{"lineup", kScreens};

}  // namespace ui
