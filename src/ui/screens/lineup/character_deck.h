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

// The large card of a champion. Several champions stand side by side, above a strip of small buttons; the one
// in the middle is selected.
class CharacterDeckView : public ScreenView, public ListDelegate {
 public:
  static CharacterDeckView& Create(int champions);

  core::Event<> CompareClicked;
  core::Event<CharacterDeckCardView&, int> CardShown;  // the handler fills in the card for this champion
  core::Event<int> SelectedChanged;

  void SetupGround(const Fill& color, bool canCompare);  // for the selected champion
  void SetupButton(int index, const CharacterDeckInfo& info);
  void Select(int index, bool animate);
  CharacterDeckCardView* CardAt(int index) const;  // null while it isn't visible
  UpgradeButtons& Buttons() const { return CardAt(_selected)->Buttons(); }

 private:
  struct CharacterButton {
    core::Ref<Image> Ground, Picture, Equipped, New, Lock;
    core::Connection Loading;
  };
  void BuildCards();
  void BuildStrip();
  void LoadCards();  // once the screen's width is known
  void OnMoved();
  void ShowSelected();

  int GetNumberOfCells(RecyclingList&) override { return int(_buttons.size()); }
  float GetCellViewSize(RecyclingList&, int) override { return CharacterDeckCardView::Width; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

  core::Ref<AnimatedButton> _compareButton;
  core::Ref<CharacterDeckCardView> _onlyCard;  // null if there are several
  core::Ref<RecyclingList> _cards;
  core::Ref<ListCell> _cell;
  core::Ref<ScrollView> _strip;
  std::vector<CharacterButton> _buttons;
  int _selected = 0;
};

// The pages of one or several champions: who they are, what they can do, and what their next level brings.
// The player can select a champion of their own, with the deck from which the page was opened.
class CharacterDeckViewController : public ScreenViewController<CharacterDeckView> {
 public:
  struct Champion {
    std::string Id;                              // of the champion's first form
    std::shared_ptr<const metagame::Deck> Deck;  // of the form shown; null if the player lacks the champion
    bool IsInUse = false;
  };
  CharacterDeckViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                              std::vector<Champion> champions, int selected,
                              std::string_view location = kUsualLocation);
  static constexpr std::string_view kUsualLocation = "Equip Card View";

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
  const std::string_view _location;
  const PressGuard _openingMove;
};

std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<const metagame::Deck> deck,
    std::string_view location = CharacterDeckViewController::kUsualLocation);
// Sorts the champions by the tour that unlocks them. The equipped one stands in the middle at first.
std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::vector<metagame::CharacterItemState> champions);

}  // namespace ui
