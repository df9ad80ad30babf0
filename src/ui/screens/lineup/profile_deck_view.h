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

// A tile half as high as a card. Two of them, for a string and a booster, share the place of one card.
class DeckTileView : public core::Behaviour {
 public:
  static DeckTileView& Create(theme::Parent parent, std::string name, const theme::Tone& tone);

  core::Event<> Clicked;

  void Setup(const ConsumableCardInfo& card, bool isInUse = true);  // grey unless it is in use
  void SetupIcon(std::string_view icon);                            // shows nothing but the icon
  CardBadge& Badge() const { return *_badge; }

 private:
  core::Ref<Image> _icon;
  core::Ref<Text> _amount;
  core::Ref<CardBadge> _badge;
  core::Connection _loading;
};

// A deck as two rows of cards: the player's own, another player's, or a recommended one.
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

  // Without boosters, the string has a whole card. Otherwise it shares the place with a tile for the booster
  // or, with `useInventoryTile`, for the player's wildcards.
  void SetupBoosterConfig(bool boostersEnabled, bool useInventoryTile);
  void SetupShowConsumableCardAttributes(bool shown) { _showStringAttributes = shown; }
  void SetupAsPlayersOwn(const configuration::RemoteConfiguration& remote);  // with boosters and wildcards
  void SetDeckOrder(std::span<const metagame::ItemType> deckOrder);

  // All cards at once, or one by one.
  void Setup(const Services& services, const metagame::Deck& deck, ItemCardKind kind);
  void SetupCard(metagame::ItemType type, ItemCardKind kind, ItemCardInfo card);
  void SetupConsumableCard(ConsumableCardKind kind, ConsumableCardInfo card);
  void SetupBoosterCard(match::BoosterType type, const ConsumableCardInfo& card);
  void SetupInventoryTile(int32_t wildcardCount);

  void ApplyDeckCap(std::optional<int32_t> levelCap);  // outlines cards that reach the cap

  void PlayPopUpAnimation(float delay);

  ItemCardView& GetItemCardByType(metagame::ItemType type) const {
    return *_cards.at(type);
  }  // `type` mustn't be STRING
  CardBadge& StringBadge() const;
  RectTransform& GetCardTransform(metagame::ItemType type) const;  // for tutorials that point at a card

 private:
  bool _boostersEnabled = false, _useInventoryTile = false, _showStringAttributes = false;
  std::map<metagame::ItemType, core::Ref<ItemCardView>> _cards;
  core::Ref<ConsumableCardView> _stringCard;
  core::Ref<RectTransform> _tiles;  // replace _stringCard
  core::Ref<DeckTileView> _stringTile, _boosterTile;
  match::BoosterType _boosterType{};
};

}  // namespace ui
