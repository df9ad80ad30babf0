#pragma once

#include "metagame/model/items/inventory_record.h"

namespace metagame {

class ItemConfig;
class ItemConfigCollection;
class MetagamePremiumConfig;
struct MetagamePlayerConfig;
struct SkinConfig;

// Which decks champions have, and what these may hold. The back end decides by these rules, and clients show
// the result at once.
struct DeckRules {
  // How many decks each champion has: those open to everybody, and those that only the pro pass opens.
  int32_t AlwaysOpen = 5, OpenedByPass = 0;

  // Returns the defaults if a parameter is null, because it isn't loaded yet.
  static DeckRules Of(const MetagamePlayerConfig* player, const MetagamePremiumConfig* premium);

  int32_t Count() const { return AlwaysOpen + OpenedByPass; }
  bool IsOpen(int32_t tab, bool hasPass) const { return hasPass || tab < AlwaysOpen; }

  // Returns the decks of a new champion, with starter cards. `others` is the number of decks that the player
  // already has; the new decks' positions follow theirs.
  std::vector<DeckRecord> NewDecks(const std::string& characterId, size_t others, bool hasPass,
                                   const ItemConfigCollection& cards) const;
  // Updates the locks of all decks of a player. If a deck closes that was selected or in use, its champion's
  // first open deck takes its place.
  void UpdateLocks(std::span<DeckRecord> decks, bool hasPass) const;

  // `type` must be gear or strings.
  static std::string_view StarterCard(match::ItemType type, const ItemConfigCollection& cards);
  // False for another champion and their skins, as each champion has separate decks.
  static bool CanHold(std::string_view characterOfDeck, const ItemConfig& card);
  static bool CanWear(std::string_view characterOfDeck, const SkinConfig& skin);
};

}  // namespace metagame
