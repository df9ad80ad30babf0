#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/items/character_item_state.h"
#include "ui/framework/client_services.h"
#include "ui/kit/press_guard.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/lineup/character_deck_card.h"

namespace metagame {
class Deck;
}

namespace ui {

class IWalletViewController;

// The large card of a champion. Of several they stand side by side, above a strip of small buttons: whoever is in the
// middle is selected.
class CharacterDeckView : public ScreenView, public ListDelegate {
 public:
  static CharacterDeckView& Create(int champions);

  core::Event<> CompareClicked;
  core::Event<CharacterDeckCardView&, int> CardShown;  // it has to be filled in for this champion
  core::Event<int> SelectedChanged;

  void SetupGround(const Fill& color, bool canCompare);  // for who is selected
  void SetupButton(int index, const CharacterDeckInfo& info);
  void Select(int index, bool animate);
  CharacterDeckCardView* CardAt(int index) const;  // null while it doesn't show
  UpgradeButtons& Buttons() const { return CardAt(_selected)->Buttons(); }

 private:
  struct CharacterButton {
    core::Ref<Image> Ground, Picture, Equipped, New, Lock;
    core::Connection Loading;
  };
  void BuildCards();
  void BuildStrip();
  void LoadCards();  // once it is known how wide the screen is
  void OnMoved();
  void ShowSelected();

  int GetNumberOfCells(RecyclingList&) override { return int(_buttons.size()); }
  float GetCellViewSize(RecyclingList&, int) override { return CharacterDeckCardView::Width; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

  core::Ref<AnimatedButton> _compareButton;
  core::Ref<CharacterDeckCardView> _onlyCard;  // null: there are several
  core::Ref<RecyclingList> _cards;
  core::Ref<ListCell> _cell;
  core::Ref<ScrollView> _strip;
  std::vector<CharacterButton> _buttons;
  int _selected = 0;
};

// Champions: who they are, what they can do, and what their next level brings. One of the player's can be chosen with
// the deck that the player came from.
class CharacterDeckViewController : public ScreenViewController<CharacterDeckView> {
 public:
  struct Champion {
    std::string Id;                              // in his first form
    std::shared_ptr<const metagame::Deck> Deck;  // of the form that shows; null: he isn't the player's
    bool IsInUse = false;
  };
  CharacterDeckViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                              std::vector<Champion> champions, int selected);

  core::Event<> BuyCardsTooltipOpened, BuyWithWildcardPresented;

 protected:
  void Present() override;

 private:
  Champion& Selected() { return _champions[size_t(_selected)]; }
  std::string FormOf(const Champion& champion) const;
  CharacterDeckInfo InfoOf(const Champion& champion) const;
  void Refresh();
  void SetupGround();
  void OnCardShown(CharacterDeckCardView& card, int index);
  void Follow(CharacterDeckCardView& card);
  void OnSelectedChanged(int index);
  void MarkAsSeen();
  void OnSelect();
  void OnFormToggled();
  void OnPlayStyle();
  void OnTrophies();
  void OnSignatureMove();
  core::Task<> OpenSignatureMove();
  void OnBio();
  void OnLocked();
  void OnCompare();
  void OnTooltipOpened();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  std::vector<Champion> _champions;
  int _selected;
  const PressGuard _openingMove;
};

std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<const metagame::Deck> deck);
// Those that open first stand on the left, and the one who is equipped in the middle.
std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::vector<metagame::CharacterItemState> champions);

}  // namespace ui
