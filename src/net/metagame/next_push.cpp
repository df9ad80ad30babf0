/*
 * Turns pushes into tasks. A completion source is shared by a route's subscription and a
 * disconnect listener, and whichever fires first settles the task.
 */
#include "net/metagame/next_push.h"

namespace net {

core::Task<JsonObject> NextPush(IMetagameClient& client, const std::string& route) {
  const core::CompletionSource<JsonObject> source;
  core::Task<JsonObject> next = source.GetTask();
  // Only the push callback keeps `lost` after this returns, so the listener's connection lives as
  // long as that callback.
  const auto lost = std::make_shared<core::Connection>(
      client.Handler()->Disconnected.Add([source](auto&, auto*) { source.Cancel(); }));
  client.Subscribe(route, [source, lost](const JsonObject& push) { source.Complete(push); });
  return next;
}

std::shared_ptr<const core::Task<JsonObject>> NextPushAfter(MetagameClientQueueRequestOptions& options,
                                                            JsonObject parameters,
                                                            std::shared_ptr<IMetagameClient> client,
                                                            std::string route) {
  // Until the request is sent, this is a cancelled task.
  const auto next = std::make_shared<core::Task<JsonObject>>(core::CompletionSource<JsonObject>().GetTask());
  // Runs at each send, so a repeated request replaces `*next`; read it through the pointer after
  // sending.
  options.MakeParameters = [=] {
    *next = NextPush(*client, route);
    return parameters;
  };
  return next;
}

}  // namespace net
