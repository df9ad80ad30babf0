#include "metagame/events/mini_game_memory.h"

#include "engine/core/engine_test.h"
#include "engine/core/preferences.h"

namespace metagame {
namespace {

using MiniGameMemory = core::EngineTest;

TEST_F(MiniGameMemory, OutlivesTheProgram) {
  MinigamePendingXPHelper::ClearEventPendingXP("week");
  MinigamePendingXPHelper::IncrementEventPendingXP("week", 40);
  MinigamePendingXPHelper::IncrementEventPendingXP("week", 60);
  MiniGameHelpers::SetRejoinMinigameMatch("pop_a_barrel", true);
  MiniGameHelpers::SetRejoinMinigameMatch("free_kick", false);
  core::Preferences::Flush();
  core::Preferences::Reload();
  EXPECT_EQ(MinigamePendingXPHelper::GetEventPendingXP("week"), 100);
  EXPECT_EQ(MinigamePendingXPHelper::GetEventPendingXP("another"), 0);
  EXPECT_TRUE(MiniGameHelpers::CanRejoinMinigameMatch("pop_a_barrel"));
  EXPECT_FALSE(MiniGameHelpers::CanRejoinMinigameMatch("free_kick"));
}

}  // namespace
}  // namespace metagame
