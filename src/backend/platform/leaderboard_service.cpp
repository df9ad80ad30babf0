#include "backend/platform/player_route.h"
#include "backend/player_index.h"
#include "engine/core/text.h"

namespace backend {

namespace {

using BoardPlace = PlayerIndex::Place;

constexpr const char* kScores = "leaderboards";  // in players' documents: {"<board>": {"score", "until"}}
constexpr size_t kLargestPage = 100;

json::Value BoardMember(const std::string& id, const json::Value& score, const json::Value& rank,
                        const json::Value& name) {
  return json::Object({{"publicID", id},
                       {"score", score},
                       {"rank", rank},
                       {"metadata", json::Object({{"name", json::ToText(name)}})}});
}

// Some members of a board in their order. `own` is the index of the member about whom the client asked.
struct BoardPage {
  std::vector<json::Value> members;
  size_t own = 0;

  json::Value Around(size_t size) const {
    const size_t last = members.size() - std::min(size, members.size());
    return Answer(std::min(own - std::min(own, size / 2), last), size);
  }
  json::Value Answer(size_t first, size_t size) const {
    json::Value page = json::Array();
    for (size_t i = first; i < std::min(first + size, members.size()); ++i) page.Add(members[i]);
    return json::Object({{"success", true}, {"members", page}, {"reason", ""}});
  }
};

class IBoard {
 public:
  virtual ~IBoard() = default;
  virtual BoardPage Top(size_t count, size_t first) const = 0;  // those before index `first` may be null
  virtual std::optional<json::Value> Find(const std::string& id) const = 0;
  virtual BoardPage Around(const std::string& id, size_t count) const = 0;  // `count` on either side
};

// The game's own ranking by trophies, as the game's client gets it.
class TrophyBoard final : public IBoard {
 public:
  explicit TrophyBoard(const PlayerRequest& request) : _request(request) {}

  BoardPage Top(size_t, size_t) const override {
    return Read("metagame.rankingHandler.getTopnGlobal", _request.Asker());
  }
  std::optional<json::Value> Find(const std::string& id) const override {
    if (const auto number = Population::FindInhabitant(id)) {
      const Population::Inhabitant inhabitant = _request.services.population.At(*number);
      const int64_t people =
          _request.services.players.Index().CountAbove(kTrophyBoard, inhabitant.trophies - 1);
      return BoardMember(id, inhabitant.trophies, *number + people, inhabitant.name);
    }
    Players& players = _request.services.players;
    const auto trophies = players.Index().PointsOf(kTrophyBoard, id);
    if (!trophies) return std::nullopt;
    const int64_t rank =
        1 + players.Index().CountBefore(kTrophyBoard, {*trophies, id}) +
        Population::CountAbove(static_cast<int32_t>(std::min<int64_t>(*trophies, INT32_MAX)));
    return BoardMember(id, *trophies, rank, players.Summary(id).value_or(Player()).data["name"]);
  }
  BoardPage Around(const std::string& id, size_t) const override {
    BoardPage page = Read("metagame.rankingHandler.getPlayersAroundPlayerGlobal", _request.Named(id));
    while (page.own + 1 < page.members.size() && page.members[page.own]["publicID"] != json::Value(id))
      ++page.own;
    return page;
  }

 private:
  BoardPage Read(const char* route, Player& player) const {
    const json::Value answer = _request.Ask(route, player, json::Object());
    BoardPage page;
    for (const json::Value& row : answer.At("players").Items())
      page.members.push_back(
          BoardMember(row.At("publicId").Text(), row["trophies"], row["rank"], row["name"]));
    return page;
  }

  const PlayerRequest& _request;
};

// A board that a game fills itself.
class ScoreBoard final : public IBoard {
 public:
  ScoreBoard(const PlayerRequest& request, const std::string& name)
      : _players(request.services.players),
        _name(name),
        _index(ScoresBoard(name)),
        _now(request.services.clock.Now()) {
    // Removes expired scores. Another board ranks scores by when they expire, the first to expire at its end.
    // Index() saves each removal, and everybody waits meanwhile. So this stops after some time, and goes on
    // when somebody looks at the board again.
    constexpr int64_t longest = 10;  // milliseconds
    const Clock& clock = request.services.clock;
    for (const int64_t start = clock.SteadyInMilliseconds();
         clock.SteadyInMilliseconds() - start < longest;) {
      const auto first = _players.Index().Before(ScoreEndsBoard(name), {0, ""}, 1);
      Player* const player =
          first.empty() || first.front().points > _now ? nullptr : _players.Find(first.front().id);
      if (!player) break;
      Remove(*player);
    }
  }

  BoardPage Top(size_t count, size_t first) const override {
    BoardPage page;
    for (const BoardPlace& place : _players.Index().After(_index, {INT64_MAX, ""}, int64_t(count))) {
      const size_t index = page.members.size();
      page.members.push_back(index < first ? json::Value() : Row(place, int64_t(index) + 1));
    }
    return page;
  }
  std::optional<json::Value> Find(const std::string& id) const override {
    const auto place = PlaceOf(id);
    return place ? std::optional(Row(*place, RankOf(*place))) : std::nullopt;
  }
  BoardPage Around(const std::string& id, size_t count) const override {
    const auto place = PlaceOf(id);
    if (!place) throw HttpRefusal(404, "not on this leaderboard");
    auto places = _players.Index().Before(_index, *place, int64_t(count));
    BoardPage page{.own = places.size()};
    places.push_back(*place);
    for (const BoardPlace& other : _players.Index().After(_index, *place, int64_t(count)))
      places.push_back(other);
    int64_t rank = RankOf(*place) - int64_t(page.own);
    for (const BoardPlace& other : places) page.members.push_back(Row(other, rank++));
    return page;
  }

  json::Value Put(Player& player, int64_t score, int64_t secondsToLive) const {
    constexpr int64_t highest = 1'000'000'000'000'000;
    constexpr size_t mostBoards = 100;
    constexpr size_t longestName = 100;  // the database repeats the name for each player on the board
    if (score < 0 || score > highest) throw HttpRefusal(400, "no such score");
    if (_name.size() > longestName) throw HttpRefusal(400, "the leaderboard's name is too long");
    json::Value scores = ScoresOf(player);
    if (!scores.Contains(_name) && scores.Size() >= mostBoards)
      throw HttpRefusal(403, "on too many leaderboards");
    const int64_t until = secondsToLive < 0 ? 0 : std::min<int64_t>(_now + secondsToLive, INT32_MAX);
    scores.Set(_name, json::Object({{"score", score}, {"until", until}}));
    player.data.Set(kScores, scores);
    const json::Value update = json::Object({{"publicID", player.id},
                                             {"rank", RankOf({score, player.id})},
                                             {"expireAt", until},
                                             {"previousRank", 0}});
    return json::Object({{"success", true}, {"entityUpdate", update}});
  }

 private:
  static json::Value ScoresOf(const Player& player) {
    return player.data[kScores].IsObject() ? player.data[kScores] : json::Object();
  }
  void Remove(Player& player) const {
    json::Value scores = ScoresOf(player);
    scores.Remove(_name);
    player.data.Set(kScores, scores);
  }
  std::optional<BoardPlace> PlaceOf(const std::string& id) const {
    const auto score = _players.Index().PointsOf(_index, id);
    return score ? std::optional(BoardPlace{*score, id}) : std::nullopt;
  }
  int64_t RankOf(const BoardPlace& place) const { return 1 + _players.Index().CountBefore(_index, place); }
  json::Value Row(const BoardPlace& place, int64_t rank) const {
    return BoardMember(place.id, place.points, rank,
                       _players.Summary(place.id).value_or(Player()).data["name"]);
  }

  Players& _players;
  const std::string _name, _index;
  const int64_t _now;
};

std::unique_ptr<IBoard> FindBoard(const PlayerRequest& request) {
  request.Asker();  // throws unless a player asks
  const std::string name = request.http.matches[1];
  if (name == kTrophyBoard) return std::make_unique<TrophyBoard>(request);
  return std::make_unique<ScoreBoard>(request, name);
}

size_t PageSizeOf(const PlayerRequest& request) {
  const auto size = core::ParseNumber<int32_t>(request.http.get_param_value("pageSize"));
  if (!size || *size < 1 || *size > int32_t(kLargestPage)) throw HttpRefusal(400, "no such page size");
  return size_t(*size);
}

}  // namespace

// Rankings among players. "trophies" is the game's own; any other begins with the first score in it.
void AddLeaderboardService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/l/([^/]+)/top/(\\d{1,2})", PlayerRoute(platform, [](const PlayerRequest& request) {
               const size_t size = PageSizeOf(request);
               const size_t page = std::max<size_t>(std::stoul(request.http.matches[2]), 1);
               const size_t first = (page - 1) * size;
               return FindBoard(request)->Top(first + size, first).Answer(first, size);
             }));
  server.Get(
      "/l/([^/]+)/members", PlayerRoute(platform, [](const PlayerRequest& request) {
        const auto board = FindBoard(request);
        const std::string ids = request.http.get_param_value("ids");
        BoardPage page;
        for (const std::string_view id : core::Split(ids, ','))
          if (auto member = page.members.size() < kLargestPage ? board->Find(std::string(id)) : std::nullopt)
            page.members.push_back(*std::move(member));
        return page.Answer(0, kLargestPage);
      }));
  server.Get("/l/([^/]+)/members/([^/]+)/around", PlayerRoute(platform, [](const PlayerRequest& request) {
               const size_t size = PageSizeOf(request);
               return FindBoard(request)->Around(request.http.matches[2], size).Around(size);
             }));
  server.Put("/l/([^/]+)/members/([^/]+)/score", PlayerRoute(platform, [](const PlayerRequest& request) {
               Player& player = request.Asker();
               const std::string board = request.http.matches[1];
               if (player.id != request.http.matches[2].str()) throw HttpRefusal(401, "it isn't your score");
               if (board == kTrophyBoard) throw HttpRefusal(403, "matches decide about trophies");
               const json::Value score = BodyOf(request.http)["score"];
               const std::string time = request.http.get_param_value("scoreTTL");
               const auto seconds = core::ParseNumber<int32_t>(time.empty() ? "-1" : time);
               if (score.GetKind() != json::Kind::Int || !seconds) throw HttpRefusal(400, "no such score");
               return ScoreBoard(request, board).Put(player, score.Int(), *seconds);
             }));
}

}  // namespace backend
