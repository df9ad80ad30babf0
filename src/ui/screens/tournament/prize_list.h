#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/leagues/tournament.h"
#include "ui/screens/tournament/tournament_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

class Paginator;

// Returns the bag that a place wins, or null if its kind is unknown.
assets::BagAssetsRepository::Bag FindPrizeBag(const Services& services, const TournamentAssets* look,
                                              std::string_view leagueType,
                                              const metagame::TournamentReward& reward);

// What a place wins: its bag, and what comes with that. A touch shows the details.
class TournamentPrizeViewCell : public core::Behaviour {
 public:
  static constexpr float Height = 124;
  static TournamentPrizeViewCell& Create(theme::Parent parent);

  core::Event<const metagame::TournamentReward&> Clicked;

  void Setup(const Services& services, const metagame::TournamentLeague& league,
             const metagame::TournamentReward& reward, const TournamentAssetsPromise& assets);

 private:
  void OnClick() { Clicked(_reward); }
  void AddItem(std::string_view icon, int32_t amount);
  void AddItem(const assets::SpritePromise& sprite, int32_t amount);
  Image& AddAmount(int32_t amount);

  metagame::TournamentReward _reward;
  core::Ref<Image> _ground, _placeBackground, _bagImage;
  core::Ref<RectTransform> _items;
  std::vector<core::Connection> _loading;
  core::Connection _loadingBag;
};

// The prizes of a league's round, place by place.
class TournamentPrizeScrollView : public core::Behaviour, public ListDelegate {
 public:
  static TournamentPrizeScrollView& Create(theme::Parent parent);  // fills its parent

  core::Event<const metagame::TournamentReward&> CellClicked;

  void Setup(const Services& services, const metagame::TournamentLeague& league,
             metagame::TournamentRoundType round, TournamentAssetsPromise assets);

  int GetNumberOfCells(RecyclingList&) override;
  float GetCellViewSize(RecyclingList&, int) override { return TournamentPrizeViewCell::Height; }
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  Services _services;
  std::optional<metagame::TournamentLeague> _league;
  metagame::TournamentRoundType _round{};
  TournamentAssetsPromise _assets;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _cell;  // the template
};

// A page of prizes for each round that has some, with dots below where there are several.
class TournamentRewardPaginatorScroller : public core::Behaviour {
 public:
  static TournamentRewardPaginatorScroller& Create(theme::Parent parent);  // fills its parent

  core::Event<const metagame::TournamentReward&> RewardSelected;
  core::Event<metagame::TournamentRoundType> RoundShown;  // raised for the first one, too

  void Setup(const Services& services, const metagame::TournamentLeague& league,
             TournamentAssetsPromise assets);

  static std::string_view GetRewardLabelByRound(metagame::TournamentRoundType round);

 private:
  void ChangeRewardsRound(int page);

  core::Ref<RectTransform> _view, _strip;
  core::Ref<Paginator> _paginator;
  std::vector<metagame::TournamentRoundType> _rounds;
};

}  // namespace ui
