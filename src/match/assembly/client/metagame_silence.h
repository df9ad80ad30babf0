#pragma once

namespace match {

// What the metagame keeps running beside a match.
class IMetagameConnections {
 public:
  virtual ~IMetagameConnections() = default;

  virtual void ListenToMetagame(bool listen) = 0;  // to what it sends by itself, and to its connection
  virtual void ConnectChat(bool connect) = 0;
  virtual void SetLiveopsToolsActive(bool active) = 0;

  virtual bool IsInitialized() const = 0;
  virtual bool IsConnected() const = 0;
  virtual void Reconnect() = 0;
};

// Keeps the metagame from disturbing a match, from its build until the player leaves it. A rematch begins before the
// last match is gone: there is silence until all have ended.
class MetagameSilence {
 public:
  // `isEnabled` is asked for each match. `restart` starts the game over.
  MetagameSilence(std::shared_ptr<IMetagameConnections> connections, std::function<bool()> isEnabled,
                  std::function<void()> restart)
      : _connections(std::move(connections)),
        _isEnabled(std::move(isEnabled)),
        _restart(std::move(restart)) {}

  void Begin();
  void End(const std::function<void()>& exit);  // when the metagame is lost the game starts over instead
  void Restart();                               // the game: after the match, if there is one

 private:
  const std::shared_ptr<IMetagameConnections> _connections;
  const std::function<bool()> _isEnabled;
  const std::function<void()> _restart;
  int32_t _matches = 0;
  bool _isSilent = false, _restartsAfterwards = false;
};

// Silence while a player enters a match, as long as this lives. A match that follows takes it over.
class EnteringSilence {
 public:
  explicit EnteringSilence(std::shared_ptr<MetagameSilence> silence);
  EnteringSilence(const EnteringSilence&) = delete;
  EnteringSilence& operator=(const EnteringSilence&) = delete;
  ~EnteringSilence();

 private:
  const std::shared_ptr<MetagameSilence> _silence;
};

}  // namespace match
