/*
 * Adds the chat's HTTP routes: registering a chat user, opening and closing rooms for one, and
 * reading a room's history. Opening and closing need the service account from the environment;
 * registering takes that or a player's token, and the history an account's token plus access to
 * the room. The chat is reached on the main thread, so handlers enter it briefly through the
 * game's gate. Waiting for the broker and reading the history happen outside.
 */
#include "backend/clubs/chat.h"
#include "backend/clubs/chat_history.h"
#include "backend/clubs/chat_users.h"
#include "backend/platform/accounts.h"
#include "backend/platform/json_route.h"
#include "backend/platform/main_thread_gate.h"
#include "backend/platform/platform_services.h"
#include "backend/services.h"
#include "engine/core/json_limit.h"
#include "engine/core/text.h"
#include "foundation/security/crypto.h"
#include "platform/api/chat.h"

namespace backend {

namespace {

constexpr const char* kPlayer = "/api/v1/game/courtfall/player/([^/]+)/";

// The account with which the game's own servers log in. The back end's environment variables name it.
class ServiceAccount {
 public:
  bool Exists() const { return !_header.empty(); }
  bool IsNamed(const httplib::Request& request) const { return request.has_header("Authorization"); }
  void Require(const httplib::Request& request) const {
    // Without a service account `_header` is empty, and a missing Authorization header reads as
    // empty too: without the first check, such requests would pass.
    if (!Exists() || request.get_header_value("Authorization") != _header)
      throw HttpRefusal(401, "wrong service account");
  }

 private:
  static std::string Header() {
    const char* const name = std::getenv("CHAT_SERVICE_NAME");
    const char* const password = std::getenv("CHAT_SERVICE_PASSWORD");
    if (!name || !password || !*password) return "";
    // This is HTTP's Basic scheme, Base64 of "name:password", so Require can compare whole headers
    // without decoding. The environment is read once, when the routes are added.
    return "Basic " + foundation::ToBase64(std::string(name) + ":" + password);
  }
  const std::string _header = Header();  // empty: there is none
};

Chat& ChatOf(MainThreadGate& game) {
  if (!game.services.chat) throw HttpRefusal(503, "there is no chat here");
  return *game.services.chat;
}

// Begins the change on the main thread, and answers once the broker has made it.
json::Value Change(const SharedPlatform& platform,
                   const std::function<std::future<void>(ChatUsers&)>& change) {
  if (!platform->game) throw HttpRefusal(404, "there are no players here");
  std::future<void> done;
  // The function fills `done` by reference and `done` is read right after, so this relies on Enter
  // returning once the function has run.
  platform->game->Enter([&]() -> json::Value {
    done = change(ChatOf(*platform->game).Users());
    return {};
  });
  try {
    // The wait is here and not inside Enter, so that a slow broker doesn't hold up the main
    // thread. After ten seconds the answer is 503, though the change may still be made later.
    if (done.wait_for(std::chrono::seconds(10)) == std::future_status::ready) {
      // Throws again what made the change fail. A future_error, such as the one for a promise
      // dropped unfulfilled, becomes 503 like the timeout.
      done.get();
      return json::Object();
    }
  } catch (const std::future_error&) {
  }
  throw HttpRefusal(503, "the chat's broker is away");
}

std::vector<std::string> RoomsOf(const json::Value& wish) {
  std::vector<std::string> rooms;
  for (const json::Value& room : wish.At("rooms").Items()) rooms.push_back(room.Text());
  return rooms;
}

// Returns a message in the form that the platform's clients read, or nullopt if it is malformed: players'
// clients may send anything.
std::optional<json::Value> HistoryEntry(const json::Value& stored) {
  try {
    // With a limit, one player's messages could keep everybody from reading the room's history.
    json::Value received = json::ParseUnlimited(stored.At("payload").Text());
    // The topic under which the message was stored replaces whatever the sender wrote into the
    // payload.
    received.Set("topic", stored.At("topic"));
    const auto message = platform::ChatMessage::Read(received);
    return json::Object({{"id", message.Id},
                         {"timestamp", message.SentAt},
                         {"topic", stored.At("topic")},
                         {"player_id", message.PlayerId},
                         {"message", message.Message},
                         {"should_moderate", message.ShouldModerate},
                         {"blocked", false},
                         {"metadata", message.Metadata}});
  } catch (const core::Error&) {
    // The history route leaves such an entry out, so one malformed message doesn't cost readers
    // the others.
    return std::nullopt;
  }
}

}  // namespace

// The platform's chat: who may use it, in which rooms, and what was said there.
void AddChatService(httplib::Server& server, const SharedPlatform& platform) {
  const auto service = std::make_shared<ServiceAccount>();
  server.Put(std::string(kPlayer) + "register",
             JsonRoute([platform, service](const httplib::Request& request) {
               const std::string name = request.matches[1], password = BodyOf(request).At("password").Text();
               // Each new login delays everybody's messages, so strangers get none. Without a service account
               // nobody needs one, as nobody opens rooms.
               if (service->IsNamed(request))
                 service->Require(request);
               else if (!service->Exists() || !platform->accounts->Require(request, name))
                 throw HttpRefusal(403, "only players may register, and only where rooms can be opened");
               if (password.empty()) throw core::Argument("a chat user needs a password");
               return Change(platform, [&](ChatUsers& users) {
                 // Looking and registering happen in one visit to the main thread, so no other
                 // request's visit can come between them.
                 if (users.IsKnown(name)) throw HttpRefusal(409, "the chat user exists");
                 return users.Register(name, password);
               });
             }));
  server.Put(std::string(kPlayer) + "authorize",
             JsonRoute([platform, service](const httplib::Request& request) {
               service->Require(request);
               const json::Value wish = BodyOf(request);
               return Change(platform, [&](ChatUsers& users) {
                 return users.Authorize(request.matches[1], RoomsOf(wish), wish.At("expiresAt").Int());
               });
             }));
  server.Put(
      std::string(kPlayer) + "unauthorize", JsonRoute([platform, service](const httplib::Request& request) {
        service->Require(request);
        const json::Value wish = BodyOf(request);
        return Change(platform,
                      [&](ChatUsers& users) { return users.Unauthorize(request.matches[1], RoomsOf(wish)); });
      }));

  // For the path "/v2/history/chat/courtfall/room/red", group 1 is the topic
  // "chat/courtfall/room/red", by which the history is looked up, and group 2 the room "red", by
  // which access is checked.
  server.Get("/v2/history/(chat/courtfall/room/(.+))", JsonRoute([platform](const httplib::Request& request) {
               const std::string user = request.get_param_value("userid");
               platform->accounts->Require(request, user);
               if (!platform->game) throw HttpRefusal(404, "there are no players here");
               std::shared_ptr<const ChatHistory> history;
               platform->game->Enter([&]() -> json::Value {
                 Chat& chat = ChatOf(*platform->game);
                 if (!chat.Users().MayEnter(user, request.matches[2]))
                   throw HttpRefusal(403, "the room isn't open to this player");
                 // The shared pointer keeps the history alive after the main thread is left; it is
                 // read below, on this request's thread.
                 history = chat.History();
                 return {};
               });
               const json::Value stored = history->Of(request.matches[1]);
               const auto number = [&](const char* name, int64_t usual) {
                 return core::ParseNumber<int64_t>(request.get_param_value(name)).value_or(usual);
               };
               const int64_t limit = number("limit", 50), from = number("from", 0);
               json::Value latest = json::Array();
               for (const json::Value& entry : stored.Items()) {
                 // The limit counts the messages taken: malformed ones and those before `from`
                 // don't use it up. With a limit of 0 or less the list stays empty, as std::ssize
                 // is signed and compares properly with negative numbers.
                 if (std::ssize(latest.Items()) >= limit) break;
                 const auto message = HistoryEntry(entry);
                 if (message && message->At("timestamp").Int() >= from) latest.Add(*message);
               }
               return latest;
             }));
}

}  // namespace backend
