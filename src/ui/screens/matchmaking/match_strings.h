#pragma once

#include "ui/screens/matchmaking/match_strings_view.h"

namespace metagame {
class Deck;
}

namespace ui {

// With which string the player goes into his match. He may change his mind until it starts.
class MatchStrings final : public core::Object {
 public:
  // Shows itself in `place`; what opens lies over the screen. `replacedId`: the string that ran out before the search.
  MatchStrings(const Services& services, std::shared_ptr<const metagame::Deck> deck, ViewController& screen,
               theme::Parent place, std::string replacedId = {});
  ~MatchStrings() override;

  void SetRecommendedString(const ItemAttributes& opponent, const ItemAttributes& player);
  const std::string& Recommended() const { return _stringRecommended; }  // empty: none
  void TimerUpdate(float secondsLeft, float share);  // until the match starts
  void SetStarting();                                // nothing changes any more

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
  std::string _stringReplaced;  // he may have it back for gems, until he chooses another one
  bool _isForThisOpponent = false, _starting = false, _buying = false;
};

// Before each search: the string of the deck that plays, usually the active one, may be used up. Then another one takes
// its place, the player is told, and this is the id of the former one; it is empty otherwise. None: he has no string
// left.
std::optional<std::string> PrepareStringForMatch(const Services& services, std::string_view location,
                                                 std::optional<int32_t> deckId = {});

}  // namespace ui
