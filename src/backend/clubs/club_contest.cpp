#include "backend/clubs/club_contest.h"

#include <ranges>

#include "backend/events/calendar_start.h"
#include "engine/core/fields.h"
#include "engine/core/random.h"
#include "metagame/model/metagame_config_collection.h"

FIELDS(backend::ClubWeek, {"week", &R::week}, {"division", &R::division}, {"group", &R::group},
       {"members", &R::members}, {"missed", &R::missed})
FIELDS(backend::ClubStanding, json::BaseFields<backend::ClubWeek>(), {"points", &R::points})
FIELDS(backend::ClubContest::Result, json::BaseFields<backend::ClubStanding>(), {"rank", &R::rank},
       {"groupSize", &R::groupSize}, {"nextDivision", &R::nextDivision}, {"winnerName", &R::winnerName},
       {"winnerBadge", &R::winnerBadge}, {"isPromoted", &R::isPromoted}, {"isDemoted", &R::isDemoted})
FIELDS(backend::ClubContest::Record, json::BaseFields<backend::ClubWeek>(), {"points", &R::points},
       {"result", &R::result})
FIELDS(backend::ContestGroup, {"size", &R::size}, {"promote", &R::promote}, {"demote", &R::demote})

namespace backend {
namespace {

const char* KeyOf(ContestKind kind) { return kind == ContestKind::League ? "league" : "slam"; }

ClubContest::Record ReadRecord(const json::Value& file, ContestKind kind) {
  const json::Value record = file.IsObject() ? file[KeyOf(kind)] : json::Value();
  return record.IsObject() ? json::Read<ClubContest::Record>(record, json::Lenient, "contest")
                           : ClubContest::Record();
}

int32_t CountActive(const metagame::Club& club, const Clock& clock) {
  const auto isActive = [&](const metagame::ClubMember& member) { return IsActive(member, clock); };
  return static_cast<int32_t>(std::ranges::count_if(club.Members, isActive));
}

const std::vector<metagame::ClubLeagueDivisionSpec>& DivisionsOf(const Services& services) {
  return services.documents.Configs().ClubLeagueConfig->OrderedLeagues;
}

int32_t OrderOf(const std::string& division, const Services& services) {
  const auto& divisions = DivisionsOf(services);
  const auto found = std::ranges::find(divisions, division, &metagame::ClubLeagueDivisionSpec::Division);
  return found == divisions.end() ? 0 : static_cast<int32_t>(found - divisions.begin());
}

void Rank(std::vector<ClubContest::Row>& rows) {
  std::ranges::stable_sort(rows, std::greater(), &ClubContest::Row::points);
  for (size_t i = 0; i < rows.size(); ++i) rows[i].rank = static_cast<int32_t>(i) + 1;
}

}  // namespace

ContestWeek ContestWeek::At(int64_t now) {
  const int64_t index = std::max<int64_t>(now - kFirstMonday, 0) / kSeconds;
  return {index % 2 == 0 ? ContestKind::League : ContestKind::Slam, kFirstMonday + index * kSeconds};
}

ContestWeek ContestWeek::Next(ContestKind kind, int64_t now) {
  const ContestWeek week = At(now);
  return week.kind == kind ? week : ContestWeek{kind, week.End()};
}

std::array<ClubStanding, 2> ClubContest::Record::Standings() const {
  ClubStanding now{*this};
  for (const auto& [member, won] : points) now.points += won;
  return {std::move(now), result ? ClubStanding(*result) : ClubStanding()};
}

ClubStandings ClubContest::ReadStandings(const json::Value& club) {
  return {ReadRecord(club, ContestKind::League).Standings(), ReadRecord(club, ContestKind::Slam).Standings()};
}

ClubContest::ClubContest(Services& services, ContestKind kind, metagame::Club club)
    : _services(services), _club(std::move(club)), _week(ContestWeek::Next(kind, services.clock.Now())) {
  if (_services.clubs.Find(_club.Id).IsNull()) return;  // a club of the Population without real players
  Load();
  if (_record.week != 0 && _record.week != _week.start) Settle();
  if (_services.clock.Now() < _week.start || !IsPlayed()) return;
  // A club whose members are all away isn't entered, even if others look at it, and so keeps its division.
  if (const int32_t people = CountActive(_club, _services.clock); people > 0) Enter(people);
}

// Nobody can play a slam while operators have clubs switched off. The league goes on, as other matches count
// for it. The newest document counts: a game with an older one would enter the club for all members.
bool ClubContest::IsPlayed() const {
  return _week.kind == ContestKind::League ||
         _services.documents.Newest("clubs").At("enabled") != json::Value(false);
}

// Takes over what is stored about the club. The caller's copy of it may have the division of an earlier week.
void ClubContest::Load() {
  const json::Value file = _services.clubs.Find(_club.Id);
  if (std::string division = json::ToText(file["division"]); !division.empty())
    _club.Division = std::move(division);
  _record = ReadRecord(file, _week.kind);
  if (_record.division.empty()) _record.division = _club.Division;
}

ClubContest ClubContest::SeenBy(const Player& viewer, Services& services, ContestKind kind,
                                const metagame::Club& club) {
  if (Population::FindClub(club.Id) && services.clubs.Find(club.Id).IsNull())
    if (auto own = Clubs(services).Of(viewer)) {
      ClubContest contest(services, kind, *std::move(own));
      const std::vector<Row> rows = contest.Standings();
      if (std::ranges::find(rows, club.Id, &Row::id) != rows.end()) return contest;
    }
  return {services, kind, club};
}

ContestGroup ClubContest::Rules(const std::string& division) const {
  ContestGroup group;
  if (_week.kind == ContestKind::Slam) {
    // Always the newest rules, because clubs are ranked against each other.
    group = json::Read<ContestGroup>(_services.documents.Newest("economy").At("clubSlam").At("group"));
  } else {
    const metagame::ClubLeagueDivisionSpec& spec = DivisionsOf(_services).at(OrderOf(division, _services));
    group = {spec.BucketSize, spec.PromoteRegion, spec.DemoteRegion};
  }
  group.size = std::max(group.size, 1);  // else the search for a group with room would never end
  return group;
}

int32_t ClubContest::DivisionStepAt(int32_t rank, int32_t groupSize) const {
  const std::string& division = _record.week ? _record.division : _club.Division;
  const ContestGroup group = Rules(division);
  const int32_t order = OrderOf(division, _services);
  if (rank <= group.promote) return order + 1 < std::ssize(DivisionsOf(_services)) ? 1 : 0;
  return rank > groupSize - group.demote && order > 0 ? -1 : 0;
}

// Ends the week for all clubs of the group, by one table. If each club's week ended only when somebody asks
// for that club, rivals could be gone by then, with clubs of the Population in their places.
void ClubContest::Settle() {
  const ClubWeek ended = _record;
  const std::vector<Row> rows =
      StandingsAt(ended.week, ended.week + ContestWeek::kSeconds, ended.division, ended.group);
  for (const Entrant& club : Rivals(ended.week, ended.division, ended.group)) {
    // Former releases ended the week for each club alone, so some clubs may have their result already.
    if (ReadRecord(_services.clubs.Find(club.id), _week.kind).week != ended.week) continue;
    Result result{club};
    result.rank = std::ranges::find(rows, club.id, &Row::id)->rank;
    result.groupSize = static_cast<int32_t>(rows.size());
    result.winnerName = rows.front().name;
    result.winnerBadge = rows.front().badge;
    const int32_t step = DivisionStepAt(result.rank, result.groupSize);
    result.isPromoted = step > 0;
    result.isDemoted = step < 0;
    result.nextDivision = DivisionsOf(_services).at(OrderOf(ended.division, _services) + step).Division;
    Save(club.id, result.nextDivision, {.result = result});
  }
  Load();
}

// Enters the club into the first group of its division that has room.
void ClubContest::Enter(int32_t people) {
  if (_record.week != _week.start) {
    // The other contest's last week is settled first, as it may change the club's division.
    const ContestKind other = _week.kind == ContestKind::Slam ? ContestKind::League : ContestKind::Slam;
    _club.Division = ClubContest(_services, other, _club).Division();
    std::map<int32_t, int32_t> taken;
    const auto isBeside = [&](const ClubStanding& other) { return other.division == _club.Division; };
    for (const Entrant& entrant : Entrants(_week.start, isBeside)) ++taken[entrant.group];
    int32_t group = 1;
    for (const int32_t size = Rules(_club.Division).size; taken[group] >= size;) ++group;
    _record.week = _week.start;
    _record.division = _club.Division;
    _record.group = group;
  } else if (people <= _record.members) {
    return;
  } else {
    _record.missed += (people - _record.members) * (_services.clock.Now() - _week.start);
  }
  _record.members = people;
  Save(_club.Id, _club.Division, _record);
}

void ClubContest::Save(const std::string& clubId, const std::string& division, const Record& record) {
  json::Value file = _services.clubs.Find(clubId);
  file.Set("division", division);
  file.Set(KeyOf(_week.kind), json::From(record));
  _services.clubs.Set(clubId, file);
}

void ClubContest::Add(const std::string& memberId, int64_t points) {
  if (_record.week != _week.start) return;
  _record.points[memberId] += points;
  Save(_club.Id, _club.Division, _record);
}

std::vector<ClubContest::Entrant> ClubContest::Entrants(
    int64_t week, const std::function<bool(const ClubStanding&)>& areMeant) const {
  std::vector<Entrant> entrants;
  _services.clubs.ForEach([&](const std::string& id, const ClubStandings& all) {
    const auto& its = all.at(static_cast<size_t>(_week.kind));
    const auto standing = std::ranges::find(its, week, &ClubStanding::week);
    if (standing != its.end() && areMeant(*standing)) entrants.push_back({*standing, id});
  });
  return entrants;
}

// Returns how many members score for each club of the Population: as many as in the largest real club of
// `rivals`, or of all clubs if there are no rivals. Members who came during the week count for the part of it
// that they have been there, so that a club doesn't fall behind by taking them in.
int32_t ClubContest::StrengthBeside(std::vector<Entrant> rivals, int64_t week, int64_t time) const {
  if (rivals.empty()) rivals = EntrantsOf(week);
  const auto passed = static_cast<double>(std::max<int64_t>(time - week, 1));
  int32_t most = 0;
  for (const Entrant& entrant : rivals) {
    if (Population::FindClub(entrant.id)) continue;
    const double present = entrant.members - static_cast<double>(entrant.missed) / passed;
    most = std::max({most, 1, static_cast<int32_t>(std::lround(present))});
  }
  return most > 0 ? std::min(most, Population::kClubSize) : Population::kClubSize;
}

// Returns the points of a member of a Population club. By Sunday the best one has some 600 in the slam and
// 1,500 in the league, the last one next to none. Some clubs have a better week than others.
int64_t ClubContest::PointsOf(int32_t club, int32_t member, int64_t week, int64_t time) const {
  const bool isSlam = _week.kind == ContestKind::Slam;
  const double most = isSlam ? 600 : 1500, luck = isSlam ? 0.1 : 0.4;
  const auto index = static_cast<int32_t>(week / ContestWeek::kSeconds);
  const double fortune = 1 + luck * (2 * core::SeededRandom(club * 1000 + index).NextDouble() - 1);
  const double part = static_cast<double>(time - week) / ContestWeek::kSeconds;
  return static_cast<int64_t>(most * (1 - static_cast<double>(member) / Population::kClubSize) * fortune *
                              std::clamp(part, 0.0, 1.0));
}

ClubContest::Row ClubContest::Computed(int32_t number, int64_t week, int64_t time, int32_t strength) const {
  const metagame::ClubSummary club = _services.population.ClubSummaryAt(number);
  Row row{club.Id, club.Name, club.Badge};
  for (int32_t member = 0; member < strength; ++member) row.points += PointsOf(number, member, week, time);
  return row;
}

// Real players in a club of the Population add their points to it.
ClubContest::Row ClubContest::RowOf(const Entrant& entrant, int64_t week, int64_t time,
                                    int32_t strength) const {
  Row row;
  if (const auto number = Population::FindClub(entrant.id)) {
    row = Computed(*number, week, time, strength);
  } else if (entrant.id == _club.Id) {
    row = {_club.Id, _club.Name, _club.Badge};
  } else {
    const json::Value file = _services.clubs.Find(entrant.id);
    row = {entrant.id, file.At("name").Text(), file.At("badge").Text()};
  }
  row.points += entrant.points;
  return row;
}

std::vector<ClubContest::Entrant> ClubContest::EntrantsOf(int64_t week) const {
  return Entrants(week, [](const ClubStanding&) { return true; });
}

std::vector<ClubContest::Entrant> ClubContest::Rivals(int64_t week, const std::string& division,
                                                      int32_t group) const {
  return Entrants(
      week, [&](const ClubStanding& other) { return other.group == group && other.division == division; });
}

// Returns a group's clubs: those with real players, filled up with clubs of the Population. A Population club
// without real players is in no group. Its own table is that of group 0, where clubs have the same points as
// in the ranking of all clubs.
std::vector<ClubContest::Row> ClubContest::StandingsAt(int64_t week, int64_t time,
                                                       const std::string& division, int32_t group) const {
  const auto size = static_cast<size_t>(Rules(division).size);
  const std::vector<Entrant> rivals = Rivals(week, division, group);
  const int32_t strength = StrengthBeside(rivals, week, time);
  std::vector<Row> rows;
  for (const Entrant& rival : rivals) rows.push_back(RowOf(rival, week, time, strength));
  const auto isIn = [&](const std::string& id) {
    return std::ranges::find(rows, id, &Row::id) != rows.end();
  };
  if (!isIn(_club.Id)) rows.push_back(RowOf(Entrant{.id = _club.Id}, week, time, strength));

  // The Population's clubs are sorted by division, the highest first. Groups get different ones if there are
  // enough.
  const int32_t order = OrderOf(division, _services);
  const auto firstBelow = [&](int32_t least) {
    return *std::ranges::partition_point(std::views::iota(1, Population::kClubs + 1), [&](int32_t number) {
      return OrderOf(_services.population.ClubSummaryAt(number).Division, _services) >= least;
    });
  };
  const int32_t first = firstBelow(order + 1), spare = firstBelow(order) - first - static_cast<int32_t>(size);
  int32_t number = first + (spare > 0 ? group * static_cast<int32_t>(size) % spare : 0);
  number = std::min(number, Population::kClubs - static_cast<int32_t>(size));
  for (; rows.size() < size; ++number)
    if (Row row = Computed(number, week, time, strength); !isIn(row.id)) rows.push_back(std::move(row));
  Rank(rows);
  return rows;
}

std::vector<ClubContest::Row> ClubContest::Standings() const {
  return StandingsAt(_week.start, _services.clock.Now(), _record.week ? _record.division : _club.Division,
                     _record.group);
}

ClubContest::Row ClubContest::RowOf(const std::string& clubId) const {
  const std::vector<Row> rows = Standings();
  return *std::ranges::find(rows, clubId, &Row::id);
}

int64_t ClubContest::PointsOf(const std::string& memberId) const {
  const auto number = Population::FindInhabitant(memberId);
  if (!number) {
    const auto found = _record.points.find(memberId);
    return found == _record.points.end() ? 0 : found->second;
  }
  const auto [club, place] = Population::MembershipOf(*number);
  const int64_t week = _week.start, now = _services.clock.Now();
  if (!_strength) _strength = StrengthBeside(Rivals(week, _record.division, _record.group), week, now);
  return place < *_strength ? PointsOf(club, place, week, now) : 0;
}

std::vector<ClubContest::Row> ClubContest::AllClubs() const {
  const int64_t now = _services.clock.Now();
  const int64_t week = now >= _week.start ? _week.start : _week.start - 2 * ContestWeek::kSeconds;
  const int64_t time = std::min(now, week + ContestWeek::kSeconds);
  const std::vector<Entrant> entrants = EntrantsOf(week);
  const int32_t strength = StrengthBeside(entrants, week, time);
  std::vector<Row> rows;
  for (const Entrant& entrant : entrants) rows.push_back(RowOf(entrant, week, time, strength));
  for (int32_t number = 1; number <= Population::kClubs; ++number) {
    Row row = Computed(number, week, time, strength);
    if (!std::ranges::binary_search(entrants, row.id, {}, &Entrant::id)) rows.push_back(std::move(row));
  }
  // Clubs of this club's own group have the same points here as in the group's table.
  const auto standings = _record.Standings();
  if (const auto own = std::ranges::find(standings, week, &ClubStanding::week); own != standings.end())
    for (const Row& rival : StandingsAt(week, time, own->division, own->group))
      std::ranges::find(rows, rival.id, &Row::id)->points = rival.points;
  Rank(rows);
  return rows;
}

}  // namespace backend
