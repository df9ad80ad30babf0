#pragma once

#include "backend/wallet.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/online_player.h"

namespace metagame {

// A new player who also owns a second champion, a racket with copies, wildcards and drinks.
class CardOwnerTest : public OnlineTest {
 protected:
  explicit CardOwnerTest(PackReward reward = {}) {
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
    for (const ItemConfig* character : configs.ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER))
      if (!player->account->data["inventory"]["items"].Contains(character->Id)) champion = character->Id;
    for (const auto& [id, card] : configs.ItemsConfig->GetConfigs())
      if (card.MetagameInfo.Type == ItemType::RACKET && card.MetagameInfo.Rarity == ItemRarity::COMMON &&
          card.MetagameInfo.HasUpgrades())
        racket = id;
    reward.Items = {{champion, 1}, {racket, 100}};
    reward.Boosters = {{std::string(MetagameBoostersConfig::kWildcardCommonId), 9}, {drink, 2}};
    backend::Wallet(*player->account).Grant(backend->GetServices(), reward);
  }

  static std::string Describe(const PlayerInventoryCache& inventory) {
    std::string text = "active " + std::to_string(inventory.ActiveDeckId()) + "\n";
    for (const auto& deck : inventory.GetDecks()) {
      text += std::to_string(deck->Selected) + deck->Name + " " + deck->Skin;
      for (const auto& [type, card] : deck->Items) text += " " + card->ItemId.substr(0, 8);
      text += "\n";
    }
    for (const auto& [id, card] : std::map(inventory.Inventory().begin(), inventory.Inventory().end()))
      text += id + " " + std::to_string(card->CopiesOwned) + " level " + std::to_string(card->Level) +
              (card->IsNew ? " new" : "") + (card->IsFavorite() ? " favourite" : "") + "\n";
    return text;
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::string drink{MetagameBoostersConfig::kEnergyDrinkBoosterId};
  std::unique_ptr<OnlinePlayer> player;
  std::string champion, racket;
};

}  // namespace metagame
