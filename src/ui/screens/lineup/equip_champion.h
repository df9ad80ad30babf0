#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/items/character_item_state.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

class ButtonChangeStarChampionView;
class ScrollView;

// Sections of cards, below each other.
class EquipChampionView : public RegularView {
 public:
  static EquipChampionView& Create(bool isInHub);  // there it has a background, and room for tabs and wallet

  enum class Section : uint8_t { Legends, SpecialGuests, Unlocked, Locked };
  ItemCardView& AddCard(Section section);
  void SetupCount(Section section, int32_t owned, int32_t total);
  void RemoveCards();
  void HideEmptySections();

  ButtonChangeStarChampionView& ButtonChangeStarChampion() const { return *_buttonChangeStarChampionView; }
  void ScrollTo(const core::Behaviour& widget);  // takes effect once the widget has its place

 protected:
  void LateUpdate() override;

 private:
  struct Part {
    core::Ref<RectTransform> Whole, Cards;
    core::Ref<Text> Count;
  };
  std::array<Part, 4> _sections;
  core::Ref<ScrollView> _scrollRect;
  core::Ref<ButtonChangeStarChampionView> _buttonChangeStarChampionView;
  core::Ref<RectTransform> _scrollTarget;
  int _framesUntilScroll = 0;
};

// All champions. The player's own lead to their lineups, the others say when they become available.
class EquipChampionViewController : public ViewControllerImplementation<EquipChampionView> {
 public:
  using States = std::vector<metagame::CharacterItemState>;
  // Without `characters`, this is the hub's list of all champions. With them, it lists only these, as a part
  // of another screen.
  explicit EquipChampionViewController(const Services& services, States characters = {});

  core::Event<const std::string&> LineupOpened;
  core::Event<> StarChampionChoiceOpened;

  ItemCardView* GetCard(const std::string& characterId) const;  // null if the champion can't be selected
  ItemCardView* GetFirstNewCard() const;  // or the first that isn't equipped; null if there is neither

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void SetupView();
  void SetupCard(ItemCardView& card, const metagame::CharacterItemState& character);
  void SetCardBadges(ItemCardView& card, const std::string& characterId);
  void SetupStarChampion();
  void OnChangeStarChampion();
  void OnChampionClicked(const std::string& characterId);

  const Services _services;
  const States _given;
  core::OrderedMap<std::string, core::Ref<ItemCardView>> _characterCards;
};

// Sorts champions: first those in early access that the player doesn't have, then the equipped one, the star,
// and all others. Among these, legends come before special guests, and more trophies before fewer.
EquipChampionViewController::States SortSelectedAndStar(const Services& services,
                                                        EquipChampionViewController::States characters);

}  // namespace ui
