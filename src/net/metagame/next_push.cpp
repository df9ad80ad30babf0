#include "net/metagame/next_push.h"

namespace net {

core::Task<JsonObject> NextPush(IMetagameClient& client, const std::string& route) {
  const core::CompletionSource<JsonObject> source;
  core::Task<JsonObject> next = source.GetTask();
  const auto lost = std::make_shared<core::Connection>(
      client.Handler()->Disconnected.Add([source](auto&, auto*) { source.Cancel(); }));
  client.Subscribe(route, [source, lost](const JsonObject& push) { source.Complete(push); });
  return next;
}

}  // namespace net
