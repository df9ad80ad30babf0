/*
 * Keeps what others need to look up about players in database tables, so that finding a player by
 * token or login, ranking players and listing groups doesn't require their documents. Update()
 * receives a document before and after a change, derives hashes, logins, boards and records from
 * both with the same functions and writes the differences. The other methods only read. On a
 * board, more points come first, and among equal points the greater id does; all queries about
 * places rely on this order.
 */
#include "backend/player_index.h"

#include <ranges>

#include "backend/database.h"
#include "engine/core/log.h"

namespace backend {

// Boards of all kinds share one table, and the prefixes keep equal ids of different kinds apart.
std::string CharacterBoard(std::string_view characterId) { return "trophies/" + std::string(characterId); }
std::string GrandTourBoard(int64_t season) { return "grandTour/" + std::to_string(season); }
// PeopleOfClubs() has this prefix and its length written into its SQL, so they must change
// together.
std::string ClubBoard(std::string_view clubId) { return "club/" + std::string(clubId); }
std::string JourneyBoard(std::string_view journeyId) { return "journey/" + std::string(journeyId); }
std::string ScoresBoard(std::string_view leaderboard) { return "scores/" + std::string(leaderboard); }
std::string ScoreEndsBoard(std::string_view leaderboard) { return "scoreEnds/" + std::string(leaderboard); }
// The name ends in a slash and still lacks the group's number: event 12 and league "gold" give
// "tournament/12/gold/", to which RecordsOf() and FirstGroupBelow() append the number.
std::string TournamentGroups(int64_t event, std::string_view league) {
  return "tournament/" + std::to_string(event) + "/" + std::string(league) + "/";
}

// Operators edit players' documents, so any member may be missing or of another kind.

static int64_t PointsOf(const json::Value& value) {
  // Values of other kinds count as 0. The limit of 1e15 is below 2^53, so a double holds whole
  // numbers up to it exactly and the cast can't overflow. -5 becomes 0, and 12.7 becomes 12.
  const bool isSmall = value.GetKind() == json::Kind::Int || value.GetKind() == json::Kind::Real;
  return isSmall ? static_cast<int64_t>(std::clamp(value.Real(), 0.0, 1e15)) : 0;
}

// Returns nothing to loop over if the value isn't an object. The span points into `value`, which
// must outlive it.
static std::span<const json::Member> MembersOf(const json::Value& value) {
  return value.IsObject() ? value.Members() : std::span<const json::Member>();
}

// Collects the hashes from the four members that can hold them. Empty ones are skipped, so
// Update() doesn't enter a player under an empty hash.
std::vector<std::string> TokenHashesOf(const json::Value& player) {
  std::vector<std::string> hashes;
  const auto add = [&](const json::Value& hash) {
    if (hash.IsText() && !hash.Text().empty()) hashes.push_back(hash.Text());
  };
  add(player["tokenHash"]);
  for (const char* key : {"otherTokenHashes", "formerTokenHashes"})
    if (const json::Value& others = player[key]; others.IsArray())
      for (const json::Value& hash : others.Items()) add(hash);
  add(player["offeredTokenHash"]);
  return hashes;
}

using Boards = std::map<std::string, int64_t>;

static Boards BoardsOf(const json::Value& player) {
  Boards boards;
  // Journeys come before the check for deletion, so deleted players still count on the boards of
  // their journeys while they vanish from the others.
  for (const auto& [id, journey] : MembersOf(player["journeys"]))
    if (const int64_t count = PointsOf(journey["count"]); count > 0) boards[JourneyBoard(id)] = count;
  if (player.IsNull() || player.Contains("deletedAt")) return boards;

  // Trophies are entered even if they are 0, here and for the club: PeopleOf() counts a club's
  // members by its board, so one without trophies must be on it.
  boards[std::string(kTrophyBoard)] = PointsOf(player["balances"]["trophies"]);
  if (const json::Value& club = player["clubId"]; club.IsText() && !club.Text().empty())
    boards[ClubBoard(club.Text())] = PointsOf(player["balances"]["trophies"]);
  for (const auto& [id, character] : MembersOf(player["inventory"]["characters"]))
    if (const int64_t trophies = PointsOf(character["trophies"]); trophies > 0)
      boards[CharacterBoard(id)] = trophies;

  for (const auto& [name, entry] : MembersOf(player["leaderboards"])) {
    boards[ScoresBoard(name)] = PointsOf(entry["score"]);
    if (const int64_t end = PointsOf(entry["until"]); end > 0) boards[ScoreEndsBoard(name)] = end;
  }

  const json::Value &season = player["grandTour"], &former = season["previous"];
  const auto addSeason = [&](const json::Value& number, const json::Value& trophies) {
    if (number.IsNumber() && PointsOf(trophies) > 0)
      boards[GrandTourBoard(PointsOf(number))] = PointsOf(trophies);
  };
  // `maxTrophies` counts only if `trophies` is missing. The former season is added second and
  // would win if both had the same number.
  addSeason(season["season"], season.Contains("trophies") ? season["trophies"] : season["maxTrophies"]);
  addSeason(former["grandTourCustomization"]["seasonNumber"], former["trophies"]);
  return boards;
}

using Records = std::map<std::string, json::Value>;

static Records RecordsOf(const json::Value& player) {
  Records records;
  // The former league comes first, so that the current one overwrites it if both have the same
  // leaderboard. The tournaments below follow the same order.
  for (const char* key : {"formerLeague", "league"})
    if (const json::Value& league = player[key]; league["leaderboardId"].IsText())
      records[league["leaderboardId"].Text()] = json::Object({{"earnings", PointsOf(league["earnings"])}});
  for (const char* key : {"formerTournament", "tournament"})
    if (const json::Value& record = player[key]; record["league"].IsText())
      records[TournamentGroups(PointsOf(record["event"]), record["league"].Text()) +
              std::to_string(PointsOf(record["group"]))] = record["rounds"];
  return records;
}

using Logins = std::set<std::pair<std::string, std::string>>;

static Logins LoginsOf(const json::Value& player) {
  Logins accounts;
  for (const auto& [provider, user] : MembersOf(player["accounts"]))
    if (user.IsText()) accounts.emplace(provider, user.Text());
  return accounts;
}

// Writes only the rows that differ, as most changes touch next to nothing.
void PlayerIndex::Update(const std::string& id, const json::Value& before, const json::Value& after) {
  // `before` must be the document that the index was last updated from. Rows that stem from any
  // other state appear in neither list and would stay.
  const std::vector<std::string> oldHashes = TokenHashesOf(before), hashes = TokenHashesOf(after);
  // The condition names the player as well, so a hash that has passed to another player in the
  // meantime keeps its row.
  for (const std::string& hash : oldHashes)
    if (std::ranges::find(hashes, hash) == hashes.end())
      _database.Run("DELETE FROM tokens WHERE hash = ? AND player = ?", {hash, id});
  for (const std::string& hash : hashes)
    if (std::ranges::find(oldHashes, hash) == oldHashes.end())
      _database.Run("INSERT OR REPLACE INTO tokens VALUES (?, ?)", {hash, id});

  const Logins oldAccounts = LoginsOf(before), accounts = LoginsOf(after);
  for (const auto& account : oldAccounts)
    if (!accounts.contains(account))
      _database.Run("DELETE FROM accounts WHERE provider = ? AND user = ? AND player = ?",
                    {account.first, account.second, id});
  // On a conflict the existing row stays, whereas a token above passes to the player who was
  // updated last.
  for (const auto& account : accounts)
    if (!oldAccounts.contains(account))
      _database.Run("INSERT OR IGNORE INTO accounts VALUES (?, ?, ?)", {account.first, account.second, id});

  const Boards oldBoards = BoardsOf(before), boards = BoardsOf(after);
  for (const auto& [board, points] : oldBoards)
    if (!boards.contains(board))
      _database.Run("DELETE FROM rankings WHERE board = ? AND player = ?", {board, id});
  // A row is written if the board is new for the player or the points differ. The conflict clause
  // changes the points in place, without deleting the row first.
  for (const auto& [board, points] : boards)
    if (const auto old = oldBoards.find(board); old == oldBoards.end() || old->second != points)
      _database.Run(
          "INSERT INTO rankings VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET points = excluded.points",
          {board, id, points});

  // Records that are gone get no deletion here, unlike the rows above. A player who moves on to
  // another group keeps the row in the former one, and FirstGroupBelow() goes on counting it.
  const Records oldRecords = RecordsOf(before), records = RecordsOf(after);
  for (const auto& [group, record] : records)
    if (const auto old = oldRecords.find(group); old == oldRecords.end() || !(old->second == record))
      _database.Run("INSERT OR REPLACE INTO groups (name, player, record) VALUES (?, ?, ?)",
                    {group, id, json::Write(record)});
}

// Returns an empty text if nobody has the token.
std::string PlayerIndex::FindByToken(std::string_view hash) const {
  std::string id;
  _database.Run("SELECT player FROM tokens WHERE hash = ?", {hash},
                [&](const Database::Row& row) { id = row.Text(0); });
  return id;
}

// Several players can be linked to the same login, so all of them are returned, in no particular
// order.
std::vector<std::string> PlayerIndex::FindLinked(std::string_view provider, std::string_view userId) const {
  std::vector<std::string> ids;
  _database.Run("SELECT player FROM accounts WHERE provider = ? AND user = ?", {provider, userId},
                [&](const Database::Row& row) { ids.emplace_back(row.Text(0)); });
  return ids;
}

// Nothing means that the player isn't on the board, which differs from having 0 points. Inside the
// class this name hides the function above that reads points from JSON.
std::optional<int64_t> PlayerIndex::PointsOf(std::string_view board, std::string_view id) const {
  std::optional<int64_t> points;
  _database.Run("SELECT points FROM rankings WHERE board = ? AND player = ?", {board, id},
                [&](const Database::Row& row) { points = row.Int(0); });
  return points;
}

// The table `crowds` holds the number of players for each hundred points, so only the place's own hundred is
// counted here.
int64_t PlayerIndex::CountBefore(std::string_view board, const Place& place) const {
  // For a place with 250 points the hundred is 2. The first query adds the crowds from 300 points
  // up, the second the players from 250 to 299 who are ahead of the place, with the id deciding at
  // exactly 250. The bound of 300 keeps anybody from being counted twice.
  int64_t count = 0;
  const auto add = [&](const Database::Row& row) { count += row.Int(0); };
  const int64_t hundred = place.points / 100;
  _database.Run("SELECT sum(players) FROM crowds WHERE board = ? AND hundred > ?", {board, hundred}, add);
  _database.Run("SELECT count(*) FROM rankings WHERE board = ? AND (points, player) > (?, ?) AND points < ?",
                {board, place.points, place.id, (hundred + 1) * 100}, add);
  return count;
}

// An empty id sorts before all others, so the place {251, ""} has everybody with 251 or more
// points before it. That is the number of players above 250.
int64_t PlayerIndex::CountAbove(std::string_view board, int64_t points) const {
  return CountBefore(board, {points + 1, ""});
}

// The statement must select points and player, and its four parameters must be the board, the
// points, the id and the limit, in this order.
std::vector<PlayerIndex::Place> PlayerIndex::Read(std::string_view sql, std::string_view board,
                                                  const Place& place, int64_t count) const {
  std::vector<Place> places;
  _database.Run(sql, {board, place.points, place.id, count}, [&](const Database::Row& row) {
    places.push_back({row.Int(0), std::string(row.Text(1))});
  });
  return places;
}

// Reads upwards from the place, since the limit has to keep its nearest neighbours, and then turns
// the list round. If 110, 120 and 130 points are ahead and two are wanted, the result is 120, 110;
// reading from the top would give 130, 120.
std::vector<PlayerIndex::Place> PlayerIndex::Before(std::string_view board, const Place& place,
                                                    int64_t count) const {
  auto places = Read(
      "SELECT points, player FROM rankings WHERE board = ? AND (points, player) > (?, ?) "
      "ORDER BY points, player LIMIT ?",
      board, place, count);
  std::ranges::reverse(places);
  return places;
}

// Here the nearest neighbours come first already, so nothing needs to be turned round.
std::vector<PlayerIndex::Place> PlayerIndex::After(std::string_view board, const Place& place,
                                                   int64_t count) const {
  return Read(
      "SELECT points, player FROM rankings WHERE board = ? AND (points, player) < (?, ?) "
      "ORDER BY points DESC, player DESC LIMIT ?",
      board, place, count);
}

// Adds up the crowds rather than the players, which takes far fewer rows on a large board.
int64_t PlayerIndex::Total(std::string_view board) const {
  int64_t total = 0;
  _database.Run("SELECT sum(points) FROM crowds WHERE board = ?", {board},
                [&](const Database::Row& row) { total = row.Int(0); });
  return total;
}

PlayerIndex::People PlayerIndex::PeopleOf(const std::string& clubId) const {
  People people;
  _database.Run("SELECT sum(players), sum(points) FROM crowds WHERE board = ?", {ClubBoard(clubId)},
                [&](const Database::Row& row) {
                  people = {row.Int(0), row.Int(1)};
                });
  return people;
}

std::unordered_map<std::string, PlayerIndex::People> PlayerIndex::PeopleOfClubs() const {
  std::unordered_map<std::string, People> clubs;
  // '0' follows '/' in ASCII, so the range covers exactly the boards that start with "club/" and
  // have an id. substr() counts from 1: position 6 is the first character after the prefix, so
  // "club/abc" gives "abc".
  _database.Run(
      "SELECT substr(board, 6), sum(players), sum(points) FROM crowds WHERE board > 'club/' AND board < "
      "'club0' "
      "GROUP BY board",
      {}, [&](const Database::Row& row) {
        clubs[std::string(row.Text(0))] = {row.Int(1), row.Int(2)};
      });
  return clubs;
}

// Returns the lowest number of a group with fewer than `size` records. The binary search needs
// about 24 queries for 2^24 numbers, but it requires that groups fill up in order, with no free
// place in a group before a full one. With a size of 10 and groups of 10, 10 and 4 records the
// result is 2; without any groups it is 0.
int32_t PlayerIndex::FirstGroupBelow(int32_t size, std::string_view nameWithoutNumber) const {
  const auto isFull = [&](int32_t number) {
    int64_t count = 0;
    _database.Run("SELECT count(*) FROM groups WHERE name = ?",
                  {std::string(nameWithoutNumber) + std::to_string(number)},
                  [&](const Database::Row& row) { count = row.Int(0); });
    return count >= size;
  };
  return *std::ranges::partition_point(std::views::iota(0, 1 << 24), isFull);
}

// Returns the records of a group by player, which orders them by id and not by rank.
std::map<std::string, json::Value> PlayerIndex::Group(std::string_view name) const {
  std::map<std::string, json::Value> records;
  _database.Run("SELECT player, record FROM groups WHERE name = ?", {name}, [&](const Database::Row& row) {
    // A damaged record must not keep the others out.
    try {
      records.emplace(row.Text(0), json::Parse(row.Text(1), name));
    } catch (const core::Error& error) {
      logging::Error(error, "{player} is left out of their group", {std::string(row.Text(0))});
    }
  });
  return records;
}

}  // namespace backend
