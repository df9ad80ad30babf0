#include "match/assembly/local/local_match_factory.h"

#include "engine/core/date_time.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/model/item_config_collection.h"
#include "metagame/model/metagame_tour_configs.h"
#include "metagame/model/physics_aggregator.h"

namespace match {

PlayerGameplayProfile CreateLocalOpponent(const LocalMatchContent& content, const std::string& level) {
  PlayerGameplayProfile bot;
  bot.PlayerId = PlayerGameplayProfile::BotId;
  bot.Name = "opponent";
  bot.BotSkill = level;
  bot.AttributesWrapper =
      content.Server.Gameplay->Presets.Get(content.BotLevels->At(level).GetText("physics"));
  return bot;
}

std::shared_ptr<LocalMatch> CreateLocalMatch(const LocalMatchContent& content, LocalMatchOptions options) {
  LocalMatch::Settings settings;
  MatchData& match = settings.Match;
  match.Seed = options.Seed.value_or(static_cast<int32_t>(core::DateTime::Now().ticks));
  match.MatchId = std::move(options.MatchId);
  match.TourId = options.TourId;
  match.MatchType = "botMatch";
  match.PointsToWinGame = options.TourId == "Tour1" ? 5 : 7;
  match.LocalMatchOnly = true;

  match.P1 = std::move(options.Player);
  match.P1.Id = 1;
  match.P1.Team = Team::A;
  match.P1.AccessToken = match.P1.PlayerId;
  match.ServeType.Server = match.P1.PlayerId;
  if (!match.P1.AttributesWrapper.Physics)
    match.P1.AttributesWrapper =
        match.P1.EquippedItems.empty()
            ? content.Server.Gameplay->Presets.Get("average")
            : metagame::PhysicsAggregator(*content.Items).Aggregate(match.P1.EquippedItems);

  match.P2 = std::move(options.Opponent);
  match.P2.Id = 2;
  match.P2.Team = Team::B;
  settings.Bots.emplace_back(match.P2.Id, content.BotLevels->At(options.BotLevel));

  match.TimeScale = PhysicsAttributes::TimeScaleFactor(
      std::array{*match.P1.AttributesWrapper.Physics, *match.P2.AttributesWrapper.Physics});
  settings.Terrain = content.Tours->GetTerrainTypeByTourId(options.TourId);
  settings.Report = std::move(options.Report);
  return core::Make<LocalMatch>(content, std::move(settings));
}

}  // namespace match
