#pragma once

#include "assets/characters/look.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/kit/character_details_adjustment.h"
#include "ui/kit/press_guard.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/cards/upgrade_buttons.h"

namespace metagame {
class Deck;
}

namespace ui {

class CharacterPicture;
class FormToggleView;
class IWalletViewController;
class UpgradeableAttributeView;

// What the champion's page shows of him.
struct CharacterDeckInfo {
  ItemCardInfo Card;  // with the attributes of its own level
  int32_t MaxLevel = 1;
  ItemAttributes Upgraded, Maxed;
  assets::Look Look;
  CharacterDetailsAdjustment Adjustment;
  Fill Color;
  LocalizedString PlayStyle, Description;
  std::array<LocalizedString, 4> Facts;  // whether man or woman, age, height, playing hand
  int32_t MostTrophies = 0;              // that he ever had
  bool HasBio = false, IsPlaying = false, HasMove = false;
  struct Form {
    LocalizedString Primary, Secondary;
    bool IsSecondary = false;
  };
  std::optional<Form> Forms;  // of a champion who has two
};

// One large card: his portrait takes whatever height the rest leaves over.
class CharacterDeckView : public ScreenView {
 public:
  static CharacterDeckView& Create(const Fill& color);

  core::Event<> SelectClicked, PlayStyleClicked, TrophiesClicked, MoveClicked, BioClicked, CompareClicked;

  void Setup(const CharacterDeckInfo& info);
  UpgradeButtons& Buttons() const { return *_buttons; }
  FormToggleView& FormToggle() const { return *_formToggle; }

 private:
  void BuildPortrait();
  void BuildFacts(theme::Parent card);
  void BuildProgress(theme::Parent card);
  void SetupAttributes(const CharacterDeckInfo& info);
  void ShowMaxStats(bool shown);

  core::Ref<Image> _portrait, _seeMaxStats;
  core::Ref<CharacterPicture> _character;
  core::Ref<Text> _level, _trophies, _mostTrophies, _name, _playStyle, _description, _starMessage;
  std::array<core::Ref<Text>, 4> _facts;
  std::vector<core::Ref<UpgradeableAttributeView>> _attributes;
  core::Ref<AnimatedButton> _moveButton, _bioButton, _compareButton, _selectButton;
  core::Ref<FormToggleView> _formToggle;
  core::Ref<CardProgressBar> _progress;
  core::Ref<UpgradeButtons> _buttons;
};

// A champion of the player's: who he is, what he can do, and what his next level brings. He can be chosen with the
// deck that the player came from.
class CharacterDeckViewController : public ScreenViewController<CharacterDeckView> {
 public:
  CharacterDeckViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                              std::shared_ptr<const metagame::Deck> deck);

  core::Event<> BuyCardsTooltipOpened, BuyWithWildcardPresented;

 protected:
  void Present() override;

 private:
  std::string CharacterId() const;  // in his first form
  void Refresh();
  void OnSelect();
  void OnFormToggled();
  void OnPlayStyle();
  void OnTrophies();
  void OnSignatureMove();
  core::Task<> OpenSignatureMove();
  void OnBio();
  void OnCompare();
  void OnTooltipOpened();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  std::shared_ptr<const metagame::Deck> _deck;  // of the form that shows
  const PressGuard _openingMove;
};

std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<const metagame::Deck> deck);

}  // namespace ui
