#include "match/assembly/factory/signature_move.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "foundation/values/string_extensions.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/model/components/deck_power_component.h"
#include "match/model/components/signature_move_match_stats_component.h"
#include "match/model/components/sniper_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {
namespace {

// One move of each type, named after it.
metagame::MetagameSignatureMovesConfig AllMoves() {
  json::Value content = json::Object();
  for (const core::EnumMember& type : core::Members<SignatureMoveType>())
    content.Set(std::string(type.name),
                json::Parse(R"({"metagame": {"type": )" + std::to_string(type.value) +
                            R"(, "characterItemID": ")" + std::string(type.name) + R"("}, "physics": [{}, {
      "maxStack": 4.5, "maxPointsDifference": 3, "numberOfRallies": 2, "innerLineStackValue": 7}],
      "metadata": {"dynamicCourtTargets": [{"scale": 2}]}})"));
  metagame::MetagameSignatureMovesConfig moves;
  moves.UpdateConfig(json::Object({{"content", content}}));
  return moves;
}

TEST(SignatureMoveTest, PlayersGetTheComponentOfTheirMove) {
  const auto moves = AllMoves();
  RudaraContexts contexts(1);
  const std::map<std::string_view, int32_t> highest = {
      {"CantKeepUp", 4}, {"CantTouchThis", 4}, {"BackOnMyFeet", 3}, {"PutOnAShow", 2},  {"OneHitOnePoint", 3},
      {"Hotshot", 3},    {"Relentless", 3},    {"Resilient", 3},    {"Unstoppable", 3}, {"Focused", 4},
      {"Sniper", 4},     {"NetRusher", 3},     {"EdgeStriker", 4},  {"TheBastion", 4},  {"TheRockstar", 4}};
  const auto& names = GameComponentsLookup::componentNames;
  for (const core::EnumMember& type : core::Members<SignatureMoveType>()) {
    GameEntity& player = contexts.game.CreateEntity();
    const ServerSignatureMove move{std::string(type.name), 1};
    if (type.value == 0) {
      EXPECT_THROW(AddSignatureMove(player, move, moves), core::OutOfRange);
      continue;
    }
    AddSignatureMove(player, move, moves);
    const auto component = std::ranges::find(names, type.name) - names.begin();
    EXPECT_TRUE(player.Has(static_cast<uint32_t>(component))) << type.name;
    const auto found = highest.find(type.name);
    EXPECT_EQ(player.signatureMoveMatchStats().MaxStack, found == highest.end() ? 1 : found->second)
        << type.name;
  }

  const auto holderOf = [&](ecs::Holding<GameEntity> move) -> GameEntity& {
    return contexts.game.GetGroup(move).Single();
  };
  EXPECT_EQ(holderOf(GameMatcher::Sniper).sniper().InnerLineStackValue, 7);
  EXPECT_EQ(holderOf(GameMatcher::TheTiger).theTiger().TargetPositions->size(), 1);

  GameEntity& player = contexts.game.CreateEntity();
  AddSignatureMove(player, {}, moves);
  AddSignatureMove(player, {std::string(foundation::kEmptyUuid), 0}, moves);
  EXPECT_FALSE(player.hasSignatureMoveMatchStats());
}

// A move's peak is reported as a share of MaxStack, so no move may leave it at 0.
TEST(SignatureMoveTest, EveryShippedMoveSaysHowFarItBuildsUp) {
  const metagame::MetagameSignatureMovesConfig& moves =
      *testing::MatchContent().Configs->SignatureMovesConfig;
  RudaraContexts contexts(1);
  for (const auto& [id, move] : moves.SignatureMoveCollection()) {
    GameEntity& player = contexts.game.CreateEntity();
    AddSignatureMove(player, {id, 0}, moves);
    EXPECT_GT(player.signatureMoveMatchStats().MaxStack, 0) << move.Name;
  }
}

TEST(SignatureMoveTest, MatchesKnowWhatTheirPlayersBring) {
  ServerMatch::Settings settings;
  settings.Match.P1.Id = 1;
  settings.Match.P2.Id = 2;
  for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2})
    player->AttributesWrapper = testing::MatchContent().Gameplay->Presets.Get("average");
  const auto& [id, move] =
      *testing::MatchContent().Configs->SignatureMovesConfig->SignatureMoveCollection().begin();
  settings.Match.P1.SignatureMove = {id, move.GetMaxLevel()};
  settings.Match.P1.EquippedItems = {{move.CharacterItemId, 3, ItemType::CHARACTER}};
  settings.Services.Provide<IGameplayMatchServer>(std::make_shared<testing::MatchEndListener>());
  const ServerMatch match(testing::MatchContent(), std::move(settings));
  const GameEntity& one = match.Contexts().game.GetEntitiesWithPlayer(1).Single();
  const GameEntity& two = match.Contexts().game.GetEntitiesWithPlayer(2).Single();
  EXPECT_TRUE(one.hasSignatureMoveMatchStats() && !two.hasSignatureMoveMatchStats());
  EXPECT_GT(one.deckPower().DeckPower, 0);
  EXPECT_EQ(two.deckPower().DeckPower, 0);
}

}  // namespace
}  // namespace match
