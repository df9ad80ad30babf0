#include "backend/events/player_league.h"

#include "backend/player_index.h"
#include "backend/wallet.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {
namespace {

constexpr const char *kLeague = "league", *kCalendar = "player_league";

const std::vector<metagame::LeagueInfoHolder>& Leagues(const Services& services) {
  return services.documents.Configs().LeaguesConfig->LeaguesInfo();
}

// Returns the number of the weakest inhabitant who is good enough for `all[league]`. For the lowest league
// that is the last of the population; the highest takes only as many as it has places. Returns 0 if `league`
// is past the highest.
int32_t LastIn(size_t league, const std::vector<metagame::LeagueInfoHolder>& all) {
  if (league >= all.size()) return 0;
  const double height = league == 0 ? 0 : double(league) / double(all.size() - 1);
  const double size = std::clamp(all.front().FullLeagueSize, 1, Population::kSize);
  return static_cast<int32_t>(Population::kSize * std::pow(size / Population::kSize, height));
}

// Returns `count` of the numbers below `end`, the lowest first. They are spread evenly, and a larger count only
// adds numbers.
std::vector<uint32_t> Sample(size_t count, uint32_t end) {
  std::vector<uint32_t> numbers(end);
  std::iota(numbers.begin(), numbers.end(), 0);
  constexpr uint32_t goldenRatio = 2'654'435'769;  // of the range of uint32_t; its multiples spread evenly
  std::ranges::sort(numbers, {}, [](uint32_t number) { return number * goldenRatio; });
  numbers.resize(std::min(count, numbers.size()));
  std::ranges::sort(numbers);
  return numbers;
}

}  // namespace

int64_t LeaguePoints(const Services& services, const char* kind, std::string_view descriptor, bool hasWon) {
  const json::Value matches = services.documents.Content("league_points").At(kind);
  for (const json::Value& match : matches.Items())
    if (match.At("matchDescriptor") == json::Value(descriptor))
      return match.At(hasWon ? "winner" : "loser").Int();
  return 0;
}

PlayerLeague::PlayerLeague(Player& player, Services& services)
    : _player(player),
      _services(services),
      _rules(services.documents.Content("leagues")),
      _league(player.data[kLeague]) {
  const auto& leagues = Leagues(services);
  const json::Value type = _league["type"], earnings = _league["earnings"];
  const bool isKnown =
      type.IsText() && std::ranges::count(leagues, type.Text(), &metagame::LeagueInfoHolder::Type);
  if (isKnown && _league.Contains("leaderboardId")) return;
  const std::string& first = isKnown ? type.Text() : leagues.at(0).Type;
  Enter(first, first);
  if (isKnown && earnings.IsNumber()) AddPoints(earnings.Int());  // new players may begin with some points
}

const metagame::LeagueInfoHolder& PlayerLeague::Info() const {
  return _services.documents.Configs().LeaguesConfig->GetLeagueInfo(_league.At("type").Text());
}

const std::string& PlayerLeague::EventLeague() const {
  return _services.documents.Configs().EventsConfig->GetLeagueInfoBySubleague(Type()).LeagueType;
}

CalendarEvent PlayerLeague::Week() const {
  return FindEvent(_services, kCalendar, _league.At("week").Int() - FindEvent(_services, kCalendar).number);
}

void PlayerLeague::Enter(const std::string& type, const std::string& highestType) {
  const int64_t week = FindEvent(_services, kCalendar).number;
  _league = json::Object({{"type", type}, {"maxLeagueType", highestType}, {"week", week}, {"earnings", 0}});
  const std::string board = type + "-" + std::to_string(week) + "-";
  const int32_t room = _services.players.Index().FirstGroupBelow(Info().FullLeagueSize, board);
  _league.Set("leaderboardId", board + std::to_string(room));
  _player.data.Set(kLeague, _league);
}

std::vector<PlayerLeague::Row> PlayerLeague::Rows() const {
  std::vector<Row> rows;
  std::map<std::string, json::Value> records =
      _services.players.Index().Group(_league["leaderboardId"].Text());
  records.try_emplace(_player.id, _league);  // the index forgets old groups
  for (const auto& [id, record] : records)
    rows.push_back({.earnings = record.At("earnings").Int(), .person = id});

  // Inhabitants of this league fill the rest. The second highest league also takes some from the highest, as
  // it would have too few.
  const auto& leagues = Leagues(_services);
  const int32_t size = std::clamp(Info().FullLeagueSize, 1, Population::kSize);
  const auto [first, last] = NumbersOf({&Type(), 1}, _services);
  const int32_t range = std::max(last - first + 1, size), step = range / size;
  const CalendarEvent week = Week();
  const double elapsed = std::clamp(
      double(_services.clock.Now() - week.start) / static_cast<double>(week.end - week.start), 0.0, 1.0);
  // The population's wins are worth as much as wins in the tour whose bags the league gives.
  const auto worthOfWin = [&](const metagame::LeagueInfoHolder& league) {
    const auto* const prize = league.RewardInfos.GetPositionsReward(1);
    return prize ? double(LeaguePoints(_services, "tour", prize->ChestTourId, true)) : 0;
  };
  const double growth = std::max(worthOfWin(Info()) / std::max(worthOfWin(leagues.front()), 1.0), 1.0);
  const double most = _rules.At("weeklyPoints").Real() * (1 + Info().Difficulty / 5.0) * growth * elapsed;
  const auto people = static_cast<int32_t>(rows.size());
  for (const uint32_t place : Sample(std::max(size - people, 0), size - 1)) {
    const int32_t number = std::max(last - range, 0) + 1 +
                           static_cast<int32_t>((week.number * 7 + int64_t{place} * step) % range);
    const double zeal = 1 - (place + 1.0) / size;  // few play much
    rows.push_back({.earnings = static_cast<int64_t>(most * zeal * zeal), .number = number});
  }
  std::ranges::stable_sort(rows, std::greater(), &Row::earnings);
  return rows;
}

const std::string& PlayerLeague::TypeOf(int32_t number, const Services& services) {
  const auto& leagues = Leagues(services);
  size_t league = 0;
  while (LastIn(league + 1, leagues) >= number) ++league;
  return leagues.at(league).Type;
}

Population::Numbers PlayerLeague::NumbersOf(std::span<const std::string> types, const Services& services) {
  const auto& leagues = Leagues(services);
  Population::Numbers numbers{Population::kSize, 0};
  for (size_t league = 0; league < leagues.size(); ++league) {
    if (!std::ranges::count(types, leagues[league].Type)) continue;
    numbers.first = std::min(numbers.first, LastIn(league + 1, leagues) + 1);
    numbers.last = std::max(numbers.last, LastIn(league, leagues));
  }
  return numbers;
}

int32_t PlayerLeague::Rank() const {
  const std::vector<Row> rows = Rows();
  return static_cast<int32_t>(std::ranges::find(rows, _player.id, &Row::person) - rows.begin()) + 1;
}

json::Value PlayerLeague::Answer() const {
  return json::Object({{"leaderboardId", _league["leaderboardId"]},
                       {"type", _league["type"]},
                       {"maxLeagueType", _league["maxLeagueType"]},
                       {"validUntil", Clock::ToText(Week().end)},
                       {"rank", Rank()}});
}

json::Value PlayerLeague::Ranking() const {
  json::Value players = json::Array();
  for (const Row& row : Rows()) {
    json::Value one =
        json::Object({{"earnings", row.earnings}, {"rank", static_cast<int64_t>(players.Size()) + 1}});
    if (!row.person.empty()) {
      const Player person = _services.players.Summary(row.person).value_or(Player());
      one.Set("publicId", row.person);
      for (const char* key : {"name", "providerUserPicURL"}) one.Set(key, json::ToText(person.data[key]));
    } else {
      const Population::Inhabitant inhabitant = _services.population.At(row.number);
      one.Set("publicId", inhabitant.id);
      one.Set("name", inhabitant.name);
    }
    players.Add(one);
  }
  const auto& leagues = Leagues(_services);
  const std::string& type = Info().Type;
  return json::Object({{"players", players},
                       {"up", type == leagues.back().Type ? json::Value(0) : _rules.At("up")},
                       {"down", type == leagues.front().Type ? json::Value(0) : _rules.At("down")}});
}

void PlayerLeague::AddPoints(int64_t points) {
  if (_services.clock.Now() < Week().end) {
    _league.Set("earnings", _league.At("earnings").Int() + points);
  } else {
    const json::Value week = FindEvent(_services, kCalendar).number, later = _league["later"];
    const int64_t before = later["week"] == week ? later.At("earnings").Int() : 0;
    _league.Set("later", json::Object({{"week", week}, {"earnings", before + points}}));
  }
  _player.data.Set(kLeague, _league);
}

json::Value PlayerLeague::Change() {
  const json::Value ranking = Ranking();
  if (_services.clock.Now() < Week().end) return ranking;
  const int32_t rank = Rank();
  // Prizes are for those who have played.
  if (const auto* prize = Info().RewardInfos.GetPositionsReward(rank);
      prize && _league.At("earnings").Int() > 0) {
    metagame::PackReward reward;
    reward.Chests = prize->Chests;
    reward.ChestsTour = prize->ChestTourId;
    Wallet(_player).Grant(_services, reward, "league");
  }

  const auto& leagues = Leagues(_services);
  auto next = std::ranges::find(leagues, Info().Type, &metagame::LeagueInfoHolder::Type);
  if (rank <= ranking["up"].Int())
    ++next;
  else if (rank > static_cast<int64_t>(ranking["players"].Size()) - ranking["down"].Int())
    --next;
  const auto highest =
      std::ranges::find(leagues, _league.At("maxLeagueType").Text(), &metagame::LeagueInfoHolder::Type);
  const json::Value later = _league["later"];
  Enter(next->Type, highest == leagues.end() ? next->Type : std::max(next, highest)->Type);
  if (later["week"] == _league["week"]) AddPoints(later.At("earnings").Int());
  return ranking;
}

}  // namespace backend
