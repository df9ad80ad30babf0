#pragma once

#include "match/assembly/client/client_match.h"

namespace match {

struct LocalMatchContent;

// Builds every kind of match that a client shows.
class MatchFactory {
 public:
  explicit MatchFactory(ClientMatchContent content, std::shared_ptr<const LocalMatchContent> local = nullptr)
      : _content(std::move(content)), _local(std::move(local)) {}
  // Returns a factory whose matches are played by these documents. They may have cards that are newer than
  // this program.
  MatchFactory WithDocuments(std::shared_ptr<const metagame::MetagameConfigCollection> documents) const;

  SystemRegistry& Systems() const { return *_content.Systems; }  // presentation and modes add their systems
  const GameplayContent& Gameplay() const { return *_content.Gameplay; }
  std::shared_ptr<ClientMatch> CreateClientMatch(ClientMatch::Settings settings) const {
    return core::Make<ClientMatch>(_content, std::move(settings));
  }
  // The content of local matches, which need no server but this device. Null if there are none.
  const LocalMatchContent* Local() const { return _local.get(); }

 private:
  const ClientMatchContent _content;
  const std::shared_ptr<const LocalMatchContent> _local;
};

}  // namespace match
