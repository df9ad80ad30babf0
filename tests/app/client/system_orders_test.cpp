#include <gtest/gtest.h>

#include "app/client/client_matches.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/factory/client_systems.h"
#include "match/assembly/factory/server_systems.h"
#include "match/assembly/local/local_match.h"

namespace app {
namespace {

using Ids = std::set<match::SystemId>;

// Systems that no feature contains. Other systems or matches run them, except for EmojiSerializerSystem,
// which no match uses.
const Ids kRunByOthers = {
    "BullseyeServerUpdateSystems",   "EmojiSerializerSystem",   "FastForwardBallSystems",
    "FastForwardPlayerSystems",      "QuietStepSystems",        "ServerBallSimulationSystems",
    "ServerPlayerSimulationSystems", "ServerSimulationSystems", "SimulationSystems"};

TEST(SystemOrders, NameWhatIsRegistered) {
  Ids ordered = kRunByOthers, registered;
  const auto add = [&](const match::SystemRegistry& systems) {
    ordered.insert(systems.Members().begin(), systems.Members().end());
    registered.merge(systems.Registered());
  };
  add(ClientMatches()->Systems());
  add(*MatchContent().Server.Systems);
  const auto run = [&](const std::vector<match::SystemId>& list) {
    ordered.insert(list.begin(), list.end());
  };
  for (const core::EnumMember& kind : TableOf(match::ClientMatchKind()).Members()) {
    const auto& lists = match::ClientSystemListsOf(static_cast<match::ClientMatchKind>(kind.value));
    for (const auto* list : {&lists.Fixed, &lists.Update, &lists.LateUpdate, &lists.LateUpdatePostCamera})
      run(*list);
  }
  for (const core::EnumMember& kind : TableOf(match::ServerMatchKind()).Members())
    run(match::ServerFixedSystemsOf(static_cast<match::ServerMatchKind>(kind.value)));

  for (const match::SystemId id : ordered)
    EXPECT_TRUE(registered.contains(id)) << "no system is called " << id;
  for (const match::SystemId id : registered) EXPECT_TRUE(ordered.contains(id)) << "nothing runs " << id;
}

}  // namespace
}  // namespace app
