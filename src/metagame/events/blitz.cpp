#include "metagame/events/blitz.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "net/metagame/request_options.h"

namespace {
struct LoadBlitzPayload {
  metagame::BlitzData BlitzData;
};
}  // namespace
FIELDS(LoadBlitzPayload, {"BlitzData", &R::BlitzData})

namespace metagame {

core::Task<BlitzData> MetagameBlitzClient::GetBlitz() const {
  return net::ReadAnswer(
      _queue->RequestOffQueueAsync("metagame.blitzHandler.getBlitz", json::Object(), net::Recorded()),
      [](const json::Value& answer) {
        return json::Read<LoadBlitzPayload>(answer, json::Lenient, "blitz").BlitzData;
      });
}

core::Task<BlitzSignUpData> MetagameBlitzClient::SignUpBlitz() const {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.blitzHandler.signUpBlitz", json::Object(), net::Recorded(net::kMayFail)),
      [](const json::Value& answer) {
        return json::Read<BlitzSignUpData>(answer, json::Lenient, "blitz sign-up");
      });
}

core::Task<> MetagameBlitzCache::UpdateData() {
  if (!_client) co_return;
  _data = co_await _client->GetBlitz();
}

core::Task<> MetagameBlitzCache::SignUpOnBlitz() {
  if (!_client) co_return;
  _signUp = co_await _client->SignUpBlitz();
}

bool MetagameBlitzCache::IsEnabled() const {
  return _configuration->RemoteConfiguration().BlitzConfiguration.Enabled;
}

}  // namespace metagame
