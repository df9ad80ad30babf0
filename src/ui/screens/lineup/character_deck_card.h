#pragma once

#include "assets/characters/look.h"
#include "ui/cards/item_card_view.h"
#include "ui/kit/character_details_adjustment.h"
#include "ui/screens/cards/upgrade_buttons.h"

namespace ui {

class CharacterPicture;
class FormToggleView;
class Group;
class HoldButton;
class UpgradeableAttributeView;

// What a champion's large card shows.
struct CharacterDeckInfo {
  ItemCardInfo Card;  // with the attributes of the card's current level
  int32_t MaxLevel = 1;
  ItemAttributes Upgraded, Maxed;
  assets::Look Look;
  CharacterDetailsAdjustment Adjustment;
  Fill Color;
  LocalizedString PlayStyle, Description;
  std::array<LocalizedString, 4> Facts;  // whether man or woman, age, height, playing hand
  int32_t MostTrophies = 0;              // the most that the champion ever had
  bool HadMostOnGrandTour = false;
  bool HasBio = false, IsPlaying = false;
  bool ShowsMove = false, HasMove = false;  // ShowsMove without HasMove: a signature move is coming soon
  bool IsLocked = false, IsInUse = false;   // IsLocked: not won yet; IsInUse: plays in another lineup
  bool CanUpgrade = false;
  struct Form {
    LocalizedString Primary, Secondary;
    bool IsSecondary = false;
  };
  std::optional<Form> Forms;  // only for champions with two forms
};

// A champion's large card. The portrait gets the height that the rest leaves over.
class CharacterDeckCardView : public core::Behaviour {
 public:
  static constexpr float Width = 919;
  static CharacterDeckCardView& Create(theme::Parent place);

  core::Event<> SelectClicked, PlayStyleClicked, TrophiesClicked, MoveClicked, BioClicked, LockedClicked;

  void Setup(const CharacterDeckInfo& info);
  void SetTakesTouches(bool takes);  // if not, touches reach what is behind the card
  UpgradeButtons& Buttons() const { return *_buttons; }
  FormToggleView& FormToggle() const { return *_formToggle; }

 private:
  void BuildPortrait();
  void BuildFacts(theme::Parent card);
  void FitToScreen();
  void BuildProgress(theme::Parent card);
  void BuildLocked(theme::Parent card);
  void SetupAttributes(const CharacterDeckInfo& info);
  void ShowMaxStats(bool shown);

  core::Ref<Group> _group;
  std::array<core::Ref<Group>, 2> _controls;  // disabled while the lock shows
  core::Ref<Image> _portrait, _locked;
  core::Ref<HoldButton> _seeMaxStats;
  core::Ref<CharacterPicture> _character;
  core::Ref<Text> _level, _trophies, _mostTrophies, _name, _playStyle, _description, _starMessage;
  std::array<core::Ref<Text>, 4> _facts;
  std::vector<core::Ref<UpgradeableAttributeView>> _attributes;
  core::Ref<AnimatedButton> _moveButton, _bioButton, _selectButton;
  core::Ref<FormToggleView> _formToggle;
  core::Ref<CardProgressBar> _progress;
  core::Ref<UpgradeButtons> _buttons;
};

}  // namespace ui
