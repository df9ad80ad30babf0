#pragma once

#include "assets/characters/look.h"
#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/framework/view.h"
#include "ui/screens/matchmaking/matchmaking_player_view.h"

namespace ui {

class AnimatedButton;
class CharacterPicture;
class GiantOpponent;
class OpponentReel;
class PanelCompareStatsView;
class QuestsWheelView;

// One player above the other; both champions side by side, whole and large; or a giant who fills the upper half.
ENUM(MatchmakingLook, uint8_t, Halves, Characters, Giant)

// A search for an opponent, from the first face that rushes past to the last second before the match. Above are both
// players, and a sheet below has what there is to do or to know.
class MatchmakingView : public CanvasView {
 public:
  static MatchmakingView& Create(MatchmakingLook look = MatchmakingLook::Halves);

  core::Event<> CancelClicked;
  core::Event<float, float> CountingDown;  // seconds until the match, and their share of all
  core::Event<> GiantLeaned;               // on the line: a thud

  void SetupPlayer(const MatchmakingPlayer& player, const assets::Look& look);
  void SetCharacterPool(std::vector<assets::Look> pool);
  // Nobody is looked for: he is there from now on. The heading says what match it is; a giant also speaks.
  void SetOpponent(const assets::Look& look, std::string_view headingKey, std::string_view messageKey);
  void SetPrize(int32_t prize, int32_t bet, bool isGems = false);
  void SetCapText(std::string_view capTextKey);  // some of his cards count less

  void HideCancel(float seconds);
  void HideCancelForever();
  bool CancelButtonVisible() const;
  void SetEstimatedTime(double seconds);                // nothing, unless there is some
  QuestsWheelView& Quests() const { return *_quests; }  // while he waits

  struct Lineup {
    ItemAttributes Attributes;
    ItemAttributes Usual = Attributes;  // what his cards alone would give; each difference is marked
    int32_t EnergyDrinks = 0;
  };
  // Ends once he stands there, and both lineups.
  core::Task<> ShowOpponent(MatchmakingPlayer player, MatchmakingPlayer opponent, const assets::Look& look,
                            const Lineup& players, const Lineup& opponents, float slowdownFactor);
  RectTransform& StringPlace() const { return *_stringPlace; }  // below the lineups
  // Beside the opponents that rush past, for what a kind of match adds. It goes once one is found.
  RectTransform& KindPlace() const { return *_kindPlace; }
  // On the sheet while he waits, for what a kind of match shows in place of its stake.
  RectTransform& TakeWaitPlace();
  void SetStatsBackgroundColor(core::Color color);
  core::Task<> CountDown(float seconds);

  core::Task<> PlayExitSequenceAnimation();

 protected:
  void Update() override;

 private:
  struct Layout;
  void BuildOpponentHalf();
  void BuildPlayerHalf();
  void BuildSheet();
  void LayGiantsHand();
  void OnGiantLeaned();
  void SetSheetHeight(float height);
  void RaiseSheet(float height);
  void AddEnergyDrinks(int32_t player, int32_t opponent);
  void UpdateDots();
  void UpdateCountdown();
  void UpdateEstimatedTime();

  std::shared_ptr<const Layout> _layout;
  core::Ref<RectTransform> _halves, _playerHalf, _stringPlace, _kindPlace, _waitPlace;
  core::Ref<Image> _sheet, _versus, _prize, _prizeIcon, _capPill, _clockHolder, _clock;
  core::Ref<Text> _textSearching, _dots, _textFound, _startsIn, _seconds, _estimatedTimeValue, _prizeAmount;
  core::Ref<RectTransform> _estimatedTime;
  core::Ref<OpponentReel> _reel;  // null: a giant stands there
  core::Ref<GiantOpponent> _giant;
  core::Ref<CharacterPicture> _player;
  core::Ref<MatchmakingPlayerView> _playerView, _opponentView;
  core::Ref<PanelCompareStatsView> _statsView;
  core::Ref<QuestsWheelView> _quests;
  core::Ref<AnimatedButton> _cancelButton;

  float _waitTime = 1, _cancelIn = -1, _remainingTime = 0;
  float _matchStartingTime = 0, _matchStartingDelay = 0;
  bool _matchFound = false, _isOpponentKnown = false, _hideCancelForever = false, _isCapped = false,
       _hasPrize = false;
  std::optional<core::CompletionSource<>> _counting;
};

}  // namespace ui
