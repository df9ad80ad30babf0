/*
 * Passes what players send on to the match screens, together with the score. Each Execute walks
 * every combination of emoji entity, screen, home player and score entity, so nothing is shown
 * while one of these groups is empty. The system only reads the entities: one that is still in the
 * emoji group at the next Execute is shown again.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/emoji_component.h"
#include "match/model/components/gameplay_view_controller_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/hud/i_gameplay_view_controller.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Shows what the players send each other.
class EmojiVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit EmojiVisualSystem(match::Contexts& contexts)
      : _emojis(contexts.game.GetGroup(G::Emoji)),
        _screens(contexts.game.GetGroup(G::GameplayViewController)),
        _homePlayers(contexts.game.GetGroup(G::AllOf(G::HomeTeam, G::Name, G::Team))),
        _scores(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules))) {}

  void Execute() override {
    for (const GameEntity& sender : _emojis)
      for (const GameEntity& screen : _screens)
        for (const GameEntity& home : _homePlayers)
          for (const GameStateEntity& state : _scores) {
            const std::string& id = sender.emoji().EmojiId;
            // A plain substring test, without a lookup. An id without "bubble" goes to ShowEmoji,
            // even if no such emoji exists.
            const bool isSpeech = id.find("bubble") != std::string::npos;
            // A pointer to a member function lets one call below serve both cases, so the two
            // methods must keep the same signature.
            const auto show =
                isSpeech ? &IGameplayViewController::ShowSpeech : &IGameplayViewController::ShowEmoji;
            // Analytics have always had the opponent's score first.
            const int32_t visitors = state.score().GetOpponentTeamScore(home.team().Team);
            // Both scores are seen from the home player's team, whoever the sender is. If home
            // leads 3 to 1, the screen gets 1, then 3.
            const int32_t own = state.score().GetTeamScore(home.team().Team);
            (*screen.gameplayViewController().View.*show)(sender.player().Id, id, visitors, own);
          }
  }

 private:
  const ecs::Group<match::GameEntity> _emojis, _screens, _homePlayers;
  const ecs::Group<match::GameStateEntity> _scores;
};

}  // namespace

void RegisterEmojiVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<EmojiVisualSystem>(registry);
}

}  // namespace presentation
