#include "backend/events/grand_tour.h"

#include <ranges>

#include "backend/characters.h"
#include "backend/player_index.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/seasons/trophy_road.h"

namespace backend {

using foundation::TarrowCodes;

constexpr const char *kGrandTour = "GrandTour", *kRecord = "grandTour";
// By the end of a season, inhabitants of the Population have won this share of their trophies above the
// number that opens the grand tour.
constexpr double kPopulationShare = 0.2;

// The season

GrandTourSeason::GrandTourSeason(Services& services, int64_t cyclesAhead)
    : _services(services),
      _event(FindEvent(services, "grand_tour", cyclesAhead)),
      _trophiesToOpen(services.documents.Configs().TourConfig->GetTourById(kGrandTour).MinTrophies) {
  const auto length = static_cast<double>(_event.end - _event.start);
  _elapsed = std::clamp(static_cast<double>(services.clock.Now() - _event.start) / length, 0.0, 1.0);
}

bool GrandTourSeason::IsOn(const Services& services) {
  return services.documents.Settings().GrandTourConfiguration.Enabled;
}

bool GrandTourSeason::LetsPlayersChooseStar(const Services& services) {
  return IsOn(services) && services.documents.Content("grand_tour").At("starChampionChangeLimit").Int() > 0;
}

int64_t GrandTourSeason::TrophiesOf(const Player& player) const {
  const json::Value& record = player.data[kRecord];
  if (record.IsObject() && record["season"] != json::Value(_event.number)) {
    const json::Value& previous = record["previous"];
    return previous["id"] == json::Value(_event.id) ? previous.At("trophies").Int() : 0;
  }
  return SurplusOf(player);
}

int64_t GrandTourSeason::SurplusOf(const Player& player) const {
  int64_t sum = 0;
  const json::Value characters = Characters::Of(player);
  for (const auto& [id, character] : characters.Members())
    if (character["trophies"].IsNumber())
      sum += std::max<int64_t>(character["trophies"].Int() - _trophiesToOpen, 0);
  return sum;
}

int64_t GrandTourSeason::TrophiesOf(int32_t inhabitant) const {
  const auto beyond = static_cast<double>(Population::TrophiesOf(inhabitant) - _trophiesToOpen);
  return std::max<int64_t>(std::llround(beyond * kPopulationShare * _elapsed), 0);
}

int32_t GrandTourSeason::CountAbove(int64_t trophies) const {
  const auto numbers = std::views::iota(1, Population::kSize + 1);
  return *std::ranges::partition_point(numbers, [&](int32_t number) {
    return TrophiesOf(number) > trophies;
  }) - 1;
}

int32_t GrandTourSeason::RankOf(const Player& player) const {
  const int64_t trophies = TrophiesOf(player);
  const int64_t people =
      _services.players.Index().CountBefore(GrandTourBoard(_event.number), {trophies, player.id});
  return 1 + static_cast<int32_t>(people) + CountAbove(trophies);
}

json::Value GrandTourSeason::Markers() const {
  const json::Value rules = _services.documents.Content("grand_tour");
  json::Value markers = json::Array();
  for (json::Value marker : rules.At("markers").Items()) {
    const auto number = static_cast<int64_t>(markers.Size()) + 1;
    marker.Set("UID", _event.id + "-" + std::to_string(number));
    marker.Set("markerID", number);
    marker.Set("type", "reward");
    marker.Set("tourID", kGrandTour);
    markers.Add(std::move(marker));
  }
  return markers;
}

// A player

static std::string ClaimOf(const json::Value& marker) { return "trophyRoad/" + marker["UID"].Text(); }

// Claims all markers of a season that the player has reached. Returns their prizes, as entries for
// Wallet::Grant.
static json::Value ClaimReached(const GrandTourSeason& season, int64_t maxTrophies, Wallet& wallet,
                                const Clock& clock) {
  json::Value prizes = json::Array();
  const json::Value markers = season.Markers();
  for (const json::Value& marker : markers.Items()) {
    if (WhyNotClaim(marker, maxTrophies, wallet, clock) || wallet.HasClaimed(ClaimOf(marker))) continue;
    wallet.Claim(ClaimOf(marker));
    const json::Value its = PrizesOf(marker);
    for (const json::Value& prize : its.Items()) prizes.Add(prize);
  }
  return prizes;
}

GrandTour::GrandTour(Player& player, Services& services)
    : _player(player), _services(services), _season(services), _record(player.data[kRecord]) {
  if (!_record.IsObject())
    _record = json::Object({{"season", _season.Event().number}, {"starChampionChanges", 0}});
  else if (_record.At("season").Int() < _season.Event().number)
    EndSeason();
  UpdateTrophies();
}

void GrandTour::EndSeason() {
  const GrandTourSeason ended(_services, _record.At("season").Int() - _season.Event().number);
  Wallet wallet(_player);
  json::Value record = json::Object({{"season", _season.Event().number}, {"starChampionChanges", 0}});
  json::Value prizes = _record["prizes"], bags = json::Array();
  if (wallet.HasOpenedGrandTour(_services)) {
    // Players who were away for more than a season still see how their last one ended.
    const bool keepsFormer = _record.At("maxTrophies").Int() == 0 && _record["previous"].IsObject();
    record.Set("previous", keepsFormer ? _record["previous"] : Describe(ended));
    const json::Value reached = ClaimReached(ended, _record.At("maxTrophies").Int(), wallet, _services.clock);
    if (reached.Size() > 0 && !prizes.IsArray()) prizes = json::Array();
    for (const json::Value& prize : reached.Items())
      (prize["id"].Text().starts_with("match::") ? bags : prizes).Add(prize);
    wallet.Grant(_services, bags, "trophyRoad");
    wallet.CapTrophies(ended.TrophiesToOpen());
  }
  if (prizes.IsArray()) record.Set("prizes", prizes);
  _record = std::move(record);
}

void GrandTour::Leave(Player& player, Services& services) {
  const json::Value record = player.data[kRecord];
  if (!record.IsObject()) return;
  const GrandTourSeason season(services,
                               record.At("season").Int() - GrandTourSeason(services).Event().number);
  Wallet wallet(player);
  if (record["prizes"].IsArray()) wallet.Grant(services, record["prizes"], "trophyRoad");
  const json::Value reached = ClaimReached(season, record.At("maxTrophies").Int(), wallet, services.clock);
  wallet.Grant(services, reached, "trophyRoad");
  player.data.Remove(kRecord);
}

void GrandTour::UpdateTrophies() {
  const json::Value& most = _record["maxTrophies"];
  const int64_t trophies = _season.TrophiesOf(_player);
  _record.Set("trophies", trophies);  // for the ranking
  _record.Set("maxTrophies", std::max(most.IsNumber() ? most.Int() : 0, trophies));
  Save();
}

// Returns the looks of seasons. Operators' older documents only have names.
static json::Value LooksOfSeasons(const json::Value& rules) {
  if (rules.Contains("seasons") || !rules.Contains("names")) return rules.At("seasons");
  json::Value seasons = json::Array();
  for (const json::Value& name : rules["names"].Items())
    seasons.Add(json::Object({{"localizationKey", name.Text()}}));
  return seasons;
}

json::Value GrandTour::Describe(const GrandTourSeason& season) const {
  const CalendarEvent& event = season.Event();
  const json::Value rules = _services.documents.Content("grand_tour");
  const json::Value seasons = LooksOfSeasons(rules);
  json::Value look = json::Object(
      {{"assetBundleName", ""}, {"assetName", ""}, {"tourAsset", ""}, {"seasonNumber", event.number}});
  for (const auto& [key, value] : event.PickByTurn(seasons).Members()) look.Set(key, value);
  return json::Object({{"name", event.id},
                       {"id", event.id},
                       {"ongoing", _services.clock.Now() < event.end},
                       {"separateGrandTour", true},
                       {"trophies", season.TrophiesOf(_player)},
                       {"maxTrophiesAchieved", _record["maxTrophies"]},
                       {"ranking", season.RankOf(_player)},
                       {"endTime", Clock::ToText(event.end)},
                       {"minTrophiesToReset", season.TrophiesToOpen()},
                       {"starChampionChangeCount", _record["starChampionChanges"]},
                       {"starChampionChangeLimit", rules.At("starChampionChangeLimit")},
                       {"grandTourCustomization", look}});
}

json::Value GrandTour::Current() const {
  json::Value answer = Describe(_season), markers = json::Array();
  const json::Value all = _season.Markers();
  for (json::Value marker : all.Items()) {
    marker.Set("isClaimed", Wallet(_player).HasClaimed(ClaimOf(marker)));
    markers.Add(std::move(marker));
  }
  answer.Set("markers", markers);
  return answer;
}

json::Value GrandTour::TakePrizes() {
  const json::Value prizes = _record["prizes"];
  if (prizes.IsNull()) return {};
  _record.Remove("prizes");
  _record.Set("given", Wallet(_player).Grant(_services, prizes, "trophyRoad"));
  Save();
  return GivenPrizes();
}

void GrandTour::ForgetGivenPrizes() {
  if (!_record.Contains("given")) return;
  _record.Remove("given");
  Save();
}

json::Value GrandTour::Claim(const json::Value& markerId, const json::Value& seasonId) {
  const json::Value markers = _season.Markers();
  const auto marker = std::ranges::find_if(
      markers.Items(), [&](const json::Value& marker) { return marker["UID"] == markerId; });
  if (marker == markers.Items().end() || seasonId != json::Value(_season.Event().id))
    throw Refusal(TarrowCodes::NotFound, "there is no such marker in this season");
  Wallet wallet(_player);
  if (const char* reason = WhyNotClaim(*marker, _record["maxTrophies"].Int(), wallet, _services.clock))
    throw Refusal(TarrowCodes::Forbidden, reason);
  wallet.Claim(ClaimOf(*marker));
  return wallet.Grant(_services, PrizesOf(*marker), "trophyRoad");
}

void GrandTour::CountStarChampionChange() {
  const auto& settings = _services.documents.Settings().TrophiesPerChampionConfiguration;
  if (!settings.ChangeStarChampionEnabled ||
      !Wallet(_player).HasReached(settings.MinTourChangeStarChampion, _services))
    throw Refusal(TarrowCodes::Forbidden, "you can't choose your star champion yet");
  const int64_t changes = _record.At("starChampionChanges").Int();
  if (changes >= _services.documents.Content("grand_tour").At("starChampionChangeLimit").Int())
    throw Refusal(TarrowCodes::Forbidden, "the star champion can't change again in this season");
  _record.Set("starChampionChanges", changes + 1);
  Save();
}

const char* WhyNotClaim(const json::Value& marker, int64_t trophies, const Wallet& wallet,
                        const Clock& clock) {
  if (marker["trophyCount"].Int() > trophies) return "not enough trophies";
  return marker["isPremium"] == json::Value(true) && !wallet.HasPremium(clock) ? "only for subscribers"
                                                                               : nullptr;
}

json::Value PrizesOf(const json::Value& marker) {
  const auto prizes = json::Read<metagame::PrizesSpec>(marker["rewards"], json::Lenient, "trophy road");
  json::Value entries = json::Array();
  for (const auto& [id, quantity] : prizes.GetRewardAndMaxAmountValuePairs())
    entries.Add(json::Object({{"id", id}, {"quantity", quantity}}));
  return entries;
}

}  // namespace backend
