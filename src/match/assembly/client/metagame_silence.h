#pragma once

namespace match {

// What the metagame keeps running beside a match.
class IMetagameConnections {
 public:
  virtual ~IMetagameConnections() = default;

  // To what it sends by itself, and to its connection. Who listens again brings back what was lost meanwhile.
  virtual void ListenToMetagame(bool listen) = 0;
  virtual void ConnectChat(bool connect) = 0;
  virtual void SetLiveopsToolsActive(bool active) = 0;

  virtual bool IsInitialized() const = 0;
  virtual bool IsConnected() const = 0;
};

// Keeps the metagame from disturbing a match, from its build until the player leaves it. Its connection rests only
// while he plays: what comes after the last point needs it. A rematch begins before the last match is gone: there is
// silence until all have ended.
class MetagameSilence {
 public:
  // `isEnabled` is asked for each match. `restart` starts the game over.
  MetagameSilence(std::shared_ptr<IMetagameConnections> connections, std::function<bool()> isEnabled,
                  std::function<void()> restart)
      : _connections(std::move(connections)),
        _isEnabled(std::move(isEnabled)),
        _restart(std::move(restart)) {}

  // The game: after the match, if there is one. Returns whether it was at once.
  bool Restart();

 private:
  friend class MatchSilence;
  void Begin();
  void End(const std::function<void()>& exit);
  void BeginPlay();
  void EndPlay();

  const std::shared_ptr<IMetagameConnections> _connections;
  const std::function<bool()> _isEnabled;
  const std::function<void()> _restart;
  int32_t _matches = 0, _played = 0;
  bool _isSilent = false, _restartsAfterwards = false;
};

// One match's part in it, from the moment that the player enters. He plays until somebody says otherwise.
class MatchSilence {
 public:
  explicit MatchSilence(std::shared_ptr<MetagameSilence> silence);
  MatchSilence(const MatchSilence&) = delete;
  MatchSilence& operator=(const MatchSilence&) = delete;
  ~MatchSilence();

  void SetPlaying(bool isPlaying);
  void End(const std::function<void()>& exit);  // when the metagame is gone the game starts over instead

 private:
  const std::shared_ptr<MetagameSilence> _silence;
  bool _isPlaying = false, _hasEnded = false;
};

}  // namespace match
