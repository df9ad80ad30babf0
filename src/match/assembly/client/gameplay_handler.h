#pragma once

namespace match {

class IMatchRewardHandler;

// Controls a running match on a client. The match's screens call it.
class IGameplayHandler {
 public:
  virtual ~IGameplayHandler() = default;
  virtual void OnApplicationPause(bool pause) = 0;
  virtual void Destroy() = 0;  // ends the game; no-op if called again
};

class IMatchHandler : public IGameplayHandler {
 public:
  virtual bool VictoryAnimationCompleted() const = 0;
  virtual bool MatchEnded() const = 0;
  virtual void SetRewardHandler(std::shared_ptr<IMatchRewardHandler> rewardHandler) = 0;

  // Show a player's emoji or phrase on the screen at the match's end.
  virtual void ShowEmojiOnMatchEnd(int32_t gameId, const std::string& emojiId) = 0;
  virtual void ShowSpeechOnMatchEnd(int32_t gameId, const std::string& speechId) = 0;
};

// Used until there is a match.
class NullMatchHandler final : public IMatchHandler {
 public:
  void OnApplicationPause(bool) override {}
  void Destroy() override {}
  bool VictoryAnimationCompleted() const override { return true; }
  bool MatchEnded() const override { return false; }
  void SetRewardHandler(std::shared_ptr<IMatchRewardHandler>) override {}
  void ShowEmojiOnMatchEnd(int32_t, const std::string&) override {}
  void ShowSpeechOnMatchEnd(int32_t, const std::string&) override {}
};

}  // namespace match
