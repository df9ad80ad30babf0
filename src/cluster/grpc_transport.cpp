#include "cluster/grpc_transport.h"

#include <grpcpp/grpcpp.h>

#include "cluster/tarrow_exception.h"
#include "protos/cluster.grpc.pb.h"

namespace cluster {

namespace {

using protos::cluster::Remotes;

class GrpcTransport final : public IRpcTransport, private Remotes::CallbackService {
 public:
  GrpcTransport(const GrpcConfig& config, Handler handler) : _config(config), _handler(std::move(handler)) {
    grpc::ServerBuilder builder;
    int port = 0;
    builder.AddListeningPort("0.0.0.0:" + std::to_string(config.port), grpc::InsecureServerCredentials(),
                             &port);
    builder.AddChannelArgument(GRPC_ARG_MAX_CONCURRENT_STREAMS, config.serverMaxNumberOfRpcs);
    builder.AddChannelArgument(GRPC_ARG_ALLOW_REUSEPORT, 0);
    builder.SetMaxReceiveMessageSize(-1);
    builder.RegisterService(this);
    _server = builder.BuildAndStart();
    if (!_server || port == 0) throw TarrowException("port " + std::to_string(config.port) + " can't be had");
    _address = config.host + ":" + std::to_string(port);
  }

  ~GrpcTransport() override { Stop(); }

  std::string Address() const override { return _address; }

  Response Call(const std::string& address, const Request& request) override {
    grpc::ClientContext context;
    context.set_deadline(std::chrono::system_clock::now() +
                         std::chrono::milliseconds(_config.clientRpcTimeoutMs));
    Response response;
    const grpc::Status status = Remotes::NewStub(ChannelTo(address))->Call(&context, request, &response);
    if (status.ok()) return response;
    const bool late = status.error_code() == grpc::DEADLINE_EXCEEDED;
    const bool gone = status.error_code() == grpc::UNAVAILABLE;
    response.Clear();
    response.mutable_error()->set_code(std::string(late   ? codes::Timeout
                                                   : gone ? codes::NotFound
                                                          : codes::Failed));
    response.mutable_error()->set_msg(status.error_message());
    return response;
  }

  void Stop() override {
    if (!_server) return;
    _server->Shutdown(std::chrono::system_clock::now() +
                      std::chrono::milliseconds(_config.serverShutdownDeadlineMs));
    _server.reset();
  }

 private:
  grpc::ServerUnaryReactor* Call(grpc::CallbackServerContext* context, const Request* request,
                                 Response* response) override {
    grpc::ServerUnaryReactor* reactor = context->DefaultReactor();
    _handler(*request, [reactor, response](const Response& answer) {
      *response = answer;
      reactor->Finish(grpc::Status::OK);
    });
    return reactor;
  }

  std::shared_ptr<grpc::Channel> ChannelTo(const std::string& address) {
    std::lock_guard lock(_lock);
    auto& channel = _channels[address];
    if (!channel) {
      grpc::ChannelArguments arguments;
      arguments.SetMaxReceiveMessageSize(-1);
      arguments.SetInt(GRPC_ARG_ENABLE_HTTP_PROXY, 0);  // not even if the environment names one
      channel = grpc::CreateCustomChannel(address, grpc::InsecureChannelCredentials(), arguments);
    }
    return channel;
  }

  const GrpcConfig _config;
  const Handler _handler;
  std::string _address;
  std::mutex _lock;
  std::map<std::string, std::shared_ptr<grpc::Channel>> _channels;
  std::unique_ptr<grpc::Server> _server;
};

}  // namespace

std::unique_ptr<IRpcTransport> MakeGrpcTransport(const GrpcConfig& config, IRpcTransport::Handler handler) {
  return std::make_unique<GrpcTransport>(config, std::move(handler));
}

}  // namespace cluster
