#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/theme/widgets.h"

namespace metagame {
class Deck;
}

namespace ui {

// One of the champion's decks as it counts in a tournament, where cards are capped at the league's level.
class TournamentCharacterDeckCard : public core::Behaviour {
 public:
  static TournamentCharacterDeckCard& Create(theme::Parent parent);

  core::Event<> Clicked;

  void Setup(const Services& services, const metagame::Deck& capped, int32_t deckNumber);
  void SetupSelected(bool selected);

 private:
  core::Ref<Image> _ground, _characterImage, _consumableImage, _selectedTag;
  core::Ref<Text> _deckNumber, _deckPower;
  core::Ref<RectTransform> _attributesHolder;
  core::Connection _loading;
};

class TournamentDeckSelectionView : public PopupView {
 public:
  static TournamentDeckSelectionView& Create(int32_t capLevel);

  core::Event<> OpenDeckClicked;
  core::Event<int32_t> DeckClicked;  // by its id

  void AddDeck(const Services& services, const metagame::Deck& capped, int32_t deckNumber, bool isSelected);
  void Select(int32_t deckId);

 private:
  core::Ref<ScrollView> _scroll;
  core::Ref<RectTransform> _cards;
  std::map<int32_t, core::Ref<TournamentCharacterDeckCard>> _decks;
};

// Lets the player choose one of the active champion's decks for the tournament. A touch selects it at once.
class TournamentDeckSelectionViewController final : public PopupViewController<TournamentDeckSelectionView> {
 public:
  TournamentDeckSelectionViewController(const Services& services, int32_t capLevel);

  core::Event<> OpenDeck;  // raised after closing; the player wants to change the deck

 private:
  void OnDeckClick(int32_t deckId);
  void OnOpenDeck();

  const Services _services;
};

std::shared_ptr<TournamentDeckSelectionViewController> CreateTournamentDeckSelectionViewController(
    const Services& services, int32_t capLevel);

}  // namespace ui
