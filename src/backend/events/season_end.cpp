#include "backend/events/season_end.h"

#include "engine/core/guard.h"

namespace backend {

SeasonEnd::SeasonEnd(Services& services, std::function<bool(const std::string& playerId)> isConnected)
    : _services(services), _isConnected(std::move(isConnected)) {}

void SeasonEnd::Update() {
  constexpr size_t atOnce = 20;
  // Players who load their game while the tour is off leave the season. So all are checked again afterwards.
  if (!GrandTourSeason::IsOn(_services)) return _season.reset();
  const GrandTourSeason season(_services);
  if (std::exchange(_season, season.Event().number) != season.Event().number)
    _reached = PlayerIndex::Place{std::numeric_limits<int64_t>::max(), ""};
  if (!_reached) return;
  const auto places = _services.players.Index().After(kTrophyBoard, *_reached, atOnce);
  const bool isLast = places.empty() || places.back().points <= season.TrophiesToOpen();
  _reached = isLast ? std::nullopt : std::optional(places.back());
  for (const PlayerIndex::Place& place : places) End(place.id, season);
}

void SeasonEnd::End(const std::string& playerId) {
  if (!playerId.empty() && GrandTourSeason::IsOn(_services)) End(playerId, GrandTourSeason(_services));
}

void SeasonEnd::End(const std::string& playerId, const GrandTourSeason& season) {
  if (_isConnected(playerId)) return;
  core::Guarded("Ending a player's season", [&] {
    _services.ChangeInBatch([&] {
      Player* const player = _services.players.Find(playerId);
      if (!player || player->data["grandTour"]["season"] == json::Value(season.Event().number) ||
          season.SurplusOf(*player) == 0)
        return true;
      // The season ends by the documents of the player's own game, so that they get the prizes that it has
      // shown. If that game knows no grand tour yet, the newest documents count.
      std::optional<Documents::Reading> reading(std::in_place, _services.documents,
                                                DocumentsVersionOf(*player));
      if (!GrandTourSeason::IsOn(_services)) reading.reset();
      GrandTour(*player, _services);
      return true;
    });
  });
}

}  // namespace backend
