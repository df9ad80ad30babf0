#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/press_guard.h"
#include "ui/screens/lineup/lineup_view.h"
#include "ui/screens/mainhub/hub_context.h"
#include "ui/screens/tutorial/level_cap_tutorial.h"
#include "ui/screens/tutorial/signature_moves_tutorial.h"

namespace metagame {
class ItemConfig;
}

namespace ui {

struct DeckRecommendationInfo;

// One champion with their decks. Shows the active deck, or one of another champion, whom the player can then
// select. Screens for its cards are presented on top of the hub; the lineup is hidden meanwhile.
class LineupViewController : public ViewControllerImplementation<LineupView> {
 public:
  LineupViewController(const HubRef& hub, std::string characterId);

  core::Event<ViewController&> CardScreenPresented;
  core::Event<> CardSubViewClosed;

  bool IsActiveCharacterSelected() const;
  const metagame::Deck& ActiveDeck() const;  // the deck shown here

  // For tutorials. Return false if the lineup has no such card.
  bool OpenEquipmentGridForTutorial(metagame::ItemType type);
  bool OpenCharacterDetailForTutorial(const std::string& characterId);

  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override;

  // The lineup opens these screens only through these methods.
  virtual void PresentCardInfoViewController(const metagame::ItemConfig& clicked, bool boosterClicked);
  virtual void PresentSkinSelectionViewController();

 private:
  void ChooseForm();
  void SetupView();
  void SetupStats();
  void SetupCardBadges();
  void SetupDeckRecommendationBadge();
  std::vector<int32_t> FindPossibleLevelCaps() const;
  void ExplainLevelCapOnce();
  void EvaluateTutorials();

  void OnItemClicked(metagame::ItemType type);
  void OnInventoryTileClicked();
  void OnTabClicked(int32_t tab);
  void OnLockedTabClicked();
  void OnSelect();
  void OnFormToggled();
  void OnStatsButtonClicked();
  void OnLevelCapSelected(int32_t level);
  void OnLevelCapClosed();
  void OnLevelCapInfo();
  void OnDeckName();
  void OnSignatureMove();
  core::Task<> OpenSignatureMove(std::string characterId);
  void OnBestDeck();
  void OnDeckRecommendationAccepted(const DeckRecommendationInfo& recommendation);

  void EquipItem(const std::string& itemId, std::string_view location);
  void ReplacePresentedViewController(Pointer screen, bool hidesLineup);
  void OnMainHubViewControllerDismissed(ViewController& screen);
  void Measure(std::string marker);
  void DisplayScreens(bool visible);

  const HubRef _hub;
  std::string _showCharacterId;
  std::optional<int32_t> _previewDeckId;     // chosen by the form toggle
  std::optional<int32_t> _selectedLevelCap;  // the level cap chosen for the lineup
  core::Ref<ViewController> _subScreen;      // the screen that hides the lineup
  int32_t _deckBefore = 0;                   // the active deck when _subScreen opened
  std::string _marker;                       // the analytics marker that is running; empty: none
  std::vector<core::Connection> _observing;
  LineupLevelCapTutorial _levelCapTutorial;
  SignatureMovesTutorial _signatureMovesTutorial;
  const PressGuard _openingMove;
};

}  // namespace ui
