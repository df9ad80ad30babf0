#pragma once

#include "ui/screens/mainhub/hub_stage.h"
#include "ui/screens/tutorial/select_champion_tutorial.h"
#include "ui/screens/tutorial/use_wildcards_tutorial.h"

namespace ui {

class LineupViewController;

// The hub's tab for champions and their cards: the grid of all champions, or the lineup of one.
class ChampionsViewController : public HubStage {
 public:
  explicit ChampionsViewController(const HubRef& hub);

  // The next time that the tab shows; otherwise it starts with the grid.
  void SetLineupInitialState(std::string characterId) { _selectedCharacterId = std::move(characterId); }
  void SetChooseStarChampionInitialState() { _showsStarButton = true; }  // where the star is changed
  LineupViewController* Lineup() const;                                  // null: something else shows
  bool ShowsAll() const { return Screen() && !Lineup(); }                // champions, or the star's choice
  bool ShowsLineupOf(const std::string& itemId) const;                   // where this card can be played with
  void OpenLineup(const std::string& characterId);                       // over the grid, while the tab shows
  void StartUseWildcardsTutorial(
      UseWildcardsTutorial::Target target);  // in his lineup, which opens if need be

 protected:
  void Present() override;
  void Dismiss() override;
  void OnBack() override;

 private:
  void PresentEquipChampionView();
  void PresentLineupView(const std::string& characterId);
  void PresentChooseStarChampionView();
  void SuggestWildcards();
  void SetCardBadges();

  std::string _selectedCharacterId;
  std::string _shownFromGrid;  // whose lineup leads back there; empty: it leads home
  core::Connection _inventoryChanged;
  bool _showsStarButton = false, _hasSuggestedWildcards = false;
  std::shared_ptr<UseWildcardsTutorial> _useWildcardsTutorial;
  SelectChampionTutorial _selectChampionTutorial;
};

// Opens the tab with his lineup. Without a character: that of the one who plays.
void ShowLineup(MainHubViewController& hub, std::string characterId = "");
// Opens the tab where the star champion can be changed.
void ShowStarChampionChange(MainHubViewController& hub);

}  // namespace ui
