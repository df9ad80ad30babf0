#pragma once

#include "ui/screens/match/match_exits.h"
#include "ui/screens/match/match_frame.h"
#include "ui/screens/match/shown_match.h"

namespace match {
class GameplayClient;
class MatchHandler;
}  // namespace match

namespace ui {

// A player's match on a server, until they have their rewards and are back.
class OnlineMatch final : public core::Object {
 public:
  OnlineMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
              match::ClientMatch::Settings settings, const MatchTerms& terms);
  ~OnlineMatch() override;

  match::ClientMatch& Match() const { return *_shown.Match; }
  void EndPlay() { _exits->EndPlay(); }  // the last point is played, though there is no result yet
  bool HasEnded() const { return _frame->HasEnded(); }
  core::Task<> Left() const { return _exits->Left(); }  // ends once the player has left, in whatever way
  const std::optional<MatchSearch>& Rematch() const { return _exits->Rematch(); }  // known after leaving

 private:
  const std::shared_ptr<MatchFrame> _frame;
  const ShownMatch _shown;
  const std::shared_ptr<MatchExits> _exits;
  std::shared_ptr<match::MatchHandler> _handler;
};

// Starts a match whose server awaits the player, in the frame that has shown the search. Throws core::Error
// if the match can't be played.
std::shared_ptr<OnlineMatch> StartMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                                        match::ClientMatch::Settings settings, const MatchTerms& terms = {});

// Reports the latency of the connection until the match is left.
void ReportLatency(const Services& services, match::GameplayClient& client, const std::string& matchId,
                   const std::string& region);

}  // namespace ui
