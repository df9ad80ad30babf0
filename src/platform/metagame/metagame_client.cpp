#include "platform/metagame/metagame_client.h"

#include "engine/core/fields.h"
#include "net/stream/byte_stream.h"
#include "platform/api/device_record.h"
#include "platform/api/histogram_timer.h"
#include "platform/api/identification.h"
#include "platform/api/player_account.h"

namespace platform {

static std::shared_ptr<net::FrameworkLink> MakeLink(const MetagameClientOptions& options) {
  auto tls = options.CertificateName.empty() ? nullptr : net::TlsContext::ForClient(options.CertificateName);
  return core::Make<net::FrameworkLink>(
      options.Host, options.Port,
      std::make_shared<net::TarrowClient>(std::move(tls), options.ConnectionTimeout),
      options.ConnectionRetries);
}

MetagameClient::MetagameClient(MetagameClientOptions options,
                               std::shared_ptr<const Identification> identification,
                               std::shared_ptr<const DeviceRecord> device,
                               std::shared_ptr<IPlatformLogger> logger,
                               std::shared_ptr<IHistogram> requestDuration)
    : _options(std::move(options)),
      _identification(std::move(identification)),
      _device(std::move(device)),
      _logger(std::move(logger)),
      _requestDuration(std::move(requestDuration)),
      _link(MakeLink(_options)) {
  _events.push_back(_link->Connected.Add([this] { OnConnected(); }));
  _events.push_back(_link->Reconnected.Add([this] {
    _loss.reset();
    OnReconnected();
  }));
  _events.push_back(_link->Kicked.Add([this] { OnKicked(); }));
  _events.push_back(_link->Disconnected.Add([this](const net::NetworkError* error) { OnLost(error); }));
  _events.push_back(
      _link->FailedToConnect.Add([this](const net::NetworkError* error) { OnNotConnected(error); }));
}

void MetagameClient::Connect(const std::optional<PlayerAccount>& account) {
  std::map<std::string, std::string> handshake = _options.HandshakeParameters;
  handshake["fiu"] = _identification->DeviceId();
  handshake["bundleId"] = _identification->BundleId;
  handshake["deviceType"] = _device->Model;
  handshake["language"] = _device->Region.LanguageCode;
  handshake["osVersion"] = _device->System.Version;
  handshake["region"] = _device->Region.CountryCode;
  if (account) {
    handshake["tenantID"] = account->TenantId;
    handshake["accountID"] = account->Id;
  } else {
    _logger->LogWarning(
        "Account was not set on MetagameClient so authentication handshake parameters will not be sent.");
  }
  IPlatformLogger::Fields fields;
  for (const auto& [name, value] : handshake) fields[name] = value;
  _logger->LogDebug("Will connect to host '{0}' on port '{1}'.", {_options.Host, _options.Port}, fields);
  if (account) handshake["securityToken"] = account->SecurityToken;  // added after logging, as it is secret
  _loss.reset();
  _link->SetHandshake(json::Write(json::From(handshake)));
  _link->Connect();
}

// Reconnects after an error, but not if either side has closed the connection on purpose.
void MetagameClient::OnLost(const net::NetworkError* error) {
  if (!error || !_options.EnableReconnect) return OnDisconnected(error);
  _loss = *error;
  _link->Reconnect();
}

void MetagameClient::OnNotConnected(const net::NetworkError* error) {
  if (const auto loss = std::exchange(_loss, std::nullopt)) return OnDisconnected(&*loss);
  OnFailedToConnect(error);
}

void MetagameClient::Disconnect() {
  _logger->LogDebug("Will disconnect");
  _link->Disconnect();
}

void MetagameClient::ForceDisconnect() {
  _logger->LogDebug("Will disconnect forcefully.");
  _link->Client()->Disconnect();
}

static json::Value MetadataOf(const net::TarrowError& error) {
  json::Value metadata = json::Object();
  if (error.Metadata)
    for (const auto& [key, value] : *error.Metadata) metadata.Set(key, value);
  return metadata;
}

void MetagameClient::Request(const std::string& route, const json::Value& parameters, int32_t timeout,
                             net::SuccessCallback success, net::FailureCallback failure) {
  const auto measure = [histogram = _requestDuration, route,
                        start = HistogramTimer::Clock::now()](bool isSuccess) {
    if (histogram)
      histogram->Observe(HistogramTimer::ElapsedMs(start),
                         {{"route", route}, {"success", isSuccess ? "true" : "false"}});
  };
  _link->Client()->Request(
      route, json::Write(parameters), timeout,
      [=](const std::string& text) {
        json::Value reply;
        try {
          reply = json::Parse(text, route);
        } catch (const core::Error& error) {
          measure(false);
          return failure({"", error.what(), json::Object()});
        }
        measure(true);
        success(reply);
      },
      [=](const net::TarrowError& error) {
        measure(false);
        failure({error.Code, error.Msg, MetadataOf(error)});
      });
}

void MetagameClient::Subscribe(const std::string& route, std::function<void(const json::Value&)> callback) {
  _link->Client()->OnRoute(route, [route, callback = std::move(callback)](const std::string& text) {
    callback(json::Parse(text, route));
  });
}

void MetagameClient::Unsubscribe(const std::string& route) { _link->Client()->OffRoute(route); }

}  // namespace platform
