#pragma once

#include "match/model/item_type.h"
#include "ui/kit/press_guard.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/clubcontest/slam_lineup.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class DeckTabBar;
class FormToggleView;
class LoadingNotice;
class ProfileDeckView;
struct DeckRecommendationInfo;

class ClubSlamLineupView : public ScreenView {
 public:
  static ClubSlamLineupView& Create();

  core::Event<> BestDeckClicked, MoveClicked, LevelCapInfoClicked;

  ClubSlamCharacterBarView& Bar() const { return *_bar; }
  CharacterDetailsView& Details() const { return *_details; }
  DeckTabBar& Tabs() const { return *_tabs; }
  ProfileDeckView& Deck() const { return *_deck; }
  FormToggleView& FormToggle() const { return *_formToggle; }
  LoadingNotice& Notice() const { return *_notice; }  // in place of the deck
  void SetupButtons(bool hasBestDeck, bool hasMove);
  void SetupLevelCapMessage(std::optional<LocalizedString> message);  // none: all cards count in full

 private:
  core::Ref<ClubSlamCharacterBarView> _bar;
  core::Ref<CharacterDetailsView> _details;
  core::Ref<DeckTabBar> _tabs;
  core::Ref<ProfileDeckView> _deck;
  core::Ref<FormToggleView> _formToggle;
  core::Ref<LoadingNotice> _notice;
  core::Ref<AnimatedButton> _bestDeck, _move;
  core::Ref<Text> _levelCapMessage;
};

// The champions who play the slam, and their decks. A champion who has played today can't be replaced before
// they have rested.
class ClubSlamLineupViewController final : public ScreenViewController<ClubSlamLineupView> {
 public:
  // If nobody plays at `position`, the back end chooses a champion.
  ClubSlamLineupViewController(const HubRef& hub, int32_t position);

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }

 private:
  void Refresh();
  void RefreshCharacters();
  core::Task<> Fill();
  void OnCharacter(int32_t position);
  void OnCard(match::ItemType type);
  void OnBooster(match::BoosterType);
  void OnTab(int32_t tab);
  void OnLockedTab();
  void OnFormToggled();
  void OnBestDeck();
  void OnMove() {
    _openingMove.Start([this] { return OpenMove(); });
  }
  core::Task<> OpenMove();
  void OnLevelCapInfo();

  void ChooseChampion();
  void OpenCards(match::ItemType type, bool boosterClicked);
  void Equip(const std::string& itemId);
  void ShowRestingMessage();

  const HubRef _hub;
  const std::shared_ptr<SlamLineup> _lineup;
  const int32_t _position;
  std::vector<core::Connection> _observing;
  bool _wasResting = false, _hasOpened = false;
  bool _isFilling = false;  // the back end is choosing a champion for the place on display
  const PressGuard _openingMove;
};

}  // namespace ui
