#pragma once

#include "match/simulation/config/i_metagame_boosters_config.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"

namespace configuration {
struct RemoteConfiguration;
}
namespace metagame {
class Deck;
}

namespace ui {

// Half a card: a string and what else can be taken along, one above the other.
class DeckTileView : public core::Behaviour {
 public:
  static DeckTileView& Create(theme::Parent parent, std::string name, const theme::Tone& tone);

  core::Event<> Clicked;

  void Setup(const ConsumableCardInfo& card);
  void SetupIcon(std::string_view icon);  // alone
  CardBadge& Badge() const { return *_badge; }

 private:
  core::Ref<Image> _icon;
  core::Ref<Text> _amount;
  core::Ref<CardBadge> _badge;
  core::Connection _loading;
};

// One deck, a card for each of its places in two rows: the player's own, another player's, or one that is proposed.
//
//   auto& deck = ProfileDeckView::Create(panel);
//   deck.SetupBoosterConfig(boosters.Enabled, /*useInventoryTile=*/false);
//   deck.Setup(services, *profile.Deck, ItemCardKind::Profile);
class ProfileDeckView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1045, 692};
  static ProfileDeckView& Create(theme::Parent parent);

  core::Event<metagame::ItemType> CardClicked;
  core::Event<match::BoosterType> BoosterClicked;
  core::Event<> InventoryClicked;

  // Without boosters the string has a whole card, otherwise a tile beside the booster's. In place of that one there
  // may be a tile for the player's wildcards.
  void SetupBoosterConfig(bool boostersEnabled, bool useInventoryTile);
  void SetupShowConsumableCardAttributes(bool shown) { _showStringAttributes = shown; }
  void SetupAsPlayersOwn(const configuration::RemoteConfiguration& remote);  // both, with his wildcards
  void SetDeckOrder(std::span<const metagame::ItemType> deckOrder);

  // All cards at once, or one by one.
  void Setup(const Services& services, const metagame::Deck& deck, ItemCardKind kind);
  void SetupCard(metagame::ItemType type, ItemCardKind kind, ItemCardInfo card);
  void SetupConsumableCard(ConsumableCardKind kind, ConsumableCardInfo card);
  void SetupBoosterCard(match::BoosterType type, const ConsumableCardInfo& card);
  void SetupInventoryTile(int32_t wildcardCount);

  void ApplyDeckCap(std::optional<int32_t> levelCap);  // outlines cards that reach it

  void PlayPopUpAnimation(float delay);

  ItemCardView& GetItemCardByType(metagame::ItemType type) const {
    return *_cards.at(type);
  }  // but the string's
  CardBadge& StringBadge() const;
  RectTransform& GetCardTransform(metagame::ItemType type) const;  // what guides point at

 private:
  bool _boostersEnabled = false, _useInventoryTile = false, _showStringAttributes = false;
  std::map<metagame::ItemType, core::Ref<ItemCardView>> _cards;
  core::Ref<ConsumableCardView> _stringCard;
  core::Ref<RectTransform> _tiles;  // in its place
  core::Ref<DeckTileView> _stringTile, _boosterTile;
  match::BoosterType _boosterType{};
};

}  // namespace ui
