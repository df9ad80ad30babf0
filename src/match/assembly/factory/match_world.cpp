/*
 * Builds the rules and the entities that matches start from: game state, ball, ball machine and
 * players. Rules come first, because the state takes its court limits from them and the players'
 * starting positions depend on who serves. SetGameplayProfileInitialPositions writes those
 * positions into the profiles, and CreateBasePlayer then copies them into the entities. Areas such
 * as the inbounds area are separate entities in the game state context, tied to their player by
 * id.
 */
#include "match/assembly/factory/match_world.h"

#include "configuration/runtime_configuration.h"
#include "match/assembly/factory/signature_move.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/netcode/messages/signature_move_match_stats.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "metagame/model/items/item_attribute_helper.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

std::shared_ptr<Rules> CreateOnlineRules(const MatchData& match,
                                         std::shared_ptr<const RudaraCourtProperties> court,
                                         const core::Services& services) {
  const ServingPlayer p1{match.P1.Id, match.P1.Team}, p2{match.P2.Id, match.P2.Team};
  // The last player in `order` serves first.
  std::vector<ServingPlayer> order = {p1, p2};
  // If Server is P1's id, the order becomes {p2, p1}, so P1 is last. In other cases it stays {p1,
  // p2} with P2 last.
  if (match.ServeType.Server == match.P1.PlayerId) order = {p2, p1};

  // The first case that fits wins: a ServingPlayer service overrides football and ServeType, and
  // football overrides ServeType. The seed goes only to the football and random rules; a named
  // server needs none.
  std::unique_ptr<IServeRule> serveRule;
  if (const auto only = services.Find<ServingPlayer>())
    serveRule = std::make_unique<FixedServer>(only->Id, only->Team);
  else if (match.FootballGameplay)
    serveRule = std::make_unique<FootballLostPointServer>(match.Seed, 0, 0, order);
  else if (match.ServeType.Server)
    serveRule = std::make_unique<FixedAlternatedServer>(0, 0, 0, order);
  else
    serveRule = std::make_unique<RandomAlternatedServer>(match.Seed, 0, 0, 0, order);
  return std::make_shared<Rules>(
      match.PointsToWinGame, std::move(serveRule), std::make_unique<AdDeuceServeSideRule>(),
      std::make_unique<FixedCourtSideRule>(), std::move(court), match.IsAnyForfeitTypeAllowed());
}

std::shared_ptr<Rules> CreatePracticeRules(std::shared_ptr<const RudaraCourtProperties> court) {
  // The ball machine is player 2 on team B, so the serve is fixed to id 1 on team A.
  constexpr int16_t playerId = 1;
  return std::make_shared<Rules>(-1, std::make_unique<FixedServer>(playerId, Team::A),
                                 std::make_unique<AdDeuceServeSideRule>(),
                                 std::make_unique<FixedCourtSideRule>(), std::move(court), false);
}

GameStateEntity& CreateGameStateEntity(const MatchData& match, std::shared_ptr<Rules> rules,
                                       MatchBuild& build) {
  GameStateEntity& state = build.Contexts.gameState.CreateEntity();
  // This flag marks the match's state among the entities of this context. Sandbox resets and the
  // handler for failed replays look it up by its group; the area entities below are created
  // without the flag.
  state.isGameState(true);
  state.AddClock(0);
  // The limits are read before the next line moves `rules` away; swapped, this would dereference a
  // null pointer.
  state.AddCourtProperties(rules->GetCourtLimits());
  state.AddRules(std::move(rules));
  state.AddCourtTerrain(build.Config->Terrain);
  state.AddRallyCounter(0, 0);
  state.AddScore(0, 0, {}, {}, {}, {}, {}, 0);
  if (match.FootballGameplay) {
    const RudaraCourtProperties& court = *build.Config->Court;
    // The goal is centred on 0: one 4 wide spans -2 to 2. `pitch` is a copy, so shrinking it
    // leaves the court itself unchanged.
    const float halfGoal = court.FootballGoalSize() / 2;
    core::Rect pitch = court.CourtLimitsRect();
    pitch.height -= 2 * court.FootballGoalOffset();  // the far goal stands this far inside the court's limits
    state.AddFootballRules(std::make_shared<FootballGameplay>(*match.FootballGameplay),
                           std::make_shared<FootballCourt>(FootballCourt{pitch, {-halfGoal, halfGoal}}));
    state.AddFootballGoals(0, 0);
  }
  return state;
}

GameEntity& CreateBall(MatchBuild& build) {
  GameEntity& ball = build.Contexts.game.CreateEntity();
  ball.AddBall(0, 0, build.Config->Parameters.BallRadius());
  ball.AddBallScore(0, 0, 0, 0, 0, 0);
  ball.AddClock(0);
  return ball;
}

// The machine counts as a player of team B, so code that goes through all players meets it too.
GameEntity& CreateBallMachine(MatchBuild& build, core::Vector3 position) {
  constexpr core::Vector3 spawnPoint(0, 1.2f, 0);
  GameEntity& machine = build.Contexts.game.CreateEntity();
  machine.AddBallMachine(spawnPoint);
  machine.AddPosition(position);
  machine.AddInterpolation(0.2f);
  machine.AddPlayer(kBallMachineId, {});
  machine.AddTeam(Team::B);
  // The area is an entity of its own that refers to the machine by id. Its rectangle starts empty.
  GameStateEntity& inbounds = build.Contexts.gameState.CreateEntity();
  inbounds.AddInboundsArea(kBallMachineId);
  inbounds.AddRect({});
  return machine;
}

// Builds the entity from the profile in one pass; some components come only with certain configs
// or matches. Parts of `match` decide details: its seed goes into the attributes, its giant goes
// to P2, and its tour takes part in the test for beginners. There a human on Tour1 with 6 matches
// still passes under a polar error, but one with 7 doesn't.
GameEntity& CreateBasePlayer(const PlayerGameplayProfile& profile, const MatchData& match,
                             const metagame::MetagameConfigCollection& configs, MatchBuild& build) {
  GameEntity& player = build.Contexts.game.CreateEntity();
  player.AddClock(0);
  player.AddPosition(profile.P0_w);
  player.AddPlayer(profile.Id, {});
  player.AddTeam(profile.Team);
  player.AddPowerDump(true, false, false, false);
  player.AddBias(80, 5, 50);
  player.AddStrokeSeed(profile.Id);
  player.AddRallyPlayerStrokeCounter(0);
  // Copying the wrapper copies only the pointers in it. The four parts below are therefore cloned
  // before Apply puts them to use, and none of the four may be null, as each is dereferenced.
  AttributesWrapper attributes = profile.AttributesWrapper;
  // The match changes these: catch skills weaken with each use, giants shrink, and developers change stats.
  // Client and server may be in the same process, so each has its own copies.
  attributes.StringSkills = std::make_shared<SkillsAttributes>(attributes.StringSkills->Clone());
  attributes.CharacterSkills =
      std::make_shared<CharacterSkillsAttributes>(attributes.CharacterSkills->Clone());
  attributes.Physics = std::make_shared<PhysicsAttributes>(*attributes.Physics);
  attributes.DeckDependent = std::make_shared<DeckDependentAttributes>(*attributes.DeckDependent);
  attributes.Apply(player, build.Config->CharacterCurves, match.Seed);
  // A profile without a name still gets one, so the component is never empty.
  player.AddName(profile.Name.empty() ? "opponent" : profile.Name);

  // Each player gets two areas, found by the player's id: one for where balls count as in, one for
  // walking. Both rectangles start empty.
  GameStateEntity& inbounds = build.Contexts.gameState.CreateEntity();
  inbounds.AddInboundsArea(profile.Id);
  inbounds.AddRect({});
  GameStateEntity& walkArea = build.Contexts.gameState.CreateEntity();
  walkArea.AddWalkArea(profile.Id);
  walkArea.AddRect({});

  // Strokes miss their target by a random distance, usually a Gaussian one that grows with the swipe's speed.
  const configuration::IRuntimeConfiguration& configuration = build.Config->Configuration;
  // Several settings below only count under a polar error: the input component isn't added without
  // it, and the swipe speed multiplier and the intersection error flag stay off.
  const bool isPolar = configuration.Error() == configuration::ErrorType::PolarDisplacement;
  if (isPolar) player.AddRandomPolarInputType(configuration.ShowErrorDebugger(), 0, 0, 0, 0);
  // Both flags come from one setting, so at most one is on.
  player.isGaussianDistribution(configuration.ErrorDistribution() ==
                                configuration::ErrorDistributionType::Gaussian);
  player.isUniformDistribution(configuration.ErrorDistribution() ==
                               configuration::ErrorDistributionType::Uniform);
  player.isPolarErrorMultiplierWithSwipeSpeed(isPolar && configuration.ErrorMultiplierWithSwipeSpeed());
  player.isHandicappedReach(configuration.HandicappedReach());
  // Beginners get a PolarGaussianErrorStrokeIntersectionStrategy. In the mode SecondTry, it only draws other
  // random numbers: it doesn't move landing points into the court.
  player.isRandomPolarIntersectionError(isPolar && !profile.IsBot() && profile.NumberOfMatches <= 6 &&
                                        match.TourId == "Tour1");

  player.AddPlayerItems(profile.EquippedItems);
  player.AddBoosters(profile.Id, profile.Boosters);
  player.AddDeckPower(metagame::ItemAttributeHelper::GetDeckPower(profile.EquippedItems, *configs.ItemsConfig,
                                                                  *configs.AttributesConfig));
  AddSignatureMove(player, profile.SignatureMove, *configs.SignatureMovesConfig);
  // AddSignatureMove may have added the stats already, so this fills the gap only for a player
  // without them, in matches where moves can change.
  if (build.SignatureMovesMayChange && !player.hasSignatureMoveMatchStats())
    player.AddSignatureMoveMatchStats(std::make_shared<SignatureMoveMatchStats>(), 0);
  player.AddSwipeAssistConfig(std::make_shared<SwipeAssist>(profile.SwipeAssist));
  // Only P2 can be the giant. The id is compared because this method runs for each player with the
  // same `match`.
  if (match.Giant && profile.Id == match.P2.Id) {
    const BossModeGiantComponent& giant = *match.Giant;
    player.AddBossModeGiant(giant.InitialScale, giant.Targets, giant.InitialStats, giant.FinalStats,
                            giant.ServeHoldExtraSeconds, giant.MaxRallyTargets, 0, 0, 0, -1);
    // The shake level isn't among the arguments of AddBossModeGiant and is set on the new
    // component afterwards.
    player.bossModeGiant().ShakeLevel = giant.ShakeLevel;
  }
  return player;
}

SpeedDependentConstants CharacterConstantsOf(const metagame::MetagameConfigCollection& configs) {
  const auto& characters = configs.ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER);
  // front() on an empty list is undefined behaviour, so configs without characters give default
  // constants instead.
  if (characters.empty()) return {};
  const metagame::ConstantPhysicsItemInfo& body = characters.front()->GetConstantPhysics();
  return {.ResponseTimeK = body.ResponseTimeK,
          .UnableToSwingQuotaK = body.UnableToSwingQuotaK,
          .MinRecoverTimeK = body.MinRecoverTimeK,
          .MaxRecoverTimeK = body.MaxRecoverTimeK,
          .ReceiveTimeSurplusThresholdK = body.ReceiveTimeSurplusThresholdK,
          .MaxPenalizedHandicapTimeK = body.MaxPenalizedHandicapTimeK,
          .MaxScoreHandicapScorePenalty = body.MaxScoreHandicapScorePenalty};
}

// Both profiles need their team before this call, and `rules` must already know the first server.
// If team A serves first, the player of team A gets the server's place at 0-0 and the other the
// receiver's. A call after CreateBasePlayer would change the profile but not the entity's
// position.
void SetGameplayProfileInitialPositions(MatchData& match, const Rules& rules) {
  const Team serving = rules.GetFirstServerTeam();
  for (PlayerGameplayProfile* profile : {&match.P1, &match.P2})
    profile->P0_w = profile->Team == serving ? rules.GetServerPosition(0, 0, profile->Team)
                                             : rules.GetServeReceiverPosition(0, 0, profile->Team);
}

}  // namespace match
