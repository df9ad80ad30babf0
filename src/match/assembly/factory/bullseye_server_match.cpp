/*
 * Assembles a bullseye game on the server from configs, the back end's request and the player's
 * deck. One MatchBuild carries contexts, config and services through all steps. The state, ball,
 * target and players are created first, then the receive strategy, and last the systems that are
 * made from the finished build. The loop that comes back holds the contexts, two groups of systems
 * and the enricher that names the match in logs.
 */
#include "match/assembly/factory/bullseye_server_match.h"

#include "match/assembly/data/minigame_create_match_arg.h"
#include "match/assembly/factory/bullseye_player.h"
#include "match/assembly/factory/match_world.h"
#include "match/assembly/factory/server_match.h"
#include "match/bullseye/minigame_server.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"
#include "metagame/model/metagame_config_collection.h"
#include "platform/modules/enrichers.h"

namespace match {

namespace {

PlayerGameplayProfile CreateProfile(const BullseyeMatchSetup& setup,
                                    const metagame::ItemConfigCollection& items,
                                    const std::vector<std::string>& deck) {
  PlayerGameplayProfile profile;
  // Each id is looked up in the item configs for its type. The list keeps the order of the deck,
  // and SetupBullseyeProfile later swaps the id of a string in it.
  for (const std::string& id : deck)
    profile.EquippedItems.push_back({id, 0, items.GetItemConfig(id).MetagameInfo.Type});
  SetupBullseyeProfile(profile, setup, items);
  return profile;
}

void CreatePlayers(const PlayerGameplayProfile& profile, const metagame::MetagameConfigCollection& configs,
                   MatchBuild& build) {
  // A minigame has no MatchData, so CreateBasePlayer gets a default one. What it derives from the
  // tour there is then replaced by SetupBullseyePlayer, hence the nesting of the calls.
  SetupBullseyePlayer(CreateBasePlayer(profile, {}, configs, build));
  CreateBallMachine(build).AddBullseyeMachineBall(0);
}

}  // namespace

std::shared_ptr<ServerGameLoop> CreateBullseyeServerMatch(const ServerMatchContent& content,
                                                          const GameplayRemoteConfig& remoteConfig,
                                                          const MinigameCreateMatchArg& arg,
                                                          IMinigameServer& server) {
  const metagame::MetagameConfigCollection& configs = *content.Configs;
  const auto contexts = std::make_shared<RudaraContexts>(1.f, 0);
  contexts->time.FixedStep = remoteConfig.FixedDeltaTime;
  // The terrain is looked up by kBullseyeTour, the tour that SetupBullseyeProfile also writes into
  // the profile, so the two agree. The remote config is copied into the build.
  MatchBuild build{
      .Contexts = *contexts,
      .Config = std::make_shared<GameplayConfig>(
          content.Gameplay, remoteConfig, configs.TourConfig->GetTerrainTypeByTourId(kBullseyeTour),
          IntermissionParameters::Standard(remoteConfig.FixedDeltaTime)),
      .RemoteConfig = std::make_shared<GameplayRemoteConfig>(remoteConfig),
      .EntityCopy = std::make_shared<EntityCopyHandler>()};
  // A shared_ptr made from an empty owner points to `server` but never deletes it. The caller
  // keeps the ownership, which is why `server` must live longer than the loop.
  build.Services.Provide(std::shared_ptr<IMinigameServer>(std::shared_ptr<void>(), &server));

  // The setup is an object of this match's own, so the one in the shared content stays as it is
  // for other matches.
  const BullseyeMatchSetup& usual = content.Gameplay->Bullseye;
  const auto setup = std::make_shared<BullseyeMatchSetup>(
      arg.IsContinue ? usual.ContinueRules(arg.PremiumMultiplier, arg.ExtraRounds) : usual);
  const auto rules = CreatePracticeRules(build.Config->Court);
  GameStateEntity& state = contexts->gameState.CreateEntity();
  state.AddRules(rules);
  state.AddClock(0);
  state.AddNonFixedClock(0);
  state.AddCourtProperties(rules->GetCourtLimits());
  state.AddCourtTerrain(build.Config->Terrain);
  state.AddBullseyeMatchSetup(setup);
  // The request's score counts only for a continued game: with a Score of 120 the game starts at
  // 120 if IsContinue is set, and at 0 if not.
  state.AddBullseyeScore(arg.IsContinue ? arg.Score : 0);
  state.AddBullseyeTurn(0);
  // The count starts from turn 0, like the turn above, and uses this match's setup, so a continued
  // game counts its balls by the continued rules.
  state.AddBullseyeBallsLeft(setup->BallCountFrom(0));

  CreateBall(build);
  contexts->game.CreateEntity().AddBullseyeTarget(0, 0, 0);
  CreatePlayers(CreateProfile(*setup, *configs.ItemsConfig, arg.PlayerDeck), configs, build);

  // The strategy has to be in the build before MakeFeature takes it below. The two features are
  // arguments of one call, which C++ may evaluate in either order, so neither can rely on the
  // other being made first.
  build.ReceiveStrategy = ReceiveStrategyWrapper::Create(*content.Systems, build);
  return std::make_shared<ServerGameLoop>(
      contexts,
      content.Systems->MakeFeature("Bullseye Server", ServerFixedSystemsOf(ServerMatchKind::Bullseye), build),
      content.Systems->MakeFeature("BullseyeServerUpdateSystems", build),
      std::make_shared<platform::MatchInfoEnricher>(arg.MatchId, std::vector{arg.PlayerId},
                                                    "BullseyeGameServer"));
}

}  // namespace match
