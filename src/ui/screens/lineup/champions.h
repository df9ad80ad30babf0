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

  // The next two set what the tab shows next time. By default, it starts with the grid.
  void SetLineupInitialState(std::string characterId) { _selectedCharacterId = std::move(characterId); }
  void SetChooseStarChampionInitialState() { _showsStarButton = true; }  // the grid, where the star is chosen
  LineupViewController* Lineup() const;                                  // null if something else is shown
  bool ShowsAll() const { return Screen() && !Lineup(); }  // all champions, or the choice of the star
  bool ShowsLineupOf(const std::string& itemId) const;     // true if the card belongs to this lineup
  void OpenLineup(const std::string& characterId);  // only while the tab is shown; back leads to the grid
  void StartUseWildcardsTutorial(
      UseWildcardsTutorial::Target target);  // opens the right lineup first if need be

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
  std::string _shownFromGrid;  // the champion whose lineup leads back to the grid; empty: it leads home
  core::Connection _inventoryChanged;
  bool _showsStarButton = false, _hasSuggestedWildcards = false;
  std::shared_ptr<UseWildcardsTutorial> _useWildcardsTutorial;
  SelectChampionTutorial _selectChampionTutorial;
};

// Opens the tab with the champion's lineup. If `characterId` is empty, that is the current champion.
void ShowLineup(MainHubViewController& hub, std::string characterId = "");
// Opens the tab where the star champion can be changed.
void ShowStarChampionChange(MainHubViewController& hub);

}  // namespace ui
