/*
 * Connects requests for replays with the object that can play them, whichever appears first.
 * RequestReplay passes a request on if a player object is set, and holds it otherwise. Setting
 * that object doesn't start a held replay: PlayPendingReplay must be called for that.
 */
#pragma once

namespace metagame {

enum class PostReplayScreen : int32_t { MainMenu, Social };

class IReplayPlayer {
 public:
  using Fail = std::function<void()>;
  virtual ~IReplayPlayer() = default;
  virtual void PlayReplay(const std::string& replayUrl, const std::string& replayOwnerId, Fail fail,
                          PostReplayScreen postReplayScreen) = 0;
};

// Plays a replay as soon as there is an IReplayPlayer.
class IReplayRequestHandler {
 public:
  using Fail = IReplayPlayer::Fail;
  virtual ~IReplayRequestHandler() = default;
  // Doesn't keep `replayPlayer` alive. Without one, requests wait.
  virtual void SetReplayHandler(std::shared_ptr<IReplayPlayer> replayPlayer) = 0;
  virtual void RequestReplay(const std::string& replayUrl, const std::string& replayOwnerId, Fail fail,
                             PostReplayScreen postReplayScreen) = 0;
  virtual bool HasPendingReplay() const = 0;
  virtual void PlayPendingReplay(Fail fail) = 0;  // shows the main menu afterwards
};

class ReplayRequestHandler final : public IReplayRequestHandler {
 public:
  void SetReplayHandler(std::shared_ptr<IReplayPlayer> replayPlayer) override {
    _replayPlayer = std::move(replayPlayer);
  }
  void RequestReplay(const std::string& replayUrl, const std::string& replayOwnerId, Fail fail,
                     PostReplayScreen postReplayScreen) override;
  // The address alone decides, so a request with an empty address counts as none.
  bool HasPendingReplay() const override { return !_pendingReplayUrl.empty(); }
  // Without a player object this does nothing and the request goes on waiting.
  void PlayPendingReplay(Fail fail) override;

 private:
  // As the pointer is weak, a destroyed player object reads as none, and later requests wait
  // without anyone having to reset it.
  std::weak_ptr<IReplayPlayer> _replayPlayer;
  std::string _pendingReplayUrl, _pendingReplayOwnerID;
};

// For programs in which replays can't be requested.
class NullReplayRequestHandler final : public IReplayRequestHandler {
 public:
  void SetReplayHandler(std::shared_ptr<IReplayPlayer>) override {}
  void RequestReplay(const std::string&, const std::string&, Fail, PostReplayScreen) override {}
  bool HasPendingReplay() const override { return false; }
  void PlayPendingReplay(Fail) override {}
};

}  // namespace metagame
