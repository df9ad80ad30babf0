#pragma once

#include "assets/factories/bag_assets_repository.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/double_tap_guard.h"
#include "ui/screens/tournament/tournament_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

class BagModel;
class CelebratingChampion;
class CelebrationStage;
class LoadingNotice;
class MetagameAudioCollection;
class StageView;
class TournamentLogoView;

// Shows what a round has brought the player, on the cup's own court. The winner lifts the cup beside their
// bag; all others see their place and the bag for it. A touch skips to the end.
class TournamentRewardView : public CanvasView {
 public:
  static TournamentRewardView& Create();

  core::Event<> ClaimClicked;

  struct Result {
    int32_t Rank = 0;
    metagame::RoundEndState State = metagame::RoundEndState::None;
    assets::BagAssetsRepository::Bag Bag;
    std::string TitleKey;  // text key of the title that was won; empty: no title, or one without a name

    bool HasWonCup() const { return Rank == 1 && State == metagame::RoundEndState::Final; }
    bool operator==(const Result&) const = default;
  };
  // The first result starts the animation. A later result replaces it without a restart.
  void SetResult(const Services& services, const Result& result);
  void SetCustomization(const TournamentAssets& assets);

 protected:
  void Update() override;
  void OnDestroy() override;

 private:
  struct Film;
  const Film& GetFilm() const;
  void BuildScene(RectTransform& scene);
  void BuildWords(theme::Parent body);
  void Paint();  // in the cup's colours
  void ShowBag(const Services& services);
  void ShowWords();
  void ShowFilm();
  void ShowFallingBag(float second);
  void Celebrate();
  void Skip();
  void Claim();

  TournamentAssets _assets;
  std::optional<Result> _result;  // none until the standings have arrived
  float _second = 0;              // how far the animation is, in seconds
  float _waited = 0;              // seconds on screen
  DoubleTapGuard _taps;
  std::shared_ptr<MetagameAudioCollection> _audio;

  core::Ref<CelebrationStage> _stage;
  core::Ref<RectTransform> _bagRoom, _claimRoom;
  core::Ref<Image> _bagShadow, _plate;
  std::vector<core::Ref<Image>> _dust;
  core::Ref<CelebratingChampion> _champion;
  core::Ref<StageView> _bagStage;
  core::Ref<BagModel> _bag;
  core::Ref<TournamentLogoView> _logo;
  core::Ref<Text> _cupName, _caption, _place;
  core::Ref<LoadingNotice> _loading;
};

class TournamentRewardViewController final : public ViewControllerImplementation<TournamentRewardView> {
 public:
  TournamentRewardViewController(const Services& services, const metagame::TournamentLeague& league,
                                 std::shared_ptr<metagame::TournamentBracket> bracket,
                                 metagame::RoundEndState state, const TournamentAssetsPromise& look);

  core::Event<> Closed;
  bool IsTaken() const { return _isTaken; }  // the creator of this screen then claims the reward
  void Destroy() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void UpdateView();
  void OnClaim();

  const Services _services;
  const metagame::TournamentLeague _league;
  const std::shared_ptr<metagame::TournamentBracket> _bracket;
  const metagame::RoundEndState _state;
  const TournamentAssetsPromise _look;
  bool _isTaken = false, _hasClosed = false;
};

}  // namespace ui
