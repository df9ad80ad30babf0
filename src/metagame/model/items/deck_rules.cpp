/*
 * Works out a champion's decks and locks from two counts: the tabs open to everybody and those
 * that need the pass. New decks and later updates both ask IsOpen, so they lock the same tabs. A
 * tab is a deck's place among its own champion's decks, whereas its position counts all decks of
 * the player.
 */
#include "metagame/model/items/deck_rules.h"

#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/skin_config.h"
#include "metagame/model/player/metagame_player_config.h"
#include "metagame/model/shop/metagame_premium_config.h"

namespace metagame {

DeckRules DeckRules::Of(const MetagamePlayerConfig* player, const MetagamePremiumConfig* premium) {
  return player && premium ? DeckRules{player->InitialDecksQty, premium->ExtraDecksQty} : DeckRules();
}

std::vector<DeckRecord> DeckRules::NewDecks(const std::string& characterId, size_t others, bool hasPass,
                                            const ItemConfigCollection& cards) const {
  std::vector<DeckRecord> decks;
  for (int32_t tab = 0; tab < Count(); ++tab) {
    DeckRecord& deck = decks.emplace_back();
    // With 7 decks already there, the first new one gets position 7.
    deck.position = static_cast<int32_t>(others) + tab;
    deck.selected = tab == 0;
    deck.locked = !IsOpen(tab, hasPass);
    deck.capByCharacter = true;
    deck.name = "tournament_deck_number";
    for (const core::EnumMember& member : core::Members<match::ItemType>()) {
      const auto type = static_cast<match::ItemType>(member.value);
      deck[type] = type == match::ItemType::CHARACTER ? characterId : StarterCard(type, cards);
    }
  }
  return decks;
}

void DeckRules::UpdateLocks(std::span<DeckRecord> decks, bool hasPass) const {
  struct Champion {
    int32_t decks = 0;
    DeckRecord* firstOpen = nullptr;
  };
  // The keys are views of the decks' own strings, so the loop must not change a deck's character.
  std::map<std::string_view, Champion> champions;
  for (DeckRecord& deck : decks) {
    // Decks without a character keep their lock and don't use up a tab.
    if (deck.character.empty()) continue;
    Champion& champion = champions[deck.character];
    // Tabs are counted in the order of the span, so each champion's decks must come in tab order.
    // With AlwaysOpen at 5 and no pass, the sixth deck of a champion is tab 5 and locks.
    deck.locked = !IsOpen(champion.decks++, hasPass);
    if (!champion.firstOpen) {
      if (!deck.locked) champion.firstOpen = &deck;
    } else if (deck.locked) {
      // The exchange takes the flag from the closed deck, and |= keeps it if the open deck has it
      // already. Plain assignment would clear the open deck's flag whenever the closed one had
      // none.
      champion.firstOpen->equipped |= std::exchange(deck.equipped, false);
      champion.firstOpen->selected |= std::exchange(deck.selected, false);
    }
  }
}

std::string_view DeckRules::StarterCard(match::ItemType type, const ItemConfigCollection& cards) {
  return type == match::ItemType::STRING ? ItemConfigCollection::ROOKIE_STRING_ID
                                         : std::string_view(cards.GetStarterItemByType(type).Id);
}

bool DeckRules::CanHold(std::string_view characterOfDeck, const ItemConfig& card) {
  // A deck that has no character yet takes any champion.
  return !card.IsCharacter() || characterOfDeck.empty() || card.Id == characterOfDeck;
}

bool DeckRules::CanWear(std::string_view characterOfDeck, const SkinConfig& skin) {
  return skin.EquippableItemId == characterOfDeck;
}

}  // namespace metagame
