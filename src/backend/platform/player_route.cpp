#include "backend/platform/player_route.h"

#include "backend/bans.h"
#include "backend/platform/game_door.h"
#include "engine/core/text.h"
#include "platform/api/player_headers.h"

namespace backend {

static int StatusOf(std::string_view code) {
  if (code == foundation::TarrowCodes::AlreadyClaimed) return 409;
  return core::ParseNumber<int>(code.substr(code.find('-') + 1)).value_or(500);
}

Player& PlayerRequest::Asker() const {
  Player* const player = services.players.FindByToken(http.get_header_value(platform::PlayerTokenHeader));
  if (!player || player->id != http.get_header_value(platform::PlayerIdHeader))
    throw HttpRefusal(401, "log in first");
  RefuseBanned(*player, services);
  return *player;
}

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

// What developers want to be answered in place of the truth, and when.
static std::optional<json::Value> WantedAnswer(const Controls& controls, const std::string& path) {
  const json::Value answer = controls.Answer(path);
  if (const json::Value& delay = answer["delay"]; delay.IsNumber())
    std::this_thread::sleep_for(std::chrono::duration<double>(delay.Real()));
  if (!answer.Contains("code")) return std::nullopt;
  const int status = StatusOf(answer["code"].Text());
  if (status / 100 != 2) throw HttpRefusal(status, json::ToText(answer["msg"]));
  return answer["payload"].IsNull() ? json::Object() : answer["payload"];
}

httplib::Server::Handler PlayerRoute(const SharedPlatform& platform,
                                     std::function<json::Value(const PlayerRequest&)> serve) {
  return JsonRoute([platform, serve = std::move(serve)](const httplib::Request& request) {
    if (auto wanted = WantedAnswer(platform->controls, request.path)) return *std::move(wanted);
    const auto& game = platform->game;
    if (!game) throw HttpRefusal(404, "there are no players here");
    try {
      return game->Enter([&] { return serve({request, game->services, game->routes}); });
    } catch (const Refusal& refusal) {
      throw HttpRefusal(StatusOf(refusal.code), refusal.what());
    }
  });
}

}  // namespace backend
