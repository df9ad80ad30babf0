#pragma once

namespace match {
class IServer;
}

namespace server {

class IGameplayMatchRemoteHandler;

// Reports every ten seconds how many people are connected and how many matches run.
class ServerStatusLogger {
 public:
  ServerStatusLogger(std::shared_ptr<match::IServer> server,
                     std::shared_ptr<const IGameplayMatchRemoteHandler> matches, std::string stack,
                     std::string podName);

  void Update(double seconds);  // every frame

 private:
  const std::shared_ptr<match::IServer> _server;
  const std::shared_ptr<const IGameplayMatchRemoteHandler> _matches;
  const std::map<std::string, std::string> _tags;
  double _untilNext = 0;
};

}  // namespace server
