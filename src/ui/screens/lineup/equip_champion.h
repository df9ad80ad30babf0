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
  static EquipChampionView& Create();

  enum class Section : uint8_t { Legends, SpecialGuests, Unlocked, Locked };
  ItemCardView& AddCard(Section section);
  void SetupCount(Section section, int32_t owned, int32_t total);
  void RemoveCards();
  void HideEmptySections();

  ButtonChangeStarChampionView& ButtonChangeStarChampion() const { return *_buttonChangeStarChampionView; }
  void ScrollToChangeButton();  // once it has its place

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
  int _framesUntilScroll = 0;
};

// All champions: the player's own lead to their lineups, the others say when they can be had.
class EquipChampionViewController : public ViewControllerImplementation<EquipChampionView> {
 public:
  using States = std::vector<metagame::CharacterItemState>;
  // Without characters: all that there are, as the player has them.
  explicit EquipChampionViewController(const Services& services, States characters = {});

  core::Event<const std::string&> LineupOpened;
  core::Event<> StarChampionChoiceOpened;

  ItemCardView* GetCard(const std::string& characterId) const;  // null: he can't be chosen
  ItemCardView* GetFirstNewCard() const;  // or that of the first who doesn't play now; null: there is none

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

// New ones for early players first, then the one who plays, the star, and all others: legends before guests, those with
// more trophies before those with fewer.
EquipChampionViewController::States SortSelectedAndStar(const Services& services,
                                                        EquipChampionViewController::States characters);

}  // namespace ui
