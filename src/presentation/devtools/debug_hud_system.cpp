/*
 * Collects numbers from the match as texts and shows them on the debug HUD. On each run the Read
 * methods turn entities into strings, ForgetOldTexts drops those whose time is over, and
 * GetDebugString stacks the rest for the view. Swipe, score and configuration texts live on
 * between runs, ruled by two timestamps; the players' texts are built anew. The wording itself
 * comes from the functions in debug_hud_texts.h.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/ball_adjusted_score_component.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/debug_hud_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/components/swipe_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/devtools/debug_hud_texts.h"
#include "presentation/devtools/debug_hud_view.h"

namespace devtools {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
using I = match::InputMatcher;
using S = match::GameStateMatcher;

// Tells developers the numbers behind what happens in the match.
class DebugHUDSystem : public ecs::IExecuteSystem {
 public:
  // A ball must have a BallAdjustedScore for the score texts, but not for _smash360BallGroup, so
  // the smash text can also judge a ball that has none.
  DebugHUDSystem(match::Contexts& contexts, std::shared_ptr<match::GameplayRemoteConfig> remoteConfig)
      : _contexts(contexts),
        _remoteConfig(std::move(remoteConfig)),
        _debugHudGroup(contexts.game.GetGroup(G::DebugHud)),
        _swipeGroup(contexts.game.GetGroup(G::Swipe)),
        _swipeTimeGroup(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Aim, G::SwipeTime))),
        _ballGroup(contexts.game.GetGroup(G::AllOf(G::BallScore, G::BallAdjustedScore, G::Owner))),
        _smash360BallGroup(contexts.game.GetGroup(G::AllOf(G::BallScore, G::Owner))),
        _playerGroup(contexts.game.GetGroup(G::Player)),
        _strokeErrorGroup(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::RandomPolarInputType))),
        _inputBallScoreTriggerGroup(contexts.input.GetGroup(I::AnyOf(I::ThrowInput, I::ReceiveBallInput))),
        _startRallyGroup(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))) {}

  void Execute() override {
    // Without a DebugHud entity nothing is read at all, and the texts and timestamps stay as they
    // are.
    for (const GameEntity& hud : _debugHudGroup) {
      ReadRally();
      ReadSwipe();
      ReadScores();
      ReadPlayers();
      // Has to follow the Read methods: they renew the timestamps, and ReadScores can write texts
      // whose time is already over.
      ForgetOldTexts();
      hud.debugHud().View->Show(GetDebugString());
    }
  }

 private:
  void ReadRally() {
    // The configuration is read again when a rally starts or a serve is retried. The text then
    // stays until a swipe or a scored ball from the opponent clears it. The pointer must not be
    // null here.
    if (!_startRallyGroup.IsEmpty()) _remoteConfigText = GetRemoteConfigText(*_remoteConfig);
  }

  void ReadSwipe() {
    for (const GameEntity& swipe : _swipeGroup) {
      for (const GameEntity& player : _swipeTimeGroup) {
        if (swipe.swipe().Buffer->PointCount() == 0) continue;  // the swipe has just begun
        // The factors turn seconds into milliseconds and a share into percent: 0.18 and 0.75
        // become 180 and 75. With several swipes or players, the last pair wins.
        _swipeText =
            GetSwipeText(swipe.swipe().Buffer->GetSwipeTime() * 1000, player.aim().NormalizedSpeed * 100);
        // A swipe also gives the scores another three seconds, so that both can be read together.
        _swipeTimestamp = _scoresTimestamp = _contexts.time.Now;
        _remoteConfigText.clear();
      }
    }
  }

  void ReadScores() {
    // The scores' time starts with a throw, a received ball or a swipe, not with the score itself.
    // The loop below refreshes the texts without prolonging it.
    if (!_inputBallScoreTriggerGroup.IsEmpty()) _scoresTimestamp = _contexts.time.Now;
    for (const GameEntity& ball : _ballGroup) {
      if (!IsStruckByOpponent(ball)) continue;
      _adjustedScoreText = GetAdjustedScore(ball.ballScore(), ball.ballAdjustedScore());
      _rawScoreText = GetBallScore(ball.ballScore());
      _remoteConfigText.clear();
    }
  }

  void ReadPlayers() {
    // These texts grow by a piece for each player, so without clearing they would get longer on
    // every run.
    _signatureMoveText.clear();
    _characterSkillText.clear();
    _bossStatsText.clear();
    for (const GameEntity& player : _playerGroup) {
      // The new piece goes on top, so the last player in the group comes first in the text.
      _signatureMoveText =
          AppendString(GetSignatureMoveText(player, IncomingBall(player)), _signatureMoveText);
      _characterSkillText = AppendString(GetCharacterSkillText(player), _characterSkillText);
      _bossStatsText = AppendString(GetBossStatsText(player), _bossStatsText);
    }
  }

  // Without this, the next serve would show the texts of the last rally again.
  void ForgetOldTexts() {
    if (!IsFresh(_scoresTimestamp)) {
      _adjustedScoreText.clear();
      _rawScoreText.clear();
    }
    if (!IsFresh(_swipeTimestamp)) _swipeText.clear();
  }

  // True if the opponent struck the ball.
  bool IsStruckByOpponent(const GameEntity& ball) const {
    // The owner's Id is matched to a player to learn whether he is remote. A ball whose owner
    // matches no player doesn't count as the opponent's.
    for (const GameEntity& player : _playerGroup)
      if (player.player().Id == ball.owner().Id) return player.isRemote();
    return false;
  }

  const match::GameEntity* IncomingBall(const GameEntity& player) const {
    // Takes the first ball that belongs to somebody else. Null is a normal answer, which the smash
    // text shows as no ball.
    for (const GameEntity& ball : _smash360BallGroup)
      if (ball.owner().Id != player.player().Id) return &ball;
    return nullptr;
  }

  bool IsFresh(double timestamp) const {
    // In the unit of Now. A stamp of 10 is fresh at 12.9 but no longer at 13. The initial stamps
    // of 0 count as fresh while Now is below 3.
    constexpr double messageShowTime = 3;
    return _contexts.time.Now - timestamp < messageShowTime;
  }

  // Returns all texts, the last one on top. Scores replace the remote configuration.
  std::string GetDebugString() const {
    using enum EnabledTextFlags;
    // Built from the bottom up, since AppendString puts its first argument above the second.
    // Changing the order of these steps changes the order on the screen.
    std::string text;
    if (DebugHUDView::Shows(RemoteConfigText)) text = _remoteConfigText;
    // Assigns instead of appending: this is what replaces the configuration, even when both score
    // texts are empty.
    if (DebugHUDView::Shows(AdjustedScore) && IsFresh(_scoresTimestamp))
      text = AppendString(_adjustedScoreText, _rawScoreText);
    if (DebugHUDView::Shows(SwipeText) && IsFresh(_swipeTimestamp)) text = AppendString(_swipeText, text);
    if (DebugHUDView::Shows(SignatureMove)) text = AppendString(_signatureMoveText, text);
    if (DebugHUDView::Shows(CharacterSkill)) text = AppendString(_characterSkillText, text);
    if (DebugHUDView::Shows(BossStats)) text = AppendString(_bossStatsText, text);
    // Stroke errors end up at the very top. They are switched on by their own component, not by a
    // flag of the view.
    for (const GameEntity& player : _strokeErrorGroup)
      if (player.randomPolarInputType().ShowDebug)
        text = AppendString(GetStrokeError(player.randomPolarInputType()), text);
    return text;
  }

  match::Contexts& _contexts;
  // Shared with other owners, but const, so the HUD can't change the configuration it shows.
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _debugHudGroup, _swipeGroup, _swipeTimeGroup, _ballGroup,
      _smash360BallGroup, _playerGroup, _strokeErrorGroup;
  const ecs::Group<match::InputEntity> _inputBallScoreTriggerGroup;
  const ecs::Group<match::GameStateEntity> _startRallyGroup;

  // Values of Now at the last swipe and at the last event that calls for scores, compared in
  // IsFresh.
  double _swipeTimestamp = 0, _scoresTimestamp = 0;
  std::string _swipeText, _adjustedScoreText, _rawScoreText, _remoteConfigText, _signatureMoveText,
      _characterSkillText, _bossStatsText;
};

}  // namespace

}  // namespace devtools

namespace presentation {

void RegisterDebugHudSystem(match::SystemRegistry& registry) {
  match::AddSystem<devtools::DebugHUDSystem>(registry);
}

}  // namespace presentation
