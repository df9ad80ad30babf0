#pragma once

namespace match {

struct MatchEnd;
struct ReplayMatchEndedMessage;
struct ReplayOutcome;

// What the rules of a match ask of the server that hosts it. All methods but SendMatchCancel are called
// during a step of the match, so they must not destroy it. Implementations must be core::Objects, because the
// match's systems hold a core::Ref to the server that owns them.
class IGameplayMatchServer {
 public:
  virtual ~IGameplayMatchServer() = default;

  virtual void SendStartGame() = 0;

  // At the end of a match, UploadReplay is called before SendMatchEnd. The replay's inputs and snapshots are
  // in the match's contexts.
  virtual void UploadReplay(const ReplayOutcome& outcome) = 0;
  virtual void SendMatchEnd(MatchEnd end) = 0;
  virtual void SendReplayMatchEnd(const ReplayMatchEndedMessage& message) = 0;

  // Ends a match that is stuck, without a result. Called between two steps, from the dispatch queue.
  virtual void SendMatchCancel() = 0;
};

}  // namespace match
