#pragma once

namespace metagame {

class ExternalRequestHandler;

// Takes the links that bring players into the game and hands each to who keeps such requests.
class LinkListener {
 public:
  struct Surroundings {
    std::function<std::string(const std::string& matchId)> ReplayAddress;
    std::function<void()> ReplayFailed;
    std::function<void()> PartyMatchRequested;  // a game that already runs starts anew; may be null
  };
  LinkListener(std::shared_ptr<ExternalRequestHandler> requests, Surroundings surroundings)
      : _requests(std::move(requests)), _around(std::move(surroundings)) {}

  void Open(const std::string& url) const;  // links that make no sense are ignored

 private:
  const std::shared_ptr<ExternalRequestHandler> _requests;
  const Surroundings _around;
};

}  // namespace metagame
