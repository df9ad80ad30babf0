/*
 * Links analytics to the live operations' service in both directions. Outwards, a listener passes
 * each analytics event whose name is in the registered set to Evaluate, which posts it with the
 * player's id. Inwards, pushes on the client's route go through HandleAction into the queue. The
 * answer to a post is used only for analytics; actions arrive as pushes. Initialize must run on an
 * object owned by a shared_ptr, since both callbacks reach the module through a weak pointer.
 */
#include "liveops/triggering_module.h"

#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "foundation/network/secure_networking.h"
#include "foundation/security/crypto.h"
#include "foundation/security/unique_id.h"
#include "liveops/queue_module.h"
#include "net/metagame/i_metagame_client.h"

FIELDS(liveops::LiveopsAction, {"content_id", &R::ContentId}, {"payload", &R::Payload}, {"type", &R::Type},
       {"trace_id", &R::LiveopsTraceId})

namespace liveops {

constexpr const char* kPushRoute = "liveops.triggering.clientPush";

TriggeringModule::TriggeringModule(const LiveopsOptions& options)
    : _analytics(options),
      _address(options.Address),
      _apiToken(options.ApiToken),
      _playerId(options.PlayerId),
      _client(options.Client),
      _queue(options.Queue) {}

TriggeringModule::~TriggeringModule() {
  // The listener is set only in Initialize, just before the subscription, so it also tells whether
  // there is a route to give up.
  if (_listener) _client->Unsubscribe(kPushRoute);
}

core::Task<bool> TriggeringModule::Initialize(const LiveopsOptions&, core::CancelToken) {
  // The callbacks hold a weak pointer, so they don't keep the module alive, and they do nothing
  // once it is gone.
  const std::weak_ptr<TriggeringModule> self = weak_from_this();
  _listener.emplace(_analytics.GetInstance(), [self](const std::string& name, const auto& parameters) {
    const auto module = self.lock();
    if (module && module->_events.contains(name)) module->Evaluate(name, parameters).Forget();
  });
  _client->Subscribe(kPushRoute, [self](const json::Value& push) {
    if (const auto module = self.lock())
      core::Guarded("an action of the live operations", [&] { module->HandleAction(push); });
  });
  _analytics.SendEvent("liveops_sdk:registering_routes");
  return core::Task<bool>::Completed(true);
}

void TriggeringModule::RegistryEvent(const std::string& eventName, const std::string& source) {
  if (eventName.empty()) return;
  _analytics.SendEvent("liveops_sdk:adding_event_info", {{"event_id", eventName}, {"event_source", source}});
  // A set, so registering a name again, as each refresh of the wheels does, changes nothing here.
  _events.insert(eventName);
}

// The arguments are taken by value because the listener doesn't wait for the result: the coroutine
// needs its own copies after the callback has returned.
core::Task<> TriggeringModule::Evaluate(std::string eventName, platform::AnalyticsParameters parameters) {
  // Keeps the module alive until the answer is in, as the members are used again after the wait.
  const auto self = shared_from_this();
  _analytics.SendEvent("liveops_sdk:handle_event", {{"event_id", eventName}});
  json::Value texts = json::Object();
  for (const auto& [name, value] : parameters) texts.Set(name, value);
  const json::Value body = json::Object({{"player_id", _playerId},
                                         {"event_name", eventName},
                                         {"event_parameters", texts},
                                         {"trace_id", foundation::UniqueId::Generate().ToString()}});
  const foundation::SecureNetworking::Request request{
      .url = _address,
      .path = "api/v1/events",
      .headers = {{"Authorization", "Basic " + foundation::ToBase64(_apiToken)},
                  {"Source", "SDK"},
                  {"Version", "1.2.0-alpha.2"},
                  {"Platform", "Android"}},
      .content = json::Write(body)};
  const http::Response response = co_await foundation::SecureNetworking::Post(request);
  if (foundation::SecureNetworking::IsSuccess(response)) {
    _analytics.SendEvent("liveops_sdk:evaluate_request_success");
  } else {
    // A failed post is reported but not repeated. Without an answer, the message is "response is
    // null" instead of the body.
    _analytics.SendEvent("liveops_sdk:evaluate_request_error",
                         {{"error_message", response.HasAnswer() ? response.body : "response is null"},
                          {"status_code", std::to_string(response.status)}});
  }
}

void TriggeringModule::HandleAction(const json::Value& push) const {
  // The push is read before anything else, so if reading throws, nothing is reported or queued.
  const auto action = json::Read<LiveopsAction>(push, json::Lenient, "action");
  _analytics.SendEvent("liveops_sdk:sent_action_to_queue_manager",
                       {{"action_type", std::string(core::Name(action.Type))},
                        {"liveops_trace_id", action.LiveopsTraceId},
                        {"content_id", action.ContentId}});
  _queue->Enqueue(action);
}

}  // namespace liveops
