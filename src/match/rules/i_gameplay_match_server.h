#pragma once

namespace match {

struct MatchEnd;
struct ReplayMatchEndedMessage;
struct ReplayOutcome;

// What the rules of a match ask of the server that hosts it. All but the cancelling is called from inside a
// step of that match, so the server may not destroy it there. Implementations are core::Objects: the match's
// systems refer to the server that owns them.
class IGameplayMatchServer {
 public:
  virtual ~IGameplayMatchServer() = default;

  virtual void SendStartGame() = 0;

  // At the end the replay first, then the result. The replay's inputs and snapshots stand in the match's own
  // contexts.
  virtual void UploadReplay(const ReplayOutcome& outcome) = 0;
  virtual void SendMatchEnd(MatchEnd end) = 0;
  virtual void SendReplayMatchEnd(const ReplayMatchEndedMessage& message) = 0;

  // Ends a match that got stuck, without a result. Comes between two steps, from the dispatch queue.
  virtual void SendMatchCancel() = 0;
};

}  // namespace match
