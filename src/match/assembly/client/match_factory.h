#pragma once

#include "match/assembly/client/client_match.h"

namespace match {

struct LocalMatchContent;

// Builds every kind of match that a client shows. One for the whole program.
class MatchFactory {
 public:
  explicit MatchFactory(ClientMatchContent content, const LocalMatchContent* local = nullptr)
      : _content(std::move(content)), _local(local) {}

  SystemRegistry& Systems() const { return *_content.Systems; }  // presentation and modes add their systems
  const GameplayContent& Gameplay() const { return *_content.Gameplay; }
  std::shared_ptr<ClientMatch> CreateClientMatch(ClientMatch::Settings settings) const {
    return core::Make<ClientMatch>(_content, std::move(settings));
  }
  // The content of local matches, which need no server but this device. Null if there are none.
  const LocalMatchContent* Local() const { return _local; }

 private:
  const ClientMatchContent _content;
  const LocalMatchContent* const _local;  // must outlive this factory
};

}  // namespace match
