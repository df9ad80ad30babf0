#include "foundation/client/events/scriptable_event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/gameplay_scores_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/score_visual_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/effects/score_visual.h"
#include "presentation/hud/gameplay_interfaces.h"
#include "ui/kit/localization/localizer.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Keeps the score on the screen and the one in the arena in step with the match.
class GameplayScoresSystem : public ecs::IExecuteSystem {
 public:
  explicit GameplayScoresSystem(match::Contexts& contexts)
      : _huds(contexts.game.GetGroup(G::GameplayScoresVisual)),
        _homePlayers(contexts.game.GetGroup(G::AllOf(G::HomeTeam, G::Name, G::Team))),
        _boards(contexts.game.GetGroup(G::ScoreVisual)),
        _rules(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules))),
        _rallyStarts(contexts.gameState.GetGroup(S::StartRally)),
        _points(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Point, S::Intermission))),
        _endGames(contexts.gameState.GetGroup(S::EndGame)),
        _corrections(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Score, S::UpdateScore))),
        _advantage(ui::Localizer::Localize("advantage_initials_label").Text) {}

  void Execute() override {
    const bool isPlaying = !_rules.IsEmpty() && !_homePlayers.IsEmpty();
    if (isPlaying && !_points.IsEmpty())
      CelebratePoint();  // first, so that nothing shows the new score before its announcement does
    if (isPlaying) CorrectScores();
    for (GameStateEntity& state : _corrections) state.isUpdateScore(false);
    if (!isPlaying) return;
    if (!_rallyStarts.IsEmpty() || !_hasShown) StartRally();  // players who reconnect find a rally under way
    if (_endGames.IsEmpty()) return;
    UpdateCourtVisualScoreBoard();
    for (GameEntity& hud : _huds) hud.gameplayScoresVisual().Interface->HideChangeScoreView();
  }

 private:
  struct Points {
    int32_t home = 0, visitor = 0;
  };
  Points CurrentPoints() const {
    const auto& score = _rules.Single().score();
    const match::Team team = _homePlayers.Single().team().Team;
    return {score.GetTeamScore(team), score.GetOpponentTeamScore(team)};
  }

  // Updates the score on the screen.
  void ShowScores() const {
    const auto [home, visitor] = CurrentPoints();
    const int32_t goal = _rules.Single().rules().Rules->PointsToWinGame();
    const auto text = [&](int32_t own, int32_t other) {
      return own == goal && other == goal - 1 ? _advantage : std::to_string(own);
    };
    for (GameEntity& hud : _huds)
      hud.gameplayScoresVisual().Interface->SetupScore(text(home, visitor), text(visitor, home));
  }

  void UpdateCourtVisualScoreBoard() const {
    const auto [home, visitor] = CurrentPoints();
    // The boards stop at the winning score, as the match's result does.
    const int32_t most = _rules.Single().rules().Rules->PointsToWinGame();
    for (GameEntity& board : _boards) {
      board.scoreVisual().Visual->SetHomeScore(std::min(home, most));
      board.scoreVisual().Visual->SetOpponentScore(std::min(visitor, most));
    }
  }

  // Corrects the score if the server's differs, and tells the advertising boards, which depend on it.
  void CorrectScores() {
    if (_corrections.IsEmpty()) return;
    const auto& state = _rules.Single();
    // Once the game is won, the match's result shows the score.
    if (!state.score().IsGame(state.rules().Rules->PointsToWinGame())) ShowScores();
    if (_points.IsEmpty()) UpdateCourtVisualScoreBoard();
    foundation::ScriptableEventInstance("ResyncInGameAdsEvent").Instance->Raise();
  }

  int32_t FindServer() const {
    // Two entities may say who serves: the match's state and the client's copy of it. Either will do.
    for (const GameStateEntity& state : _rallyStarts) return state.startRally().ServerId;
    // Only a fallback: the rules go by earlier points, which players who have reconnected may have missed.
    const auto& score = _rules.Single().score();
    return _rules.Single().rules().Rules->GetServer(score.ScoreTeamA, score.ScoreTeamB);
  }

  void StartRally() {
    _hasShown = true;
    const int32_t server = FindServer();
    for (GameEntity& hud : _huds)
      hud.gameplayScoresVisual().Interface->SetService(server == _homePlayers.Single().player().Id);
    ShowScores();
    UpdateCourtVisualScoreBoard();
  }

  // Called in every step of the pause between points. The screen shows the point once.
  void CelebratePoint() {
    const auto& state = _rules.Single();
    if (state.score().IsGame(state.rules().Rules->PointsToWinGame())) return;
    const auto [home, visitor] = CurrentPoints();
    for (const GameStateEntity& entity : _points) {
      const auto& point = entity.point();
      const bool isHome = point.ScoringTeam == _homePlayers.Single().team().Team;
      for (GameEntity& hud : _huds) {
        const auto& screen = hud.gameplayScoresVisual().Interface;
        if (isHome)
          screen->SetupHomeScore(std::to_string(home), std::to_string(visitor), point.IsFootballGoal);
        else
          screen->SetupOpponentScore(std::to_string(home), std::to_string(visitor), point.IsFootballGoal);
      }
      for (GameEntity& board : _boards) board.scoreVisual().Visual->ResetBallSpeed();
    }
  }

  const ecs::Group<match::GameEntity> _huds, _homePlayers, _boards;
  const ecs::Group<match::GameStateEntity> _rules, _rallyStarts, _points, _endGames, _corrections;
  const std::string _advantage;
  bool _hasShown = false;
};

}  // namespace

void RegisterGameplayScoresSystem(match::SystemRegistry& registry) {
  match::AddSystem<GameplayScoresSystem>(registry);
}

}  // namespace presentation
