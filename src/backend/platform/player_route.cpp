#include "backend/platform/player_route.h"

#include "backend/http/http_service.h"
#include "backend/platform/main_thread_gate.h"
#include "engine/core/text.h"
#include "platform/api/player_headers.h"

namespace backend {

static int StatusOf(std::string_view code) {
  if (code == foundation::TarrowCodes::AlreadyClaimed) return 409;
  return core::ParseNumber<int>(code.substr(code.find('-') + 1)).value_or(500);
}

Player& PlayerRequest::Asker() const {
  Player* const player = services.players.UseToken(http.get_header_value(platform::PlayerTokenHeader));
  if (!player || player->id != http.get_header_value(platform::PlayerIdHeader))
    throw HttpRefusal(401, "log in first");
  services.Admit(*player);
  if (!reading)
    reading = std::make_shared<Documents::Reading>(services.documents, DocumentsVersionOf(*player));
  return *player;
}

bool PlayerRequest::HasLogin() const { return !http.get_header_value(platform::PlayerTokenHeader).empty(); }

Player& PlayerRequest::Named(const std::string& playerId) const {
  if (Player* player = services.players.Find(playerId)) return *player;
  throw HttpRefusal(404, "no such player");
}

json::Value PlayerRequest::Ask(const std::string& route, Player& player, json::Value parameters) const {
  const Routes::Handler* handler = routes.Find(route);
  if (!handler) throw core::InvalidOperation("nobody serves " + route);
  Session session{.playerId = player.id};
  return (*handler)({session, &player, std::move(parameters)});
}

// Waits for the delay that controls.json sets for this path, and returns the answer set there, if any.
static std::optional<json::Value> OverriddenAnswer(const Controls& controls, const std::string& path) {
  const json::Value answer = controls.Answer(path);
  if (const json::Value& delay = answer["delay"]; delay.IsNumber())
    std::this_thread::sleep_for(std::chrono::duration<double>(delay.Real()));
  if (!answer.Contains("code")) return std::nullopt;
  const int status = StatusOf(answer["code"].Text());
  if (status / 100 != 2) throw HttpRefusal(status, json::ToText(answer["msg"]));
  return answer["payload"].IsNull() ? json::Object() : answer["payload"];
}

// Repeated requests get the stored answer, as clients may have missed it. Their key begins with the player's
// id, because players may share a device.
static json::Value ServeOnce(const PlayerRequest& request,
                             const std::function<json::Value(const PlayerRequest&)>& serve) {
  constexpr int64_t day = 86400;
  constexpr size_t most = 100, largest = 128 << 10, longestKey = 100;
  const std::string key = request.http.get_header_value(platform::IdempotencyKeyHeader);
  if (key.empty() || request.http.method == "GET") return serve(request);  // asking twice does no harm
  Player& player = request.Asker();
  if (!key.starts_with(player.id + "/") || key.size() > longestKey)
    throw HttpRefusal(401, "another player has asked for this");  // 409 would mean that it is done
  const int64_t now = request.services.clock.Now();
  const json::Value known = player.data.Contains("answers") ? player.data["answers"] : json::Array();
  for (const json::Value& each : known.Items())
    if (each.At("until").Int() > now && each.At("key") == json::Value(key)) return each.At("answer");
  const json::Value answer = serve(request);
  size_t first = known.Size(), size = json::Write(answer).size();  // the oldest are dropped
  while (first > 0 && known.Size() - first + 1 < most && known[first - 1].At("until").Int() > now &&
         (size += json::Write(known[first - 1]).size()) <= largest)
    --first;
  json::Value kept = json::Array();
  for (size_t i = first; i < known.Size(); ++i) kept.Add(known[i]);
  kept.Add(json::Object({{"key", key}, {"until", now + day}, {"answer", answer}}));
  player.data.Set("answers", kept);
  return answer;
}

httplib::Server::Handler PlayerRoute(const SharedPlatform& platform,
                                     std::function<json::Value(const PlayerRequest&)> serve) {
  return JsonRoute([platform, serve = std::move(serve)](const httplib::Request& request) {
    if (auto wanted = OverriddenAnswer(platform->controls, request.path)) return *std::move(wanted);
    const auto& game = platform->game;
    if (!game) throw HttpRefusal(404, "there are no players here");
    constexpr size_t largest = 128 << 10;  // parsing more on the main thread would hold up all players
    if (request.body.size() > largest) throw HttpRefusal(413, "the request is too large");
    HttpService::LetNextBegin();
    try {
      return game->Enter([&] { return ServeOnce({request, game->services, game->routes}, serve); });
    } catch (const Refusal& refusal) {
      throw HttpRefusal(StatusOf(refusal.code), refusal.what());
    }
  });
}

}  // namespace backend
