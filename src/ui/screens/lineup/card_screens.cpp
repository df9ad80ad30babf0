/*
 * Picks the screen for a touched card by its item type: a champion gets their own page, strings
 * get the consumables screen, and the remaining types share the general equip screen. The options
 * arrive by value, so the deck and the callback can be moved on to the chosen screen.
 */
#include "ui/screens/lineup/card_screens.h"

#include "metagame/model/items/deck.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/screens/consumables/equip_consumable.h"
#include "ui/screens/lineup/character_deck.h"
#include "ui/screens/lineup/equip_card.h"

namespace ui {

using metagame::ItemType;

ViewController::Pointer CreateCardScreen(const Services& services,
                                         std::shared_ptr<IWalletViewController> wallet,
                                         CardScreenOptions options) {
  // Champions leave before the item lookup, and their page gets neither `OnSelect` nor the level
  // cap.
  if (options.Type == ItemType::CHARACTER)
    return CreateCharacterDeckViewController(services, std::move(wallet), std::move(options.Deck));
  const auto& items = services->Configs->ItemsConfig->GetAllItemsOfType(options.Type);
  // Copied before `options.Deck` is moved away below. The deck must hold an item of this type,
  // because the slot is dereferenced unchecked.
  const std::string selected = (*options.Deck)[options.Type]->ItemId;
  // `IsForSlam` wins over `HasSlamPoints`: with both set, slam points stay off.
  if (options.Type == ItemType::STRING)
    return CreateEquipConsumableViewController(services, std::move(wallet),
                                               {.Items = items,
                                                .Deck = std::move(options.Deck),
                                                .Selected = selected,
                                                .HasBoosters = true,
                                                .HasWildcards = !options.IsForSlam,
                                                .HasSlamPoints = options.HasSlamPoints && !options.IsForSlam,
                                                .StartsAtStrings = !options.BoosterClicked,
                                                .OnSelect = std::move(options.OnSelect)});
  return CreateEquipCardViewController(services, std::move(wallet),
                                       {.Items = items,
                                        .Deck = std::move(options.Deck),
                                        .Selected = selected,
                                        .LevelCap = options.LevelCap,
                                        .OnSelect = std::move(options.OnSelect)});
}

}  // namespace ui
