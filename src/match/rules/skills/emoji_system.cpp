#include "engine/core/error.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/emoji_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/systems/add_system.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace match {

namespace {

// Players show the emoji they have sent, for one step.
class EmojiSystem : public ecs::IExecuteSystem {
 public:
  explicit EmojiSystem(Contexts& contexts)
      : _contexts(contexts),
        // The server simulates one player at a time. The others must keep emojis that haven't been sent yet.
        _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clockable))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      if (player.hasEmoji()) player.RemoveEmoji();
      for (const InputEntity& input : _contexts.input.GetEntitiesWithEmojiInput(player.player().Id)) {
        if (input.isWaiting()) continue;  // for a later step
        if (player.hasEmoji())
          platform::ObservabilityToolsWrapper::RecordException(
              core::Error("More than one input entity with EmojiInput captured"));
        player.ReplaceEmoji(true, input.emojiInput().EmojiId);
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterEmojiSystem(SystemRegistry& registry) { AddSystem<EmojiSystem>(registry); }

}  // namespace match
