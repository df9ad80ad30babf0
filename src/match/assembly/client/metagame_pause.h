#pragma once

namespace match {

// The metagame's connections, which would disturb a match.
class IMetagameConnections {
 public:
  virtual ~IMetagameConnections() = default;

  // Starts or stops listening to the metagame's messages and connection. Starting again restores what was
  // lost meanwhile.
  virtual void ListenToMetagame(bool listen) = 0;
  virtual void ConnectChat(bool connect) = 0;
  virtual void SetLiveopsToolsActive(bool active) = 0;

  virtual bool IsInitialized() const = 0;
  virtual bool IsConnected() const = 0;
};

// Keeps the metagame from disturbing a match, from the match's creation until the player leaves it. The
// metagame's connection is suspended only while the player plays, because what follows the last point needs
// it. A rematch begins before the last match is gone, so the silence lasts until all matches have ended.
class MetagamePause {
 public:
  // `isEnabled` is called when a match begins. If it returns false, that match doesn't pause the metagame.
  // `restart` starts the game over.
  MetagamePause(std::shared_ptr<IMetagameConnections> connections, std::function<bool()> isEnabled,
                std::function<void()> restart)
      : _connections(std::move(connections)),
        _isEnabled(std::move(isEnabled)),
        _restart(std::move(restart)) {}

  // Restarts the game, after the match if there is one. Returns true if it restarted at once.
  bool Restart();

 private:
  friend class MetagamePauseScope;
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

// Silences the metagame for one match, from the moment when the player enters it. The player counts as
// playing until SetPlaying(false).
class MetagamePauseScope {
 public:
  explicit MetagamePauseScope(std::shared_ptr<MetagamePause> silence);
  MetagamePauseScope(const MetagamePauseScope&) = delete;
  MetagamePauseScope& operator=(const MetagamePauseScope&) = delete;
  ~MetagamePauseScope();

  void SetPlaying(bool isPlaying);
  // Calls `exit` or, if the metagame was lost, restarts the game.
  void End(const std::function<void()>& exit);

 private:
  const std::shared_ptr<MetagamePause> _pause;
  bool _isPlaying = false, _hasEnded = false;
};

}  // namespace match
