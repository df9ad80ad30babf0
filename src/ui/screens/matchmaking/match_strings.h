#pragma once

#include "ui/screens/matchmaking/match_strings_view.h"

namespace metagame {
class Deck;
}

namespace ui {

// Lets the player choose the string for a match until the match starts.
class MatchStrings final : public core::Object {
 public:
  // Shows the choice in `place`, and popups over `screen`. `replacedId` is the string that ran out before the
  // search.
  MatchStrings(const Services& services, std::shared_ptr<const metagame::Deck> deck, ViewController& screen,
               theme::Parent place, std::string replacedId = {});
  ~MatchStrings() override;

  void SetRecommendedString(const ItemAttributes& opponent, const ItemAttributes& player);
  const std::string& Recommended() const { return _stringRecommended; }  // empty: none
  void TimerUpdate(float secondsLeft, float share);                      // until the match starts
  void SetStarting();                                                    // the choice is now final

 private:
  using Popup = PopupViewController<EquipStringPopupView>;
  std::optional<StringChoice> ChoiceOf(const std::string& itemId) const;
  std::string EquippedStringId() const;
  void ShowAll();
  void Refresh();
  void OnCardClicked(const std::string& itemId, StringAction action);
  void Equip(const std::string& itemId);
  core::Task<> Buy(std::string itemId);
  core::Task<> BuyWithWildcard(std::string itemId);
  bool CanBuyWithWildcard(const StringChoice& string) const;
  std::vector<StringChoice> AllStrings() const;
  void SetBuying(bool buying);

  const Services _services;
  const std::shared_ptr<const metagame::Deck> _deck;
  const core::Ref<ViewController> _screen;
  const core::Ref<MatchStringsView> _view;
  std::shared_ptr<Popup> _all;
  std::string _stringRecommended, _confirming;
  std::string _stringEquipped;  // shows beside the recommended one, and stays when that is equipped
  std::string _stringReplaced;  // can be bought back until the player chooses another one
  bool _isForThisOpponent = false, _starting = false, _buying = false;
};

// Must be called before each search. If the string of the deck that will play has run out, equips another
// one, tells the player, and returns the former string's id; otherwise returns an empty id. Returns none if
// the player has no strings left. `deckId`: none for the active deck.
std::optional<std::string> PrepareStringForMatch(const Services& services, std::string_view location,
                                                 std::optional<int32_t> deckId = {});

}  // namespace ui
