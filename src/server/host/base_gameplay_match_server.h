#pragma once

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "match/netcode/messages/match_tags.h"

namespace match {
class InputMessage;
struct EquippingMessage;
struct GameplayFeaturesCheatMessage;
}  // namespace match

namespace server {

// A match as the router hosts it, whatever is played there.
class IBaseGameplayMatchServer : public core::Object {
 public:
  virtual int32_t RoomIndex() const = 0;
  virtual const std::string& MatchId() const = 0;
  virtual const std::string& GetMatchType() const = 0;
  virtual const logging::Enricher& LogContext() const = 0;  // for log entries about this match
  virtual bool Ended() const = 0;
  virtual bool CanBeDestroyed() const = 0;  // only called after Update

  virtual void Update(double seconds) = 0;  // every frame
  virtual void CancelMatch() = 0;           // tells the players and the back end

  // Connections.
  virtual bool CanConnect(const std::string& accessToken) const = 0;
  virtual void AddConnection(const std::string& accessToken, int32_t connectionId) = 0;
  virtual bool CanBeWatched() const { return false; }
  virtual void AddSpectatorConnection(int32_t) {}
  virtual void RemoveConnection(int32_t connectionId) = 0;
  virtual std::string FindPlayerId(int32_t connectionId) const = 0;  // empty if it isn't a player's

  // Messages.
  virtual void ReceivedJoinMatch(int32_t connectionId, bool consumableSuggestionEnabled) = 0;
  virtual void ReceivedReadyForMatch(int32_t connectionId) = 0;
  virtual void ReceivedInputs(int32_t connectionId, match::InputMessage& inputs) = 0;
  virtual void PreparingMatch(int32_t) {}
  virtual void ReceiveMatchRejoinCheck(int32_t) {}
  // Returns false if players can't choose a racket string in this kind of match.
  virtual bool ReceivedEquipped(int32_t, const match::EquippingMessage&) { return false; }

  virtual void ReceivedCheats(const match::GameplayFeaturesCheatMessage&) {}

  // The match's id only goes to the log: as a tag of metrics it would have too many values.
  match::MatchTags Tags() const {
    match::MatchTags tags;
    tags.AddLoggingTag("matchId", MatchId());
    tags.AddTag("matchEnded", Ended() ? "True" : "False");
    tags.AddTag("matchType", GetMatchType());
    return tags;
  }
};

}  // namespace server
