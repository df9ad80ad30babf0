#pragma once

namespace metagame {

class ExternalRequestHandler;

// Receives links that lead into the game, and passes each one to the handler that keeps such requests.
class LinkListener {
 public:
  struct Dependencies {
    std::function<std::string(const std::string& matchId)> ReplayAddress;
    std::function<void()> ReplayFailed;
    std::function<void()> PartyMatchRequested;  // restarts a game that is already running; may be null
  };
  LinkListener(std::shared_ptr<ExternalRequestHandler> requests, Dependencies surroundings)
      : _requests(std::move(requests)), _surroundings(std::move(surroundings)) {}

  void Open(const std::string& url) const;  // ignores invalid links

 private:
  const std::shared_ptr<ExternalRequestHandler> _requests;
  const Dependencies _surroundings;
};

}  // namespace metagame
