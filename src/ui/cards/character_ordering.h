#pragma once

#include "assets/factories/item_assets_factory.h"
#include "metagame/caches/i_character_trophy_cache.h"
#include "metagame/model/items/character_item_state.h"

namespace ui {

// Comparisons for sorting lists of characters. The lesser one comes first.
struct CharacterOrdering {
  using State = metagame::CharacterItemState;

  // Legends, then special guests, then all others.
  static std::weak_ordering CompareRarity(const assets::CharacterItemAsset& a,
                                          const assets::CharacterItemAsset& b) {
    return std::pair(b.IsLegendary, b.IsSpecialGuest) <=> std::pair(a.IsLegendary, a.IsSpecialGuest);
  }
  static std::weak_ordering CompareTrophiesDescending(const metagame::ICharacterTrophyCache& trophies,
                                                      const State& a, const State& b) {
    return trophies.GetTrophies(b.ItemId()) <=> trophies.GetTrophies(a.ItemId());
  }
  // By the tour that unlocks them, then by their order in the catalogue.
  static std::weak_ordering CompareCatalogOrder(const assets::ItemAssetsFactory& items, const State& a,
                                                const State& b) {
    const auto place = [&](const State& character) {
      return std::pair(character.Config->MetagameInfo.UnlockTourNumber(),
                       items.GetCharacterItemAsset(character.ItemId()).Order);
    };
    return place(a) <=> place(b);
  }
};

}  // namespace ui
