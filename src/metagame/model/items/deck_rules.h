#pragma once

#include "metagame/model/items/inventory_record.h"

namespace metagame {

class ItemConfig;
class ItemConfigCollection;
class MetagamePremiumConfig;
struct MetagamePlayerConfig;
struct SkinConfig;

// Which decks champions have, and what these may hold. The back end decides by it, and clients show it at once.
struct DeckRules {
  int32_t AlwaysOpen = 5, OfPass = 0;  // decks of each champion; the pro pass opens the latter

  static DeckRules Of(const MetagamePlayerConfig* player, const MetagamePremiumConfig* premium);  // null: not known yet

  int32_t Count() const { return AlwaysOpen + OfPass; }
  bool IsOpen(int32_t tab, bool hasPass) const { return hasPass || tab < AlwaysOpen; }

  // A new champion's, with the cards that everybody has. They stand behind so many others.
  std::vector<DeckRecord> NewDecks(const std::string& characterId, size_t others, bool hasPass,
                                   const ItemConfigCollection& cards) const;
  // Of all decks. One that closes passes on to its champion's first open one what it was: played with, or selected.
  void UpdateLocks(std::span<DeckRecord> decks, bool hasPass) const;

  static std::string_view StarterCard(match::ItemType type, const ItemConfigCollection& cards);  // of gear and strings
  static bool CanHold(std::string_view characterOfDeck, const ItemConfig& card);  // champions have decks of their own
  static bool CanWear(std::string_view characterOfDeck, const SkinConfig& skin);
};

}  // namespace metagame
