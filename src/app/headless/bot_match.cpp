#include "app/headless/bot_match.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "match/assembly/factory/server_match.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_entity.h"
#include "match/rules/bot/bot_config.h"
#include "match/rules/flow/flight_end.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/match_end.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/model/metagame_config_collection.h"

namespace app {

namespace {

// Remembers how the match ended.
class Listener : public core::Object, public match::IGameplayMatchServer {
 public:
  void SendStartGame() override {}
  void UploadReplay(const match::ReplayOutcome&) override {}
  void SendMatchEnd(match::MatchEnd end) override { result = std::move(end); }
  void SendReplayMatchEnd(const match::ReplayMatchEndedMessage&) override {}
  void SendMatchCancel() override { cancelled = true; }

  std::optional<match::MatchEnd> result;
  bool cancelled = false;
};

const match::ServerMatchContent& Content() {
  static const auto content = match::ServerMatchContent::Load(core::Folders::Content());
  return content;
}

const json::Value& Specification(const std::string& level) {
  return Content().Configs->BotsConfig->GetBotSpec(level);
}

match::PlayerGameplayProfile Player(int16_t id, match::Team team, const std::string& level) {
  match::PlayerGameplayProfile player;
  player.Id = id;
  player.PlayerId = match::PlayerGameplayProfile::BotId;
  player.Team = team;
  player.Name = "Bot " + std::to_string(id);
  player.BotSkill = level;
  player.AttributesWrapper = Content().Gameplay->Presets.GetBot(Specification(level));
  return player;
}

void Tell(std::ostream* out, bool asJson, const json::Value& event, const std::string& text) {
  if (out) *out << (asJson ? json::Write(event) : text) << '\n';
}

}  // namespace

BotMatchResult PlayBotMatch(const BotMatchOptions& options, std::ostream* out) {
  match::ServerMatch::Settings settings;
  settings.Match.Seed = options.Seed;
  settings.Match.MatchId = "bots-" + std::to_string(options.Seed);
  settings.Match.PointsToWinGame = options.Points;
  settings.Match.P1 = Player(1, match::Team::A, options.Level);
  settings.Match.P2 =
      Player(2, match::Team::B, options.OpponentLevel.empty() ? options.Level : options.OpponentLevel);
  for (const match::PlayerGameplayProfile* player : settings.Match.Profiles()) {
    settings.Bots.emplace_back(player->Id, match::ContentReader(Specification(player->BotSkill), "bots.json"))
        .StrokeConfig->PlayAgainstBot();
  }
  const auto listener = std::make_shared<Listener>();
  settings.Services.Provide<match::IGameplayMatchServer>(listener);

  match::ServerMatch game(Content(), std::move(settings));
  const auto& state = game.Contexts().gameState.GetGroup(match::GameStateMatcher::Score).Single().score();
  const auto decisions = game.Contexts().gameState.GetGroup(
      match::GameStateMatcher::AnyOf(match::GameStateMatcher::Point, match::GameStateMatcher::Fault));
  const auto flights = match::DecidingFlights(game.Contexts().timeout);
  BotMatchResult result;
  int32_t points = 0;
  bool wasDecided = false, isWinner = false;
  while (!listener->result && !listener->cancelled) {
    game.Loop().Step();
    core::DispatchQueue::Run();
    ++result.Ticks;
    if (!wasDecided && !decisions.IsEmpty()) {
      for (const match::TimeoutEntity& flight : flights) {
        isWinner = flight.isValidTrajectory();
        result.ServeFaults += flight.isService() && !isWinner;
      }
    }
    wasDecided = !decisions.IsEmpty();
    if (state.ScoreTeamA + state.ScoreTeamB == points) continue;
    points = state.ScoreTeamA + state.ScoreTeamB;
    const int32_t strokes = state.CurrentRallyLength;  // state.RallyLengths gets it after the intermission
    result.RallyLengths.push_back(strokes);
    result.Winners += isWinner;
    Tell(out, options.Json,
         json::Object({{"event", "point"},
                       {"score", json::Array({state.ScoreTeamA, state.ScoreTeamB})},
                       {"strokes", strokes},
                       {"decidedBy", isWinner ? "winner" : "error"}}),
         std::to_string(state.ScoreTeamA) + " : " + std::to_string(state.ScoreTeamB) + "   after " +
             std::to_string(strokes) + " strokes, by " + (isWinner ? "a winner" : "an error"));
  }

  result.Score1 = state.ScoreTeamA;
  result.Score2 = state.ScoreTeamB;
  if (!listener->cancelled) result.Winner = result.Score1 > result.Score2 ? 1 : 2;
  const std::string text = listener->cancelled
                               ? "The match was cancelled."
                               : "Bot " + std::to_string(result.Winner) + " wins " +
                                     std::to_string(std::max(result.Score1, result.Score2)) + " : " +
                                     std::to_string(std::min(result.Score1, result.Score2));
  Tell(out, options.Json,
       json::Object({{"event", "end"},
                     {"winner", result.Winner},
                     {"score", json::Array({result.Score1, result.Score2})}}),
       text);
  return result;
}

}  // namespace app
