#pragma once

#include "metagame/model/seasons/grand_tour_season.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"

namespace assets {
struct Look;
}

namespace ui {

class CharacterPicture;
class GrandTourSeasonCountdownView;

class ChooseStarChampionView : public RegularView {
 public:
  static ChooseStarChampionView& Create();

  core::Event<> InfoClicked;

  void Setup(std::optional<metagame::PlayerGrandTourSeason> season, int32_t minLevel);
  void ShowStar(const assets::Look& look, const LocalizedString& name);  // the current star champion
  ItemCardView& AddCard();

 private:
  core::Ref<RectTransform> _unlockedCardsHolder;
  core::Ref<GrandTourSeasonCountdownView> _endCycleIn;
  core::Ref<Text> _descriptionTxt;
  core::Ref<CharacterPicture> _star;
  core::Ref<Image> _starName;
};

// Lets the player choose a star champion among their strongest. The current star comes first.
class ChooseStarChampionViewController : public ViewControllerImplementation<ChooseStarChampionView> {
 public:
  explicit ChooseStarChampionViewController(const HubRef& hub);

  core::Event<> Changed;  // raised once the player has seen the change

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void OnChampionClicked(const std::string& characterId);
  void OnConfirmed(const std::string& characterId);
  void OnInfo();

  const HubRef _hub;
};

// The player's champions: the star first, then the others by level. Champions who are much weaker than the
// best are left out.
struct StarChampionCandidates {
  std::vector<std::string> Ids;
  int32_t MinLevel = 1;
};
StarChampionCandidates FindStarChampionCandidates(const Services& services);

}  // namespace ui
