#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/tween.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "presentation/shown_champion.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace animation {
class Timeline;
struct TimelineAsset;
}  // namespace animation
namespace presentation {
class ExpressionHandler;
class GameplayEmojiPanelView;
}  // namespace presentation

namespace ui {

class AnimatedButton;
class CurrencyAnimationBehaviour;
class FallingConfetti;
class MessageBalloon;
class RematchButton;
class RewardCard;

// A player, as the end of a match shows them.
struct EndMatchPlayer {
  std::string Name;
  presentation::ShownChampion Champion;
};
// The bag that was won.
struct EndMatchBag {
  assets::SpritePromise Sprite;  // null: no bag
  LocalizedString Name, Tour;
};

// The tracks of the view's timeline, each with the parts that appear together. Later ones are drawn over
// earlier ones.
ENUM(EndMatchTrack, uint8_t, PlayerAvatarAnimation, ScoreAnimation, PlayerTrophiesAnimation, RewardsAnimation,
     ClubSlamRewardsAnimation, DuplicateRewardAdsButton, RecoveryFeeAdsButton, CoinsPiggyBankAnimation,
     ChampionBadgeInAnimation, ChampionBadgeOutAnimation, ChampionBadgeProgressBarNormal,
     ChampionBadgeProgressBarFull, ChampionBadgeProgressBarOverflow, CompareButtonAnimation,
     RematchButtonAnimation, ContinueButtonAnimation)

// Shows who has won, and what both players got for it. Each part stays hidden until its track of the timeline
// plays.
class EndMatchView final : public CanvasView {
 public:
  using enum EndMatchTrack;

  static EndMatchView& Create();

  core::Event<> ContinueClicked, CompareClicked, AdsClicked;
  core::Event<> CoinsLanded;              // raised each time some of the coins reach their counter
  core::Event<> ChampionBadgeOnboarding;  // the badge that the match fills is on display
  core::Event<> ProgressBarPlays;         // the badge begins to fill

  void Setup(const EndMatchPlayer& player, const EndMatchPlayer& opponent);
  // A player without a club is shown as such.
  using Club = std::optional<match::ClubNameAndBadge>;
  void SetupClubInfo(const Club& player, const Club& opponent);
  void SetupTitle(bool isOpponent, const LocalizedString& title);
  void SetupExpressionHandler(int32_t playerId, std::shared_ptr<presentation::ExpressionHandler> handler,
                              bool isPlayer);
  void SetupChat(presentation::GameplayEmojiPanelView& chat);  // the chat goes on beside the last button
  void ShowEmoji(int32_t playerId, std::string_view emojiId);
  void ShowSpeech(int32_t playerId, std::string_view speechId);

  // Results, the player's first.
  using Result = match::EndMatchPlayerResult;
  void SetupNormalMatchResultsView(const Result& player, const Result& opponent, bool playerIsOnGrandTour,
                                   bool opponentIsOnGrandTour, const EndMatchBag& bag);
  void SetupNoRewardsResultsView(const Result& player, const Result& opponent);
  // Shows the player's own coins, and their points for the club.
  void SetupClubSlamMatchResultsView(const Result& player, const Result& opponent, bool hasDoublePoints);
  void HideBag();
  void ShowRetry(const LocalizedString& text);  // on the last button
  void HideCompareButton();
  void SetReplay() { _isReplay = true; }  // the viewer gets none of the coins
  void SetCoinAnimationEnabled(bool enabled) { _enableCoinsAnimation = enabled; }

  // Offers a video that doubles what the winner got, or wins the loser's fee back.
  void SetupEndMatchAdButtons(const LocalizedString& title, int32_t prize);
  void HideEndMatchAdsButtons();
  void PlayEndMatchAdsFreeCoins(int32_t coins);

  ui::RematchButton& RematchButton() const { return *_rematchButton; }
  void ShowMessageBalloon(bool isOpponentSide, const LocalizedString& message);

  // Leaves time between the rewards and the buttons for filling a champion badge or a piggy bank.
  void EnableCurrencySavingAnimation() { _endMatchAnimation = CreateTimeline(true); }
  // Shows the parts on these tracks, piece by piece. `completed` runs once all parts are in place.
  void PlayAnimation(const std::vector<EndMatchTrack>& tracks, std::function<void()> completed);
  void PauseAnimation();
  void ResumeAnimation();

  // Returns the parent for widgets that belong to a track of the timeline: they appear together with it. Use
  // Place to position them.
  RectTransform& Track(EndMatchTrack track) const;
  // `x` and `y` count from the upper left corner of a screen that is 1125 wide and 2436 high. On other
  // screens, the widget keeps its distance from the lower edge.
  static void Place(theme::Parent widget, float x, float y, core::Vector2 size);

 protected:
  void OnDestroy() override;

 private:
  struct Side {
    core::Ref<RectTransform> rect, strip;  // `rect`: portrait; `strip`: club and title
    core::Ref<Text> trophies, title;
    core::Ref<core::Behaviour> club;
    core::Ref<MessageBalloon> balloon;
    int32_t trophiesBefore = 0, trophiesDelta = 0;
  };

  void BuildTracks();
  void BuildRewards();
  void BuildButtons();
  AnimatedButton& AddButton(EndMatchTrack track, const char* name, const char* textKey,
                            const theme::ButtonStyle& style);
  RectTransform& StripOf(Side& side);
  void ArrangeStrip(const Side& side);
  void ShowWhoGaveUp();
  void ArrangeButtons(const std::vector<EndMatchTrack>& tracks);
  void ArrangeCards(const std::vector<EndMatchTrack>& tracks);
  void SetupCommonResults(const Result& player, const Result& opponent);
  void SetupTrophies(bool playerIsOnGrandTour, bool opponentIsOnGrandTour);
  void SetupRewards();
  void SetupBag(const EndMatchBag& bag);

  std::shared_ptr<const animation::TimelineAsset> CreateTimeline(bool isSaving);
  void Enter(EndMatchTrack track);
  void Leave(EndMatchTrack track);
  void PlayTrophiesAnimation();
  void PlayWinnerParticles();
  void PlayCoinsAnimation(float delay);
  void FlyCoins(int32_t amount, int32_t delivered, const core::Behaviour& from, const core::Behaviour& to,
                Text& counter);

  core::Ref<Text> _title;
  core::Ref<animation::Timeline> _playableDirector;
  bool _hasRewards = true;
  std::shared_ptr<const animation::TimelineAsset> _endMatchAnimation;
  std::vector<core::Ref<RectTransform>> _tracks;  // by EndMatchTrack
  std::array<Side, 2> _sides;                     // the player's first
  core::Ref<RewardCard> _trophies, _slamPoints, _coins,
      _bag;                          // `_slamPoints`: only after matches of the clubs' slam
  core::Ref<Text> _pool, _ownCoins;  // `_ownCoins`: only for the loser
  core::Ref<Image> _winStreak, _leaguePoints;
  core::Ref<FallingConfetti> _confetti;
  core::Ref<AnimatedButton> _compareButton, _continueButton, _adsButton;
  core::Ref<ui::RematchButton> _rematchButton;
  core::Connection _bagSprite, _animationEnd;
  std::map<int32_t, std::shared_ptr<presentation::ExpressionHandler>> _expressionHandlers;
  core::Ref<presentation::GameplayEmojiPanelView> _chat;  // null: there is none

  Result _myResult, _opponentResult;
  bool _playerWon = false, _enableCoinsAnimation = false, _poolIsGems = false, _isReplay = false;
  int32_t _poolAmount = 0;
  std::vector<core::Ref<CurrencyAnimationBehaviour>> _flights;
};

}  // namespace ui
