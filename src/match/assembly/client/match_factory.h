#pragma once

#include "match/assembly/client/client_match.h"

namespace match {

// Builds every kind of match that a client shows. One for the whole program.
class MatchFactory {
 public:
  explicit MatchFactory(ClientMatchContent content) : _content(std::move(content)) {}

  SystemRegistry& Systems() const { return *_content.Systems; }  // for what the presentation adds
  const GameplayContent& Gameplay() const { return *_content.Gameplay; }
  std::shared_ptr<ClientMatch> CreateClientMatch(ClientMatch::Settings settings) const {
    return core::Make<ClientMatch>(_content, std::move(settings));
  }

 private:
  const ClientMatchContent _content;
};

}  // namespace match
