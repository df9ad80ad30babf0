#include "cluster/tarrow_cluster.h"

#include "cluster/grpc_transport.h"
#include "cluster/nats_transport.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "foundation/metrics/metrics_reporters.h"
#include "protos/cluster.pb.h"

namespace cluster {

using foundation::MetricsReporters;
using Stopwatch = std::chrono::steady_clock;

class TarrowCluster::Member : public std::enable_shared_from_this<Member> {
 public:
  void Join(std::unique_ptr<IRpcTransport> transport, const SDConfig& discovery, const Server& server,
            NativeLogLevel logLevel, Listener listener) {
    _transport = std::move(transport);
    const auto tell = [weak = weak_from_this(), listener = std::move(listener)](ServiceDiscoveryAction action,
                                                                                const Server& server) {
      core::DispatchQueue::Post([weak, listener, action, server] {
        if (const auto self = weak.lock(); self && self->_discovery && listener) listener(action, server);
      });
    };
    _discovery = std::make_unique<ServiceDiscovery>(discovery, server, _transport->Address(), logLevel, tell);
  }

  void Leave() {
    _discovery.reset();
    for (auto& [id, reply] : EndCalls()) reply(Failure(codes::NotFound, "the server is ending"));
    if (_transport) _transport->Stop();
    _workers.Stop();
    _transport.reset();
    remotes.clear();  // remotes hold references to the cluster
  }

  // Returns the handler for incoming calls. The transport calls it on a thread of its own.
  IRpcTransport::Handler Handler() {
    return [weak = weak_from_this()](const Request& request, IRpcTransport::Reply reply) {
      const auto self = weak.lock();
      const auto id = self ? self->Keep(reply) : std::nullopt;
      if (!id) return reply(Failure(codes::NotFound, "the server is ending"));
      core::DispatchQueue::Post([weak, id = *id, request, received = Stopwatch::now()] {
        if (const auto self = weak.lock()) self->Serve(id, request, received);
      });
    };
  }

  core::Task<std::string> Call(const std::string& serverId, const Route& route, std::string argument) {
    if (!_discovery) throw TarrowException("RPC call failed: this server isn't in the cluster");
    const auto address = _discovery->AddressOf(serverId);
    core::CompletionSource<std::string> source;
    auto task = source.GetTask();
    const auto call = [this, source = std::move(source), address, serverId, route = route.ToString(),
                       argument = std::move(argument)] {
      const auto started = Stopwatch::now();
      Request request;
      request.set_type(protos::cluster::User);
      request.mutable_msg()->set_route(route);
      request.mutable_msg()->set_data(argument);
      const Response response =
          address ? _transport->Call(*address, request) : Failure(codes::NotFound, "no server " + serverId);
      const std::string& code = response.error().code();
      MetricsReporters::ReportTimer(!response.has_error(), route, "rpc", code, Stopwatch::now() - started);
      if (!response.has_error()) {
        source.Complete(response.data());
        return;
      }
      const std::string reason = "(" + code + ": " + response.error().msg() + ")";
      if (code == codes::Timeout)
        source.Fail(TarrowTimeoutException("Timeout on RPC call: " + reason));
      else if (code == codes::NotFound)
        source.Fail(TarrowRouteNotFoundException("Route not found on RPC call: " + reason));
      else
        source.Fail(TarrowException("RPC call failed: " + reason));
    };
    _workers.Run(call);
    return task;
  }

  struct RemoteMethod {
    std::shared_ptr<BaseRemote> remote;
    BaseRemote::Method call;
  };
  std::map<std::string, RemoteMethod> remotes;  // "gameRemote.createMatch"

 private:
  static Response Failure(std::string_view code, std::string message) {
    Response response;
    response.mutable_error()->set_code(std::string(code));
    response.mutable_error()->set_msg(std::move(message));
    return response;
  }

  void Serve(uint64_t id, const Request& request, Stopwatch::time_point received) {
    const std::string& text = request.msg().route();
    try {
      // Nobody serves calls of the type Sys. Calls without a type count as Sys, too.
      const bool isSys = request.type() == protos::cluster::Sys;
      if (!isSys && request.type() != protos::cluster::User)
        throw TarrowException("invalid rpc type, argument:" + std::to_string(request.type()));
      const Route route = Route::FromString(text);
      const std::string key = route.service + "." + route.method;
      MetricsReporters::ReportMessageProccessDelay(text, isSys ? "local" : "remote",
                                                   Stopwatch::now() - received);
      const auto found = isSys ? remotes.end() : remotes.find(key);
      if (found == remotes.end())
        return Answer(id, text, received,
                      Failure(codes::NotFound, "remote/handler not found! remote/handler name: " + key));
      found->second.call(request.msg().data())
          .Then([weak = weak_from_this(), id, text, received](const core::Task<std::string>& task) {
            const auto self = weak.lock();
            if (!self) return;
            try {
              Response response;
              response.set_data(task.Get());
              self->Answer(id, text, received, response);
            } catch (const std::exception& error) {
              self->Refuse(id, text, received, error);
            }
          });
    } catch (const std::exception& error) {
      Refuse(id, text, received, error);
    }
  }

  void Refuse(uint64_t id, const std::string& route, Stopwatch::time_point received,
              const std::exception& error) {
    logging::Error(error, "Exception thrown in handler, error:{error}", {error.what()});
    Answer(id, route, received, Failure(codes::Failed, error.what()));
  }

  void Answer(uint64_t id, const std::string& route, Stopwatch::time_point received,
              const Response& response) {
    MetricsReporters::ReportTimer(!response.has_error(), route, "handler", response.error().code(),
                                  Stopwatch::now() - received);
    if (const auto reply = Take(id)) reply(response);
  }

  // Calls that wait for their answer. Each is answered once, at the latest when this server leaves the
  // cluster. Later calls aren't taken, or the transport would wait for their answers for ever.
  std::optional<uint64_t> Keep(const IRpcTransport::Reply& reply) {
    std::lock_guard lock(_lock);
    if (_isLeaving) return {};
    _open.emplace(++_lastCall, reply);
    return _lastCall;
  }
  IRpcTransport::Reply Take(uint64_t id) {
    std::lock_guard lock(_lock);
    const auto found = _open.extract(id);
    return found ? std::move(found.mapped()) : nullptr;
  }
  std::map<uint64_t, IRpcTransport::Reply> EndCalls() {
    std::lock_guard lock(_lock);
    _isLeaving = true;
    return std::exchange(_open, {});
  }

  std::unique_ptr<IRpcTransport> _transport;
  std::unique_ptr<ServiceDiscovery> _discovery;
  std::mutex _lock;
  std::map<uint64_t, IRpcTransport::Reply> _open;
  uint64_t _lastCall = 0;
  bool _isLeaving = false;
  core::Workers _workers{200};  // they only wait for answers: a hanging server must not occupy all of them
};

TarrowCluster::TarrowCluster() : _member(std::make_shared<Member>()) {}

void TarrowCluster::Initialize(const NatsConfig& config, const SDConfig& discovery, const Server& server,
                               NativeLogLevel logLevel, Listener listener) try {
  _member->Join(MakeNatsTransport(config, server.id, _member->Handler()), discovery, server, logLevel,
                std::move(listener));
} catch (const core::Error& error) {
  throw TarrowException(std::string("Initialization failed: ") + error.what());
}

void TarrowCluster::Initialize(const GrpcConfig& config, const SDConfig& discovery, const Server& server,
                               NativeLogLevel logLevel, Listener listener) try {
  _member->Join(MakeGrpcTransport(config, _member->Handler()), discovery, server, logLevel,
                std::move(listener));
} catch (const core::Error& error) {
  throw TarrowException(std::string("Initialization failed: ") + error.what());
}

void TarrowCluster::Terminate() {
  _member->Leave();
  MetricsReporters::Terminate();
}

void TarrowCluster::RegisterRemote(std::shared_ptr<BaseRemote> remote, const std::string& name,
                                   const std::function<std::string(std::string)>& remoteNameFunc) {
  for (const auto& [method, call] : remote->GetRemotesMap()) {
    const std::string fullName = name + "." + remoteNameFunc(method);
    if (!_member->remotes.try_emplace(fullName, Member::RemoteMethod{remote, call}).second)
      throw TarrowException("tried to register same remote twice! remote name: " + fullName);
    logging::Information("registering remote {remote}", {fullName});
  }
}

core::Task<std::string> TarrowCluster::Call(std::string serverId, Route route, std::string argument) {
  return _member->Call(serverId, route, std::move(argument));
}

}  // namespace cluster
