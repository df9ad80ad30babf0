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

// Halves: one player above the other. Characters: both champions side by side, whole and large. Giant: a
// giant fills the upper half.
ENUM(MatchmakingLook, uint8_t, Halves, Characters, Giant)

// The search for an opponent, and the countdown to the match. Both players are shown above. A sheet below
// them holds all texts and controls.
class MatchmakingView : public CanvasView {
 public:
  static MatchmakingView& Create(MatchmakingLook look = MatchmakingLook::Halves);

  core::Event<> CancelClicked;
  core::Event<float, float> CountingDown;  // seconds left, and their share of the whole countdown
  core::Event<> GiantLeaned;               // the giant's hand has come down; for the sound

  void SetupPlayer(const MatchmakingPlayer& player, const assets::Look& look);
  void SetCharacterPool(std::vector<assets::Look> pool);
  // For an opponent who is known from the start, instead of a search. The heading names the kind of match;
  // `messageKey` is what a giant says.
  void SetOpponent(const assets::Look& look, std::string_view headingKey, std::string_view messageKey);
  void SetPrize(int32_t prize, int32_t bet, bool isGems = false);
  void SetCapText(std::string_view capTextKey);  // says that some of the player's cards count less
  // Leaves Quests() on the screen once an opponent is found. Only for matches in which no string is chosen.
  void KeepQuests() { _keepsQuests = true; }

  void HideCancel(float seconds);
  void HideCancelForever();
  bool CancelButtonVisible() const;
  void SetEstimatedTime(double seconds);                // no-op for 0
  QuestsWheelView& Quests() const { return *_quests; }  // hidden after the search, unless kept

  struct Lineup {
    ItemAttributes Attributes;
    ItemAttributes Usual = Attributes;  // without the match's changes; differences are marked
    int32_t EnergyDrinks = 0;
  };
  // Ends once the opponent and both lineups are shown.
  core::Task<> ShowOpponent(MatchmakingPlayer player, MatchmakingPlayer opponent, const assets::Look& look,
                            const Lineup& players, const Lineup& opponents, float slowdownFactor);
  RectTransform& StringPlace() const { return *_stringPlace; }  // below the lineups
  // A place beside the passing champions, for what a kind of match adds. It disappears once an opponent is
  // found.
  RectTransform& KindPlace() const { return *_kindPlace; }
  // Returns a place on the sheet during the search, for what a kind of match shows instead of its stake.
  RectTransform& RecreateWaitPlace();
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
  void LayGiantsHand(theme::Parent free);
  void OnGiantLeaned();
  void SetSheetHeight(float height);
  void RaiseSheet(float height);
  void AddEnergyDrinks(int32_t player, int32_t opponent);
  void UpdateDots();
  void UpdateCountdown();
  void UpdateEstimatedTime();

  std::shared_ptr<const Layout> _layout;
  core::Ref<RectTransform> _halves, _playerHalf, _stringPlace, _kindPlace, _heading, _waitPlace;
  core::Ref<Image> _sheet, _versus, _prize, _prizeIcon, _capPill, _clockHolder, _clock;
  core::Ref<Text> _textSearching, _dots, _textFound, _startsIn, _seconds, _estimatedTimeValue, _prizeAmount;
  core::Ref<RectTransform> _estimatedTime;
  core::Ref<OpponentReel> _reel;  // null: a giant is there instead
  core::Ref<GiantOpponent> _giant;
  core::Ref<CharacterPicture> _player;
  core::Ref<MatchmakingPlayerView> _playerView, _opponentView;
  core::Ref<PanelCompareStatsView> _statsView;
  core::Ref<QuestsWheelView> _quests;
  core::Ref<AnimatedButton> _cancelButton;

  float _waitTime = 1, _cancelIn = -1, _remainingTime = 0;
  float _matchStartingTime = 0, _matchStartingDelay = 0;
  bool _matchFound = false, _isOpponentKnown = false, _hideCancelForever = false, _isCapped = false,
       _hasPrize = false, _keepsQuests = false;
  std::optional<core::CompletionSource<>> _counting;
};

}  // namespace ui
