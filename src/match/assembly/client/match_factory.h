#pragma once

#include "match/assembly/client/client_match.h"

namespace match {

struct LocalMatchContent;

// Builds every kind of match that a client shows. One for the whole program.
class MatchFactory {
 public:
  explicit MatchFactory(ClientMatchContent content, const LocalMatchContent* local = nullptr)
      : _content(std::move(content)), _local(local) {}

  SystemRegistry& Systems() const { return *_content.Systems; }  // for what the presentation adds
  const GameplayContent& Gameplay() const { return *_content.Gameplay; }
  std::shared_ptr<ClientMatch> CreateClientMatch(ClientMatch::Settings settings) const {
    return core::Make<ClientMatch>(_content, std::move(settings));
  }
  // From which those are made that need no other server than this device. Null: there are none.
  const LocalMatchContent* Local() const { return _local; }

 private:
  const ClientMatchContent _content;
  const LocalMatchContent* const _local;  // outlives it
};

}  // namespace match
