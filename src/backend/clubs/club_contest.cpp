#include "backend/clubs/club_contest.h"

#include <ranges>

#include "engine/core/fields.h"
#include "engine/core/random.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

struct Record {  // in a club's file
  int64_t week = 0;
  std::map<std::string, int64_t> points;  // by member
  std::optional<ClubContest::Result> result;

  int64_t Sum() const {
    int64_t sum = 0;
    for (const auto& [member, won] : points) sum += won;
    return sum;
  }
};

}  // namespace
}  // namespace backend

FIELDS(backend::ClubContest::Result, {"week", &R::week}, {"points", &R::points}, {"rank", &R::rank},
       {"groupSize", &R::groupSize}, {"division", &R::division}, {"nextDivision", &R::nextDivision},
       {"winnerName", &R::winnerName}, {"winnerBadge", &R::winnerBadge}, {"isPromoted", &R::isPromoted},
       {"isDemoted", &R::isDemoted})
FIELDS(backend::Record, {"week", &R::week}, {"points", &R::points}, {"result", &R::result})

namespace backend {
namespace {

const char* KeyOf(ContestKind kind) { return kind == ContestKind::League ? "league" : "slam"; }

Record ReadRecord(const json::Value& file, ContestKind kind) {
  const json::Value record = file.IsObject() ? file[KeyOf(kind)] : json::Value();
  return record.IsObject() ? json::Read<Record>(record, json::Lenient, "contest") : Record();
}

int32_t OrderOf(const std::string& division, const Services& services) {
  const auto& divisions = services.documents.Configs().ClubLeagueConfig->OrderedLeagues;
  const auto found = std::ranges::find(divisions, division, &metagame::ClubLeagueDivisionSpec::Division);
  return found == divisions.end() ? 0 : static_cast<int32_t>(found - divisions.begin());
}

void Rank(std::vector<ClubContest::Row>& rows) {
  std::ranges::stable_sort(rows, std::greater(), &ClubContest::Row::points);
  for (size_t i = 0; i < rows.size(); ++i) rows[i].rank = static_cast<int32_t>(i) + 1;
}

}  // namespace

ContestWeek ContestWeek::At(int64_t now) {
  constexpr int64_t firstMonday = 1'736'121'600;  // 2025-01-06
  const int64_t index = std::max<int64_t>(now - firstMonday, 0) / kSeconds;
  return {index % 2 == 0 ? ContestKind::League : ContestKind::Slam, firstMonday + index * kSeconds};
}

ContestWeek ContestWeek::Next(ContestKind kind, int64_t now) {
  const ContestWeek week = At(now);
  return week.kind == kind ? week : ContestWeek{kind, week.End()};
}

ClubContest::ClubContest(Services& services, ContestKind kind, metagame::Club club)
    : _services(services), _club(std::move(club)), _week(ContestWeek::Next(kind, services.clock.Now())) {
  const json::Value file = _services.clubs.Find(_club.Id);
  if (file.IsNull()) return;  // nobody's
  Record record = ReadRecord(file, kind);
  _pointsWeek = record.week;
  _points = std::move(record.points);
  _result = std::move(record.result);
  if (_pointsWeek != _week.start) Settle();
}

void ClubContest::Settle() {
  if (_pointsWeek > 0) {
    const auto& divisions = _services.documents.Configs().ClubLeagueConfig->OrderedLeagues;
    const auto division =
        std::ranges::find(divisions, _club.Division, &metagame::ClubLeagueDivisionSpec::Division);
    const std::vector<Row> rows = StandingsAt(_pointsWeek, _pointsWeek + ContestWeek::kSeconds);
    const Row own = *std::ranges::find(rows, _club.Id, &Row::id);
    Result result{.week = _pointsWeek,
                  .points = own.points,
                  .rank = own.rank,
                  .groupSize = static_cast<int32_t>(rows.size()),
                  .division = _club.Division,
                  .nextDivision = _club.Division,
                  .winnerName = rows.front().name,
                  .winnerBadge = rows.front().badge};
    if (division != divisions.end() &&
        !Population::FindClub(_club.Id)) {  // computed ones stay where they are
      result.isPromoted = own.rank <= division->PromoteRegion && division + 1 != divisions.end();
      result.isDemoted =
          own.rank > result.groupSize - division->DemoteRegion && division != divisions.begin();
      if (result.isPromoted) result.nextDivision = (division + 1)->Division;
      if (result.isDemoted) result.nextDivision = (division - 1)->Division;
    }
    _club.Division = result.nextDivision;
    _result = std::move(result);
  }
  _pointsWeek = _week.start;
  _points.clear();
  Save();
}

void ClubContest::Save() {
  json::Value file = _services.clubs.Find(_club.Id);
  if (!Population::FindClub(_club.Id)) file.Set("division", _club.Division);
  file.Set(KeyOf(_week.kind), json::From(Record{_pointsWeek, _points, _result}));
  _services.clubs.Set(_club.Id, file);
}

int64_t ClubContest::PointsOf(const std::string& memberId) const {
  const auto found = _points.find(memberId);
  return found == _points.end() ? 0 : found->second;
}

void ClubContest::Add(const std::string& memberId, int64_t points) {
  if (_services.clock.Now() < _week.start || _pointsWeek != _week.start) return;
  _points[memberId] += points;
  Save();
}

ClubContest::Row ClubContest::Own() const {
  const std::vector<Row> rows = Standings();
  return *std::ranges::find(rows, _club.Id, &Row::id);
}

// A computed club wins its points evenly, the higher its division the more. People in it add theirs.
ClubContest::Row ClubContest::Computed(int32_t number, int64_t week, int64_t time) const {
  const metagame::ClubSummary club = _services.population.ClubSummaryAt(number);
  const auto index = static_cast<int32_t>(week / ContestWeek::kSeconds);
  const double inAll = (20 + 300 * core::SeededRandom(number * 1000 + index).NextDouble()) *
                       (1 + OrderOf(club.Division, _services) / 4.0);
  const double part = static_cast<double>(time - week) / ContestWeek::kSeconds;
  const auto points = static_cast<int64_t>(inAll * std::clamp(part, 0.0, 1.0));
  return {club.Id, club.Name, club.Badge, points + PeoplesPoints(club.Id, week)};
}

int64_t ClubContest::PeoplesPoints(const std::string& id, int64_t week) const {
  const Record record = id == _club.Id ? Record{_pointsWeek, _points, _result}
                                       : ReadRecord(_services.clubs.Find(id), _week.kind);
  return record.week == week ? record.Sum() : 0;
}

std::vector<ClubContest::Row> ClubContest::Founded(int64_t week, const std::string* division) const {
  std::vector<Row> rows;
  for (const std::string& id : _services.clubs.Ids()) {
    const json::Value file = Population::FindClub(id) ? json::Value() : _services.clubs.Find(id);
    if (file.IsNull()) continue;
    const Record record =
        id == _club.Id ? Record{_pointsWeek, _points, _result} : ReadRecord(file, _week.kind);
    const bool isOver = record.result && record.result->week == week;
    if (division && id != _club.Id &&
        (isOver ? record.result->division : file.At("division").Text()) != *division)
      continue;
    const int64_t points = record.week == week ? record.Sum() : isOver ? record.result->points : 0;
    rows.push_back({id, file.At("name").Text(), file.At("badge").Text(), points});
  }
  return rows;
}

// All founded clubs of the division, and as many computed ones as there is room for.
std::vector<ClubContest::Row> ClubContest::StandingsAt(int64_t week, int64_t time) const {
  const int32_t order = OrderOf(_club.Division, _services);
  const auto size = static_cast<size_t>(
      _services.documents.Configs().ClubLeagueConfig->OrderedLeagues.at(order).BucketSize);
  std::vector<Row> rows = Founded(week, &_club.Division);
  if (const auto own = Population::FindClub(_club.Id)) rows.push_back(Computed(*own, week, time));

  // The computed clubs of the highest division come first.
  const auto numbers = std::views::iota(1, Population::kClubs + 1);
  int32_t number = *std::ranges::partition_point(numbers, [&](int32_t number) {
    return OrderOf(_services.population.ClubSummaryAt(number).Division, _services) > order;
  });
  number = std::min(number, Population::kClubs - static_cast<int32_t>(size));
  for (; rows.size() < size; ++number)
    if (Row row = Computed(number, week, time); row.id != _club.Id) rows.push_back(std::move(row));
  Rank(rows);
  return rows;
}

std::vector<ClubContest::Row> ClubContest::Everybody() const {
  std::vector<Row> rows = Founded(_week.start, nullptr);
  for (int32_t number = 1; number <= Population::kClubs; ++number)
    rows.push_back(Computed(number, _week.start, _services.clock.Now()));
  Rank(rows);
  return rows;
}

}  // namespace backend
