#include "backend/matches/match_deeds.h"

#include "metagame/model/metagame_config_collection.h"
#include "protos/match_ended.pb.h"

namespace backend {

std::vector<QuestDeed> DeedsOf(const protos::MatchEndedTeamPlayer& reported, bool hasWon, EndedMatchKind kind,
                               const Services& services) {
  if (kind == EndedMatchKind::AmongFriends) return {{"PlayFriendlyMatches"}};
  std::vector<QuestDeed> deeds{{"PlayMatches"}};
  const auto add = [&](bool hasHappened, std::string_view templateId, std::string about = {}) {
    if (hasHappened) deeds.push_back({templateId, std::move(about)});
  };
  add(hasWon, "WinMatches");
  add(kind == EndedMatchKind::ClubSlam, "PlayClubSlamMatches");
  add(kind == EndedMatchKind::Tournament, "PlayTournamentMatches");
  add(kind == EndedMatchKind::Tournament && hasWon, "WinTournamentMatches");
  const metagame::MetagameConfigCollection& configs = services.documents.Configs();
  if (kind == EndedMatchKind::Tour)
    add(hasWon, "WinMatchesInTour",
        std::to_string(configs.TourConfig->GetTourById(reported.tourid()).TourNumber));

  const metagame::ItemConfigCollection& cards = *configs.ItemsConfig;
  for (const protos::MatchEndedTeamPlayerItem& item : reported.items()) {
    const bool isSkin = configs.SkinsConfig->HasSkin(item.id());
    add(isSkin, "PlayMatchesWithSkin", item.id());
    add(isSkin && hasWon, "WinMatchesWithSkin", item.id());
    if (!cards.HasItem(item.id())) continue;
    const metagame::ItemConfig& card = cards.GetItemConfig(item.id());
    const std::string id(cards.ResolvePrimary(item.id()));  // a character's other form counts, too
    add(card.IsCharacter(), "PlayMatchesWithCharacter", id);
    add(card.IsCharacter() && hasWon, "WinMatchesWithCharacter", id);
    add(card.IsString(), "PlayMatchesWithString", id);
    add(card.IsString() && hasWon, "WinMatchesWithString", id);
  }
  for (const protos::MatchEndedBooster& booster : reported.boosters())
    add(booster.id() == metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId &&
            booster.amountconsumed() > 0,
        "UseEnergyDrinkInMatches");

  const protos::IndividualMatchStats& stats = reported.stats();
  const std::tuple<std::string_view, const char*, int32_t> counted[] = {
      {"ScorePointsWithStrokes", "serve", stats.serverwinner()},
      {"ScorePointsWithStrokes", "volley", stats.volleywinner()},
      {"ScorePointsWithStrokes", "backhand", stats.backhandwinner()},
      {"ScorePointsWithStrokes", "forehand", stats.forehandwinner()},
      {"WinRalliesWithStringSkill", "critical", stats.powerbuffwonrally()},
      {"WinRalliesWithStringSkill", "long_catch", stats.longcatchwonrally()},
      {"WinRalliesWithStringSkill", "quick_catch", stats.quickcatchwonrally()}};
  for (const auto& [templateId, about, count] : counted) deeds.push_back({templateId, about, count});
  return deeds;
}

}  // namespace backend
